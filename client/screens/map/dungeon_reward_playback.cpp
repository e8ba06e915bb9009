/*
 * Plays the result of a run stage by stage and then offers the ways on. Play chooses the stages by
 * the kind of dungeon: PvP has a path of its own, guild boss and maze add a stage after the
 * experience bar, and other runs first turn their cards and start the offer of an extra hero.
 * Stages read the shared SkipRewards flag to shorten themselves, while the offer runs as a
 * separate routine that may outlast the playback. ShowButtons ends it; from there Enter leads to
 * another run, and Exit to the exit screen with the chest flying into its slot.
 */
#include "client/screens/arena/pvp_result.h"
#include "client/screens/chests/chest_info.h"
#include "client/screens/guild/guild_boss_milestones.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/dungeon_entry.h"
#include "client/screens/map/dungeon_reward_view.h"
#include "client/screens/map/reward_leaderboards.h"
#include "client/screens/menu/chest_slots.h"
#include "client/screens/menu/main_menu.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/options/video_ad_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/holds.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification_handler.h"
#include "client/shell/power_manager.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_layout.h"
#include "core/log.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/quest_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/options/account_engine.h"
#include "engine/rules/options/video_ad_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Ends early when the player hurries.
static Routine WaitOrSkip(World& world, const bool& skip, float seconds) {
    // The flag is taken by reference so that a touch during the wait is noticed. If it is already
    // set, the routine ends without giving up a single frame.
    for (float time = 0; time < seconds && !skip; time += world.Time.Delta) co_yield Nothing;
}

Routine DungeonReward::Play() {
    auto awake = world.The<PowerManager>().SustainState(WakeState::Active);
    // A destructor does the resetting because a routine can be ended at a co_yield and then never
    // reaches its last line. If playing stayed true, RefreshSale would no longer touch the
    // buttons; if SkipRewards stayed set, the next result would start hurried.
    struct Playing {                                                        // also when the next result ends it
        DungeonReward& Owner;
        explicit Playing(DungeonReward& owner) : Owner(owner) { Owner.playing = true; }
        ~Playing() { Owner.playing = Owner.SkipRewards = false; }
    } untilItEnds(*this);
    while (WaitingForFriendInvite) co_yield Nothing;
    if (dungeon->IsPvPDungeon()) co_await PlayPvP();
    else {
        if (!dungeon->IsGuildBossDungeon && !dungeon->IsMazeDungeon) {
            co_await FlipCards();
            // Started and not awaited, unlike the other stages: the offer counts down beside the
            // experience bar and can still be open when the buttons appear.
            extraOffer = hub.Start("AdRewardRoutine", OfferExtraCard());
            co_yield WaitSeconds(1);                                        // time to look at them, whatever is touched
        }
        co_await FillExperience();
        if (dungeon->IsGuildBossDungeon) co_await PlayGuildBoss();
        auto* maze = dynamic_cast<const MazeDungeonFinishedEvent*>(result.get());
        if (maze) co_await PlayMaze(*maze);
    }
    hub.RefreshPlayerStats();
    ShowButtons();
}

Routine DungeonReward::FillExperience() {
    // Not a coroutine itself: it hands the routine to the caller, who has to await it. The rolling
    // number is added to the text's object if it isn't there yet.
    return ExperienceBarFill(result->DungeonRewards, &parts->ExperienceRequired->Owner().GetOrAdd<RollingNumber>(), &*parts->ExperienceMeter, &*parts->Rank);
}

Routine DungeonReward::PlayPvP() {
    auto battles = metagame.PvPEngine->PvPBattleAttacks();
    auto* pvp = dynamic_cast<const PvPDungeonFinishedEvent*>(result.get());
    // For an event of another type pvp is null and no battle matches, which leads to the same
    // fallback as a missing record.
    auto own = std::ranges::find_if(battles, [&](auto& battle) { return pvp && battle->BattleId == pvp->PvPBattleId; });
    if (own != battles.end()) {
        co_await meta.PvPResult->Play(result, *own);
        co_return;
    }
    parts->PvPContent01->SetActive(false);                                  // its record never came: what else there is
    parts->MainPage->SetActive(true);
    co_await FillExperience();
}

