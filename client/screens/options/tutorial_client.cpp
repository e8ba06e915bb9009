/*
 * Shows tutorial slides one at a time, from the request to what happens after the last of a chain.
 * OpenSlide checks the conditions, closes the slide before, and either parks the new one until its
 * screen comes up or starts the routine Open, which builds, delays, reveals and places it. A
 * button or a reported game action leads through NextSlide to the following slide or to Close. The
 * id in current is the shared state: Close empties it first, and the running routines compare it
 * with their own slide after waiting to learn that they are done. Actions for the end of a chain
 * gather in closed until then.
 */
#include "client/screens/options/tutorial_client.h"

#include "client/screens/heroes/hero_collection.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/world_map.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/runes/workshop.h"
#include "client/shell/action_blocker.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/menu_mix.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/lockable_button.h"
#include "client/visuals/background_blur.h"
#include "client/visuals/hero_layout.h"
#include "core/log.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/overrides.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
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
#include "platform/ui/onlooker.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

namespace {

struct SpeechView : ViewOf<SpeechView> {                                    // what is said, by somebody on a note or by a hero
    static inline const Strings Of{"Tutorial/Dialogue", "Tutorial/SpeechBubble"};
    Link<Text> Description{*this, "Description"};
    Link<Button> Next{*this, "NextButton"}, Ok{*this, "OKButton"};
    Link<Image> Character{*this, "CharacterSmall", Optional};
    // Templates differ in which of these they have. PointAtHeroes takes a present Tip as the sign
    // of a bubble, which it places at the hero; anything else is a note that at most moves up.
    Link<Object> Speaker{*this, "Speaker", Optional}, Tip{*this, "Tip", Optional};
};

}

// The frame of a slide; what is said comes from a template of its own, which Show puts under
// Speech. The first highlight area is used without a check, so a slide template needs at least
// one.
struct TutorialClient::Slide : ViewOf<TutorialClient::Slide> {
    static inline const Strings Of{"Tutorial/TutorialSlide"};
    Link<Object> ActionOverlay{*this, "ActionOverlay"}, Hand{*this, "Hand"}, Speech{*this, "Speech"};
    Links<Object> HighlightAreas{*this, "HighlightArea*"};
    Link<Animator> Clips{*this, ""};
    SpeechView Said;
};

TutorialClient::TutorialClient(MetaClient& client) : ClientBase(client), place(*hub.UI.Search("Tutorials")) {
    LeaveTallMargins(place.GetOrAdd<VisibilityGroup>());
    screens.OnScreenChanged.Add<&TutorialClient::OpenParked>(*this);
}
// It stands here and not in the header because Slide has to be a complete type where shown is
// destroyed.
TutorialClient::~TutorialClient() = default;

// --- which slide opens, and when ---

bool TutorialClient::MayOpen(const TutorialSlideData& slide) const {
    bool wasShown = player.HasTutorialBeenTriggered(slide.Id);
    // Having been shown before rules out only slides with a custom trigger; the others may come
    // again.
    if (slide.CustomTrigger && wasShown && !ConfigurationOverride::Instance().ForceAllTutorialSlides) return false;
    if (slide.Id == current) return false;
    // A limit below 1 means none. With a limit of 5 the slide still opens at level 5 and no longer
    // at level 6.
    if (slide.MaxLevel >= 1 && player.Level() > slide.MaxLevel) return false;
    if (!slide.PrequisiteId.IsEmpty() && !player.HasTutorialBeenTriggered(slide.PrequisiteId)) return false;
    return slide.Id != TutorialSlideDataId("Scrolls") || CanLearnFromScrolls();
}

bool TutorialClient::CanLearnFromScrolls() const {                          // the leader, right now
    auto party = metagame.PartyEngine->GetCurrentParty(PartyType::Normal).Heroes();
    auto* leader = party.empty() || party.front().IsEmpty() ? nullptr : metagame.HeroEngine->TryGetHero(party.front());
    if (!leader || leader->AbilityId().IsEmpty() || metagame.HeroEngine->GetHeroAbilityIsMaxLevel(leader->Id)) return false;
    auto scroll = metagame.HeroEngine->GetHeroAbilityScrollType(leader->Id);
    return player.GetScrollCount(scroll, leader->Elements()) >= leader->GetAbilityUpgradeScrollRequirement();
}

