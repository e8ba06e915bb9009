/*
 * Lets the player choose whom to fight in the arena, and ask for other rivals for gold or gems.
 * The state is shown, the player ids in the list, and previewed, the id picked or an empty string.
 * Rivals are held by id and looked up again in the PvPEngine when needed, as their places in its
 * list may change. RefreshOpponentsMenu rebuilds the page and drops the choice, while FollowSeason
 * does so just when the ids differ. SelectOpponent makes the last checks and goes on to the
 * reinforcements.
 */
#include "client/screens/arena/pvp_opponents.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/dungeon_entry.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/rows.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "core/plain_text.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/hero_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Gives both the ticket price in the preview and the dungeon for which reinforcements are chosen,
// so the two must stay the same.
static const DungeonId Arena("arena01");

// Show fills a row for one id; afterwards PreviewOpponent touches nothing but its "Selected" flag.
struct PvPOpponents::Row : ViewOf<PvPOpponents::Row> {
    static inline const Strings Of{"OpponentLayout"};
    Link<Text> Name{*this, "PlayerName"}, Guild{*this, "GuildName"}, Rank{*this, "Rank"}, Trophies{*this, "Trophies"}, Fort{*this, "FortRank"},
        Power{*this, "PartyPower"};
    Link<Object> Party{*this, "PartySlots"};
    Link<Animator> Clips{*this, ""};
    Link<Button> Touch{*this, ""};
};

// Opponents keys its rows by player id, which is what PreviewOpponent compares with previewed.
struct PvPOpponents::Parts : ViewOf<PvPOpponents::Parts> {
    static inline const Strings Of{"Screens/PvpOpponents"};
    Link<Button> ScreenBackground{*this, "ScreenBackground"}, Refresh{*this, "RefreshButton"}, Fight{*this, "GoButton"}, PopupGround{*this, "RefreshPopupBg"},
        GoldRefresh{*this, "NormalRefreshButton"}, GemRefresh{*this, "GemRefreshButton"};
    Link<Object> Refreshing{*this, "RefreshingOpponents"}, Info{*this, "OpponentInfo"}, Hint{*this, "SelectOpponentHint"}, Enemies{*this, "EnemiesList"},
        GoldIcon{*this, "NormalRefreshButton/Icon"}, Bonuses{*this, "Bonuses"}, Health{*this, "CurrentBonus1"},
        Attack{*this, "CurrentBonus2"}, NoBonus{*this, "NoBonus"};
    Link<Text> GoldCost{*this, "NormalRefreshButton/Text"}, GemCost{*this, "GemRefreshCost"}, GemDescription{*this, "GemRefreshDescription"},
        TrophyReward{*this, "TrophyReward"}, PointReward{*this, "PvPPointReward"}, ActiveText{*this, "ActiveText"}, Timer{*this, "Timer"},
        HealthText{*this, "CurrentBonus1/Text"}, AttackText{*this, "CurrentBonus2/Text"}, Tickets{*this, "TicketCost"};
    Link<Panel> Popup{*this, "RefreshPopup"};
    Link<ProgressBar> Streak{*this, "ProgressBar"};
    Link<UScrollList> List{*this, "OpponentList"};
    Rows<std::string, Row> Opponents;
};

