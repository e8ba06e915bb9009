/*
 * Plays the result of a training that the rules have already carried out. Show stores the data,
 * opens the screen, puts the widgets back to the state before the training and starts Play. That
 * routine first lets the donors fly in while the counter climbs and the circle fills, then raises
 * the hero level by level; with ResultsOnly it begins at the levels. The stage tells what a touch
 * does, and End stops everything when the screen closes or a new result is shown.
 */
#include "client/screens/heroes/fusion_result.h"

#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/power_manager.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/widgets/event_proxy.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_stars.h"
#include "core/log.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"

#include <cmath>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

constexpr float hurriedScale = 5, secondsBetweenFlights = 2, secondsOfCircle = 2.5f, secondsBetweenTicks = 0.05f;

struct FusionResult::Parts : ViewOf<FusionResult::Parts> {
    static inline const Strings Of{"Screens/HeroFusionResult"};
    struct Growth {
        // The names of a row's parts are built from its own, such as "Health/OldValue".
        Growth(View& view, const std::string& name) : Row(view, name), Old(view, name + "/OldValue"), New(view, name + "/NewValue"),
                                                      Arrow(view, name + "/Arrow") {}
        Link<Animator> Row;
        Link<Text> Old, New;
        Link<Object> Arrow;
    };
    Link<EventProxy> Touches{*this, ""};
    Link<Animator> Clips{*this, ""}, Circle{*this, "MagicCircle"}, Target{*this, "Target"};
    Link<Object> CircleStage{*this, "CircleStage"}, CircleBackground{*this, "CircleStage/Background"}, Sacrifices{*this, "Sacrifices"},
        Background{*this, "Background"}, Stars{*this, "HeroStars"}, BottomPanel{*this, "BottomPanel"},
        Multiplier{*this, "ExperienceMultiplier"};
    Link<VisibilityGroup> CircleLight{*this, "CircleLight"};
    Link<Text> Counter{*this, "GainedExperience"}, MultiplierText{*this, "Multiplier"}, Name{*this, "HeroName"}, Description{*this, "HeroDescription"},
        Level{*this, "Level"}, LevelUpText{*this, "LevelUpText"}, Required{*this, "ExperienceRequired"}, Gain{*this, "LevelGain"};
    Link<ProgressBar> Meter{*this, "ExperienceMeter"};
    Growth Health{*this, "Health"}, Attack{*this, "Attack"}, Defence{*this, "Defence"}, Recovery{*this, "Recovery"};
    Link<Button> OKButton{*this, "OKButton"};
};

FusionResult::FusionResult(MetaClient& client) : ClientBase(client, ScreenType::HeroFusionResult), parts(Bound<Parts>()) {
    OnBack(*parts->OKButton, 200, [this] { Exit(); });
    parts->Touches->PointerDown.Add(*this, [this](auto&) { Hurry(); });
    screen->Disabled.Add(*this, [this] { End(); });
}
FusionResult::~FusionResult() = default;

void FusionResult::End() {
    // Counting and circle run as routines of their own beside playing, so each has to be stopped,
    // or they would go on writing to the widgets.
    for (auto* routine : {&playing, &counting, &circle}) routine->Stop();
    stage = Stage::None;
    world.The<Audio>().Stop("FuseFly");
}

std::vector<FusionResult::Donor> FusionResult::Donors() const {
    std::vector<Donor> donors;
    for (auto& id : fusion.ConsumeHeroIds) {                                // the rules still know who is gone
        auto& hero = metagame.HeroEngine->GetHero(id);
        donors.push_back({hero.HeroDataId, hero.Level});
    }
    if (!donors.empty()) return donors;
    // Without ids, the kinds and levels recorded in the data have to do. The shorter list sets the
    // number: three kinds with two levels give two donors.
    for (size_t i = 0; i < std::min(fusion.ConsumeHeroDataIds.size(), fusion.ConsumeHeroLevels.size()); i++)
        donors.push_back({fusion.ConsumeHeroDataIds[i], fusion.ConsumeHeroLevels[i]});
    return donors;
}

void FusionResult::Show(const HeroFuseData& newFusion) {
    fusion = newFusion;
    // Checked before any screen changes, so the player stays where he is.
    if (Donors().empty()) return;
    if (!fusion.ResultsOnly) meta.TutorialClient->NextSlideOnAction("Fuse");
    screens.DisableWindows();
    screens.GoToScreen(ScreenType::HeroFusionResult);
    // Comes before Prepare, so that routines of an earlier result can't write over what it sets.
    End();
    Prepare();
    playing = world.Coroutines.Start("FusionResultRoutine", Play(), *this);
}

