/*
 * Drives two screens: a guild's page and the letter that asks to join one. OpenGuildInfoPanel
 * stores the guild in shown, and RefreshCurrentGuildInfo redraws the page from it through
 * ShowGuild, ShowSettings and ShowWaysIn. The handlers for a leader's settings change the guild
 * through GuildEngine and then call the same refresh, so the page follows the rules and not the
 * widgets. The letter keeps its addressee in letterTo, which decides between a known guild and a
 * typed id. Results come in through the two Handle methods, which end the sending state that
 * SendLetter may have begun.
 */
#include "client/screens/guild/guild_info.h"

#include "client/screens/guild/emblem_editor.h"
#include "client/screens/guild/friends_client.h"
#include "client/screens/guild/guild_choices.h"
#include "client/screens/guild/player_list.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/shell/ui_screen.h"
#include "client/shell/word_filter.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/clipboard.h"
#include "client/visuals/icons.h"
#include "core/plain_text.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "platform/audio/audio.h"
#include "platform/ui/dropdown.h"
#include "platform/ui/input_field.h"
#include "protocol/messages.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;
using Pb::Game::GuildState;
using Pb::Game::GuildType;
using Pb::Game::PublicGuildState;

// Widgets of the guild's page. Description and DescriptionInput, like Info and OfLeader, are two
// faces of one page: ShowSettings turns on one side and turns off the other.
struct GuildInfo::Parts : ViewOf<GuildInfo::Parts> {
    static inline const Strings Of{"Screens/GuildInfo"};
    Link<Button> CloseButton{*this, "CloseButton"}, Icon{*this, "Icon"};
    Links<Button> CopyId{*this, "CopyId"};
    Link<Object> Icons{*this, "Icon/Icons"}, IconEdit{*this, "IconEdit"}, Info{*this, "Info"};
    Links<Object> OfLeader{*this, "OfLeader"};                              // in place of that information
    Link<Text> Name{*this, "Name"}, MemberCount{*this, "MemberCount"}, Description{*this, "Description"},
        RankRequirement{*this, "RankRequirement"}, Type{*this, "Type"}, Location{*this, "Location"};
    Links<Text> Score{*this, "Score"}, Trophies{*this, "Trophies"}, Id{*this, "Id"};
    Link<InputField> DescriptionInput{*this, "DescriptionInput"};
    Link<Dropdown> Locations{*this, "LocationDropdown"}, Types{*this, "TypeDropdown"}, RankRequirements{*this, "RankRequirementDropdown"};
    Link<PlayerList> Members{*this, "MemberList"};
    Link<Button> Join{*this, "JoinGuildButton"}, Ask{*this, "SendJoinRequestButton"}, Leave{*this, "LeaveGuildButton"};
    Link<Object> EditorPlace{*this, "IconEditPanel"};
    EmblemEditor Editor;
};

// Widgets of the letter. IdInputPanel and InfoPanel exclude each other, depending on whether the
// addressee is given; so do Send and Sending, depending on whether an answer is awaited.
struct GuildInfo::Letter : ViewOf<GuildInfo::Letter> {
    static inline const Strings Of{"Screens/SendGuildRequest"};
    Link<Button> Background{*this, "Background"}, Send{*this, "SendRequestButton"};
    Link<Object> IdInputPanel{*this, "IdInputPanel"}, InfoPanel{*this, "InfoPanel"}, Icons{*this, "InfoPanel/Icons"},
        Sending{*this, "Sending"}, InvalidId{*this, "InvalidId"};
    Link<Text> Name{*this, "InfoPanel/Name"}, Id{*this, "InfoPanel/Id"};
    Link<InputField> IdInput{*this, "IdInput"}, Message{*this, "MessageInput"};
};

void GuildInfo::RegisterTypes(Platform::Types& types) {
    PlayerList::RegisterTypes(types);
}

