/*
 * Draws the card of one player, one's own or another's, out of the public info that FriendEngine
 * holds. OpenPlayerInfo keeps the id in shown, draws what is known or a placeholder, and goes to
 * the screen. When a placeholder was drawn, isPending stays set until RefreshPendingPlayerInfo
 * finds the fetched info and draws again. Both ways lead through Show, which hands each section to
 * its own method; these and the tap handlers read shown, so it must be set before anything is
 * drawn.
 */
#include "client/screens/menu/player_info.h"

#include "client/screens/guild/guild_info.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/screen_handler.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/clipboard.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_stars.h"
#include "client/visuals/icons.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "core/plain_text.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/pvp_data.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "protocol/messages.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Guild is linked twice: as an Object to switch the section on and off, and as a Button to take
// the tap that opens the guild.
struct PlayerInfo::Parts : ViewOf<PlayerInfo::Parts> {
    static inline const Strings Of{"Screens/PlayerInfo"};
    Link<Button> Background{*this, "ScreenBackground"}, CloseButton{*this, "CloseButton"}, CopyId{*this, "CopyId"};
    Link<Text> Rank{*this, "Rank"}, Name{*this, "Content/Name"}, LastOnline{*this, "LastOnline"}, Id{*this, "Id"},
        Trophies{*this, "TrophyCount"}, FortLevel{*this, "FortLevel"}, Donations{*this, "GuildDonations"}, GuildName{*this, "GuildName"},
        CurrentExperience{*this, "CurrentExperience"}, Required{*this, "ExperienceRequired"};
    Link<Object> Hero{*this, "Hero"}, Beta{*this, "BetaPlayerBadge"}, Experience{*this, "Experience"}, Card{*this, "Hero/Card"},
        Leader{*this, "LeaderSkill"}, Skill{*this, "Skill"}, Combo{*this, "ComboSkill"}, Guild{*this, "Guild"}, Buttons{*this, "Buttons"},
        Icons{*this, "Guild/Icons"};
    Link<ProgressBar> Meter{*this, "ExperienceMeter"};
    Link<Image> LeagueIcon{*this, "LeagueIcon"}, Figure{*this, "Hero/Figure"}, ElementImage{*this, "Hero/ElementImage"};
    Link<Text> HeroName{*this, "HeroName"}, FollowText{*this, "Follow/Text"};
    Link<Object> TrophyInfo{*this, "TrophyInfo"}, Fort{*this, "Fort"}, FollowCheckmark{*this, "FollowCheckmark"},
        FollowIcon{*this, "FollowIcon"}, Stars{*this, "Hero/Stars"}, DonationInfo{*this, "DonationInfo"};
    Link<Button> Follow{*this, "Follow"}, AddFriend{*this, "AddFriend"}, GuildButton{*this, "Guild"};
};

// These three handlers are set once for all players to come. CopyId reads shown at the time of the
// tap, so it copies the id of whoever is on the card by then.
PlayerInfo::PlayerInfo(MetaClient& client) : ClientBase(client, ScreenType::PlayerInfo), parts(Bound<Parts>()) {
    OnBack(*parts->CloseButton, 100, [this] { screens.DisableScreen(ScreenType::PlayerInfo); });
    OnTap(*parts->Background, [this] { screens.DisableScreen(ScreenType::PlayerInfo); });
    OnTap(*parts->CopyId, [this] { world.The<Clipboard>().SetText(shown.StringValue()); });
}
PlayerInfo::~PlayerInfo() = default;

void PlayerInfo::OpenPlayerInfo() { OpenPlayerInfo(player.Id()); }

// The id is stored first, since Show compares it with the player's own id and the section methods
// look up by it.
void PlayerInfo::OpenPlayerInfo(const PlayerId& id) {
    shown = id;
    auto info = metagame.FriendEngine->TryGetPlayerInfo(id.StringValue());
    // Remembers that the card shows a placeholder, so that RefreshPendingPlayerInfo knows there is
    // something to replace.
    isPending = !info;
    if (!info) {
        metagame.FriendEngine->FetchPlayerInfo(id.StringValue());
        // Stands in until the fetched info is there: a loading text as name and rank 1, all else
        // at its defaults. It goes through Show like real info, so each section method has to cope
        // with unset fields.
        info = std::make_shared<Pb::Game::PublicPlayerInfo>(
            Pb::Game::PublicPlayerInfo{.PlayerId = id.StringValue(), .Name = Localized("word.loading"), .Rank = 1});
    }
    Show(*info);
    screens.GoToScreen(ScreenType::PlayerInfo);
}

// Without isPending each call would redraw a card that is already complete. While the info is
// still not there the flag stays set and the next call looks again. The lookup goes by shown, so
// info that arrives for a player opened earlier is not drawn over the present one.
void PlayerInfo::RefreshPendingPlayerInfo() {
    auto info = isPending ? metagame.FriendEngine->TryGetPlayerInfo(shown.StringValue()) : nullptr;
    if (!info) return;
    isPending = false;
    Show(*info);
}