void FusionResult::Prepare() {
    auto& hero = metagame.HeroEngine->GetHero(fusion.HeroId);
    // The hero already has his new level, so the old one is counted back: now at 12 with 3 gained,
    // the show begins at 9.
    int32_t level = hero.Level - fusion.LevelsGained;
    hub.HeroHandler->ShowOnStage(*parts->Background, hero.HeroDataId);
    hub.HeroHandler->ShowOnStage(*parts->CircleBackground, hero.HeroDataId);
    hub.HeroHandler->ShowFigure(parts->Target->Owner(), hero.HeroDataId);
    parts->Name->SetText(hero.Name());
    parts->Description->SetText(hero.Description());
    RefreshStars(*parts->Stars, hero.HeroData().Stars, metagame.HeroEngine->GetHeroMaxStars(hero.HeroDataId));
    // ExperienceGained already contains the luck, so it is divided out again: 1500 with a
    // multiplier of 1.5 is shown as 1000 and the multiplier. The multiplier must not be 0.
    auto promised = std::lrint(float(fusion.ExperienceGained) / fusion.SuccessMultiplier);
    auto luck = Str::FormatDecimal(fusion.SuccessMultiplier, " x {0}");
    parts->Gain->SetText(Format("+{0}{1}", promised, fusion.SuccessMultiplier > 1 ? luck : ""));
    for (auto* part : {&parts->BottomPanel, &parts->Multiplier}) (*part)->SetActive(false);
    parts->CircleStage->SetActive(!fusion.ResultsOnly);
    parts->Counter->SetText("+0");
    parts->CircleLight->Alpha = 0;
    DespawnChildren(*parts->Sacrifices);
    ShowLevel(level);
    ShowValues(level, false);
    ShowExperience(fusion.InitialExperience, hero.GetHeroLevelProgressionData(level).ExperienceRequired);
}

Routine FusionResult::Play() {
    struct GameTime {                                                       // as it was, whatever ends this
        PowerManager& Power;
        ~GameTime() { Power.SetTimeScale(1); }
    } time{world.The<PowerManager>()};
    Hold awake = time.Power.SustainState(WakeState::Active);
    isHurried = isSkipped = false;
    if (!fusion.ResultsOnly) {
        stage = Stage::Sacrifices;
        co_await PlaySacrifices(Donors());
    }
    isSkipped = false;
    stage = Stage::Levels;
    // Hurrying applies to the first half only, so the levels begin at normal speed.
    time.Power.SetTimeScale(1);
    parts->CircleStage->SetActive(false);
    co_await PlayLevels();
    parts->BottomPanel->SetActive(true);
    stage = Stage::None;
}

void FusionResult::Hurry() {
    if (stage == Stage::Levels) isSkipped = true;
    if (stage != Stage::Sacrifices) return;
    // The donors still come one by one, only faster; Play puts the scale back before the levels,
    // or when it is ended early.
    world.The<PowerManager>().SetTimeScale(hurriedScale);
    isHurried = true;
}

void FusionResult::Exit() { ReturnTo(meta, {fusion.ReturnScreen, fusion.ReturnScreenTab}, fusion.HeroId); }

// --- they give what they have ---

std::vector<Ref<Animator>> FusionResult::MakeCards(const std::vector<Donor>& donors) {
    std::vector<Ref<Animator>> cards;
    for (auto& donor : donors) {
        auto& card = world.The<Content>().Make("Heroes/Donor", *parts->Sacrifices);
        hub.HeroHandler->ShowFace(*card.Search("Hero"), donor.Kind);
        card.Search("Level")->GetOrAdd<Text>().SetText(donor.Level);
        cards.push_back(card.GetOrAdd<Animator>());
    }
    return cards;
}

void FusionResult::ShowLuck() {
    auto key = Format("fusion_success_{0}", fusion.SuccessMultiplier);
    auto luck = Localized(key);
    // An empty text, or the key itself, counts as no translation for this multiplier, and the
    // general text takes its place.
    if (luck.empty() || luck == key) luck = Localized("fusion_success_1");
    parts->MultiplierText->SetText(Format(luck, Str::FormatDecimal(fusion.SuccessMultiplier)));
    parts->Multiplier->SetActive(true);
}

