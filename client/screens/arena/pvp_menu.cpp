/*
 * Runs the arena page of the main menu and the panel shown before a raid. ShowPage looks for
 * defences fought since a saved time, moves that time to now, and redraws the locks, the trait
 * boost and the defending party. If there were such defences, a routine moves the league bar by
 * their trophies; otherwise the bar is simply set. The moving flag keeps other refreshes off the
 * bar while that routine runs. Season and win streak times have their own refresh, RefreshTimers.
 */
#include "client/screens/arena/pvp_menu.h"

#include "client/screens/arena/battle_log.h"
#include "client/screens/arena/fort.h"
#include "client/screens/arena/league_bar.h"
#include "client/screens/arena/pvp_opponents.h"
#include "client/screens/arena/pvp_season.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/holds.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/plain_text.h"
#include "engine/config/pvp_data.h"
#include "engine/foundation/clock.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

constexpr Vec2 Beside{0, 25};                                               // where an explanation stands, from its button

struct PvPMenu::Parts : ViewOf<PvPMenu::Parts> {
    static inline const Strings Of{"Pages/PvPMenu"};
    Link<Button> Season{*this, "PvPSeasonInfoButton"}, BattleLog{*this, "BattleLogButton"}, WinStreak{*this, "WinStreakButton"}, Fort{*this, "Fort"},
        FortArea{*this, "FortArea"}, Raid{*this, "RaidButton"}, Ranks{*this, "LeaderboardsButton"};
    Link<Object> SeasonArea{*this, "PvPSeasonInfoArea"}, Title{*this, "PvPTitle"}, WinStreakEffect{*this, "WinStreakEffect"}, Slots{*this, "FortPartySlots"};
    Link<Text> SeasonName{*this, "PvPSeasonName"}, SeasonEnd{*this, "PvPSeasonEndTime"}, WinStreakCount{*this, "WinStreakCount"},
        WinStreakTimer{*this, "WinStreakTimer"}, Power{*this, "FortPartyPower"}, TraitText{*this, "PvPTraitBoostArea/Text"};
    Link<InfoButton> TraitBoost{*this, "PvPTraitBoostArea"};
    Link<Image> TraitIcon{*this, "TraitIcon"};
    LeagueBar League;
};

// What is known of the chosen rival, beside the player's own figures. It sits inside the
// Reinforcements screen, not on the arena page, so it is bound separately.
struct PvPMenu::Preparation : ViewOf<PvPMenu::Preparation> {
    static inline const Strings Of{"Pages/PvPPreparation"};
    Link<Text> Name{*this, "OpponentName"}, Guild{*this, "OpponentGuild"}, Rank{*this, "OpponentRank"}, Power{*this, "OpponentPartyPower"},
        Size{*this, "OpponentPartySize"}, Fort{*this, "OpponentFortRank"}, Trophies{*this, "OpponentTrophies"}, OwnTrophies{*this, "PlayerTrophies"},
        WinTrophies{*this, "WinTrophies"}, LostTrophies{*this, "LostTrophies"},
        OwnPoints{*this, "PlayerPvPPoints"}, WinPoints{*this, "WinPvPPoints"}, BonusPoints{*this, "PvPBonusPoints"};
    Link<Object> SeasonPoints{*this, "WinStreakSeasonPoints"}, Slots{*this, "OpponentPartySlots"};
};