GuildInfo::GuildInfo(MetaClient& client)
    : ClientBase(client, ScreenType::GuildInfo), parts(Bound<Parts>()), letter(std::make_unique<Letter>()) {
    auto& rules = *metagame.GuildEngine;
    parts->Editor.Bind(*parts->EditorPlace);
    letter->Bind(screens.Screen(ScreenType::SendGuildRequest).Owner());
    parts->Members->Init(true);
    OnBack(*parts->CloseButton, 100, [this] { Close(); });
    OnTap(*parts->Leave, [this] { AskToLeave(); });
    for (auto& button : parts->CopyId)
        OnTap(*button, [this] {
            if (shown) world.The<Clipboard>().SetText(shown->GuildId);
        });

    // set gets the position in the dropdown and looks it up in a list of the rules, so the options
    // must be shown in the order of that list. It is captured by copy, since the handler outlives
    // the constructor.
    auto choose = [this](Dropdown& dropdown, std::function<void(size_t)> set) {
        dropdown.OnChange.Add(*this, [this, set](int32_t index) {
            world.The<Audio>().Play("UITap");
            set(size_t(index));
            RefreshCurrentGuildInfo();                                      // what was refused goes back
        });
    };
    choose(*parts->Locations, [&](size_t i) { rules.SetGuildLocation(metagame.GetCountryCodes().at(i)); });
    choose(*parts->Types, [&](size_t i) { rules.SetGuildType(GuildTypes().at(i)); });
    choose(*parts->RankRequirements, [&](size_t i) { rules.SetGuildRankRequirement(rules.GetGuildRankRequirements().at(i)); });
    parts->DescriptionInput->OnEndEdit.Add(*this, [this, &rules](auto& text) {
        rules.SetGuildDescription(world.The<WordFilter>().Filter(text));
        RefreshCurrentGuildInfo();                                          // what was emptied comes back
    });

    // Used for three ways out: back, the screen going away, and confirming. Previews are dropped
    // in each of them, so a choice that wasn't confirmed doesn't linger.
    auto closeEditor = [this, &rules] {
        parts->Editor.Close();
        rules.ResetGuildIconPreviews();
    };
    OnBack(*parts->Editor.Background, 200, closeEditor);
    screen->Disabled.Add(*this, closeEditor);                               // a link may lead away from it
    OnTap(*parts->Editor.Confirm, [this, &rules, closeEditor] {
        // The icon is confirmed before closeEditor runs, because that resets the previews; the
        // other way round, the choice would be dropped before it is confirmed.
        rules.ConfirmGuildIcon();
        closeEditor();
        RefreshCurrentGuildInfo();
    });

    OnBack(*letter->Background, 200, [this] { CloseLetter(); });
    OnTap(*letter->Send, [this] { SendLetter(); });
    letter->IdInput->OnEndEdit.Add(*this, [this](auto& text) {
        if (!text.empty()) letter->InvalidId->SetActive(false);
    });
    letter->Message->OnEndEdit.Add(*this, [this](auto& text) {
        if (!text.empty()) letter->Message->SetText(world.The<WordFilter>().Filter(text));
    });
}
// Defined here, where Parts and Letter are complete types, as the unique_ptrs need to delete them.
GuildInfo::~GuildInfo() = default;

// --- opening and closing ---

bool GuildInfo::IsOwn() const { return shown && shown->GuildId == metagame.GuildEngine->GetGuildId(); }

// Builds a fresh snapshot from the rules, or null when there is no guild state. It carries the
// current season's id, so ShowGuild counts its trophies and doesn't write 0. Description and icons
// aren't set in it; ShowGuild asks TryGetGuildInfo for them.
GuildInfo::PublicGuild GuildInfo::OwnGuild() const {
    auto& rules = *metagame.GuildEngine;
    if (!rules.GuildState()) return nullptr;
    return std::make_shared<PublicGuildState>(PublicGuildState{.GuildId = rules.GetGuildId(),
                                                               .Name = rules.GuildState()->Name,
                                                               .MemberCount = rules.GetGuildMemberCount(),
                                                               .Score = rules.GetGuildScore(),
                                                               .Location = rules.GuildState()->Location,
                                                               .Type = rules.GuildState()->Type,
                                                               .RankRequirement = rules.GuildState()->RankRequirement,
                                                               .PvpSeason = metagame.PvPEngine->PvPSeasonId().StringValue(),
                                                               .PvpTrophies = rules.GetGuildTrophies()});
}

void GuildInfo::OpenGuildInfoPanel() { OpenGuildInfoPanel(OwnGuild()); }

void GuildInfo::OpenGuildInfoPanel(PublicGuild guild) {
    if (!guild || screens.ScreenChangeInProgress()) return;
    // Set before the screen changes, so a handler that runs during GoToScreen and asks Shown
    // already gets this guild.
    shown = std::move(guild);
    screens.GoToScreen(ScreenType::GuildInfo);
    RefreshCurrentGuildInfo();
    parts->Members->Get<WexlScrollRect>()->ResetPosition({0, 1});           // the best
}

void GuildInfo::Close() {
    if (screens.ScreenChangeInProgress()) return;
    screens.DisableScreen(ScreenType::GuildInfo);
    shown = nullptr;
    meta.FriendsClient->RefreshFeedMenu(false);
    // With shown empty no page is drawn; this only refreshes the lists of FriendsClient.
    RefreshCurrentGuildInfo();
}

// --- what it shows ---

void GuildInfo::RefreshMembers() { parts->Members->Refresh(); }

