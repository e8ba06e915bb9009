/*
 * Fills the ranked lists: guilds by trophies, guilds by their boss score, players in the maze,
 * players of the season, and the leagues. They share one course: Init looks up the ClientHandler
 * and calls Refresh, Populate adds items from the engines or the config with a number to order
 * them, and Show writes one item into its row. Three of them keep a map from id to data that
 * Populate fills and Show reads, so an item needs its entry there. A rank comes from the position
 * in the list, except that the player's own guild may rank lower than its row.
 */
#include "client/screens/guild/leaderboard_lists.h"

#include "client/screens/guild/guild_info.h"
#include "client/screens/menu/player_info.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/icons.h"
#include "client/visuals/info_client.h"
#include "client/visuals/texts.h"
#include "core/plain_text.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/pvp_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "platform/ui/text.h"
#include "protocol/game.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct RankRow : View {
    Link<Text> Rank{*this, "Rank"};
    Link<Object> DarkBG{*this, "DarkBG"}, PlayerBG{*this, "PlayerBG"};
    Link<Image> TopRankBG{*this, "TopRankBG"};
    Link<Button> Touch{*this, ""};

    void ShowRank(int32_t rank, bool isOwn, bool isTop) {
        Rank->SetText(rank);
        PlayerBG->SetActive(isOwn);
        // The own row has a background of its own, so the dark one is left to the others with an
        // odd rank: 1, 3 and 5 are dark, 2 and 4 are not.
        DarkBG->SetActive(!isOwn && rank % 2 != 0);
        TopRankBG->Owner().SetActive(isTop);
        if (isTop) TopRankBG->Sprite = GetGuildTopRankBG(rank);
        // Call ShowRank before OnTap; otherwise it would remove the new handler. A row that gets
        // no tap, as when the list may not open guilds, doesn't keep an old one.
        Touch->OnClick.Clear();
    }
};

struct GuildRow : RankRow {
    Link<Text> Name{*this, "Name"}, MemberCount{*this, "MemberCount"};
    Link<Object> GuildIcons{*this, "GuildIcons"};

    void ShowGuild(const Pb::Game::PublicGuildState& guild, const QorConfig& conf) {
        Name->SetText(AsPlainText(std::string(guild.Name)));
        MemberCount->SetText(Format("{0}/{1}", guild.MemberCount, conf.globals->GuildMaxMemberCount));
        RefreshGuildIcons(*GuildIcons, guild.Icons);
    }
};

struct GuildRankRow : ViewOf<GuildRankRow, GuildRow> {
    static inline const Strings Of{"LeaderboardGuildListLayout"};
    Link<Text> Trophies{*this, "Trophies"};
};

struct GuildBossRankRow : ViewOf<GuildBossRankRow, GuildRow> {
    static inline const Strings Of{"GuildBossLeaderboardLayout"};
    Link<Text> SlayCount{*this, "SlayCount"};
};

struct MazeRankRow : ViewOf<MazeRankRow, RankRow> {
    static inline const Strings Of{"MazeLeaderboardLayout"};
    Link<Text> PlayerName{*this, "PlayerName"}, PlayerGuild{*this, "PlayerText"}, PlayerLevel{*this, "PlayerLevel"}, MazeProgress{*this, "MazeProgress"};
    Link<Image> Portrait{*this, "Portrait"};
    Link<InfoButton> MazeProgressInfo{*this, "MazeProgressInfo"};
};

struct SeasonRankRow : ViewOf<SeasonRankRow, RankRow> {
    static inline const Strings Of{"TournamentLeaderboardLayout"};
    Link<Text> PlayerName{*this, "PlayerName"}, PlayerGuild{*this, "PlayerText"}, Trophies{*this, "PlayerTrophyCount"}, LeagueTier{*this, "LeagueTier"},
        PlayerLevel{*this, "PlayerLevel"};
    Link<Image> LeagueIcon{*this, "LeagueIcon"}, Portrait{*this, "Portrait"};
};

struct LeagueRow : ViewOf<LeagueRow> {
    static inline const Strings Of{"TournamentRewardLayout"};
    Link<Text> LeagueName{*this, "LeagueName"}, LeagueTrophyCount{*this, "LeagueTrophyCount"};
    Link<Image> LeagueIcon{*this, "LeagueIcon"};
    Link<Object> PlayerBG{*this, "PlayerBG"};
};