// Returns true only if the slide opens now. False covers an unknown or refused slide and also a
// parked one, which may still open later with its actions.
bool TutorialClient::OpenSlide(const TutorialSlideDataId& id, std::vector<Action> opened, std::vector<Action> onClose) {
    auto* slide = conf.tutorialSlideDatas.Find(id);
    if (!slide) ClientLog.Debug("There is no tutorial slide {0}.", id);
    if (!slide || !MayOpen(*slide)) return false;
    while (!current.IsEmpty()) Close(false);                                // what follows the open one may be another slide
    // By now the former slide is closed, even if the new one only gets parked. Each screen keeps
    // one parked slide, and a later one takes its place.
    if (slide->ActivationScreen != ScreenType::None && slide->ActivationScreen != screens.CurrentScreen()) {
        parked[slide->ActivationScreen] = {id, std::move(opened), std::move(onClose)};
        return false;
    }
    current = id;
    openedAt = world.Time.Now;
    // These are added to what earlier slides of the chain left, so everything runs together when
    // the chain ends.
    std::ranges::move(onClose, std::back_inserter(closed));
    if (meta.Navigation) page = meta.Navigation->KeepPage(false);
    if (!slide->AllowAction) backKey = hub.BackKeys->Pause();
    Start("OpenSlideRoutine", Open(*slide, std::move(opened)));
    return true;
}

void TutorialClient::OpenParked(ScreenType type) {
    auto* waiting = parked.Find(type);
    if (!waiting) return SendOnwards();
    // The entry is taken out before OpenSlide runs, as that may park a slide under the same screen
    // again. The conditions are checked once more there, and a slide refused by then is not kept
    // for another try.
    Parked slide = std::move(*waiting);
    parked.Erase(type);
    OpenSlide(slide.Id, std::move(slide.Opened), std::move(slide.Closed));
}

void TutorialClient::SendOnwards() {
    bool isHome = meta.Navigation && meta.Navigation->Shows(MainMenuPage::Main) && player.GetTutorialStage() == TutorialStage::Finished;
    if (isHome && current.IsEmpty()) OpenSlide(TutorialSlideDataId("storyslide6"));
}

void TutorialClient::OpenWhenFree(const TutorialSlideDataId& slide) {
    // This is asked before waiting gets the new id. While one slide waits, another call only
    // replaces it: A and then B during a battle opens B alone, from the one routine.
    bool isRunning = IsSlideWaiting();
    waiting = slide;
    if (!isRunning) Start("OpenWaitingSlide", OpenWaiting());
}

Routine TutorialClient::OpenWaiting() {
    auto isLoading = [this] { return screens.ScreenChangeInProgress() || screens.CurrentScreen() == ScreenType::Loading; };
    while (isLoading() || hub.IsInBattle() || !current.IsEmpty()) co_yield Nothing;
    // The exchange empties waiting before OpenSlide begins, so an action that runs in there can
    // already queue another slide.
    OpenSlide(std::exchange(waiting, {}));
}

bool TutorialClient::OpenFirstTraining() {
    TutorialSlideDataId training("Fuse1");
    // It travels with the slide as an opening action: a refused slide gives nothing, and a parked
    // one gives the resources only once it really opens.
    auto give = [this, training] {
        metagame.AccountEngine->GiveFuseTutorialResources();
        metagame.AccountEngine->MarkTutorialAsTriggered(training);          // who is gone before he has read it must not get them again
        meta.HeroesChanged();
        hub.RefreshPlayerStats();
    };
    return OpenSlide(training, {give});
}

// OpenAtHome takes the id by value, since the routine goes on after this call has returned and the
// caller's id may be gone.
void TutorialClient::OpenMainMenuSlide(const TutorialSlideDataId& slide) { Start("OpenAtHome", OpenAtHome(slide)); }

