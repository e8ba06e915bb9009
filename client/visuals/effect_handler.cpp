/*
 * Shows what befalls figures in a fight: pooled effects on their bodies, and texts that float over
 * them. InstantiateEffect spawns a prefab from its folder's pool and notes it under target and
 * name, by which it is later hidden, shown or ended; hits and statuses take the same path with
 * composed names. InstantiateFeedback makes a new text, keeps it on the display, has Lift push
 * earlier ones out of its way and then starts its movement. Both lists hold references whose
 * objects may be gone, so these are tested or cleared before use.
 */
#include "client/visuals/effect_handler.h"

#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "core/log.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/pools.h"
#include "platform/ui/screen.h"
#include "platform/ui/text.h"

#include <cmath>
#include <numbers>
#include <random>

namespace Qor::Client {

using namespace Platform;
using Engine::ActorStatus;

EffectHandler::EffectHandler(ClientHandler& hub) : world(hub.World) {}

// --- effects --------------------------------------------------------------------------------------------------------------

static std::string FolderOf(Effect kind) {
    switch (kind) {
        case Effect::Ability: return "Effects/Abilities";
        case Effect::Status: return "Effects/StatusEffects";
        case Effect::AbilityCharge: return "Effects/Abilities/ChargeEffects";
        case Effect::HitEffect: return "Effects/Abilities/HitEffects";
        case Effect::Other: break;
    }
    return "Effects";
}

static Object& PlaceOn(Object& target) {
    // A figure can set a child aside for its effects; without one they hang on the figure itself.
    auto place = target.Search("Effects");
    return place ? *place : target;
}

// Figures have their feet below and their name around them: blows land on the body.
static Object& BodyOf(Object& target) {
    auto body = target.Search("HeroPortrait");
    return body ? *body : target;
}

static Vec3 SeenFrom(const Object& viewer, const Object& body) {
    auto point = body.ToWorld(body.Rect().Center());
    // Flat layers count in pixels. A point is converted only when a flat viewer looks at a body
    // that isn't flat.
    bool crosses = Screen::IsFlat(viewer.Layer()) && !Screen::IsFlat(body.Layer());
    return crosses ? Vec3(body.World().The<Screen>().PixelsOf(body.Layer(), point)) : point;
}

// Blows are drawn for monsters, what befalls heroes for their cards: elsewhere they grow or shrink. They grow less than the
// great ones themselves, or nobody would see these behind them.
static float SizeOn(const Object& target, const Object& place, Effect kind, std::string_view id) {
    static constexpr float monster = 180, card = 109;
    if (kind == Effect::Other) return 1;
    // Hits are measured against a monster's width, except the one made for heroes.
    float drawnFor = kind == Effect::HitEffect && id != "HeroHitEffect" ? monster : card;
    // The division cancels the parent's own scale. A target 218 wide against a card of 109 would
    // give 2, is held to 1.4, and under a parent of scale 2 becomes 0.7.
    return std::clamp(target.Size().X / drawnFor, 0.6f, 1.4f) / place.LocalScale().X;      // the place grows with its figure
}

Ref<Object> EffectHandler::InstantiateEffect(Object& target, Effect kind, const std::string& id, EffectOptions options) {
    auto& parent = options.Parent ? *options.Parent : PlaceOn(target);
    // An inactive parent or an empty id is no error: there is just no effect, and the caller gets
    // an empty reference.
    if (!parent.Active() || id.empty()) return {};
    auto name = id == "NoneHitEffect" ? std::string("MeleeHitEffect") : id;
    auto folder = FolderOf(kind);
    if (!world.The<Content>().Has(folder + "/" + name)) {
        ClientLog.Warning("prefab for effect {0}/{1} not found", folder, name);
        ClientLog.Error("Tried to instantiate invalid effect '{0}', there is no such thing! Target Obj: {1}, Effect: {2}, Parent: {3}",
                        name, target.Path(), NameOf(kind), parent.Path());
        return {};
    }
    auto& effect = world.The<Pools>()[folder].Spawn(name, parent);
    effect.GetOrAdd<PooledInstance>().Init(folder);
    // The pool may hand out an object that an ended effect used before. Its old entry has to go,
    // or DestroyEffect for the earlier target would end this new effect. It must also happen
    // before the new entry is added, which it would remove as well.
    Forget(effect);
    float size = SizeOn(target, parent, kind, name);
    // A reused object may still be hidden from its last use.
    effect.SetShown(true);
    effect.SetLocalScale({size, size, 1});
    effect.SetPosition(SeenFrom(parent, BodyOf(target)));
    // Added in the parent's coordinates, after the position in the world has been set.
    if (options.DeltaY != 0) effect.SetLocalPosition(effect.LocalPosition() + Vec3(0, options.DeltaY, 0));
    if (auto text = effect.Search("DamageText")) text->GetOrAdd<Text>().SetText(options.DamageText);
    shown.push_back({target.Id(), name, effect});
    return effect;
}

Ref<Object> EffectHandler::InstantiateAbilityHitEffect(Object& target, const std::string& id, EffectOptions options) {
    // "Fire" becomes "FireHitEffect", while a name that already ends so stays. The empty id is
    // caught here, since with the ending added it would pass the check in InstantiateEffect.
    return id.empty() ? Ref<Object>() : InstantiateEffect(target, Effect::HitEffect, id.ends_with("HitEffect") ? id : id + "HitEffect", options);
}

// Its last use, and whatever has ended meanwhile.
void EffectHandler::Forget(const Object& effect) {
    std::erase_if(shown, [&](auto& one) { return !one.Object || one.Object.Get() == &effect || !one.Object->ActiveSelf(); });
}

void EffectHandler::DestroyEffect(Object& target, const std::string& id) {
    // Takes the oldest entry that matches: if the same effect was made twice on a target, it takes
    // two calls to end both.
    auto found = std::ranges::find_if(shown, [&](auto& one) { return one.Target == target.Id() && one.Id == id; });
    if (found == shown.end()) return;
    // Copied first, as erasing the entry makes the iterator invalid.
    auto effect = found->Object;
    shown.erase(found);
    // One that has already ended by itself is not despawned a second time.
    if (effect && effect->ActiveSelf()) effect->Get<PooledInstance>()->Despawn();
}

void EffectHandler::SetShown(const Object& target, bool value) {
    // The entries stay in the list, so what was hidden can be shown again.
    for (auto& one : shown)
        if (one.Target == target.Id() && one.Object) one.Object->SetShown(value);
}

void EffectHandler::HideEffects(Object& target) { SetShown(target, false); }
void EffectHandler::ShowEffects(Object& target) { SetShown(target, true); }

// --- statuses -------------------------------------------------------------------------------------------------------------

void EffectHandler::AddStatusEffect(Object& target, ActorStatus added, float deltaY) {
    // The value may hold several statuses at once: each gets its own effect and sound.
    for (auto status : Enumerate(added)) {
        // in the middle, while the others rise past it
        bool stays = HasAny(status, ActorStatus::Frozen | ActorStatus::Stunned | ActorStatus::Taunting);
        auto effect = InstantiateEffect(target, Effect::Status, NameOf(status) + "StatusEffect", {.DeltaY = stays ? 0 : deltaY});
        if (auto icon = effect ? effect->Search("Icon") : nullptr) icon->GetOrAdd<Image>().Sprite = NameOf(status) + "StatusIcon";
        // Doesn't depend on the effect: the sound is asked for even where no picture could be
        // made.
        PlayStatusSound(status);
    }
}

void EffectHandler::PlayStatusSound(ActorStatus status) {
    auto* sound = status == ActorStatus::Poisoned || status == ActorStatus::Suicide ? "StatusPoison"
                  : status == ActorStatus::Corrupted                                ? "StatusCorrupt"
                  : status == ActorStatus::Burning                                  ? "StatusBurn"
                                                                                    : nullptr;
    // One sound with variations; statuses not named above stay silent.
    if (sound) world.The<Audio>().Play("StatusEffect", {.Variation = sound});
}

void EffectHandler::RemoveStatusEffect(Object& target, ActorStatus removed) {
    // The name must be composed just as in AddStatusEffect, or the effect isn't found.
    for (auto status : Enumerate(removed)) DestroyEffect(target, NameOf(status) + "StatusEffect");
}

// --- floating texts -------------------------------------------------------------------------------------------------------

static std::string TemplateOf(FeedbackMessage message, bool critical) {
    // Two things are called critical: the flag picks the template of a critical blow, while the
    // message CriticalHit alone means a stronger element. With the flag the element shows only in
    // the signs.
    if (message == FeedbackMessage::Damage || message == FeedbackMessage::ResistantHit || message == FeedbackMessage::CriticalHit) {
        if (critical) return "CriticalHit";
        return message == FeedbackMessage::CriticalHit ? "ElementBoostDamage" : "Damage";
    }
    return NameOf(message);
}

// Halfway to white, so that dark colours can be read: pure red {1, 0, 0} becomes {1, 0.5, 0.5}.
Color Readable(Color color) { return {(1 + color.R) / 2, (1 + color.G) / 2, (1 + color.B) / 2, 1}; }

// Signs over the number: whether the element was stronger or weaker, and what took part in the blow.
static void ShowSigns(Object& text, FeedbackMessage message, const FeedbackOptions& options) {
    auto row = text.Search("Signs");
    if (!row) return;
    std::vector<std::string> signs;
    if (message == FeedbackMessage::CriticalHit) signs.push_back("NatureUp");
    if (message == FeedbackMessage::ResistantHit) signs.push_back("FireDown");
    for (auto trait : Enumerate(options.Traits)) signs.push_back(NameOf(trait) + "TraitIcon");
    for (auto element : Enumerate(options.Elements)) signs.push_back(NameOf(element));
    if (options.Reflect) signs.push_back("Reflect");
    if (options.Destroy) signs.push_back("Destroy");
    if (options.Leech) signs.push_back("Leech");
    // The row's children are the places there are: spare ones are switched off, and signs beyond
    // them are dropped, the last added first.
    for (size_t i = 0; i < row->ChildCount(); i++) {
        row->Child(i).SetActive(i < signs.size());
        if (i < signs.size()) row->Child(i).GetOrAdd<Image>().Sprite = signs[i];
    }
}

// A number stays on the display and, high up, beside the buttons at its right edge, which are wanted during the fight, too.
static Vec3 InSight(const Object& text, Vec3 place) {
    static constexpr float rise = 50, buttonsEnd = 190, buttons = 72, margin = 8, least = 70;
    auto& screen = text.World().The<Screen>();
    float scale = screen.Scale(), fromTop = (screen.Pixels().Y - place.Y) / scale, half = text.Get<Text>()->Measure(0).Natural / 2;
    float left = std::max(least, half + margin) * scale;
    // The text will rise, so its height is judged 50 units further up. At scale 1, a text 100 wide
    // and 230 below the top counts as 180 and keeps 122 from the right edge; at 300 below the top
    // it keeps only 70.
    float right = std::max(least, half + (fromTop - rise < buttonsEnd ? buttons : margin)) * scale;
    // The left bound is applied last and so wins where the display is too narrow for both.
    place.X = std::max(left, std::min(place.X, screen.Pixels().X - right));
    return place;
}

void EffectHandler::InstantiateFeedback(Object& target, FeedbackMessage message, const std::string& text, FeedbackOptions options) {
    auto& parent = options.Parent ? *options.Parent : PlaceOn(target);
    if (!target.Active() || !parent.Active()) return;
    // A blow of 0 gets grey writing and neither the critical template nor a sign for a stronger or
    // weaker element.
    auto isNothing = text == "0";
    auto& made = world.The<Content>().Make("Effects/FeedbackEffects/FeedbackMessages/" + TemplateOf(message, options.Critical && !isNothing), parent);
    auto& written = made.GetOrAdd<Text>();
    // Without a text the template keeps its own words.
    if (!text.empty()) written.SetText(text);
    // A shielded number takes the given colour unchanged, others a lighter one. An unshielded
    // critical hit keeps the colour of its template.
    if (isNothing) written.Color = {0.5f, 0.5f, 0.5f, 1};
    else if (options.Color && (!options.Critical || options.Shielded)) written.Color = options.Shielded ? *options.Color : Readable(*options.Color);
    if (auto shield = made.Search("Shield")) shield->SetActive(options.Shielded);
    ShowSigns(made, isNothing ? FeedbackMessage::Damage : message, options);

    auto& screen = world.The<Screen>();
    float scale = screen.Scale(), top = 185 * scale;                        // room for those that it lifts
    auto place = SeenFrom(parent, BodyOf(target)) + Vec3(options.Offset.X * scale, options.Offset.Y * scale, 0);
    place.Y = std::min(place.Y, screen.Pixels().Y - top);
    made.SetPosition(InSight(made, place));
    static constexpr float readable = 1.7f;                                 // times the usual speed
    // Slows the animation as the game speeds up: at time scale 1 it stays 1, at 2 it is 0.85 and
    // at 4 it is 0.425, which both come to 1.7 in all.
    if (auto clips = made.Get<Animator>()) clips->Speed = std::min(1.0f, readable / std::max(world.Time.Scale, 1.0f));
    // Lift compares the others with this text's place, so the position has to be final by now.
    Lift(made);
    // The vertical offset counts twice: once for where the text starts, once more for how far it
    // rises.
    auto aim = made.Position() + Vec3(0, options.Offset.Y * scale, 0);
    if (options.Movement != EffectMovement::Static) world.Coroutines.Start("MoveFeedback", MoveFeedback(made, aim, options.Movement));
}

// Up to its aim; by chance: thrown aside, from where it flies back through the place where it was made.
Routine EffectHandler::MoveFeedback(Ref<Object> text, Vec3 target, EffectMovement movement) {
    static constexpr float speed = 0.1f, near = 10, step = 100;             // the latter in units
    // Shared by all texts and started from the default seed, so each run of the program draws the
    // same sequence.
    static std::minstd_rand chance;
    float scale = text->World().The<Screen>().Scale();
    if (movement == EffectMovement::Random) {
        auto any = [](float least, float most) { return std::uniform_real_distribution(least, most)(chance); };
        float angle = any(0, 2 * std::numbers::pi_v<float>);
        Vec3 way = Vec3(std::cos(angle), std::sin(angle)) * (any(1, 3) * step * scale), start = text->Position();
        text->SetPosition(start + way);
        // The factor lies between 0.2 and -1. Thrown 200 units to the right, a draw of 1.5 gives
        // -0.5, so the text flies to 100 units left of its start. The aim passed in is not used
        // here.
        target = start + way * (1 - any(0.8f, 2));
    }
    // The text may be gone after any frame, so the reference is tested before each step.
    while (text && (text->Position() - target).XY().Length() >= near * scale) {
        MoveTowards(text, target, {}, 1, speed, false);
        co_yield Nothing;
    }
}

void EffectHandler::Lift(Object& text) {
    float scale = world.The<Screen>().Scale(), line = 44 * scale;
    auto heightOf = [&](Object& one) {                                      // signs stand above their number
        auto signs = one.Search("Signs");
        bool hasSigns = signs && std::ranges::any_of(signs->Children(), [](auto& sign) { return sign->ActiveSelf(); });
        return hasSigns ? line + 24 * scale : line;
    };
    auto widthOf = [scale](Object& one) { return one.Get<Text>()->Measure(0).Natural * scale; };
    // Must come first, as the loop below uses each reference without a test.
    std::erase_if(texts, [](auto& other) { return !other; });
    auto own = text.Position();
    // The next free height, and the lower end of the band in which others are in the way.
    float free = own.Y + heightOf(text), lowest = own.Y - line - 26 * scale;           // from there they would rise into it
    // From the newest to the oldest, so that newer texts stay nearer to the figure.
    for (auto other = texts.rbegin(); other != texts.rend(); ++other) {
        auto place = (*other)->Position();
        // Left alone are texts far enough to the side, those already above the free height and
        // those well below.
        if (std::abs(place.X - own.X) > (widthOf(text) + widthOf(**other)) / 2 + 8 * scale || place.Y > free || place.Y < lowest) continue;
        (*other)->SetPosition(InSight(**other, {place.X, free, place.Z}));
        // At scale 1 without signs, a new text at 300 makes 344 free. One at 310 moves there and
        // frees 388, to which the next at 350 then moves.
        free += heightOf(**other);
    }
    // Added at the end, which keeps the list in order of age and the text from being compared with
    // itself.
    texts.push_back(text);
}

}
