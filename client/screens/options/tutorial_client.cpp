#include "client/screens/options/tutorial_client.h"

#include "client/battle/battle_client.h"
#include "client/battle/battle_hero.h"
#include "client/dungeon/background_blur.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/map/world_map.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/runes/workshop.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/lockable_button.h"
#include "client/visuals/hero_layout.h"
#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/ability_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/overrides.h"
#include "engine/game/game.h"
#include "engine/player/chest.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/options/account_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct TutorialClient::Slide : View {
    static inline const Strings Of{"Tutorial/Dialogue", "Tutorial/SpeechBubble"};
    Link<Object> ActionOverlay{*this, "ActionOverlay"};
    Link<Text> Description{*this, "Description"};
    Link<Button> Next{*this, "NextButton"}, Ok{*this, "OKButton"};
    Link<Image> Character{*this, "CharacterSmall", Optional};
    Link<Object> HighlightArea{*this, "HighlightArea1", Optional}, Hand{*this, "Hand", Optional}, Dialogue{*this, "Dialogue", Optional},
        Speaker{*this, "Speaker", Optional}, Bubble{*this, "Bubble", Optional}, Tip{*this, "Tip", Optional};
};

void TutorialClient::RegisterTypes(Types& types) { types.AddView<Slide>(); }

TutorialClient::TutorialClient(MetaClient& meta) : ClientBase(meta), place(*hub.UI.Search("Tutorials")) {
    LeaveTallMargins(place.GetOrAdd<VisibilityGroup>());
    screens.OnScreenChanged.Add<&TutorialClient::OpenParked>(*this);
}
TutorialClient::~TutorialClient() = default;

// --- which slide opens, and when ---

bool TutorialClient::MayOpen(const TutorialSlideData& slide) const {
    bool wasShown = player.HasTutorialBeenTriggered(slide.Id);
    if (slide.CustomTrigger && wasShown && !ConfigurationOverride::Instance().ForceAllTutorialSlides) return false;
    if (slide.Id == current) return false;
    if (slide.MaxLevel >= 1 && player.Level() > slide.MaxLevel) return false;
    if (!slide.PrequisiteId.IsEmpty() && !player.HasTutorialBeenTriggered(slide.PrequisiteId)) return false;
    return slide.Id != TutorialSlideDataId("Scrolls") || CanLearnFromScrolls();
}

bool TutorialClient::CanLearnFromScrolls() const {                          // the leader, right now
    auto party = metagame.PartyEngine->GetCurrentParty(PartyType::Normal).Heroes();
    auto* leader = party.empty() || party.front().IsEmpty() ? nullptr : metagame.HeroEngine->TryGetHero(party.front());
    if (!leader || leader->AbilityId().IsEmpty() || leader->AbilityLevel() >= leader->Ability().MaxLevel) return false;
    return player.GetScrollCount(metagame.HeroEngine->GetHeroAbilityScrollType(leader->Id), leader->Elements()) >= leader->GetAbilityUpgradeScrollRequirement();
}

bool TutorialClient::OpenSlide(const TutorialSlideDataId& id, std::vector<Action> opened, std::vector<Action> onClose) {
    auto* slide = conf.tutorialSlideDatas.Find(id);
    if (!slide) ClientLog.Debug("There is no tutorial slide {0}.", id);
    if (!slide || !MayOpen(*slide)) return false;
    while (!current.IsEmpty()) Close(false);                                // what follows the open one may be another slide
    if (slide->ActivationScreen != ScreenType::None && slide->ActivationScreen != screens.CurrentScreen()) {
        parked[slide->ActivationScreen] = {id, std::move(opened), std::move(onClose)};
        return false;
    }
    current = id;
    openedAt = world.Time.Now;
    std::ranges::move(onClose, std::back_inserter(closed));
    if (meta.Navigation) page = meta.Navigation->KeepPage(false);
    backKey = hub.BackKeys->Pause();
    Start("OpenSlideRoutine", Open(*slide, std::move(opened)));
    return true;
}