// What it points at is there, and a link may just be leading elsewhere.
Routine TutorialClient::OpenAtHome(TutorialSlideDataId slide) {
    do co_yield Nothing;
    while (!meta.Navigation->Shows(MainMenuPage::Main));
    OpenSlide(slide);
}

bool TutorialClient::NextSlideOnAction(std::string_view action) {
    auto* slide = conf.tutorialSlideDatas.Find(current);
    if (!slide || slide->ActivationType != TutorialSlideActivationType::GameAction || slide->ActivationId != action) return false;
    // Zero lets the action pass the double tap check in NextSlide. A slide opened at 12.0 would
    // otherwise ignore an action at 12.1. Where other actions are allowed, that check still holds.
    if (!slide->AllowAction) openedAt = {};                                 // there was nothing else to touch: it was meant
    return NextSlide();
}

// The result tells whether another slide opened, not whether this one closed.
bool TutorialClient::NextSlide() {
    constexpr double doubleTap = 0.3;                                       // seconds
    if (current.IsEmpty() || world.Time.Now - openedAt < doubleTap) return false;
    auto next = conf.tutorialSlideDatas.At(current).NextSlideId;
    bool hasNext = !next.IsEmpty() && OpenSlide(next);
    // If the next slide was refused, this one is still open and the chain ends here, so its
    // closing actions run. If the next one was parked, OpenSlide has closed this one already;
    // Close then returns at once and the actions wait for the parked slide.
    if (!hasNext) Close(!next.IsEmpty());
    return hasNext;
}

static Routine Vanish(Ref<Object> slide) {
    // Only a slide that was revealed has "Open" set. One closed during its delay was never seen
    // and goes without a clip. The object is checked again afterwards, as it may have vanished
    // while the clip played.
    if (auto clips = slide->Get<Animator>(); clips && clips->GetBool("Open")) co_yield clips->Play("Close");
    if (slide) slide->Destroy();
}

// With endsChain false, the closing actions wait if the slide names a successor, and run if it
// names none.
void TutorialClient::Close(bool endsChain) {
    if (current.IsEmpty()) return;
    // Emptied before anything else, so that a further Close does nothing and the slide's routines
    // stop at their next check.
    auto id = std::exchange(current, {});
    if (shown && *shown) Start("CloseSlide", Vanish(&shown->Root()));
    shown.reset();
    page = {};
    backKey = {};
    // Marked before the actions run, so that one of them can open a slide that has this one as its
    // prerequisite.
    metagame.AccountEngine->MarkTutorialAsTriggered(id);
    if (endsChain || conf.tutorialSlideDatas.At(id).NextSlideId.IsEmpty())
        for (auto& call : std::exchange(closed, {})) call();
    if (id == TutorialSlideDataId("Map3")) meta.WorldMap->SetMapScrolling(true);           // whatever follows
    if (id == TutorialSlideDataId("dung27win3")) world.The<Audio>().Playlist(MainMusic).Change("Area06 outro");
    if (id == TutorialSlideDataId("Map10") || id == TutorialSlideDataId("Map8")) Start("Move world", meta.WorldMap->PlayWorld("move"));
    if (id == TutorialSlideDataId("Tinkerer")) meta.Workshop->PlayTinkererUnlock();
}

// --- how it looks ---