void RegisterLeaderboardLists(Types& types) {
    types.Add<LeaderboardList>("LeaderboardList").Field("LoadingComponent", &LeaderboardList::LoadingComponent);
    types.Add<GuildBossLeaderboardList>("GuildBossLeaderboardList");
    types.Add<MazeLeaderboardList>("MazeLeaderboardList").Field("EmptyComponent", &MazeLeaderboardList::EmptyComponent);
    types.Add<TournamentLeaderboardList>("TournamentLeaderboardList").Field("EmptyComponent", &TournamentLeaderboardList::EmptyComponent);
    types.Add<TournamentRewardsList>("TournamentRewardsList");
}

// --- guilds by trophies ---

static constexpr int32_t scrollLimit = 100;                                 // who stands behind that sees the hundredth

LeaderboardList::LeaderboardList()
    : rows(std::make_unique<TemplateRows<Guild, GuildRankRow>>(*this, [this](auto& guild, auto& row, int32_t index) { Show(guild, row, index); })) {
    rows->Subject = [](auto& guild) { return guild->GuildId.Get(); };
}
LeaderboardList::~LeaderboardList() = default;

void LeaderboardList::Init() {
    hub = ClientHandler::Of(World());
    // OwnRank counts from 0 like the index, so no shift is needed. With OwnRank 37 the list goes
    // to index 37, with 2500 to index 100.
    ScrollToIndex(std::min(hub->Game.Metagame().GuildEngine->GuildPvPLeaderboard.OwnRank, scrollLimit), true);
    Refresh();
}

// Returns false as long as there is nothing to rank: no hub before Init, no guilds, or no season.
bool LeaderboardList::Populate() {
    if (!hub) return false;
    auto& metagame = hub->Game.Metagame();
    auto& rules = *metagame.GuildEngine;
    auto season = metagame.PvPEngine->PvPSeasonId();
    auto& ranked = rules.GuildPvPLeaderboard.Guilds;
    if (ranked.empty() || season.IsEmpty()) return false;                   // the server has not answered
    // A guild without public info, or with trophies from another season, is left out; the season's
    // id is compared as text.
    auto isOfSeason = [&](const Guild& guild) { return guild && std::string(guild->PvpSeason) == season.StringValue(); };
    for (auto& id : ranked) {
        auto guild = rules.TryGetPublicGuildInfo(id);
        // The order number is the negated trophies, so 1500 goes in as -1500 and comes before 900
        // as -900.
        if (isOfSeason(guild) && guild->MemberCount > 0) AddItem(*rows, guild, -guild->PvpTrophies);
    }
    // The ranked ids may not reach down to the player's guild. It is then added from the rules,
    // under the same season test; if it is among them, it isn't added twice.
    if (rules.IsGuildMember() && !std::ranges::count(ranked, rules.GetGuildId()))
        if (auto own = rules.GetGuildPublicState(); isOfSeason(own)) AddItem(*rows, own, -own->PvpTrophies);
    return true;
}

void LeaderboardList::Show(const Guild& guild, GuildRankRow& row, int32_t index) {
    auto& rules = *hub->Game.Metagame().GuildEngine;
    bool isOwn = rules.GetGuildId() == std::string(guild->GuildId);
    int32_t ownRank = rules.GuildPvPLeaderboard.OwnRank;                    // the server counts from 0
    // The own guild takes the server's rank, as its row may stand right behind the last one told:
    // with OwnRank 249 at index 100 it shows 250, not 101. An OwnRank of 0 or less falls back to
    // the index.
    int32_t rank = (isOwn && ownRank > 0 ? ownRank : index) + 1;
    row.ShowRank(rank, isOwn, rank <= 3);
    row.ShowGuild(*guild, hub->Game.Metagame().Conf);
    row.Trophies->SetText(guild->PvpTrophies);
    // The handler keeps its own copy of the shared pointer, so the guild stays alive for the tap
    // even after the list is filled anew.
    OnTap(*row.Touch, [this, guild] { hub->MetaClient->GuildInfo->OpenGuildInfoPanel(guild); });
}

// --- guilds by victories over the titan ---

GuildBossLeaderboardList::GuildBossLeaderboardList()
    : rows(std::make_unique<TemplateRows<std::string, GuildBossRankRow>>(*this, [this](auto& guild, auto& row, int32_t index) { Show(guild, row, index); })) {}
GuildBossLeaderboardList::~GuildBossLeaderboardList() = default;

void GuildBossLeaderboardList::Init(bool mayOpenGuilds) {
    hub = ClientHandler::Of(World());
    allowGuildInfo = mayOpenGuilds;
    Refresh();
    // Scrolling comes after Refresh, because the id has to be among the items to be found.
    ScrollToItem(hub->Game.Metagame().GuildEngine->GetGuildId(), true);
}

