/*
 * Lists the members of the guild whose page is open and lets a leader kick, promote or demote
 * them. Populate reads the guild from the engine and adds its members with a sort key; Show then
 * fills a row from the member record and the separately held player info. ShowCommands sets up the
 * three buttons, each of which asks for confirmation before its command runs and the lists
 * refresh. Nothing is cached here but the rows and whether a touch may open a player.
 */
#include "client/screens/guild/player_list.h"

#include "client/screens/guild/friends_client.h"
#include "client/screens/guild/guild_info.h"
#include "client/screens/menu/player_info.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/ui/tap.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "core/plain_text.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/friend.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;
using Pb::Game::PublicPlayerInfo;

struct PlayerList::Row : ViewOf<PlayerList::Row> {
    static inline const Strings Of{"Menu/GuildMemberLayout"};
    Link<Button> Touch{*this, ""}, Kick{*this, "KickButton"}, Demote{*this, "DemoteButton"}, Promote{*this, "PromoteButton"};
    Link<Object> DarkBG{*this, "DarkBG"}, PlayerBG{*this, "PlayerBG"}, LeaderIcon{*this, "LeaderIcon"};
    Link<Text> Rank{*this, "Rank"}, PlayerName{*this, "PlayerName"}, Level{*this, "Level"}, LastOnline{*this, "LastOnline"},
        Donations{*this, "Donations"}, SlayCount{*this, "SlayCount"}, Trophies{*this, "trophies"};
};

void PlayerList::RegisterTypes(Types& types) {
    types.Add<PlayerList>("PlayerList");
}

PlayerList::PlayerList()
    : rows(std::make_unique<TemplateRows<Member, Row>>(*this,
                                                       [this](auto& member, auto& row, int32_t index) { Show(member, row, index); })) {
    // A member is identified by player id, not by the shared object that holds the record.
    rows->Subject = [](auto& member) { return member->PlayerId.Get(); };
}
// Defaulted here, where Row is complete, because deleting rows may need it.
PlayerList::~PlayerList() = default;

// The result is dereferenced unchecked, so the list must stand in a world that has a
// ClientHandler.
ClientHandler& PlayerList::Hub() const { return *ClientHandler::Of(World()); }

void PlayerList::Init(bool mayOpenPlayers) {
    // Set before the refresh, because Show reads it for each row it fills.
    allowPlayerInfo = mayOpenPlayers;
    Refresh();
}

bool PlayerList::Populate() {
    auto& metagame = Hub().Game.Metagame();
    auto shown = Hub().MetaClient->GuildInfo->Shown();
    auto guild = shown ? metagame.GuildEngine->TryGetGuildInfo(shown->GuildId) : nullptr;
    // Without an open page or a known guild the list simply stays empty.
    if (!guild) return true;
    for (auto& member : guild->Members) {
        auto info = metagame.FriendEngine->TryGetPlayerInfo(member->PlayerId);
        // Negated so that the best get the lowest key: 1200 trophies and rank 30 give -1230, ahead
        // of 900 and 45 with -945. Unknown players count as rank 1, as in Show.
        AddItem(*rows, member, -(member->Trophies + (info ? info->Rank : 1)));
    }
    return true;
}