Routine TutorialClient::Open(const TutorialSlideData& slide, std::vector<Action> opened) {
    bool isOfBattle = hub.IsInBattle();                                     // it may end before the slide is seen
    for (auto& call : opened) call();
    if (slide.Id == TutorialSlideDataId("Map3")) {                          // it points at the way into the next dungeon
        meta.DungeonClient->SelectNextDungeon();
        meta.WorldMap->OpenMapDefaults();
    }
    // The actions above may have closed this slide or opened another, and then nothing of it may
    // be built.
    if (current != slide.Id) co_return;
    Show(slide);
    // The id alone would not show that this object is gone when the same slide has been opened
    // anew, so both are checked below.
    auto own = Ref<Object>(shown->Root());
    bool isAction = slide.ActivationType == TutorialSlideActivationType::GameAction;
    float time = 0;
    do {                                                                    // lists have their rows a frame later
        co_yield Nothing;
        // Unscaled time lets the delay run out even while the game's own time stands still.
        time += world.Time.UnscaledDelta;
    } while (time < slide.Delay || (isAction && HasToWait()));              // what it frames may move until then
    if (current != slide.Id || !own) co_return;
    PointAtHeroes(slide);
    shown->Clips->SetBool("Open", true);
    PlayStory(slide.Id);
    if (isAction) Start("EndWhenOutOfReach", EndWhenOutOfReach(slide, isOfBattle));
    // Runs until the slide closes and compares the size once a frame. PointAtHeroes therefore has
    // to stand being called again on a slide that is already placed.
    for (Vec2 size = own->Rect().Size; own && current == slide.Id; co_yield Nothing)       // the heroes move with the window's size
        if (Vec2 before = std::exchange(size, own->Rect().Size); size != before) PointAtHeroes(slide);
}

bool TutorialClient::HasToWait() const {                                    // the player, before he can do what he is asked for
    return screens.ScreenChangeInProgress() || hub.NotificationHandler->IsAsking() || hub.ActionBlocker->IsOn();
}

// Nobody can do any more what he is asked for when the battle is over, a dialog has led elsewhere, or a hero has fallen. Nor when
// what the frame was put around has moved away: in its place something else may lie that leads nowhere.
Routine TutorialClient::EndWhenOutOfReach(const TutorialSlideData& slide, bool isOfBattle) {
    constexpr float patience = 3;                                           // seconds
    Ref<Object> wayOn;
    // Counts the seconds in a row without a way on, and one good frame sets it back to 0: after
    // 2.9 seconds out of reach and a moment within it, the full 3 have to pass again.
    for (float missing = 0; missing < patience;) {
        bool hasToWait = HasToWait();
        auto lit = slide.AllowAction ? Ref<Object>() : Lit(slide);
        // The first thing that answers in the frame, once nothing holds the player up, is
        // remembered as the right one. From then on another button at the same place doesn't
        // count.
        if (!wayOn && !hasToWait) wayOn = lit;
        bool canBeDone = hub.IsInBattle() == isOfBattle && (slide.AllowAction || (lit && lit == wayOn));
        // A screen change, a question or a blocked input is no reason to give up, so the count
        // doesn't run during these.
        missing = hasToWait || canBeDone ? 0 : missing + world.Time.UnscaledDelta;
        co_yield Nothing;
        if (current != slide.Id) co_return;
    }
    // The chain ends without its next slide, which would build on something the player hasn't
    // done, but the closing actions still run.
    Close(true);
}

// What answers a touch in the frame, if it belongs to the screen that the slide speaks of. Heroes in battle stand beside all screens.
Ref<Object> TutorialClient::Lit(const TutorialSlideData& slide) const {
    auto& frame = shown->HighlightAreas[0];
    // Whoever has reached the heroes' page already has no need of the way there, so nothing counts
    // as lit and the slide runs out.
    bool isThere = slide.ActivationId == "GoToHeroCollection" && meta.Navigation->Shows(MainMenuPage::Heroes);
    if (!frame.Active() || isThere) return {};
    auto hits = world.The<Input>().HitsAt(Onlooker(world).MiddleOf(frame));
    // Only the foremost hit is asked. Something that covers the button thus makes it count as out
    // of reach.
    auto touched = hits.empty() ? Ref<Object>() : Input::HandlerOf<IPointerClick>(hits[0]);
    bool isAnywhere = slide.HighlightScreen == ScreenType::None || hub.IsInBattle();
    bool isMeant = touched && (isAnywhere || touched->IsBelow(screens.Screen(slide.HighlightScreen).Owner()));
    return isMeant ? touched : Ref<Object>();
}

static const char* NameOfFigure(DialogueCharacter speaker) {
    switch (speaker) {
        case DialogueCharacter::Large: return "FireBrakka1";
        case DialogueCharacter::Heimdall: return "LightHero3";
        case DialogueCharacter::DwarfUnderhill: return "NatureDwarf";
        // This also serves a slide without a speaker, for which Show hides the figure.
        default: return "LightMara1";
    }
}