// Collects into guilds by id first, so the player's guild, which comes last, replaces the copy
// from the leaderboard and appears once. Its own state is taken even if the leaderboard doesn't
// list it.
bool GuildBossLeaderboardList::Populate() {
    if (!hub) return true;
    guilds.Clear();
    auto& rules = *hub->Game.Metagame().GuildEngine;
    for (auto& id : hub->Game.Metagame().GuildBossEngine->GuildBossLeaderboard.Guilds)
        if (auto guild = rules.TryGetPublicGuildInfo(id); guild && guild->MemberCount > 0) guilds[id] = guild;
    if (rules.IsGuildMember())
        if (auto own = rules.GetGuildPublicState()) guilds[rules.GetGuildId()] = own;
    for (auto& [id, guild] : guilds) AddItem(*rows, id, -guild->GuildBossEventScore);
    return true;
}

void GuildBossLeaderboardList::Show(const std::string& id, GuildBossRankRow& row, int32_t index) {
    auto& metagame = hub->Game.Metagame();
    auto guild = guilds.At(id);
    bool isOwn = metagame.GuildEngine->GetGuildId() == id;
    // A score from another event is written as 0, and the engine's rank for the running event
    // isn't used with it.
    bool isOfEvent = std::string(guild->GuildBossEventId) == metagame.GuildBossEngine->GetActiveGuildBossEvent().StringValue();
    bool isLast = index + 1 == int32_t(guilds.Size());                      // it may stand far behind those that the server has told
    int32_t rank = index + 1;
    // With 51 guilds and the own one last, the index gives 51; if the engine says 340, 340 is
    // shown. max keeps the position when the engine's number is smaller, so the last row never
    // claims a better rank than its place.
    if (isOwn && isLast && isOfEvent) rank = std::max(rank, metagame.GuildBossEngine->GuildBossLeaderboardRank());
    row.ShowRank(rank, isOwn, rank <= 3);
    row.ShowGuild(*guild, hub->Game.Metagame().Conf);
    row.SlayCount->SetText(isOfEvent ? guild->GuildBossEventScore : 0);
    if (allowGuildInfo) OnTap(*row.Touch, [this, guild] { hub->MetaClient->GuildInfo->OpenGuildInfoPanel(guild); }, "");
}

// --- players in the maze ---

MazeLeaderboardList::MazeLeaderboardList()
    : rows(std::make_unique<TemplateRows<std::string, MazeRankRow>>(*this, [this](auto& player, auto& row, int32_t index) { Show(player, row, index); })) {}
MazeLeaderboardList::~MazeLeaderboardList() = default;

void MazeLeaderboardList::Init() {
    hub = ClientHandler::Of(World());
    Refresh();
    ScrollToItem(hub->Game.Player().Id().StringValue(), true);
}

bool MazeLeaderboardList::Populate() {
    if (!hub) return true;
    auto& rules = *hub->Game.Metagame().MazeEngine;
    // A leaderboard that isn't valid or isn't there adds no rows, yet the result is true.
    if (!rules.IsLeaderboardValid() || !rules.Leaderboard()) return true;
    entries.Clear();
    for (auto& entry : rules.Leaderboard()->Entries) entries[std::string(entry->PlayerId)] = entry;
    // Rank is used without a minus, since the smallest comes first. The number shown is the
    // position in the list, not this Rank.
    for (auto& [player, entry] : entries) AddItem(*rows, player, entry->Rank);
    return true;
}

void MazeLeaderboardList::Show(const std::string& id, MazeRankRow& row, int32_t index) {
    auto& metagame = hub->Game.Metagame();
    auto& entry = *entries.At(id);
    // The entry may bring the player's info itself; only without it is FriendEngine asked. Both
    // may be missing, so each use below has a fallback: the text for unknown, an empty guild, a
    // question mark for the level.
    auto info = entry.Info ? entry.Info : metagame.FriendEngine->TryGetPlayerInfo(id);
    auto& own = hub->Game.Player();
    bool isOwn = own.Id().StringValue() == id;
    row.ShowRank(index + 1, isOwn, index < 3);
    row.PlayerName->SetText(info ? ShownName(info->Name.Get(), isOwn ? own.BetaPlayer() : bool(info->BetaPlayer)) : metagame.GetLocalization("unknown"));
    row.PlayerGuild->SetText(info ? AsPlainText(std::string(info->GuildName)) : "");
    row.PlayerLevel->SetText(info ? Format("{0}", info->Rank) : "?");
    HeroDataId leader(info ? std::string(info->LeaderHeroDataId) : "");
    row.Portrait->Sprite = leader.IsEmpty() ? "" : Format("{0}_Portrait", PortraitOf(metagame, leader));
    auto [section, dungeon] = metagame.MazeEngine->GetSectionAndDungeonIndex(entry.DungeonsCompleted);
    // The engine gives indexes that count from 0, so both get 1 added for display: 0 and 4 read as
    // 1 and 5.
    row.MazeProgress->SetText(Format(metagame.GetLocalization("maze.leaderboard.progress"), section + 1, dungeon + 1));
    // Widened before the multiplication: a CompletionTime of 1700000000 seconds times 1000 doesn't
    // fit into 32 bits.
    int64_t when = int64_t(entry.CompletionTime) * 1000;
    auto date = DateOf(when);
    // Seconds since the start of the day: a CompletionTime of 90061 leaves 3661, which the
    // variables below split into 1 hour, 1 minute and 1 second.
    int32_t second = int32_t(when / 1000 % 86400);
    row.MazeProgressInfo->SetInfoId("Maze.Leaderboard.Progress");
    row.MazeProgressInfo->DescriptionVariables = {date.Day, date.Month, date.Year, second / 3600, second / 60 % 60, second % 60};
    OnTap(*row.Touch, [this, id] { hub->MetaClient->PlayerInfo->OpenPlayerInfo(PlayerId(id)); });
}