void TutorialClient::OpenParked(ScreenType type) {
    auto* waiting = parked.Find(type);
    bool isHome = type == ScreenType::MainMenuNavigation && player.GetTutorialStage() == TutorialStage::Finished;
    if (!waiting && isHome && current.IsEmpty()) OpenSlide(TutorialSlideDataId("storyslide6"));
    if (!waiting) return;
    Parked slide = std::move(*waiting);
    parked.Erase(type);
    OpenSlide(slide.Id, std::move(slide.Opened), std::move(slide.Closed));
}

void TutorialClient::OpenWhenFree(const TutorialSlideDataId& slide) {
    bool isRunning = IsSlideWaiting();
    waiting = slide;
    if (!isRunning) Start("OpenWaitingSlide", OpenWaiting());
}

Routine TutorialClient::OpenWaiting() {
    while (!hub.IsRunning || hub.IsInBattle() || !current.IsEmpty() || screens.ScreenChangeInProgress()) co_yield Nothing;
    OpenSlide(std::exchange(waiting, {}));
}

void TutorialClient::OpenMainMenuSlide(const TutorialSlideDataId& slide) {
    constexpr int32_t mainPage = 2;
    OpenSlide(slide, {[this] {
        if (screens.CurrentScreen() != ScreenType::MainMenuNavigation) screens.GoToScreen(ScreenType::MainMenuNavigation, {.Instant = true});
        if (meta.Navigation->CurrentTab() != mainPage) meta.Navigation->OpenTab(mainPage);
    }});
}

bool TutorialClient::NextSlideOnAction(std::string_view action) {
    auto* slide = conf.tutorialSlideDatas.Find(current);
    return slide && slide->ActivationType == TutorialSlideActivationType::GameAction && slide->ActivationId == action && NextSlide();
}

bool TutorialClient::NextSlide() {
    constexpr double doubleTap = 0.3;                                       // seconds
    if (current.IsEmpty() || world.Time.Now - openedAt < doubleTap) return false;
    auto next = conf.tutorialSlideDatas.At(current).NextSlideId;
    bool hasNext = !next.IsEmpty() && OpenSlide(next);
    if (!hasNext) Close(!next.IsEmpty());
    return hasNext;
}

static Routine Vanish(Ref<Object> slide) {
    if (auto clips = slide->Get<Animator>()) co_yield clips->Play("Close");
    if (slide) slide->Destroy();
}

void TutorialClient::Close(bool endsChain) {
    if (current.IsEmpty()) return;
    auto id = std::exchange(current, {});
    if (shown && *shown) Start("CloseSlide", Vanish(&shown->Root()));
    shown.reset();
    page = backKey = {};
    metagame.AccountEngine->MarkTutorialAsTriggered(id);
    if (endsChain || conf.tutorialSlideDatas.At(id).NextSlideId.IsEmpty())
        for (auto& call : std::exchange(closed, {})) call();
    if (id == TutorialSlideDataId("Map3")) meta.WorldMap->SetMapScrolling(true);           // whatever follows
    if (id == TutorialSlideDataId("dung27win3")) world.The<Audio>().Playlist("PlaylistController1").Change("Area06 outro");
    if (id == TutorialSlideDataId("Map10") || id == TutorialSlideDataId("Map8")) Start("Move world", meta.WorldMap->PlayWorld("move"));
    if (id == TutorialSlideDataId("Tinkerer")) meta.Workshop->PlayTinkererUnlock();
}

// --- how it looks ---

Routine TutorialClient::Open(const TutorialSlideData& slide, std::vector<Action> opened) {
    for (auto& call : opened) call();
    float delay = slide.Delay;
    for (float time = 0; time < delay; time += world.Time.UnscaledDelta) co_yield Nothing;
    if (current != slide.Id) co_return;
    Show(slide);
    PlayStory(slide.Id);
}

static const char* FigureOf(DialogueCharacter speaker) {
    switch (speaker) {
        case DialogueCharacter::Large: return "FireBrakka1_Figure";
        case DialogueCharacter::Heimdall: return "LightHero3_Figure";
        case DialogueCharacter::DwarfUnderhill: return "NatureDwarf_Figure";
        default: return "LightMara1_Figure";
    }
}

