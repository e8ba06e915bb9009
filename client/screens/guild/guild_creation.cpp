/*
 * Runs the form for a new guild, from its opening to the call that founds it. The hold in page
 * doubles as the mark that the form is open: OpenCreateGuildPanel takes it, CloseCreateGuildPanel
 * gives it up, and CreateGuild and RefreshTimers do nothing without it. Texts and choices live in
 * the widgets until CreateGuild reads them, while the emblem lives in the previews of the guild
 * engine, where the editor and this form share it.
 */
#include "client/screens/guild/guild_creation.h"

#include "client/screens/guild/emblem_editor.h"
#include "client/screens/guild/friends_client.h"
#include "client/screens/guild/guild_choices.h"
#include "client/screens/guild/guild_info.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/shell/ui_screen.h"
#include "client/shell/word_filter.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/visuals/icons.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/game/metagame.h"
#include "engine/rules/guild/guild_engine.h"
#include "platform/audio/audio.h"
#include "platform/ui/dropdown.h"
#include "platform/ui/input_field.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;
using Pb::Game::GuildType;

struct GuildCreation::Parts : ViewOf<GuildCreation::Parts> {
    static inline const Strings Of{"Guild/Creation"};
    Link<Panel> Root{*this, ""};
    Link<Button> Close{*this, "CloseButton"}, Create{*this, "CreateGuildButton"}, EditEmblem{*this, "GuildIconEditButton"};
    Link<Object> Emblem{*this, "IconPreview"}, InvalidName{*this, "InvalidName"}, CreateText{*this, "CreateGuildButton/Text"},
        EditorPlace{*this, "IconEdit"};
    Link<Text> Cost{*this, "CreateGuildButton/Cost"};
    Link<InputField> Name{*this, "NameInput"}, Description{*this, "DescriptionInput"};
    Link<Dropdown> Locations{*this, "LocationDropdown"}, Types{*this, "GuildTypeDropdown"},
        RankRequirements{*this, "RankRequirementDropdown"};
    EmblemEditor Editor;
};

GuildCreation::GuildCreation(MetaClient& client) : ClientBase(client, ScreenType::Friends), parts(std::make_unique<Parts>()) {
    parts->Bind(*screen->Owner().Search("CreateGuild"));
    parts->Editor.Bind(*parts->EditorPlace);
    // When the screen goes away, the hold and the hidden navigation must not outlast it.
    screen->Disabled.Add(*this, [this] { CloseCreateGuildPanel(); });
    OnBack(*parts->Close, 150, [this] { CloseCreateGuildPanel(); });
    OnTap(*parts->Create, [this] { CreateGuild(); });
    parts->Cost->SetText(conf.globals->GuildCreationGoldCost);
    parts->Name->OnEndEdit.Add(*this, [this](auto& name) { CheckGuildName(name); });
    parts->Description->OnEndEdit.Add(*this, [this](auto& text) {
        // The filtered text is written back into the field, and CreateGuild reads it from there.
        if (!text.empty()) parts->Description->SetText(world.The<WordFilter>().Filter(text));
    });
    parts->Locations->OnChange.Add(*this, [this](int32_t) { world.The<Audio>().Play("UITap"); });

    OnTap(*parts->EditEmblem, [this] { parts->Editor.Open(*metagame.GuildEngine); });
    auto takeEmblem = [this] {                                              // the choice stays, however the editor is left
        parts->Editor.Close();
        RefreshEmblem();
    };
    OnBack(*parts->Editor.Background, 200, takeEmblem);
    OnTap(*parts->Editor.Confirm, takeEmblem);
}
GuildCreation::~GuildCreation() = default;

void GuildCreation::OpenCreateGuildPanel() {
    auto& rules = *metagame.GuildEngine;
    if (rules.IsGuildOverdue()) {                                           // it may stand already, and another would be paid, too
        hub.NotificationHandler->Send(NotificationDataId("Guild.Overdue"), {.Calls = {[this] { hub.RestartGame(); }}});
        return;
    }
    if (rules.IsAwaitingGuild() || !rules.CanCreateGuild()) return;         // the rules say why
    parts->Root->Show();
    // The hold and the hidden navigation belong together; CloseCreateGuildPanel undoes both.
    page = meta.Navigation->KeepPage();
    meta.Navigation->ShowNavigation(false);
    Reset();
}

// Can be called when the form isn't open, as when the screen is disabled. The editor and the
// emblem previews are reset in either case; navigation and feed are touched only if a hold was
// there, so a second call doesn't show the navigation again.
void GuildCreation::CloseCreateGuildPanel() {
    parts->Editor.Close();
    metagame.GuildEngine->ResetGuildIconPreviews();
    if (!page) return;
    parts->Root->Hide();
    page = {};
    meta.Navigation->ShowNavigation(true);
    meta.FriendsClient->RefreshFeedMenu(false);
}

void GuildCreation::RefreshTimers() {
    if (page && metagame.GuildEngine->IsGuildMember()) CloseCreateGuildPanel();         // one has answered his letter meanwhile
}

void GuildCreation::Reset() {
    parts->Name->SetText("");
    parts->Description->SetText("");
    // The empty name is checked by hand, so that a warning left from the last visit doesn't stay.
    CheckGuildName("");
    RefreshEmblem();
    ShowGuildLocations(*parts->Locations, metagame, "international");
    ShowGuildTypes(*parts->Types, GuildType::open);
    ShowRankRequirements(*parts->RankRequirements, metagame, 0);
}

void GuildCreation::RefreshEmblem() { RefreshGuildIcons(*parts->Emblem, metagame.GuildEngine->GuildIconPreviews); }

// Only Invalid brings up the warning, whereas CreateGuild insists on Valid. A result that is
// neither shows no warning here, yet still sends the player back to the name field.
void GuildCreation::CheckGuildName(const std::string& name) {
    bool isInvalid = metagame.GuildEngine->IsGuildNameValid(name) == GuildNameValid::Invalid;
    parts->CreateText->SetActive(!isInvalid);
    parts->InvalidName->SetActive(isInvalid);
}

// Reads the form afresh, checks the name again and hands everything to the rules in one call. If
// they refuse, the form stays open with all that was entered.
void GuildCreation::CreateGuild() {
    if (!page) return;                                                      // the panel is closing: founded already
    auto& rules = *metagame.GuildEngine;
    bool hasName = rules.IsGuildNameValid(parts->Name->GetText()) == GuildNameValid::Valid;
    if (!hasName) return world.The<Input>().Select(parts->Name->Owner());   // which is what is missing
    auto& codes = metagame.GetCountryCodes();
    // The value is an index into the same country codes that filled the dropdown. A negative value
    // becomes a huge size_t and is caught by the check below, too.
    auto place = size_t(parts->Locations->Value());
    if (place >= codes.size()) return;
    // Type and rank are looked up in the lists that filled their dropdowns, so both places must
    // keep the same order; at() throws for an index outside them.
    bool isFounded = rules.GuildCreate({.Name = parts->Name->GetText(),
                                        .Description = parts->Description->GetText(),
                                        .Location = codes[place],
                                        .Icons = rules.GuildIconPreviews,
                                        .Type = GuildTypes().at(size_t(parts->Types->Value())),
                                        .RankRequirement = rules.GetGuildRankRequirements().at(size_t(parts->RankRequirements->Value()))});
    if (!isFounded) return;
    hub.RefreshPlayerStats();
    // Closing resets the emblem previews, so it has to wait until GuildCreate has received them.
    CloseCreateGuildPanel();
    meta.FriendsClient->RefreshLists();
}

}