Routine FusionResult::PlaySacrifices(std::vector<Donor> donors) {
    auto& audio = world.The<Audio>();
    auto cards = MakeCards(donors);
    while (!parts->Clips->ActiveAndEnabled()) co_yield Nothing;

    // Fills while the cards fly, with time for each of them: four cards make 10 seconds.
    circle = world.Coroutines.Start("SacrificeMagicCircleRoutine", FillCircle(secondsOfCircle * float(cards.size())), *this);
    // The cards share the sum before luck equally, whatever each really gave. With 1500 gained, a
    // multiplier of 1.5 and four cards, the counter stops at 250, 500, 750 and 1000.
    float all = float(fusion.ExperienceGained) / fusion.SuccessMultiplier, before = 0;
    ClientLog.Debug("Exp Gained: {0}", all);
    Running pause;
    for (size_t i = 0; i < cards.size(); i++) {
        // The pause begun with the last flight is awaited only here, so its two seconds run during
        // that flight and don't add to it.
        co_yield pause.Wait();
        // The target has to finish taking in the last donor before the next one sets off.
        co_yield parts->Target->Ended("Fuse");
        pause = world.Coroutines.Start("Between flights", WaitOrSkip(secondsBetweenFlights), *this);
        audio.Play("FuseFly", {.Variation = isHurried ? "Short" : "Long"});
        co_yield cards[i]->Play("FlyIn");
        parts->Target->SetTrigger("Fuse");
        audio.Play("UILevelUp");
        // Only one count may run at a time, because they share the member counted and the same
        // text.
        co_yield counting.Wait();
        float goal = all / float(cards.size()) * float(i + 1);
        // The rate is the goal itself per second, so later steps go faster: 0 to 250 takes a
        // second, 750 to 1000 a quarter of one.
        counting = world.Coroutines.Start("Counting", Count(before, goal, goal), *this);
        before = goal;
    }
    co_yield counting.Wait();
    co_await WaitOrSkip(1);
    // The circle may need longer than the flights, and its last trigger belongs before the luck is
    // shown.
    co_yield circle.Wait();

    ShowLuck();
    audio.Play("FuseMultiplier");
    co_await WaitOrSkip(0.5f);
    // The rate equals the distance, so the bonus takes one second: 1000 to 1500 at 500 per second.
    // Without luck the distance is 0, and the sum is just written once.
    co_await Count(all, float(fusion.ExperienceGained), float(fusion.ExperienceGained) - all);
    parts->Clips->SetTrigger("Finish");
    co_await WaitOrSkip(0.5f);
}

Routine FusionResult::Count(float from, float to, float rate) {
    auto write = [this] { parts->Counter->SetText(Format("+{0}", int32_t(std::lrint(counted)))); };
    float sinceTick = 0;
    counted = from;
    // The rate has to be above 0 whenever from lies below to, or this would not end.
    while (counted < to) {
        co_yield Nothing;
        counted = std::min(counted + rate * world.Time.Delta, to);
        sinceTick += world.Time.Delta;
        // Text and sound follow at most every 0.05 seconds, not in each frame. The loop can
        // therefore end between two ticks, which is why the exact sum is written after it.
        if (sinceTick <= secondsBetweenTicks) continue;
        sinceTick = 0;
        world.The<Audio>().Play("FuseMeter");
        write();
    }
    counted = to;
    write();
}

Routine FusionResult::FillCircle(float seconds) {
    for (float elapsed = 0; elapsed < seconds; elapsed += world.Time.Delta) {
        parts->CircleLight->Alpha = elapsed / seconds;
        co_yield Nothing;
    }
    parts->CircleLight->Alpha = 1;
    // Only exactly 2 and 1.5 have a trigger of their own; other multipliers use the plain one.
    parts->Circle->SetTrigger(fusion.SuccessMultiplier == 2 ? "multiply2" : fusion.SuccessMultiplier == 1.5f ? "multiply1_5" : "multiply1");
}

Routine FusionResult::WaitOrSkip(float seconds) {
    for (float waited = 0; waited < seconds && !isSkipped; waited += world.Time.Delta) co_yield Nothing;
}

// --- and he grows ---