static std::string FigureOf(const TutorialSlideData& slide) {
    bool isCalm = slide.Expression == DialogueCharacterExpression::Default;
    // Heimdall with the default expression gives "LightHero3_Figure"; any other expression is put
    // in between in small letters, after an underscore.
    return Format("{0}{1}_Figure", NameOfFigure(slide.DialogueCharacter), isCalm ? "" : "_" + Str::ToLowerInvariant(NameOf(slide.Expression)));
}

// The data names it by a path, of which the last part counts here.
static std::string TemplateOf(const TutorialSlideData& slide, const Content& content) {
    // "A/B/Intro" becomes "Tutorial/Intro". Without a slash rfind gives npos, and adding 1 wraps
    // to 0, so the whole name is kept.
    auto own = "Tutorial/" + slide.TemplateId.substr(slide.TemplateId.rfind('/') + 1);
    return content.Has(own) ? own : "Tutorial/TutorialSlide";
}

// A hero's bubble or somebody's note. The data may name one that looks otherwise: "Left" is "Tutorial/SpeechBubbleLeft".
static std::string SpeechOf(const TutorialSlideData& slide, const Content& content) {
    bool isBubble = !slide.SpeechBubbleTemplate.empty();
    std::string usual = isBubble ? "Tutorial/SpeechBubble" : "Tutorial/Dialogue";
    auto named = isBubble ? slide.SpeechBubbleTemplate : slide.DialogueTemplate;
    // A lone "." is thus a way to ask for the usual bubble: it isn't empty, so a bubble is chosen,
    // but it adds nothing to the name.
    std::erase(named, '.');
    return content.Has(usual + named) ? usual + named : usual;
}

void TutorialClient::Show(const TutorialSlideData& slide) {
    auto& content = world.The<Content>();
    bool isAction = slide.ActivationType == TutorialSlideActivationType::GameAction;
    shown = std::make_unique<Slide>();
    shown->Bind(content.Make(TemplateOf(slide, content), place));
    shown->ActionOverlay->SetActive(!slide.AllowAction);
    if (isAction) shown->Root().GetOrAdd<VisibilityGroup>().BlocksTouches = !slide.AllowAction;

    auto& said = shown->Said;
    said.Bind(content.Make(SpeechOf(slide, content), shown->Speech));
    said.Root().SetActive(!isAction || !slide.SpeechBubbleTemplate.empty() || !slide.DialogueTemplate.empty());        // some only point
    said.Description->SetText(slide.Description());
    said.Next->Owner().SetActive(slide.ActivationType == TutorialSlideActivationType::NextButton);
    said.Ok->Owner().SetActive(slide.ActivationType == TutorialSlideActivationType::OKButton);
    auto goOn = [this] {
        // Close resets shown at once while the object still plays its closing clip, and its
        // buttons can be tapped during that time.
        if (shown) NextSlide();                                             // not once more while it goes
        world.The<Input>().DelaySecondTap();
    };
    for (auto* button : {&*said.Next, &*said.Ok}) OnTap(*button, goOn);
    if (said.Character) {
        said.Speaker->SetActive(slide.DialogueCharacter != DialogueCharacter::None && !isAction);       // nothing to touch is hidden
        said.Character->Sprite = FigureOf(slide);
        if (slide.Blurred) {
            shown->Root().SetLayer(Layer::UIDialog);
            shown->Root().Add<BackgroundBlur>();
        }
    }
}

// The hero who says it; none when he isn't there.
Ref<Object> TutorialClient::Speaker(SpeechBubbleAnchor anchor) const {
    if (anchor == SpeechBubbleAnchor::None) return {};
    if (anchor == SpeechBubbleAnchor::PartyLeader) {
        auto place = screens.Screen(ScreenType::HeroCollection).Owner().Search("PartySlots/Slot1");
        auto card = place ? place->InChildren<HeroElement>() : nullptr;
        return card ? Ref(card->Owner()) : Ref<Object>();
    }
    // The leader is 0, BattleHero2 gives 1 and the anchor numbered one higher gives 2, so the
    // battle anchors have to stay in sequence.
    return hub.HeroInBattle(anchor == SpeechBubbleAnchor::LeaderHero ? 0 : size_t(anchor) - size_t(SpeechBubbleAnchor::BattleHero2) + 1);
}