PvPOpponents::PvPOpponents(MetaClient& client) : ClientBase(client, ScreenType::PvpOpponents), parts(Bound<Parts>()) {
    OnBack(*parts->ScreenBackground, 100, [this] {
        screens.DisableWindow();
        meta.SetActivityUI("pvp_hub");
    });
    OnTap(*parts->Fight, [this] { SelectOpponent(previewed, false); });
    // With no rivals at all there is nothing to give up, so the request goes out at once with
    // useGems true; otherwise the popup offers both ways first.
    OnTap(*parts->Refresh, [this] {
        if (metagame.PvPEngine->PvPOpponents().empty()) TryRefreshOpponents(true);
        else OpenOpponentsRefreshPopup();
    });
    OnBack(*parts->PopupGround, 110, [this] { parts->Popup->Hide(); });
    // The price is asked for again at the tap instead of being taken from the popup's text. Having
    // exactly the price is enough; with less, the popup stays open and a notification names both
    // amounts.
    OnTap(*parts->GoldRefresh, [this] {
        if (!parts->Popup->IsShown()) return;                               // it is closing: paid already
        int32_t price = metagame.PvPEngine->GetPvPRefreshOpponentsCost(false);
        if (player.Gold() >= price) TryRefreshOpponents(false);
        else hub.NotificationHandler->Send(NotificationDataId("NotEnoughGold"), {.Variables = {price, player.Gold()}});
    });
    OnTap(*parts->GemRefresh, [this] {
        if (parts->Popup->IsShown()) TryRefreshOpponents(true);
    });
    screen->Enabled.Add(*this, [this] { FollowSeason(); });                 // also for who turns back before a fight
}
PvPOpponents::~PvPOpponents() = default;

// The refresh is called here as well, because FollowSeason keeps the earlier choice when the ids
// are the same, and a newly opened page must start without one.
void PvPOpponents::OpenOpponentsMenu() {
    if (!metagame.PvPEngine->CanStartPvPBattle()) return;                   // the rules say why
    screens.GoToScreen(ScreenType::PvpOpponents);
    RefreshOpponentsMenu();
}

// --- whom ---

void PvPOpponents::RefreshOpponentsMenu() {
    auto& pvp = *metagame.PvPEngine;
    // Comes before the rows are filled: Show marks a row as selected by comparing its id with
    // previewed, so an old choice would light up again.
    PreviewOpponent("");
    parts->Streak->SetInstant(float(pvp.PvPWinStreak()), float(PvPEngine::PvPMaxWinStreak), 0);
    RefreshTimers();
    shown = OpenOpponents();
    parts->Refreshing->SetActive(!pvp.PvPOpponentsValid());
    // Three cases: rivals still on their way give no text, a valid list with nobody left says that
    // all are beaten, and otherwise the player is asked to choose.
    parts->Hint->GetOrAdd<Text>().SetText(!pvp.PvPOpponentsValid() ? "" : Localized(shown.empty() ? "opponents.allbeaten" : "opponents.choose"));
    parts->Opponents.Fill(*parts->List, shown, [this](auto& opponent, Row& row) { Show(opponent, row); });
}

// The ids are compared in order, so a beaten rival, a new one or a changed order rebuilds the list
// and clears the choice. With equal ids the choice stays and just its preview is worked out again.
void PvPOpponents::FollowSeason() {
    if (!screen->IsActive()) return;
    if (shown != OpenOpponents()) RefreshOpponentsMenu();
    else PreviewOpponent(previewed);                                        // it may bring more than before, or less
}

// The limit counts places in the engine's list, not open rivals. Of four rivals with the second
// already attacked, the first and third are returned; the fourth is not looked at. A list that
// isn't valid gives none.
std::vector<std::string> PvPOpponents::OpenOpponents() const {
    constexpr size_t most = 3;
    auto& pvp = *metagame.PvPEngine;
    std::vector<std::string> open;
    for (size_t i = 0; i < std::min(most, pvp.PvPOpponents().size()) && pvp.PvPOpponentsValid(); i++)
        if (auto& opponent = *pvp.PvPOpponents()[i]; opponent.Player && !opponent.Attacked) open.push_back(opponent.Player->PlayerId);
    return open;
}