Routine FusionResult::PlayLevels() {
    auto& hero = metagame.HeroEngine->GetHero(fusion.HeroId);
    auto& audio = world.The<Audio>();
    int32_t highest = hero.GetMaxLevel(), first = hero.Level - fusion.LevelsGained, seen = first;
    int32_t start = fusion.InitialExperience, rest = fusion.ExperienceGained;
    float pitch = 1;
    constexpr float halfTone = 0.059464f;
    float pause = fusion.ResultsOnly ? 1.25f : 0.5f;
    co_await WaitOrSkip(pause);
    for (int32_t level = first; level < highest; level++) {
        // Each level takes what it needs from the rest. From level 9 with 300 of 1000 and 1500
        // gained, the first bar fills to 1000 and leaves 800; at level 10 with 1200 required, the
        // bar stops at 800.
        int32_t required = hero.GetHeroLevelProgressionData(level).ExperienceRequired, filled = std::min(start + rest, required);
        co_await Fill(start, filled, required);
        rest -= filled - start;
        // Only the first bar begins with experience from before; the following ones begin empty.
        start = 0;
        if (level == hero.Level) break;
        // After a touch the loop still goes through the remaining levels, without their effects,
        // so that the last bar ends at the right amount. seen then stays behind hero.Level.
        if (isSkipped) continue;
        parts->Clips->SetTrigger("LevelUp");
        // Each further level sounds a little higher: 1.059, then 1.119.
        audio.Play("FuseLevelUp", {.Pitch = pitch += halfTone});
        ShowLevel(seen = level + 1);
        ShowValues(seen, true);
        if (level + 1 == highest) audio.Play("Summon", {.Variation = "Show"});
        co_await WaitOrSkip(0.5f);
    }
    // There is no next level to fill, so this asks for a full bar with the text for the highest
    // level.
    if (hero.Level >= highest) ShowExperience(1, 0);
    if (seen == hero.Level) co_return;                                      // else the player was in a hurry
    ShowLevel(hero.Level);
    ShowValues(hero.Level, true);
    // Heard only when the loop didn't get to show the highest level, so it isn't played twice.
    if (hero.Level >= highest) audio.Play("Summon", {.Variation = "Show"});
}

Routine FusionResult::Fill(int32_t from, int32_t to, int32_t required) {
    float fill = float(from), sinceTick = 0;
    while (!isSkipped && fill < float(to)) {
        parts->Meter->SetInstant(fill, float(required), 0);
        co_yield Nothing;
        // The speed is the end value per second: a bar from 0 takes one second, one from 300 to
        // 1000 takes 0.7.
        fill = std::min(fill + float(to) * world.Time.Delta, float(to));
        sinceTick += world.Time.Delta;
        if (sinceTick <= secondsBetweenTicks) continue;
        sinceTick = 0;
        world.The<Audio>().Play("FuseMeter");
        parts->Required->SetText(Format("{0}/{1}", int32_t(std::lrint(fill)), required));
    }
    ShowExperience(to, required);
}

void FusionResult::ShowExperience(int32_t experience, int32_t required) {
    bool isHighest = required <= 0;
    // A requirement of 0 stands for the highest level. The bar then gets a range of 1, so an
    // experience of 1 fills it.
    parts->Meter->SetInstant(float(experience), float(std::max(required, 1)), 0);
    parts->Required->SetText(isHighest ? Format("<color=#ffff00ff>{0}</color>", Str::ToTitleCase(Localized("fuse.maxlevel")))
                                       : Format("{0}/{1}", experience, required));
}

void FusionResult::ShowLevel(int32_t level) {
    auto& hero = metagame.HeroEngine->GetHero(fusion.HeroId);
    parts->Level->SetText(Format("{0} {1}/{2}", Localized("word.level"), level, hero.GetMaxLevel()));
    // Counted from the level before the training: with 9 at the start, level 11 shows +2, and at 9
    // itself the text is hidden.
    int32_t gained = level - (hero.Level - fusion.LevelsGained);
    parts->LevelUpText->SetText(Format("{0} +{1}", Localized("word.level"), gained));
    parts->LevelUpText->Owner().SetActive(gained > 0);
}

void FusionResult::ShowValues(int32_t level, bool isNew) {
    auto& hero = metagame.HeroEngine->GetHero(fusion.HeroId);
    for (auto [row, value] : {std::pair(&parts->Health, hero.HealthAtLevel(level)), {&parts->Attack, hero.AttackAtLevel(level)},
                              {&parts->Defence, hero.DefenceAtLevel(level)}, {&parts->Recovery, hero.RecoveryAtLevel(level)}}) {
        auto text = Format("{0}", value);
        // The first call has to come with isNew false, as in Prepare, because later calls compare
        // with the text written here.
        if (!isNew) row->Old->SetText(text);
        bool isMore = isNew && text != row->Old->GetText();
        row->New->Owner().SetActive(isMore);
        row->Arrow->SetActive(isMore);
        // A value that stays the same from one level to the next doesn't set off its row's clip
        // again.
        if (!isMore || text == row->New->GetText()) continue;
        row->New->SetText(text);
        row->Row->SetTrigger("LevelUp");
    }
}

}