void GuildInfo::RefreshTimers() {
    bool isMember = metagame.GuildEngine->IsGuildMember();
    // std::exchange stores the new state and returns the old one, so a change leads to one
    // refresh: true then false refreshes now, and the next call finds false twice. The first call
    // refreshes too if the player is already in a guild, as wasMember starts as false.
    if (std::exchange(wasMember, isMember) != isMember) RefreshCurrentGuildInfo();        // sent away by a leader: the rules don't tell of it
}

void GuildInfo::RefreshCurrentGuildInfo() {
    if (IsOwn()) shown = OwnGuild();                                        // members come and go
    if (shown) ShowGuild();
    meta.FriendsClient->RefreshLists();
}

void GuildInfo::ShowGuild() {
    auto guild = metagame.GuildEngine->TryGetGuildInfo(shown->GuildId);
    // Until the details are known, the page stands on what the public state has, with the loading
    // text as description. A later refresh fills in the rest.
    if (!guild)
        guild = std::make_shared<GuildState>(GuildState{
            .Id = shown->GuildId, .Name = shown->Name, .Description = Localized("loading.loading"), .Location = shown->Location});
    parts->Name->SetText(AsPlainText(guild->Name.Get()));
    RefreshGuildIcons(*parts->Icons, guild->Icons);
    parts->MemberCount->SetText(Format("{0}/{1}", shown->MemberCount, conf.globals->GuildMaxMemberCount));
    // Trophies of another season don't count: a guild whose state holds 1200 from a past season is
    // shown with 0.
    bool isThisSeason = shown->PvpSeason == metagame.PvPEngine->PvPSeasonId().StringValue();
    auto write = [](auto& texts, const std::string& value) {
        for (auto& text : texts) text->SetText(value);
    };
    write(parts->Id, AsPlainText(shown->GuildId.Get()));
    write(parts->Score, Format("{0}", shown->Score));
    write(parts->Trophies, Format("{0}", isThisSeason ? shown->PvpTrophies : 0));
    ShowSettings(*guild);
    ShowWaysIn();
}

void GuildInfo::ShowSettings(const GuildState& guild) {
    auto& rules = *metagame.GuildEngine;
    bool isEditable = IsOwn() && rules.IsGuildLeader();
    // The old handler goes first in both cases: a player who no longer leads the guild, or looks
    // at another one, must not open the editor from here.
    parts->Icon->OnClick.Clear();
    if (isEditable) OnTap(*parts->Icon, [this, &rules] {
        rules.ResetGuildIconPreviews();
        parts->Editor.Open(rules);
    });
    parts->IconEdit->SetActive(isEditable);
    parts->Description->Owner().SetActive(!isEditable);
    parts->DescriptionInput->Owner().SetActive(isEditable);
    parts->Info->SetActive(!isEditable);
    for (auto& part : parts->OfLeader) part->SetActive(isEditable);
    if (!isEditable) {
        parts->Description->SetText(AsPlainText(guild.Description.Get()));
        parts->Location->SetText(Localized(guild.Location.Get()));
        parts->Type->SetText(GuildEngine::GetGuildTypeLocalization(guild.Type));
        return parts->RankRequirement->SetText(guild.RankRequirement);
    }
    // While the keyboard is open the leader is typing, and a refresh would overwrite the
    // unfinished text.
    if (parts->DescriptionInput->KeyboardState() != InputField::Keyboard::Open) parts->DescriptionInput->SetText(guild.Description, false);
    ShowGuildLocations(*parts->Locations, metagame, guild.Location.Get());
    ShowGuildTypes(*parts->Types, guild.Type);
    ShowRankRequirements(*parts->RankRequirements, metagame, guild.RankRequirement);
}

// --- joining and leaving ---

void GuildInfo::ShowWaysIn() {
    // A closed guild shows neither button, an open one shows Join, and every other type shows Ask.
    // Members of any guild see neither.
    bool mayCome = !metagame.GuildEngine->IsGuildMember() && shown->Type != GuildType::closed, isOpen = shown->Type == GuildType::open;
    parts->Leave->Owner().SetActive(IsOwn());
    parts->Join->Owner().SetActive(mayCome && isOpen);
    parts->Join->Interactable = metagame.GuildEngine->MayAskForGuild();
    parts->Ask->Owner().SetActive(mayCome && !isOpen);
    // Holds a copy of the shared pointer, so the tap tests and names the guild that was drawn,
    // even if shown has changed or been cleared since. The limit is inclusive: with
    // RankRequirement 20, level 20 passes and level 19 gets the refusal.
    auto whenStrongEnough = [this](std::string_view refusal, auto call) {
        return [this, refusal, call, guild = shown] {
            if (player.Level() >= guild->RankRequirement) call(std::string(guild->GuildId));
            else hub.NotificationHandler->Send(NotificationDataId(refusal));
        };
    };
    OnTap(*parts->Join, whenStrongEnough("Guild.Join.RequiredRankNotMet",
                                         [this](const std::string& guild) { metagame.GuildEngine->JoinGuild(guild); }));
    OnTap(*parts->Ask, whenStrongEnough("Guild.Request.RequiredRankNotMet",
                                        [this](const std::string& guild) { OpenGuildSendJoinRequestScreen(guild); }));
}