PvPMenu::PvPMenu(MetaClient& client)
    : ClientBase(client, ScreenType::MainMenuNavigation), parts(std::make_unique<Parts>()), preparation(std::make_unique<Preparation>()),
      defence(meta), opponent(meta) {
    // The page is a part of the main menu screen, so the views are bound by hand to the object
    // found here. The league bar is a view of its own and needs its own Bind to the same page.
    auto& page = *screen->Owner().Search("Content/PVP");
    parts->Bind(page);
    parts->League.Bind(page);
    preparation->Bind(*screens.Screen(ScreenType::Reinforcements).Owner().Search("PvP"));
    OnTap(*parts->Raid, [this] {
        // A locked button explains itself and stops here, before the sound, the tutorial step and
        // the opponents menu.
        if (ExplainLock(parts->Raid->Owner())) return;
        world.The<Audio>().Play("UITap");
        meta.TutorialClient->NextSlideOnAction("GoToRaid");
        meta.PvPOpponents->OpenOpponentsMenu();
        meta.SetActivityUI("pvp_raid");
    }, "");
    OnTap(*parts->WinStreak, [this] {
        if (!ExplainLock(parts->WinStreak->Owner())) hub.InfoClient->InstantiateInfo(InfoDataId("PvP.WinStreak"), parts->WinStreak->Owner(), {}, Beside);
    });
    OnTap(*parts->Fort, [this] {
        if (ExplainLock(parts->Fort->Owner())) return;
        world.The<Audio>().Play("UITap");
        OpenFort();
    }, "");
    // Needs no lock check, because ShowLocks hides this area until PvP is unlocked.
    OnTap(*parts->FortArea, [this] { OpenFort(); });
    OnTap(*parts->BattleLog, [this] { meta.BattleLog->OpenBattleLog(); });
    OnTap(*parts->Season, [this] { meta.PvPSeason->OpenPvPSeason(0); });
    OnTap(*parts->Ranks, [this] { screens.GoToScreen(ScreenType::Leaderboard); });
    hub.MarkerManager->Add("BattleLog", [this] { return CountNewDefences(); });
    hub.MarkerManager->Add("PVP", [this] { return CountNewDefences() + CountSeasonRewards(); });
    meta.HeroesChanged.Add(*this, [this] { RefreshPlayer(); });
}
PvPMenu::~PvPMenu() = default;

void PvPMenu::OpenFort() {
    meta.Fort->OpenFortScreen();
    meta.SetActivityUI("pvp_fort");
}

// True means the button is locked and the explanation is already on its way, so the caller must
// stop. There are two reasons: the player's rank is too low, or PvP is not enabled at all.
bool PvPMenu::ExplainLock(Object& button) {
    auto& pvp = *metagame.PvPEngine;
    if (pvp.PvPUnlocked()) return false;
    if (pvp.PvPEnabled()) hub.InfoClient->InstantiateInfo(InfoDataId("PvP.Unlock"), button, {pvp.PvPUnlockRank()}, Beside);
    else hub.InfoClient->InstantiateInfo(InfoDataId("PvP.ComingSoon"), button, {}, Beside);
    return true;
}

// --- badges ---

int32_t PvPMenu::CountNewDefences() const {
    auto& pvp = *metagame.PvPEngine;
    if (!pvp.PvPUnlocked() || !pvp.PvPBattleHistoryValid()) return 0;
    // A last view of 0 or less means the log was never opened, so each defence counts. With a last
    // view at 1000, a raid that ended at 1000 is old and one that ended at 1001 is new.
    auto isNew = [seen = player.PvPHistoryLastViewed()](auto& raid) { return seen <= 0 || seen < TimeOf(raid->EndTime); };
    return int32_t(std::ranges::count_if(pvp.PvPBattleDefences(), isNew));
}

// Adds 1 or 0 to the badge: whether there are rewards, not how many.
int32_t PvPMenu::CountSeasonRewards() const { return metagame.PvPEngine->PvPUnlocked() && meta.PvPSeason->HasRewards(); }

// --- what the page shows ---

void PvPMenu::ShowPage() {
    // Must run before the mark is moved: it picks the defences that ended after the mark, and with
    // the two lines swapped they would all count as applied and the bar would never move for them.
    RefreshMainMenuLeaderboards(true);
    MarkPvPHistoryApplied();
    RefreshPlayer();
}

void PvPMenu::RefreshPlayer() {
    ShowLocks();
    ShowTraitBoost();
    auto& pvp = *metagame.PvPEngine;
    // Without a defence the slots and the power keep what they showed, but locks and boost above
    // are already up to date.
    if (!pvp.HasPvpParty()) return;
    meta.Fort->ShowDefence(defence, *parts->Slots, false);
    parts->Power->SetText(pvp.PvPGetPartyPower());
}

void PvPMenu::ShowLocks() {
    auto& pvp = *metagame.PvPEngine;
    bool isOpen = pvp.PvPUnlocked();
    // What the locks say: the rank to reach when PvP is enabled, otherwise that it is coming soon.
    auto until = pvp.PvPEnabled() ? Format("{0} {1}", Str::ToTitleCase(Localized("word.rank")), pvp.PvPUnlockRank()) : Localized("word.comingsoon");
    // These two stay visible under a lock so that a tap can explain it; the parts in the loop
    // below are hidden altogether until PvP is unlocked.
    for (auto* button : {&parts->Fort, &parts->Raid}) {
        auto& lock = *(*button)->Owner().Search("Locked");
        lock.SetActive(!isOpen);
        lock.Search("Text")->GetOrAdd<Text>().SetText(until);
    }
    for (auto* part : {&parts->FortArea->Owner(), &*parts->Title, &*parts->SeasonArea, &parts->BattleLog->Owner(), &parts->WinStreak->Owner()})
        part->SetActive(isOpen);
}