// Any anchor but the leader's means the first card on the given screen whose hero is new.
Ref<Object> TutorialClient::Highlighted(HighlightAreaAnchor anchor, ScreenType screen) const {
    if (anchor == HighlightAreaAnchor::LeaderHero) return Speaker(SpeechBubbleAnchor::LeaderHero);
    if (screen == ScreenType::None) return {};
    for (auto& card : screens.Screen(screen).Owner().AllInChildren<HeroElement>())
        if (meta.HeroCollection->IsNew(card->HeroId())) return &card->Owner();
    return {};
}

static Platform::Rect PlaceIn(const Object& root, const Object& target) {  // in units from the lower left corner of the root
    auto own = target.Rect();
    auto inRoot = [&](Vec2 point) {
        // The way through world space takes in every scale and offset between the two. With the
        // root's Min at (-640, -360), its local point (0, 0) becomes (640, 360).
        auto at = root.ToLocal(target.ToWorld({point.X, point.Y, 0}));
        return Vec2(at.X, at.Y) - root.Rect().Min;
    };
    Vec2 low = inRoot(own.Min);
    return {low, inRoot(own.Max()) - low};
}

// A frame around each hero whom the slide is about, and the hand at the first; without any the hand stays where the template has it.
void TutorialClient::PointAtHeroes(const TutorialSlideData& slide) {
    auto speaker = Speaker(slide.SpeechBubbleAnchor);
    std::vector<Ref<Object>> heroes;
    for (auto anchor : slide.HighlightAreas)
        if (auto hero = Highlighted(anchor, slide.HighlightScreen)) heroes.push_back(hero);
    // The speaker is framed only if the slide names no areas at all. If it names some and none is
    // found, there is no frame.
    if (slide.HighlightAreas.empty() && speaker) heroes.push_back(speaker);

    bool isBubble = bool(shown->Said.Tip), isAction = slide.ActivationType == TutorialSlideActivationType::GameAction;
    if (isBubble) shown->Said.Tip->SetActive(speaker || !heroes.empty());
    float middle = shown->Root().Rect().Size.Y / 2;
    if (!speaker && heroes.empty()) {                                       // what it speaks of stands at the bottom, unless the template frames it
        auto& framed = shown->HighlightAreas[0];
        // An action slide's note goes to the top unless the template's own frame is in the upper
        // half, where the note would cover it.
        bool isAbove = framed.Active() && PlaceIn(shown->Root(), framed).Center().Y > middle;
        return isAction && !isAbove ? MoveNoteUp() : void();
    }

    constexpr float frame = 6, hand = 50;
    auto put = [](Object& part, Length w, Length h, Vec2 corner) {
        // A corner below the window is lifted to its lower edge. A hero of 100 by 140 at (200, 3)
        // gets a frame of 112 by 152 at (194, 0) instead of (194, -3).
        part.SetPlace({.W = w, .H = h, .Dock = Dock::Bottom | Dock::Left, .Inset = {corner.X, 0, 0, std::max(corner.Y, 0.0f)}});
        part.SetActive(true);
    };
    // Heroes beyond the number of areas in the template get no frame.
    for (size_t i = 0; i < std::min(heroes.size(), shown->HighlightAreas.size()); i++) {
        auto at = PlaceIn(shown->Root(), *heroes[i]);
        put(shown->HighlightAreas[i], at.Size.X + 2 * frame, at.Size.Y + 2 * frame, at.Min - Vec2(frame, frame));
        // The hand keeps its size and overlaps the hero's lower right corner: with that corner at
        // (300, 200) it is put at (250, 150).
        if (i == 0) put(*shown->Hand, shown->Hand->Place().W, shown->Hand->Place().H, {at.Max().X - hand, at.Min.Y - hand});
    }
    auto at = PlaceIn(shown->Root(), speaker ? *speaker : *heroes.front());
    if (isBubble) PlaceBubble(at);
    else if (isAction || at.Center().Y < middle) MoveNoteUp();
}