Routine DungeonReward::PlayGuildBoss() {
    meta.GuildBossMilestones->Show();
    world.The<Audio>().Play("UITransition", {.Variation = "Short"});
    co_await WaitOrSkip(world, SkipRewards, 0.3f);
    auto* boss = dynamic_cast<const GuildBossDungeonFinishedEvent*>(result.get());
    GuildBossEventDataId eventId;
    // Otherwise the id keeps its default value and FillBar is called with that.
    if (boss) eventId = boss->GuildBossEventId;
    parts->Hurry->Owner().SetActive(false);                                 // the prizes must be within reach
    co_await meta.GuildBossMilestones->FillBar(eventId);
}

Routine DungeonReward::PlayMaze(const MazeDungeonFinishedEvent& maze) {
    auto& audio = world.The<Audio>();
    // A lost maze shows only the dead party. These waits don't look at SkipRewards, so the stage
    // keeps its length: 1 second when lost, 1.5 when won, 2 with section rewards.
    if (!maze.Won) {
        co_yield WaitSeconds(0.5f);
        parts->PartyDead.Go();
        audio.Play("PvPEnemyKill", {.Delay = 0.25f});
        co_yield WaitSeconds(0.5f);
        co_return;
    }
    co_yield WaitSeconds(1);
    for (auto* gain : {&parts->LevelReward, &parts->PartReward}) {
        // The level reward comes with every won maze, the part reward only when the event says
        // that a section was rewarded.
        if (gain == &parts->PartReward && !maze.ReceivedSectionRewards) break;
        gain->Go();
        audio.Play("UIReward", {.Delay = 0.25f, .Variation = "Hero"});
        co_yield WaitSeconds(0.5f);
    }
}

// Level by level; the last one ends where the player stands now.
Routine DungeonReward::ExperienceBarFill(std::shared_ptr<const DungeonRewards> rewards, Ref<RollingNumber> needed, Ref<ProgressBar> bar, Ref<Text> rank) {
    // The player already stands at his new level, so the old one is counted back. At level 7 with
    // 2 gained, before is 5: the bar fills levels 5 and 6 to the top, then level 7 up to the
    // present experience.
    int32_t gained = rewards->LevelsGained, before = player.Level() - gained;
    // The loop also ends when one of the widgets is gone; the new level is told all the same.
    for (int32_t i = 0; i <= gained && needed && bar && rank; i++) {
        // Jumps to the last level, so that the values set at once below are the final ones. With 2
        // gained and a touch during level 0, the next pass runs with i = 2 instead of 1.
        if (SkipRewards) i = gained;
        int32_t required = player.GetPlayerLevelProgressionData(before + i).ExperienceRequired;
        // With 1300 experience and 1000 required the target is 1000, so the bar is full and the
        // number needed shows 0 instead of -300.
        int32_t target = i < gained ? required : std::min(player.Experience(), required);    // beyond the last level it only adds up
        if (i < gained) CheckLevels(*rewards, i);
        if (SkipRewards) {
            rank->SetText(player.Level());
            bar->SetInstant(float(target), float(required), 0);
            needed->Reset(required - target);
            break;
        }
        // The first level goes on from what the bar already shows. Later ones start from an empty
        // bar, which gets one frame of its own before the filling begins.
        if (i > 0) {
            rank->SetText(before + i);
            bar->SetInstant(0, 1, 0);
            needed->Reset(required);
            co_yield Nothing;
        }
        bar->SetFillAmount(float(target), float(required));
        needed->Roll(required - target, true);
        // A touch during the last level just ends the loop, as bar and number are already on their
        // way to their final values.
        co_await WaitOrSkip(world, SkipRewards, 0.51f);
    }
    TellNewLevel();
}