void TutorialClient::Show(const TutorialSlideData& slide) {
    bool isBubble = !slide.SpeechBubbleTemplate.empty(), isAction = slide.ActivationType == TutorialSlideActivationType::GameAction;
    shown = std::make_unique<Slide>();
    shown->Bind(world.The<Content>().Make(isBubble ? "Tutorial/SpeechBubble" : "Tutorial/Dialogue", place));
    shown->ActionOverlay->SetActive(!slide.AllowAction);
    shown->Description->SetText(slide.Description());
    shown->Next->Owner().SetActive(slide.ActivationType == TutorialSlideActivationType::NextButton);
    shown->Ok->Owner().SetActive(slide.ActivationType == TutorialSlideActivationType::OKButton);
    for (auto* button : {&*shown->Next, &*shown->Ok}) OnTap(*button, [this] { NextSlide(); });
    if (shown->Character) {
        shown->Speaker->SetActive(slide.DialogueCharacter != DialogueCharacter::None && !isAction);     // nothing to touch is hidden
        shown->Character->Sprite = FigureOf(slide.DialogueCharacter);
    }
    if (slide.Blurred && !isBubble) {
        shown->Root().SetLayer(Layer::UIDialog);
        shown->Root().Add<BackgroundBlur>();
    }
    if (isAction) shown->Root().GetOrAdd<VisibilityGroup>().BlocksTouches = !slide.AllowAction;
    if (isAction && shown->Dialogue) {                                    // the buttons that it speaks of stand at the bottom
        auto at = shown->Dialogue->Place();
        at.Dock = Dock::Top;
        at.Inset.Top = 76;
        shown->Dialogue->SetPlace(at);
    }
    PointAt(slide);
}

// The hero that the slide is about; none when that one isn't there.
Ref<Object> TutorialClient::TargetOf(const TutorialSlideData& slide) const {
    auto anchor = slide.SpeechBubbleAnchor;
    if (!slide.HighlightAreas.empty()) {
        if (slide.HighlightAreas.front() == HighlightAreaAnchor::NewHero) {
            if (slide.HighlightScreen == ScreenType::None) return {};
            for (auto& card : screens.Screen(slide.HighlightScreen).Owner().AllInChildren<HeroElement>())
                if (meta.HeroCollection->IsNew(card->HeroId())) return &card->Owner();
            return {};
        }
        anchor = SpeechBubbleAnchor::LeaderHero;
    }
    if (anchor == SpeechBubbleAnchor::None) return {};
    if (anchor == SpeechBubbleAnchor::PartyLeader) {
        auto slots = screens.Screen(ScreenType::HeroCollection).Owner().Search("PartySlots");
        auto card = slots ? slots->InChildren<HeroElement>() : nullptr;
        return card ? Ref(card->Owner()) : Ref<Object>();
    }
    if (!hub.BattleClient) return {};
    auto& heroes = hub.BattleClient->Rules().Heroes();
    size_t index = anchor == SpeechBubbleAnchor::LeaderHero ? 0 : size_t(anchor) - size_t(SpeechBubbleAnchor::BattleHero2) + 1;
    return index < heroes.size() ? Ref(hub.BattleClient->Hero(heroes[index]).Owner()) : Ref<Object>();
}