void PvPMenu::ShowTraitBoost() {
    auto& pvp = *metagame.PvPEngine;
    auto* season = pvp.GetCurrentPvPSeasonData();
    // The boost is shown only with PvP unlocked and a current season that boosts at least one
    // trait. Past this check the season pointer can be used.
    bool isShown = pvp.PvPUnlocked() && season && season->BoostedTraits != Traits();
    parts->TraitBoost->Owner().SetActive(isShown);
    if (!isShown) return;
    // Only the first boosted trait is shown, and its name builds both the icon's id and the text
    // key.
    auto trait = NameOf(First(season->BoostedTraits));
    parts->TraitIcon->Sprite = Format("{0}TraitIcon", trait);
    parts->TraitText->SetText(Format("+{0}%", season->BoostPercentage));
    parts->TraitBoost->InfoId = InfoDataId("PvP.TraitBoost");
    parts->TraitBoost->DescriptionVariables = {Localized(Format("trait.{0}.name", trait)), season->BoostPercentage};
}

void PvPMenu::RefreshTimers() {
    // Nothing here is visible from another screen, so the work is left out.
    if (screens.CurrentScreen() != ScreenType::MainMenuNavigation) return;
    auto* season = metagame.PvPEngine->GetCurrentPvPSeasonData();
    parts->SeasonName->SetText(season ? season->Name() : "");
    parts->SeasonEnd->SetText(meta.PvPSeason->TimeLeft(Str::TimeFormat::TwoSignificant));
    ShowWinStreak();
}

void PvPMenu::ShowWinStreak() {
    auto& pvp = *metagame.PvPEngine;
    int32_t streak = pvp.PvPWinStreak();
    parts->WinStreakTimer->Owner().Parent()->SetActive(streak > 0 && pvp.PvPUnlocked());
    parts->WinStreakTimer->SetText(
        streak < 1 ? "" : FormatToTime(metagame, int32_t(pvp.SecondsUntilPvPWinStreakEnd()), true, false, Str::TimeFormat::TwoSignificant));
    parts->WinStreakEffect->SetActive(streak > 0);
    parts->WinStreakCount->SetText(Format("{0}/{1}", streak, PvPEngine::PvPMaxWinStreak));
    // The grey look is touched only when the streak differs from the one last shown, while the
    // texts are written at each refresh.
    if (streak != shownStreak) parts->WinStreak->Owner().GetOrAdd<VisibilityGroup>().Gray = streak < 1;
    shownStreak = streak;
}

// --- the league ---

static const char* const AppliedMark = "pvp_history_last_applied";

// Keeps the game clock's time as text in the local strings; NewDefences reads it back as a number,
// with 0 when nothing was saved.
void PvPMenu::MarkPvPHistoryApplied() { meta.SaveLocalString(AppliedMark, Format("{0}", game.Clock.Time())); }

std::vector<std::shared_ptr<Pb::Game::PvPHistory>> PvPMenu::NewDefences() const {
    auto& pvp = *metagame.PvPEngine;
    int64_t applied = Str::ToLong(meta.LoadLocalString(AppliedMark, "0"));
    // Without a saved time nothing counts as new, so a first visit does not play the whole history
    // as one change.
    if (!pvp.PvPUnlocked() || !pvp.PvPBattleHistoryValid() || applied <= 0) return {};
    auto season = pvp.PvPSeasonId();
    auto defences = pvp.PvPBattleDefences();
    // Raids from another season are dropped too, since their trophies do not belong to the count
    // this bar shows.
    std::erase_if(defences, [&](auto& raid) { return TimeOf(raid->EndTime) <= applied || raid->SeasonId != season.StringValue(); });
    return defences;
}