// A run can't have given more than all levels since need: then the data of the levels have changed meanwhile.
void DungeonReward::CheckLevels(const DungeonRewards& rewards, int32_t passed) const {
    // Only logs and changes nothing; passed serves the message alone. With 50 experience at level
    // 7, 2 levels gained and 100 required for each level, total becomes 50 + 300 = 350: a run that
    // gave 300 leaves 50 and passes, one that gave 400 leaves -50 and is reported.
    int32_t gained = rewards.LevelsGained, before = player.Level() - gained, total = player.Experience();
    std::string steps;
    for (int32_t i = gained; i >= 0; i--) {
        total += player.GetPlayerLevelProgressionData(before + i).ExperienceRequired;
        steps += Format(", j: {0}, t: {1}\n", i, total);
    }
    int32_t current = total - rewards.Experience;
    if (current >= 0) return;
    ClientLog.Debug("{0}", steps);
    ClientLog.Error("CurrentExp shouldn't be under 0! CurrentExp: {0}, gainedExp: {1}, currentLevel: {2}+{3}, levelsGained: {4}, PlayerExp: {5}", current,
                    rewards.Experience, before, passed, gained, player.Experience());
}

// Whatever is put into cards needs the children CardBack and CardFront, since both are used here
// without a check. That holds for the extra card too, which is turned along with the captured
// heroes.
static void Turn(Object& card) {
    SetTriggerWhenActive(card.GetOrAdd<Animator>(), "Flip");
    card.Search("CardBack")->SetActive(false);
    card.Search("CardFront")->SetActive(true);
}

Routine DungeonReward::FlipCards() {
    auto& audio = world.The<Audio>();
    bool isFirst = true;
    for (size_t i = 0; i < cards.size(); i++) {
        co_yield WaitSeconds(0.2f);
        // Checked after the wait, because a card may have gone in the meantime.
        if (!cards[i]) continue;
        // Tied to the first card that is really turned and not to index 0, so the sound still
        // comes when the first entry is empty.
        if (std::exchange(isFirst, false)) audio.Play("UIReward", {.Variation = "Hero"});
        Turn(*cards[i]);
        audio.Play("SummonCardFlip");
    }
}

// --- one more hero for a short film ---

static const std::string ExtraCardFilm = "Dungeon_Extra_Card";

void DungeonReward::AddExtraCard() {
    // An empty reference is how OfferExtraCard knows that there is no offer, so each early return
    // below has to leave it empty.
    extraCard = {};
    bool isOffered = result->AdBoostAvailable && conf.videoAds.Contains(ExtraCardFilm) && meta.VideoAdClient->MayPlay(ExtraCardFilm) &&
                     metagame.VideoAdEngine->VideoAdDungeonHero(dungeon->Id);
    auto potential = isOffered ? metagame.DungeonEngine->GetAllHeroDropsInDungeon(dungeon->Id) : std::vector<HeroDataId>();
    if (potential.empty()) return;
    extraCard = &world.The<Content>().Make("MultiRewardCard", *parts->Heroes);
    extraCard->Get<HeroFlipper>()->SetHeroes(potential);
    // Has to be the last entry, after all captured heroes: OfferExtraCard removes it with
    // pop_back. It also has to be there before FlipCards runs, or it would stay face down.
    cards.push_back(extraCard);
}

struct DungeonReward::ExtraOffer {                                          // shared: an answer that comes too late finds nobody
    // A tap leads from None to Playing, the film's answer from there to Granted or Refused.
    // Nothing leads back to None, so one offer starts at most one film.
    enum class Answer { None, Playing, Refused, Granted } State = Answer::None;
    HeroId Hero;
};

void DungeonReward::ShowExtraOffer(const std::shared_ptr<ExtraOffer>& offer) {
    using Answer = ExtraOffer::Answer;
    parts->PlaysLeft->SetText(Format("{0}/{1}", metagame.VideoAdEngine->VideoAdAvailableViews(ExtraCardFilm),
                                     conf.videoAds.At(ExtraCardFilm).ViewsPerCappingPeriod));
    parts->ExtraCardButton->Interactable = true;
    OnTap(*parts->ExtraCardButton, [this, offer] {
        if (offer->State != Answer::None) return;
        offer->State = Answer::Playing;
        parts->ExtraCardButton->Interactable = false;
        game.Callbacks.TrackFunnelDungeonExtraCardAd(Funnels::DungeonExtraCardAd::dung_extra_ad_launched);
        // The callback holds the shared offer and not this, so it can still write its answer after
        // the routine has ended. A null event or an empty hero counts as refused.
        meta.VideoAdClient->DungeonBoostPlayVideo(dungeon->Id, [offer](const VideoAdRewardedEvent* event) {
            offer->State = event && !event->BoostedDungeonReward.IsEmpty() ? Answer::Granted : Answer::Refused;
            if (event) offer->Hero = event->BoostedDungeonReward;
        });
    });
    game.Callbacks.TrackFunnelDungeonExtraCardAd(Funnels::DungeonExtraCardAd::dung_extra_ad_offered);
    parts->ExtraCard->SetActive(true);
    parts->Hurry->Owner().SetActive(false);                                 // its button must be within reach
    parts->ExtraCardArrow->Link = extraCard;
    parts->ExtraCardTime->Owner().SetActive(true);
    parts->ExtraCardTime->SetInstant(1, 1, 0);
}