// --- players of the season ---

TournamentLeaderboardList::TournamentLeaderboardList()
    : rows(std::make_unique<TemplateRows<std::string, SeasonRankRow>>(*this, [this](auto& player, auto& row, int32_t index) { Show(player, row, index); })) {}
TournamentLeaderboardList::~TournamentLeaderboardList() = default;

void TournamentLeaderboardList::Init(bool mayOpenPlayers) {
    hub = ClientHandler::Of(World());
    allowPlayerInfo = mayOpenPlayers;
    Refresh();
    ScrollToItem(hub->Game.Player().Id().StringValue(), true);
}

bool TournamentLeaderboardList::Populate() {
    if (!hub) return true;
    players.Clear();
    for (auto& player : hub->Game.Metagame().PvPEngine->PvPLeaderboard()) players[std::string(player->PlayerId)] = player;
    for (auto& [id, player] : players) AddItem(*rows, id, -player->Trophies);
    return true;
}

void TournamentLeaderboardList::Show(const std::string& id, SeasonRankRow& row, int32_t index) {
    auto& entry = *players.At(id);
    auto& own = hub->Game.Player();
    bool isOwn = own.Id().StringValue() == id;
    row.ShowRank(index + 1, isOwn, index < 3);
    row.PlayerName->SetText(ShownName(entry.Name.Get(), isOwn ? own.BetaPlayer() : bool(entry.BetaPlayer)));
    row.PlayerGuild->SetText(AsPlainText(std::string(entry.GuildName)));
    row.PlayerLevel->SetText(entry.Rank);
    row.Portrait->Sprite = entry.Heroes.empty() ? "" : Format("{0}_Portrait", PortraitOf(hub->Game.Metagame(), HeroDataId(entry.Heroes[0]->DataId.Get())));
    row.Trophies->SetText(entry.Trophies);
    // The league may be null; icon and tier are then left blank.
    auto* league = hub->Game.Metagame().PvPEngine->GetPvPLeagueData(entry.Trophies);
    row.LeagueIcon->Sprite = league ? league->LeagueIcon : "";
    row.LeagueTier->SetText(league ? Str::ToRomanNumeral(league->Tier) : "");
    if (allowPlayerInfo) OnTap(*row.Touch, [this, id] { hub->MetaClient->PlayerInfo->OpenPlayerInfo(PlayerId(id)); });
}

// --- leagues ---

TournamentRewardsList::TournamentRewardsList()
    : rows(std::make_unique<TemplateRows<League, LeagueRow>>(*this, [this](auto& league, auto& row, int32_t) { Show(league, row); })) {}
TournamentRewardsList::~TournamentRewardsList() = default;

void TournamentRewardsList::Init() {
    hub = ClientHandler::Of(World());
    Refresh();
}

bool TournamentRewardsList::Populate() {
    if (!hub) return false;
    // Items are pointers into the config's leagues, so the config must stay in place as long as
    // the rows use them. The league with the highest UnlockTrophies comes first.
    for (auto& [id, league] : hub->Game.Configs().pvpLeagues) AddItem(*rows, &league, -league.UnlockTrophies);
    return true;
}

void TournamentRewardsList::Show(const League& league, LeagueRow& row) {
    row.LeagueName->SetText(league->Name());
    row.LeagueTrophyCount->SetText(league->Trophies);
    row.LeagueIcon->Sprite = league->LeagueIcon;
    // Leagues are compared by address, so this relies on GetCurrentPvPLeague returning the entry
    // of the same config and not a copy.
    row.PlayerBG->SetActive(league == hub->Game.Metagame().PvPEngine->GetCurrentPvPLeague());
}

}