void PvPOpponents::Show(const std::string& id, Row& row) {
    auto& pvp = *metagame.PvPEngine;
    int32_t index = pvp.FindPvPOpponent(id);
    auto opponent = pvp.GetPvPOpponentInfo(index);
    if (!opponent) return;                                                  // others have come while the rows were made
    row.Name->SetText(ShownName(opponent->Name.Get(), opponent->BetaPlayer));
    row.Guild->SetText(AsPlainText(std::string(opponent->GuildName)));
    row.Rank->SetText(opponent->Rank);
    row.Trophies->SetText(opponent->Trophies);
    row.Fort->SetText(Format("{0} {1}", Localized("abbreviation.level"), opponent->FortLevel));
    auto party = pvp.PvPGetOpponentParty(index).Heroes();
    row.Power->SetText(metagame.HeroEngine->GetPartyPower(party, false));
    // Goes by the slots of the layout: slots beyond the party, or whose hero isn't found, get an
    // empty HeroDataId, so a reused row doesn't keep an old face.
    for (size_t i = 0; i < row.Party->ChildCount(); i++) {
        auto* hero = i < party.size() ? metagame.HeroEngine->TryGetHero(party[i]) : nullptr;
        hub.HeroHandler->ShowFace(*row.Party->Child(i).Search("HeroCard"), hero ? hero->HeroDataId : HeroDataId());
    }
    // The id is captured, not the index. If the rival has gone by the time of the tap,
    // PreviewOpponent finds nobody and clears the choice.
    OnTap(*row.Touch, [this, id] { PreviewOpponent(id); });
    row.Clips->SetBool("Selected", id == previewed);
}

// Adds up the points for the stars of each hero, as if all were beaten. Heroes that the config
// doesn't know add nothing, just as PvPResult passes over them when it counts the real points.
int32_t PvPOpponents::PointsFor(const Pb::Game::PvPPlayerInfo& opponent) const {
    int32_t points = 0;
    for (auto& hero : opponent.Heroes)
        if (auto* kind = conf.heroes.Find(HeroDataId(hero->DataId.Get()))) points += conf.GetPvpPointsForEnemyStars(kind->Stars);
    return points;
}

// The one place where previewed changes. An id that is no longer found is treated like an empty
// one: no row is marked, the hint replaces the details and the fight button is off.
void PvPOpponents::PreviewOpponent(const std::string& id) {
    auto& pvp = *metagame.PvPEngine;
    int32_t index = pvp.FindPvPOpponent(id);
    auto opponent = pvp.GetPvPOpponentInfo(index);
    // FollowSeason passes previewed itself as id, so this line can change id too. The lookup
    // therefore has to be done before it.
    previewed = opponent ? id : "";
    for (auto& [own, row] : parts->Opponents) row.Clips->SetBool("Selected", own == previewed);
    parts->Info->SetActive(opponent != nullptr);
    parts->Hint->SetActive(!opponent);
    parts->Fight->Interactable = opponent != nullptr;
    auto* dungeon = metagame.DungeonEngine->GetDungeon(Arena);
    parts->Tickets->SetText(dungeon ? metagame.DungeonEngine->PriceOf(*dungeon->Data).Entry : 0);
    // Done before the early return, so that the last rival's cards don't stay when nobody is
    // chosen.
    DespawnChildren(*parts->Enemies);
    if (!opponent) return;

    parts->TrophyReward->SetText(Format("+{0}", pvp.CalculatePvPMatchmakingScoreChange(pvp.PvPTrophies(), opponent->Trophies, true)));
    parts->PointReward->SetText(Format("+{0}", PointsFor(*opponent)));
    auto cards = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    cards->IsLevelActive = cards->IsPartyLeader = cards->IsPartyMember = [](auto&) { return false; };
    cards->OnClick = [this](auto& id, auto&) { meta.HeroInfo->OpenHeroInfo(AsHero(id)); };
    cards->Recommended = [this](auto& id) { return metagame.HeroEngine->GetHeroRecommendedStatus(AsHero(id), true); };
    for (auto& id : pvp.PvPGetOpponentParty(index)) {
        // Free places in the party and heroes that aren't found get no card, so fewer cards than
        // places can appear.
        auto* hero = id.IsEmpty() ? nullptr : metagame.HeroEngine->TryGetHero(id);
        if (!hero) continue;
        auto card = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
        card->ResetHeroLayoutSmall(id, hero->HeroDataId, true, cards);
        card->Owner().SetParent(*parts->Enemies);
    }
}