Routine DungeonReward::OfferExtraCard() {
    using Answer = ExtraOffer::Answer;
    if (!extraCard) co_return;
    auto offer = std::make_shared<ExtraOffer>();
    ShowExtraOffer(offer);
    float seconds = float(conf.videoAds.At(ExtraCardFilm).TimerSeconds);
    co_yield WaitSeconds(0.5f);
    // The countdown stands still while a question or a window covers the offer. With 10 seconds of
    // which 4 have passed, a dialog left open for half a minute still leaves 6.
    auto isCovered = [this] { return hub.NotificationHandler->IsAsking() || screens.CurrentWindowScreen() != ScreenType::None; };
    // Exit hides ExtraCard, which ends the waiting here as well. A tap ends it too, but then the
    // loop below waits for the film.
    for (float time = 0; offer->State == Answer::None && time <= seconds && parts->ExtraCard->Active();) {
        // The maximum is kept at 1 or more, so a configured time of 0 doesn't give the bar an
        // empty range.
        parts->ExtraCardTime->SetInstant(seconds - time, std::max(seconds, 1.0f), 0);
        co_yield Nothing;
        if (!isCovered()) time += world.Time.Delta;
    }
    while (offer->State == Answer::Playing) co_yield Nothing;              // whatever the player looks at meanwhile
    parts->ExtraCard->SetActive(false);
    if (extraCard) extraCard->Destroy();
    // The offered card goes whatever the answer was. If a hero was granted, his own card then
    // takes the last place.
    cards.pop_back();
    if (offer->State != Answer::Granted) co_return;
    ClientLog.Debug("Setting extra rewards! {0}", offer->Hero.StringValue());
    cards.push_back(&AddHero(offer->Hero));
    Turn(*cards.back());
    sale.Refresh();
}

// --- and on ---

