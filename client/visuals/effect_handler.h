#pragma once

#include "client/fwd.h"
#include "core/enumeration.h"
#include "engine/foundation/enums.h"
#include "platform/scene/object.h"
#include "platform/ui/graphic.h"

#include <optional>

namespace Qor::Client {

ENUM(Effect, int32_t, Ability, Status, Other, AbilityCharge, HitEffect)
ENUM(FeedbackMessage, int32_t, Damage, CriticalHit, ResistantHit, HeroHeal, MonsterHeal)

struct EffectOptions {
    bool DestroyAutomatically = false;
    Platform::Object* Parent = nullptr;
    std::string Layer;
    bool AttackPlayer = false;
    float DeltaY = 0;
};
struct FeedbackOptions {
    Platform::Object* Parent = nullptr;
    std::optional<Platform::Color> Color;
    Platform::Vec2 Offset;
    Engine::Traits Traits = Engine::Traits::None;
    Engine::Elements Elements = Engine::Elements::None;
    bool Reflect = false, Destroy = false, Leech = false, Critical = false;
};

// Effects and floating texts, for menus and battle.
class EffectHandler : public Platform::Living {
public:
    explicit EffectHandler(ClientHandler& hub);
    // empty when there is no such effect
    Platform::Ref<Platform::Object> InstantiateEffect(Platform::Object& target, Effect kind, const std::string& id,
                                                      EffectOptions options = {});
    // id + "HitEffect"
    Platform::Ref<Platform::Object> InstantiateAbilityHitEffect(Platform::Object& target, const std::string& id,
                                                            EffectOptions options = {});
    // a floating text
    void InstantiateFeedback(Platform::Object& target, FeedbackMessage message, const std::string& text, FeedbackOptions options = {});
    void DestroyEffect(Platform::Object& target, const std::string& id);    // the oldest of that name
    void HideEffects(Platform::Object& target);
    void ShowEffects(Platform::Object& target);
private:
    ClientHandler& hub;
};

void AddStatusEffect(Platform::Object& target, Engine::ActorStatus added, bool isHero, float deltaY);
void RemoveStatusEffect(Platform::Object& target, Engine::ActorStatus removed, bool isHero);

}
