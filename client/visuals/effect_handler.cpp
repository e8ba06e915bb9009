#include "client/visuals/effect_handler.h"

#include "client/missing.h"

namespace Qor::Client {

EffectHandler::EffectHandler(ClientHandler& hub) : hub(hub) {}
Platform::Ref<Platform::Object> EffectHandler::InstantiateEffect(Platform::Object& target, Effect kind, const std::string& id,
                                                            EffectOptions options) { return Missing(); }
Platform::Ref<Platform::Object> EffectHandler::InstantiateAbilityHitEffect(Platform::Object& target, const std::string& id,
                                                            EffectOptions options) { return Missing(); }
void EffectHandler::InstantiateFeedback(Platform::Object& target, FeedbackMessage message, const std::string& text,
                                        FeedbackOptions options) { Missing(); }
void EffectHandler::DestroyEffect(Platform::Object& target, const std::string& id) { Missing(); }
void EffectHandler::HideEffects(Platform::Object& target) { Missing(); }
void EffectHandler::ShowEffects(Platform::Object& target) { Missing(); }
void AddStatusEffect(Platform::Object& target, Engine::ActorStatus added, bool isHero, float deltaY) { Missing(); }
void RemoveStatusEffect(Platform::Object& target, Engine::ActorStatus removed, bool isHero) { Missing(); }

}