void DungeonReward::ShowButtons() {
    auto stage = player.GetTutorialStage();
    auto &map = *metagame.DungeonEngine;
    auto &events = *metagame.EventEngine;
    bool isEvent = events.IsEventDungeon(dungeon->Id);
    // next stays null when the dungeon names no successor; opensArea and the Next button both
    // depend on it.
    auto *own = map.GetDungeon(dungeon->Id), *next = dungeon->NextDungeonId.IsEmpty() ? nullptr : map.GetDungeon(dungeon->NextDungeonId);
    bool opensArea = own && next && !own->AreaId.IsEmpty() && next->AreaId != own->AreaId && !next->IsFinished();
    bool opensPvP = result->DungeonRewards->LevelsGained > 0 && player.Level() == metagame.PvPEngine->PvPUnlockRank();
    auto portal = events.IsPortalKeyDungeon(dungeon->Id);
    bool isOver = isEvent && (!events.IsActiveEventDungeon(dungeon->Id) || (portal && !events.IsPortalEventUnlocked(*portal)));
    // A new area, PvP just reached, an event that is over or a simulated run each make mayGoOn
    // false. Replay and Next are then both hidden, and Home is left as the only way.
    bool staysInStory = !opensArea && !opensPvP && !isOver && !result->Simulation;
    bool isOrdinary = !dungeon->IsGuildBossDungeon && !dungeon->IsMazeDungeon && !dungeon->IsPvPDungeon();
    bool mayGoOn = !meta.IsBeginner() && staysInStory && isOrdinary;

    // Home then leads to the leaderboards of the guild boss first, before it goes home.
    if (dungeon->IsGuildBossDungeon) NextPage = [this] { meta.RewardLeaderboards->ShowGuildBoss(); };
    parts->Hurry->Owner().SetActive(false);
    parts->SellUI->SetActive(stage == TutorialStage::Finished);
    parts->Buttons->SetActive(true);
    parts->HomeButton->Owner().SetActive(stage == TutorialStage::Finished || stage == TutorialStage::PlayerCreation || stage == TutorialStage::SecondDungeon ||
                                         stage == TutorialStage::FirstDungeon);
    parts->ReplayButton->Owner().SetActive(mayGoOn && (!isEvent || events.HasEnoughEventEntries(dungeon->Id)));
    parts->NextDungeonButton->Owner().SetActive(mayGoOn && !isEvent && next);
    // From here on the layout reads which buttons are active, so it has to follow the lines that
    // switch Replay and Next on or off.
    auto again = parts->ReplayButton->Owner().Place();
    again.Grow = parts->NextDungeonButton->Owner().ActiveSelf() ? 0 : 1;    // then it is what most want
    parts->ReplayButton->Owner().SetPlace(again);
    SetHomeAlone(!parts->ReplayButton->Owner().ActiveSelf() && !parts->NextDungeonButton->Owner().ActiveSelf(),
                 dungeon->IsGuildBossDungeon ? "reward.ranks" : result->ExitScreen == ScreenType::Maze ? "reward.tomaze" : "reward.goon");
    sale.Refresh();
}

void DungeonReward::SetHomeAlone(bool value, const std::string& text) {
    constexpr float round = 76;
    auto& home = parts->HomeButton->Owner();
    home.GetOrAdd<Animator>().SetBool("Alone", value);
    parts->WayOn->SetText(Localized(text));
    // Alone, the button has no fixed width and grows to fill the row; beside others it is a 76 by
    // 76 circle that doesn't grow.
    home.SetPlace({.W = value ? Length() : Length(round), .H = round, .Grow = value ? 1.0f : 0.0f});
}

void DungeonReward::ShowWayOn(const std::string& text) {
    // Used in the middle of the playback: ShowButtons later sets the same buttons again, so
    // nothing here has to be undone.
    parts->Hurry->Owner().SetActive(false);
    parts->Buttons->SetActive(true);
    parts->HomeButton->Owner().SetActive(true);
    parts->ReplayButton->Owner().SetActive(false);
    parts->NextDungeonButton->Owner().SetActive(false);
    SetHomeAlone(true, text);
}

void DungeonReward::Enter(const DungeonId& next) {
    // next is captured by value, since goOn may be called after Enter has returned.
    auto goOn = [this, next] { meta.Reinforcements->GoToReinforcements(next); };
    // If the check returns true the way is free and goOn runs at once; otherwise it is left with
    // the check, which was given it for later.
    if (meta.DungeonEntry->CheckTimerChestFreeSlots(NotificationDataId("ChestSlotsFull"), goOn, [this] { hub.ResumeMenuMusic(); })) goOn();
}

void DungeonReward::Exit() {
    // MoveChest keeps leaving raised until it ends, so a second press while the chest is under way
    // does nothing.
    if (leaving) return;
    parts->ExtraCard->SetActive(false);
    if (metagame.DungeonEngine->GetCompletedDungeonsCount() > 0)
        screens.Screen(ScreenType::MainMenuNavigation).EnabledOnce.Add(*this, [this] { meta.TutorialClient->OpenFirstTraining(); });
    world.The<Audio>().Play("UITransition", {.Variation = "Short"});
    meta.TutorialClient->NextSlideOnAction("");
    // After the first tutorial dungeon the way leads straight to the next one, without exit screen
    // or flying chest.
    if (player.GetTutorialStage() == TutorialStage::FirstDungeon)
        return meta.Reinforcements->GoToReinforcements(game.GetTutorialDungeonId());
    Start("MoveRewardChestRoutine", MoveChest());
}