void TutorialClient::PointAt(const TutorialSlideData& slide) {
    if (!shown->HighlightArea) return;
    auto target = TargetOf(slide);
    for (auto* part : {&*shown->HighlightArea, &*shown->Hand, &*shown->Tip}) part->SetActive(bool(target));
    if (!target) return;                                                    // the bubble speaks from the middle
    constexpr float frame = 6, hand = 50, gap = 30, margin = 16, tip = 17, tipAt = 67;     // the tip: half its size, and where it likes to stand
    auto& root = shown->Root();
    auto screen = root.Rect(), own = target->Rect();
    auto inScreen = [&](Vec2 point) {
        auto at = root.ToLocal(target->ToWorld({point.X, point.Y, 0}));
        return Vec2(at.X, at.Y) - screen.Min;
    };
    Vec2 low = inScreen(own.Min), high = inScreen(own.Max()), size = high - low;
    shown->HighlightArea->SetPlace({.W = size.X + 2 * frame, .H = size.Y + 2 * frame, .Dock = Dock::Bottom | Dock::Left, .Inset = {low.X - frame, 0, 0, low.Y - frame}});
    shown->Hand->SetPlace({.W = shown->Hand->Place().W, .H = shown->Hand->Place().H, .Dock = Dock::Bottom | Dock::Left, .Inset = {high.X - hand, 0, 0, std::max(low.Y - hand, 0.0f)}});

    // It opens to the side with more room, and its tip stays at the hero.
    float middle = (low.X + high.X) / 2;
    bool opensRight = middle <= screen.Size.X / 2, isAbove = high.Y <= screen.Size.Y / 2;
    float fromSide = opensRight ? middle : screen.Size.X - middle, edge = std::max(fromSide - tipAt, margin);
    float fromEnd = isAbove ? high.Y + gap : screen.Size.Y - low.Y + hand + gap, tipInset = std::max(fromSide - edge - tip, margin);
    auto place = [&](Object& part, float side, float end, bool isLow) {
        auto now = part.Place();
        now.Dock = (opensRight ? Dock::Left : Dock::Right) | (isLow ? Dock::Bottom : Dock::Top);
        now.Inset = {opensRight ? side : 0, isLow ? 0 : end, opensRight ? 0 : side, isLow ? end : 0};
        part.SetPlace(now);
    };
    place(*shown->Bubble, edge, fromEnd, isAbove);
    place(*shown->Tip, tipInset, -9, isAbove);
}

void TutorialClient::PlayStory(const TutorialSlideDataId& slide) {
    auto& audio = world.The<Audio>();
    auto &music = audio.Playlist("PlaylistController1"), &other = audio.Playlist("PlaylistController2");
    auto is = [&slide](std::initializer_list<const char*> ids) { return std::ranges::any_of(ids, [&](auto* id) { return slide == TutorialSlideDataId(id); }); };
    if (is({"PartyEdit", "Name"})) hub.PlayMenuMusic();
    if (is({"Map3"})) meta.WorldMap->SetMapScrolling(false);
    if (is({"Map4"})) Start("Move world", meta.WorldMap->PlayWorld("intro"));
    if (is({"Map5", "Map8", "Map10"})) Start("Move world", meta.WorldMap->PlayWorld("move"));
    if (is({"dung27win1", "AldasStoryOutro", "dung62boss1", "dung62win1", "dung92boss1", "dung92win1"})) audio.Play("BattleIntro", {.Variation = "StartHit"});
    if (is({"dung27win1", "AldasStoryOutro"}))
        for (auto* player : {&music, &other}) player->FadeTo(0, 0);
    if (is({"WalburgOutroStory", "AldasStoryOutro"})) {
        if (is({"AldasStoryOutro"})) music.Change("Area06 outro");
        audio.Play("Story", {.Variation = "Victory"});
        music.Restart();
        music.FadeTo(1, is({"AldasStoryOutro"}) ? 10 : 12);
    }
}

// --- what comes with the player's level ---

void TutorialClient::CheckRankDependentUnlocks() {
    auto& heroInfo = screens.Screen(ScreenType::HeroInfo);
    auto refresh = [this, &heroInfo] {
        if (auto tab = heroInfo.Owner().Search("Runes"))
            if (auto button = tab->InChildren<LockableButton>(true)) button->SetLocked(!player.RunesUnlocked());
    };
    if (heroInfo.IsInitialized()) refresh();
    else heroInfo.EnabledOnce.Add(*this, refresh);
}

bool TutorialClient::IsMapNext() const {
    auto& slots = player.TimerChests();
    if (slots.empty() || slots.front().IsEmpty()) return true;
    auto& inventory = *metagame.InventoryEngine;
    return inventory.GetChest(slots.front()).ChestStatus() == ChestStatus::Unlocking && inventory.GetTimeUntilChestUnlock(slots.front()) >= 1;
}

}