// The card is reused from player to player, so what does not apply is switched off here rather
// than left as it was. Last online is for others, the id's copy button for oneself.
void PlayerInfo::Show(const Pb::Game::PublicPlayerInfo& info) {
    bool isOwn = shown == player.Id();
    parts->Rank->SetText(info.Rank);
    parts->Name->SetText(ShownName(info.Name.Get(), info.BetaPlayer));
    parts->Beta->SetActive(info.BetaPlayer);
    parts->LastOnline->Owner().SetActive(!isOwn);
    parts->LastOnline->SetText(Format("{0}: {1}", Localized("friends.lastonline"), LastOnline(info.LastActive)));
    parts->CopyId->Owner().SetActive(isOwn);
    parts->Id->SetText(shown.StringValue());
    ShowExperience(isOwn);
    ShowArena(info);
    ShowGuild(info);
    ShowButtons(isOwn);
    ShowLeader(info);
}

std::string PlayerInfo::LastOnline(int64_t time) const {
    // 5 * 365 * 24 * 3600, leap days not counted.
    constexpr int64_t fiveYears = 157680000;                                // seconds
    // Clock and time are in milliseconds, ago is in seconds: 90000 ms of difference give 90. A
    // time ahead of the clock counts as just now instead of going negative.
    int64_t ago = std::max<int64_t>(0, game.Clock.Time() - time) / 1000;
    // An unset time of 0 lies decades back on a clock that counts from 1970, and so reads as
    // unknown. The limit also keeps the value well within int32_t for the cast.
    return ago > fiveYears ? Localized("word.unknown") : FormatToTime(metagame, int32_t(ago), false, false, Str::TimeFormat::Short);
}

// The numbers are those of the player at this device, whoever is on the card; that is why the
// section is switched off for others.
void PlayerInfo::ShowExperience(bool isOwn) {
    parts->Experience->SetActive(isOwn);
    int32_t required = player.CurrentPlayerProgressionData().ExperienceRequired;
    // With 500 required and 720 gathered it shows 500/500, a full meter and 0 still to go.
    int32_t experience = std::min(player.Experience(), required);           // beyond the last level it only adds up
    // The maximum is kept at 1 or more, so that a level that requires nothing gives a meter of 0
    // out of 1 and not a range of zero.
    parts->Meter->SetInstant(float(experience), float(std::max(required, 1)), 0);
    parts->CurrentExperience->SetText(Format("{0}/{1}", experience, required));
    parts->Required->SetText(required - experience);
}

void PlayerInfo::ShowArena(const Pb::Game::PublicPlayerInfo& info) {
    auto& rules = *metagame.PvPEngine;
    for (auto* part : {&*parts->TrophyInfo, &*parts->Fort}) part->SetActive(rules.PvPEnabled());
    // Trophies count only for the season they were won in. Someone with 1200 from another season
    // shows 0, and gets the league that belongs to 0.
    bool isOfSeason = rules.PvPSeasonId().StringValue() == std::string(info.PvpSeason);
    int32_t trophies = isOfSeason ? int32_t(info.PvpTrophies) : 0;
    ClientLog.Debug("season {0} player trophies {1} season {2}", rules.PvPSeasonId(), info.PvpTrophies, info.PvpSeason);
    auto* league = rules.GetPvPLeagueData(trophies);
    // GetPvPLeagueData may return null, then the plain trophy stands for the league.
    parts->LeagueIcon->Sprite = league ? league->LeagueIcon : "Trophy";
    parts->Trophies->SetText(trophies);
    // An unset fort level of 0 shows as 1.
    parts->FortLevel->SetText(std::max(int32_t(info.PvpFortLevel), 1));
}

void PlayerInfo::ShowGuild(const Pb::Game::PublicPlayerInfo& info) {
    auto id = std::string(info.GuildId);
    for (auto* part : {&*parts->Guild, &*parts->DonationInfo}) part->SetActive(!id.empty());
    parts->GuildName->SetText(AsPlainText(std::string(info.GuildName)));
    parts->Donations->SetText(metagame.FriendEngine->ClampedDonationCount(info));
    RefreshGuildIcons(*parts->Icons, info.GuildIcons);
    // The handler below keeps a copy of this and runs long after ShowGuild has returned, so id is
    // captured by value. One's own guild comes from one's own state, any other from the public
    // lookup.
    auto find = [this, id] {
        auto& guilds = *metagame.GuildEngine;
        return id == guilds.GetGuildId() ? guilds.GetGuildPublicState() : guilds.TryGetPublicGuildInfo(id);
    };
    if (!id.empty()) find();                                                // asks the server, so that it is there for a touch
    OnTap(*parts->GuildButton, [this, find] {
        // Looks again at the tap, since the answer may have come after the card was drawn. If it
        // has not, a notification says so and the card stays open.
        auto guild = find();
        if (!guild) {
            hub.NotificationHandler->Send(NotificationDataId("Guild.Info.NoPublicGuildState"));
            return;
        }
        screens.DisableScreen(ScreenType::PlayerInfo);
        meta.GuildInfo->OpenGuildInfoPanel(guild);
    });
}