namespace {
// A slot whose chest is still on its way: out of reach, without time or key, until this ends.
struct Arrival {
    Ref<Object> Slot, Chest;
    // The slot may be null, for a run without a chest; Chest is then empty too and Show does
    // nothing.
    explicit Arrival(Object* slot) : Slot(slot), Chest(slot ? slot->Search("Chest") : nullptr) { Show(false); }
    // Runs also when the routine is ended on its way. Without it the slot would stay out of reach
    // and its chest scaled to nothing.
    ~Arrival() { Show(true); }
    // The destructor of a copy would show the chest before it has landed.
    Arrival(const Arrival&) = delete;
private:
    void Show(bool hasLanded) {
        if (!Slot || !Chest) return;
        Slot->GetOrAdd<VisibilityGroup>().Interactable = hasLanded;
        Slot->GetOrAdd<Animator>().SetBool("Arriving", !hasLanded);
        Chest->SetLocalScale(hasLanded ? Vec3{1, 1, 1} : Vec3{0, 0, 1});    // on a page that is not open it then just stands there
    }
};
}

Routine DungeonReward::MoveChest() {
    Raised untilItEnds(leaving);
    meta.MainMenu->RefreshDynamicEventButton();
    auto& slots = player.TimerChests();
    // An empty id and a chest that is not among the player's slots both give end(), and so no
    // arrival. Otherwise the position in the list is the slot's number: the third chest belongs to
    // slot 2.
    auto own = result->RewardChest.IsEmpty() ? slots.end() : std::ranges::find(slots, result->RewardChest);
    // Made before any change of screen, so that the slot comes into view already empty.
    Arrival arrival(own == slots.end() ? nullptr : &meta.ChestSlots->Slot(int32_t(own - slots.begin())));
    auto exit = result->ExitScreen;
    if (exit == ScreenType::MainMenuNavigation) meta.Navigation->OpenTab(result->ExitScreenTab);
    bool isWindow = screens.Screen(exit).IsWindow;                          // the result would stay below it, with its music
    if (isWindow) co_yield screens.GoToScreen(ScreenType::Map).Wait();
    co_yield screens.GoToScreen(exit).Wait();
    // If the chest can't be seen on the exit screen the flight is left out, and the end of arrival
    // puts it into its slot.
    if (arrival.Chest && arrival.Chest->Active()) co_await FlyChest(arrival.Chest);
}

Routine DungeonReward::FlyChest(Ref<Object> chest) {
    auto& audio = world.The<Audio>();
    auto& layer = chest->GetOrAdd<DrawingLayer>();
    int32_t order = layer.Order;
    constexpr float flight = 0.4f, start = 3;                               // seconds; how much larger it comes
    // Read before the chest is moved away, as its place in the slot is where the flight must end.
    auto target = chest->LocalPosition();
    chest->SetPosition(hub.DialogCanvas.ToWorld({0, 0, 0}));                 // where the victory showed it
    chest->SetLocalScale({start, start, 1});
    layer.Order = order + 2;                                                // over the other slots
    // Read back after the move, so that begin and target are both local positions and can be
    // blended.
    auto begin = chest->LocalPosition();
    co_yield WaitSeconds(0.5f);
    audio.Play("ChestJump");
    for (float time = 0; time < flight && chest; time += world.Time.Delta) {
        // The fourth power makes the chest start slowly and drop fast. Halfway through the time,
        // part is 0.0625 and the scale still 2.875; at three quarters they are about 0.32 and
        // 2.37.
        float part = std::pow(time / flight, 4.0f), scale = start + (1 - start) * part;
        chest->SetLocalPosition(begin + (target - begin) * part);
        chest->SetLocalScale({scale, scale, 1});
        co_yield Nothing;
    }
    // The chest can go while it flies; then there is nothing left to put in order.
    if (!chest) co_return;
    // The last frame stops short of the full time, so the place is set exactly here. The scale is
    // left to the destructor of Arrival, which sets it to 1 when MoveChest ends.
    chest->SetLocalPosition(target);
    chest->GetOrAdd<DrawingLayer>().Order = order;
    audio.Play("DropChest");
    audio.Play("ChestLock", {.Volume = 0.5f, .Delay = 0.3f});
}

}