void TutorialClient::MoveNoteUp() {
    auto& note = shown->Said.Root();
    auto place = note.Place();
    place.Dock = Dock::Top;
    // A fixed value and not an addition, so a repeated call after a change of size leaves the note
    // where it is.
    place.Inset.Top = 70;                                                   // below the player's bar
    note.SetPlace(place);
}

// It opens to the side with more room, and its tip stays at the hero.
void TutorialClient::PlaceBubble(const Platform::Rect& hero) {
    constexpr float hand = 50, gap = 30, margin = 16, halfTip = 17, tipAt = 67;             // the last: where the tip likes to stand
    Vec2 screen = shown->Root().Rect().Size;
    float middle = hero.Center().X;
    bool opensRight = middle <= screen.X / 2, isAbove = hero.Max().Y <= screen.Y / 2;
    // A hero whose middle is at 130 on a screen 1280 wide puts the bubble's edge at 63. The tip's
    // inset is then 130 - 63 - 17 = 50, which brings its middle back to 130. Closer to the side
    // the margin of 16 wins, and below 49 the tip can't quite reach the hero's middle.
    float fromSide = opensRight ? middle : screen.X - middle, edge = std::max(fromSide - tipAt, margin);
    auto put = [&](Object& part, float side, float end) {
        auto now = part.Place();
        now.Dock = (opensRight ? Dock::Left : Dock::Right) | (isAbove ? Dock::Bottom : Dock::Top);
        now.Inset = {opensRight ? side : 0, isAbove ? 0 : end, opensRight ? 0 : side, isAbove ? end : 0};
        part.SetPlace(now);
    };
    // Under a hero the bubble also leaves room for the hand, which hangs 50 below him; above him
    // the gap is enough.
    put(shown->Said.Root(), edge, isAbove ? hero.Max().Y + gap : screen.Y - hero.Min.Y + hand + gap);
    put(*shown->Said.Tip, std::max(fromSide - edge - halfTip, margin), -9);
}

void TutorialClient::PlayStory(const TutorialSlideDataId& slide) {
    auto& audio = world.The<Audio>();
    auto &music = audio.Playlist(MainMusic), &other = audio.Playlist(SecondMusic);
    auto is = [&slide](std::initializer_list<const char*> ids) {
        return std::ranges::any_of(ids, [&](auto* id) { return slide == TutorialSlideDataId(id); });
    };
    if (is({"PartyEdit", "Name"})) hub.PlayMenuMusic();
    if (is({"Map3"})) meta.WorldMap->SetMapScrolling(false);
    if (is({"Map4"})) Start("Move world", meta.WorldMap->PlayWorld("intro"));
    if (is({"Map5", "Map8", "Map10"})) Start("Move world", meta.WorldMap->PlayWorld("move"));
    if (is({"dung27win1", "AldasStoryOutro", "dung62boss1", "dung62win1", "dung92boss1", "dung92win1"})) audio.Play("BattleIntro", {.Variation = "StartHit"});
    // This has to stay ahead of the block below: "AldasStoryOutro" is in both, and its music is
    // silenced first, then changed, restarted and faded in.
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
    // Before the screen is initialized there may be no tab to find, so the lock is set when it is
    // first enabled, by what the player has unlocked at that time.
    if (heroInfo.IsInitialized()) refresh();
    else heroInfo.EnabledOnce.Add(*this, refresh);
}

// Only the first chest slot counts. The answer is yes if it is empty or its chest is unlocking
// with at least 1 left on the clock; a chest that isn't being unlocked, or is about to be done,
// comes before the map.
bool TutorialClient::IsMapNext() const {
    auto& slots = player.TimerChests();
    if (slots.empty() || slots.front().IsEmpty()) return true;
    auto& inventory = *metagame.InventoryEngine;
    return inventory.GetChest(slots.front()).ChestStatus() == ChestStatus::Unlocking && inventory.GetTimeUntilChestUnlock(slots.front()) >= 1;
}

}
