#pragma once

#include "client/fwd.h"
#include "core/enumeration.h"
#include "engine/foundation/enums.h"
#include "platform/scene/object.h"
#include "platform/ui/graphic.h"

#include <optional>

namespace Qor::Client {

ENUM(Effect, int32_t, Ability, Status, Other, AbilityCharge, HitEffect)
ENUM(EffectMovement, int32_t, Static, Random, Vertical)
ENUM(FeedbackMessage, int32_t, Damage, CriticalHit, ResistantHit, HeroHeal, MonsterHeal, HeroDamage, Dodged)

struct EffectOptions {
    Platform::Object* Parent = nullptr;                                     // else the target, with which it goes
    float DeltaY = 0;
    std::string DamageText;                                                 // for content whose effects have a text of this name
};
struct FeedbackOptions {
    Platform::Object* Parent = nullptr;
    std::optional<Platform::Color> Color;
    Platform::Vec2 Offset;
    Engine::Traits Traits = Engine::Traits::None;
    Engine::Elements Elements = Engine::Elements::None;
    bool Reflect = false, Destroy = false, Leech = false, Critical = false;
    bool Shielded = false;                                                  // a shield took it all
    EffectMovement Movement = EffectMovement::Static;                       // for content whose texts don't rise by a clip of their own
};

Platform::Color Readable(Platform::Color color);                            // half white, for texts over the fight

// Effects and floating texts, for menus and battle. Each ends with its own clip. Nothing is shown over what is switched off.
class EffectHandler : public Platform::Living {
public:
    explicit EffectHandler(ClientHandler& hub);
    // In the middle of the target; empty when there is no such effect.
    Platform::Ref<Platform::Object> InstantiateEffect(Platform::Object& target, Effect kind, const std::string& id, EffectOptions options = {});
    // id + "HitEffect"
    Platform::Ref<Platform::Object> InstantiateAbilityHitEffect(Platform::Object& target, const std::string& id, EffectOptions options = {});
    // A floating text. It lifts those that it would cover.
    void InstantiateFeedback(Platform::Object& target, FeedbackMessage message, const std::string& text, FeedbackOptions options = {});
    void DestroyEffect(Platform::Object& target, const std::string& id);    // the oldest of that name
    void HideEffects(Platform::Object& target);
    void ShowEffects(Platform::Object& target);

    void AddStatusEffect(Platform::Object& target, Engine::ActorStatus added, float deltaY = 0);      // one for each, with its sound
    void PlayStatusSound(Engine::ActorStatus status);
    void RemoveStatusEffect(Platform::Object& target, Engine::ActorStatus removed);
private:
    void Forget(const Platform::Object& effect);
    void SetShown(const Platform::Object& target, bool value);
    void Lift(Platform::Object& text);
    static Routine MoveFeedback(Platform::Ref<Platform::Object> text, Platform::Vec3 target, EffectMovement movement);

    struct Shown {
        int32_t Target;
        std::string Id;
        Platform::Ref<Platform::Object> Object;
    };
    Platform::World& world;
    std::vector<Shown> shown;                                               // the oldest first
    std::vector<Platform::Ref<Platform::Object>> texts;
};

}