// Called again after each successful tap, so that texts, checkmark and handlers match the new
// state.
void PlayerInfo::ShowButtons(bool isOwn) {
    auto& friends = *metagame.FriendEngine;
    bool isFollowing = player.IsFollowingPlayer(shown), mayInvite = !isOwn && friends.CanInviteFriends() && !friends.IsFriend(shown);
    parts->Buttons->SetActive(!isOwn);
    parts->FollowText->SetText(Localized(isFollowing ? "word.following.player" : "word.follow.player"));
    parts->FollowCheckmark->SetActive(isFollowing);
    parts->FollowIcon->SetActive(!isFollowing);
    // The handler keeps the state that was drawn, so a tap does the opposite of what the player
    // saw. If the engine refuses, nothing is redrawn.
    OnTap(*parts->Follow, [this, isFollowing] {
        bool hasChanged = isFollowing ? metagame.FriendEngine->TryUnfollowPlayer(shown) : metagame.FriendEngine->TryFollowPlayer(shown);
        if (hasChanged) ShowButtons(false);
    });
    parts->AddFriend->Owner().SetActive(mayInvite);
    OnTap(*parts->AddFriend, [this] {
        metagame.FriendEngine->InviteFriend(FriendId(shown.StringValue()));
        hub.MarkerManager->RefreshAllMarkers("Feed");
        ShowButtons(false);                                                 // nobody is asked twice
    });
}

// A leader that the config does not know switches the hero off and ends here, before data is used.
void PlayerInfo::ShowLeader(const Pb::Game::PublicPlayerInfo& info) {
    HeroDataId kind{std::string(info.LeaderHeroDataId)};
    auto* data = conf.heroes.Find(kind);
    parts->Hero->SetActive(data);
    if (!data) return;
    parts->Figure->Sprite = PortraitOf(metagame, kind) + "_Figure";
    ShowMember(*parts->Card, data->Elements);
    parts->ElementImage->Sprite = ElementIcon(data->Elements);
    RefreshStars(*parts->Stars, data->Stars, data->Stars);
    // The no-break space keeps the abbreviation and its number on one line.
    parts->HeroName->SetText(Format("{0}, {1}\u00a0{2}", data->Name(), Localized("abbreviation.level"), info.LeaderHeroLevel));
    OnTap(parts->Card->GetOrAdd<Button>(), [this, kind] { meta.HeroInfo->Explain(kind, *parts->Card, {}); });

    // Built only to learn which abilities such a hero has and at what levels; it is gone when the
    // method returns. Levels of 0 are raised to 1.
    auto hero = Hero::CreatePvPHero(conf, kind, info.LeaderHeroLevel, std::max(info.LeaderHeroAbilityLevel, 1), std::max(info.LeaderHeroComboAbilityLevel, 1));
    // Fills one skill row. The old icon is removed first, or icons would pile up each time the
    // card is drawn. An empty name gives the text for no skill.
    auto show = [this](Object& row, const std::string& icon, int32_t number, const std::string& name, const std::string& description) {
        DespawnChildren(*row.Search("Icon"));
        if (!icon.empty()) InstantiateSkillIcon(icon, *row.Search("Icon"), false, number);
        row.Search("Name")->GetOrAdd<Text>().SetText(name.empty() ? Localized("heroinfo.noskill.name") : name);
        row.Search("Description")->GetOrAdd<Text>().SetText(description);
    };
    auto level = [this](int32_t value) { return Format("{0} {1}", Localized("abbreviation.level"), value); };
    auto* leader = conf.skills.Find(data->LeaderSkill);
    if (leader) show(*parts->Leader, leader->IconId, leader->IconNumber, leader->Name(), leader->Description());
    else show(*parts->Leader, "", 0, "", Localized("heroinfo.noleaderskill.description"));
    // The config has an ability called None. A hero whose ability is that one is shown like a hero
    // without any, and its icon also serves the combo row when no combo is found. Should the entry
    // be absent, none is null and the checks still hold.
    auto *none = conf.abilities.Find(AbilityDataId("None")), *ability = conf.abilities.Find(hero.AbilityId());
    if (ability && ability != none) show(*parts->Skill, ability->IconId, ability->IconNumber, ability->Name(), level(hero.AbilityLevel()));
    else show(*parts->Skill, "", 0, "", Localized("heroinfo.noskill.description"));
    auto* combo = conf.abilities.Find(hero.GetComboAbilityId());
    if (combo) show(*parts->Combo, combo->IconId, combo->IconNumber, combo->Name(), level(hero.ComboAbilityLevel()));
    else show(*parts->Combo, none ? none->IconId : "", none ? none->IconNumber : 0, "", Localized("heroinfo.nocomboskill.description"));
}

}