void PlayerList::Show(const Member& member, Row& row, int32_t index) {
    auto& game = Hub().Game;
    auto& metagame = game.Metagame();
    std::string player = member->PlayerId;
    auto info = metagame.FriendEngine->TryGetPlayerInfo(player);
    if (!info) info = std::make_shared<PublicPlayerInfo>(PublicPlayerInfo{.PlayerId = player, .Name = "Unknown", .Rank = 1});
    auto shown = Hub().MetaClient->GuildInfo->Shown();
    // With no page open, isOwnGuild is false, which hides the commands and the time of last
    // activity.
    bool isSelf = player == game.Player().Id().StringValue(), isOwnGuild = shown && shown->GuildId == metagame.GuildEngine->GetGuildId();

    int32_t position = index + 1;
    row.Rank->SetText(position);
    row.PlayerBG->SetActive(isSelf);
    // Odd positions are darkened, except the player's own row, which has a background of its own.
    row.DarkBG->SetActive(!isSelf && position % 2 != 0);
    row.PlayerName->SetText(ShownName(info->Name.Get(), info->BetaPlayer));
    row.Level->SetText(info->Rank);
    row.Donations->SetText(metagame.FriendEngine->ClampedDonationCount(*info));
    // The score belongs to the event stored with it; one from another event shows as 0.
    bool foughtNow = member->GuildBossEventId == metagame.GuildBossEngine->GetActiveGuildBossEvent().StringValue();
    row.SlayCount->SetText(foughtNow ? member->GuildBossEventScore : 0);
    auto season = metagame.PvPEngine->HasReceivedPvPSeasonInfo() ? metagame.PvPEngine->PvPSeasonId().StringValue() : "";
    ClientLog.Debug("{0} {1} {2}", season, info->PvpSeason, info->PvpTrophies);
    // Trophies count only for the season they were won in, so those of another season show as 0.
    row.Trophies->SetText(info->PvpSeason == season ? info->PvpTrophies : 0);
    row.LeaderIcon->SetActive(metagame.GuildEngine->IsGuildLeader(player));

    row.LastOnline->Owner().SetActive(isOwnGuild && !isSelf);
    // Divided before it is narrowed: a difference beyond 2147483647 would not fit int32_t, but a
    // thousandth of it may.
    auto away = int32_t((game.Clock.Time() - member->LastActive) / 1000);
    row.LastOnline->SetText(
        Format(metagame.GetLocalization("word.lastonline"), FormatToTime(metagame, away, false, false, Str::TimeFormat::TwoSignificant)));
    ShowCommands(row, player, info->Name, isOwnGuild && !isSelf);
    // Cleared even if no new handler follows, so a row used again cannot open the player it showed
    // before.
    row.Touch->OnClick.Clear();
    if (allowPlayerInfo) OnTap(*row.Touch, [this, player] { Hub().MetaClient->PlayerInfo->OpenPlayerInfo(PlayerId(player)); });
}

// Buttons appear only if the viewer leads the guild and isRuled holds, which Show passes as own
// guild and not oneself. Leaders can be demoted; others can be kicked or promoted.
void PlayerList::ShowCommands(Row& row, const std::string& player, const std::string& name, bool isRuled) {
    auto& guild = *Hub().Game.Metagame().GuildEngine;
    bool mayRule = isRuled && guild.IsGuildLeader(), isLeader = guild.IsGuildLeader(player);
    // The question is a view that the handler keeps, so it must point to text that lasts, as the
    // literals below do. The command is a member pointer, which lets one lambda serve all three
    // buttons.
    auto show = [&](Button& button, bool isShown, std::string_view question, void (GuildEngine::*command)(std::string)) {
        button.Owner().SetActive(mayRule && isShown);
        OnTap(button, [this, player, name = AsPlainText(name), question, command] {
            // Runs only after the player agrees, possibly much later, so it holds its own copy of
            // the id and looks up the engine anew.
            auto confirmed = [this, player, command] {
                (*Hub().Game.Metagame().GuildEngine.*command)(player);
                Hub().MetaClient->FriendsClient->RefreshLists();
            };
            Hub().NotificationHandler->Send(NotificationDataId(question), {.Variables = {name}, .Calls = {confirmed}});
        });
    };
    show(*row.Kick, !isLeader, "Guild.Kick", &GuildEngine::KickPlayer);
    show(*row.Promote, !isLeader, "Guild.Promote", &GuildEngine::PromotePlayer);
    show(*row.Demote, isLeader, "Guild.Demote", &GuildEngine::DemotePlayer);
}

}