// Runs up to twice for one fight. If the check for free chest slots returns false, this call ends,
// and goOn can enter again with force set, which passes over that check but repeats the others.
void PvPOpponents::SelectOpponent(const std::string& id, bool force) {
    auto& pvp = *metagame.PvPEngine;
    if (!pvp.CanStartPvPBattle()) return;
    // Copies the id, because the fight button passes previewed by reference and the choice may
    // change before the player answers.
    auto goOn = [this, id] { SelectOpponent(id, true); };
    auto stay = [this] { screens.DisableWindow(); };
    if (!force && !meta.DungeonEntry->CheckTimerChestFreeSlots(NotificationDataId("ChestSlotsFullPvP"), goOn, stay)) return;
    // The rival is looked up and selected before windows close or screens change, so a refusal
    // leaves the player where they were.
    if (!pvp.TrySelectPvPOpponent(pvp.FindPvPOpponent(id))) return ClientLog.Debug("Already attacked opponent!");
    screens.DisableWindows();
    meta.Reinforcements->GoToReinforcements(Arena);
}

// --- others ---

void PvPOpponents::TryRefreshOpponents(bool useGems) {
    // Hiding comes first: both price buttons ask whether the popup is shown, so a second tap
    // doesn't send a second request.
    parts->Popup->Hide();
    metagame.PvPEngine->TryPvPRefreshOpponents(useGems);
}

// The prices are read at each opening. A gold price below 1 is shown as the word for free, without
// the coin icon, and the text about gems depends on whether there is a win streak.
void PvPOpponents::OpenOpponentsRefreshPopup() {
    auto& pvp = *metagame.PvPEngine;
    int32_t gold = pvp.GetPvPRefreshOpponentsCost(false);
    parts->GoldCost->SetText(gold < 1 ? Localized("button.free") : Format("{0}", gold));
    parts->GoldIcon->SetActive(gold > 0);
    parts->GemCost->SetText(pvp.GetPvPRefreshOpponentsCost(true));
    parts->GemDescription->SetText(Localized(pvp.PvPWinStreak() < 1 ? "opponents.refreshpopup.gemdescnostreak" : "opponents.refreshpopup.gemdesc"));
    parts->Popup->Show();
}

// --- wins in a row ---

void PvPOpponents::RefreshTimers() {
    // Keeps up to date what changes with time: whether a refresh is allowed, the streak's time
    // left and its bonuses. The streak bar isn't moved here but in RefreshOpponentsMenu.
    auto& pvp = *metagame.PvPEngine;
    int32_t streak = pvp.PvPWinStreak();
    parts->Refresh->Interactable = pvp.MayRefreshPvPOpponents();
    parts->ActiveText->SetText(Format("{0}:", Localized(streak < 1 ? "word.inactive" : "word.active")));
    // Hides the timer's parent, and with it all that stands around the time, when no streak runs.
    parts->Timer->Owner().Parent()->SetActive(streak > 0);
    parts->Timer->SetText(FormatToTime(metagame, int32_t(pvp.SecondsUntilPvPWinStreakEnd()), true, false, Str::TimeFormat::Full));
    RefreshWinStreakBonuses(streak);
}

void PvPOpponents::RefreshWinStreakBonuses(int32_t streak) {
    int32_t health = PvPEngine::PvPWinStreakHealthBonus(streak), attack = PvPEngine::PvPWinStreakAttackBonus(streak);
    parts->Health->SetActive(health > 0);
    parts->HealthText->SetText(Format("+{0}%", health));
    parts->Attack->SetActive(attack > 0);
    parts->AttackText->SetText(Format("+{0}%", attack));
    parts->NoBonus->SetActive(health == 0 && attack == 0);
    for (size_t i = 0; i < parts->Bonuses->ChildCount(); i++) {
        constexpr int32_t winsEach = 2;
        auto& icon = *parts->Bonuses->Child(i).Search("BonusIcon");
        // The first icon needs 2 wins, the second 4, the third 6. A streak of 3 therefore lights
        // the first alone.
        bool isReached = streak >= winsEach * int32_t(i + 1);
        icon.Search("Active")->SetActive(isReached);
        icon.Search("Disabled")->SetActive(!isReached);
    }
}

}