void PvPMenu::RefreshMainMenuLeaderboards(bool canAnimate) {
    // The running routine owns the bar; setting it now would break into the move.
    if (moving) return;
    // With canAnimate false this is an empty list of the same type, so the bar is set directly.
    // The routine's closing call relies on that to not start another move.
    auto defences = canAnimate ? NewDefences() : decltype(NewDefences())();
    if (!defences.empty()) {
        int32_t change = 0;
        // Gains and losses cancel out: +12 and -30 move the bar once, by -18.
        for (auto& raid : defences) change += raid->DefenderTrophyChange;
        return Start("UpdateMainMenuLeagueProgressBarRoutine", MoveLeagueBar(change));
    }
    auto& pvp = *metagame.PvPEngine;
    if (auto* league = pvp.GetCurrentPvPLeague()) parts->League.Show(*league, pvp.PvPTrophies());
}

Routine PvPMenu::MoveLeagueBar(int32_t change) {
    auto& pvp = *metagame.PvPEngine;
    {
        // Holds moving up until the end of this block. The inner block is needed because the
        // RefreshMainMenuLeaderboards call after it returns at once while moving is still set.
        Raised untilItStops(moving);
        // The player's count already includes the change, so the old one is found backwards: 500
        // now after -18 means 518 before.
        int32_t before = pvp.PvPTrophies() - change;
        // The bar stands at the old count until the arena page is in view, so the move is not
        // spent behind another page.
        if (auto* league = pvp.GetPvPLeagueData(before)) parts->League.Show(*league, before);
        while (!meta.Navigation->Shows(MainMenuPage::Arena)) co_yield Nothing;
        int32_t now = pvp.PvPTrophies();                                    // more may have come while nobody looked
        bool skip = false;
        // Chosen by the counts as they are now, not by the sign of change. Equal counts go to
        // Lose, which fills to where the bar already stands.
        if (now > before) co_await parts->League.Win(meta, before, now, skip, false);
        else co_await parts->League.Lose(meta, before, now, skip);
    }
    RefreshMainMenuLeaderboards(false);
    meta.PvPSeason->QueueResults();                                         // which have waited for the bar
}

// --- before a raid ---

bool PvPMenu::RefreshPvPBattlePreparation() {
    auto& pvp = *metagame.PvPEngine;
    auto rival = pvp.GetSelectedPvPOpponentInfo();
    // With no rival selected the panel is left as it is, and the false tells the caller so.
    if (!rival) return false;
    auto& view = *preparation;
    auto number = [](auto& text, const auto& value, const char* format = "{0}") { text->SetText(Format(format, value)); };
    view.Name->SetText(ShownName(rival->Name.Get(), rival->BetaPlayer));
    view.Guild->SetText(AsPlainText(std::string(rival->GuildName)));
    number(view.Rank, rival->Rank);
    number(view.Power, pvp.PvPGetOpponentPartyPower());
    number(view.Size, pvp.PvPGetOpponentPartySize());
    view.Fort->SetText(Format("{0} {1}", Localized("abbreviation.level"), pvp.PvPGetOpponentFortLevel()));
    number(view.Trophies, rival->Trophies);
    number(view.OwnTrophies, pvp.PvPTrophies());
    number(view.WinTrophies, pvp.CalculatePvPMatchmakingScoreChange(pvp.PvPTrophies(), rival->Trophies, true), "+{0}");
    int32_t change = pvp.CalculatePvPMatchmakingScoreChange(pvp.PvPTrophies(), rival->Trophies, false);
    // The change for a defeat comes as a negative number and is shown without its sign, at most
    // what the player has: -20 with 12 trophies shows 12.
    number(view.LostTrophies, std::min(-change, pvp.PvPTrophies()));
    number(view.OwnPoints, player.PvpPoints());
    number(view.WinPoints, meta.PvPOpponents->PointsFor(*rival), "+{0}");
    number(view.BonusPoints, pvp.GetCurrentPvPLeague()->BonusPvpPoints, "+{0}");
    view.SeasonPoints->SetActive(false);

    auto cards = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    // One answer serves both callbacks, so the rival's cards carry no leader or member marks.
    cards->IsPartyLeader = cards->IsPartyMember = [](auto&) { return false; };
    cards->OnClick = [this](auto& id, auto&) { meta.HeroInfo->OpenHeroInfo(AsHero(id)); };
    opponent.Show(*view.Slots, pvp.PvPGetOpponentParty().Heroes(), cards);
    // The children of Slots are matched to the cards by position, so their order in the view must
    // follow the party's. Places without a hero are hidden.
    for (size_t i = 0; i < view.Slots->ChildCount(); i++) view.Slots->Child(i).SetActive(!opponent.IsEmpty(int32_t(i)));
    return true;
}

}