void GuildInfo::JoinGuild(const std::string& guild) {
    metagame.GuildEngine->JoinGuild(guild);
    meta.FriendsClient->RefreshFeedMenu(false);
}

void GuildInfo::AskToLeave() {
    auto& rules = *metagame.GuildEngine;
    // The warning depends on the count of leaders: 1 gives the text for the only leader, 2 or more
    // the one for a leader with others. Members who don't lead get an empty variable. Leaving
    // itself is handed to the notification as a call.
    bool hasOthers = rules.GuildState() && rules.GuildState()->Leaders.size() > 1;
    auto leads = !rules.IsGuildLeader() ? "" : Localized(hasOthers ? "guild.leave.leader" : "guild.leave.onlyleader");
    hub.NotificationHandler->Send(NotificationDataId("Guild.Leave"), {.Variables = {leads}, .Calls = {[this] { Leave(); }}});
}

void GuildInfo::Leave() {
    metagame.GuildEngine->LeaveGuild();
    Close();
    meta.FriendsClient->RefreshFeedMenu(true);
}

// --- the letter ---

void GuildInfo::OpenGuildSendJoinRequestScreen(const std::string& guild) {
    screens.GoToScreen(ScreenType::SendGuildRequest);
    // Must be set before the refresh at the end, which ignores a guild other than letterTo.
    letterTo = guild;
    letter->IdInputPanel->SetActive(guild.empty());
    letter->InfoPanel->SetActive(!guild.empty());
    letter->IdInput->SetText("");
    letter->Message->SetText(Localized("guild.sendjoinrequest.messagedefault"));
    letter->InvalidId->SetActive(false);
    ShowSending(false);
    RefreshGuildSendJoinRequestScreenIfOpen(guild);
}

// Can be called again when details of a guild come in: those of another guild, or any after
// CloseLetter has emptied letterTo, are ignored. Until the guild is known, the loading text stands
// for its name and it has no icons.
void GuildInfo::RefreshGuildSendJoinRequestScreenIfOpen(const std::string& guild) {
    if (guild.empty() || guild != letterTo) return;
    auto known = metagame.GuildEngine->TryGetGuildInfo(guild);
    letter->Id->SetText(Format("{0}: {1}", Localized("guild.id"), AsPlainText(guild)));
    letter->Name->SetText(
        Format("{0}: {1}", Localized("guild.name"), known ? AsPlainText(known->Name.Get()) : Localized("loading.loading")));
    RefreshGuildIcons(*letter->Icons, known ? known->Icons : std::vector<int32_t>());
}

void GuildInfo::ShowSending(bool isSending) {
    letter->Send->Owner().SetActive(!isSending);
    letter->Sending->SetActive(isSending);
}

void GuildInfo::SendLetter() {
    std::string guild = letterTo.empty() ? letter->IdInput->GetText() : letterTo;
    // Only a request that TrySendGuildJoinRequest accepts hides the Send button; after a false the
    // player can try again.
    ShowSending(metagame.GuildEngine->TrySendGuildJoinRequest(guild, letter->Message->GetText()));
}

void GuildInfo::CloseLetter() {
    // An answer may come after the player has gone to another window, and DisableWindow would then
    // close the wrong one. letterTo is emptied either way.
    if (screens.CurrentWindowScreen() == ScreenType::SendGuildRequest) screens.DisableWindow();
    letterTo.clear();
}

void GuildInfo::HandleGuildJoinResponse(int32_t result) {
    using enum Pb::Messages::S2C_GuildJoinResponse::ResultCode;
    RefreshCurrentGuildInfo();
    if (result == int32_t(Success)) CloseLetter();
    else letter->InvalidId->SetActive(false);
    ShowSending(false);
}

void GuildInfo::HandleGuildJoinRequestResponse(int32_t result) {
    using enum Pb::Messages::S2C_GuildJoinRequestResponse::ResultCode;
    if (result == int32_t(Success)) CloseLetter();
    // InvalidGuildId turns the mark on and other results turn it off, except
    // JoinRequestsNotAllowed, which leaves it as it was.
    if (result != int32_t(JoinRequestsNotAllowed)) letter->InvalidId->SetActive(result == int32_t(InvalidGuildId));
    ShowSending(false);
}

}
