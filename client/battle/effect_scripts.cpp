/*
 * Moves and varies the effects of attacks: arrows that fly off in a volley, tinted lights,
 * randomly turned hits, and a screen effect that is shared by hits of one kind. Random numbers and
 * hit counts are kept in objects fetched from the world, so separate effects share them.
 */
#include "client/battle/effect_scripts.h"

#include "client/battle/battle_client.h"
#include "client/battle/battle_screen_view.h"
#include "client/shell/client_handler.h"
#include "client/visuals/tinters.h"
#include "platform/content/content.h"
#include "platform/scene/object.h"
#include "platform/ui/screen.h"

#include <cmath>
#include <map>
#include <random>

namespace Qor::Client {

using Platform::Vec3;

// --- arrows ---------------------------------------------------------------------------------------------------------------

void rangedAttackArrowScript::StartArrowSequence(Vec3 aim) { Run(Volley(aim)); }

Routine rangedAttackArrowScript::Volley(Vec3 aim) {
    static constexpr float drawing = 0.2f, between = 0.1f, beside = 40;
    auto arrows = Owner().Children();
    // Spreads the arrows evenly around the middle: three lie at -40, 0 and 40, two at -20 and 20.
    auto sideOf = [&](size_t i) { return beside * (float(i) - float(arrows.size() - 1) / 2); };
    for (size_t i = 0; i < arrows.size(); i++) arrows[i]->SetLocalPosition(Vec3(sideOf(i), 0, 0));
    co_yield WaitSeconds(drawing);
    float unit = World().The<Platform::Screen>().Scale();
    for (size_t i = 0; i < arrows.size(); i++) {
        // The offset is in local units, but the aim is a world position, hence the scale. A flight
        // takes twice the pause between two starts, so the next arrow leaves while this one is
        // still under way.
        Run(Flight(arrows[i], aim + Vec3(sideOf(i) * unit, 0, 0)));
        co_yield WaitSeconds(between);
    }
}

// Faster and faster, and smaller as it goes away.
Routine rangedAttackArrowScript::Flight(Platform::Ref<Platform::Object> arrow, Vec3 aim) {
    static constexpr float duration = 0.2f, farScale = 0.75f;
    Vec3 from = arrow->Position();
    for (float passed = 0; arrow && passed < duration;) {
        passed = std::min(passed + Time().Delta, duration);
        // At half time part is 0.25 and the scale 0.9375; at the end they are 1 and 0.75.
        float part = std::pow(passed / duration, 2.0f), scale = 1 + (farScale - 1) * part;
        arrow->SetPosition(from + (aim - from) * part);
        arrow->SetLocalScale({scale, scale, 1});
        co_yield Nothing;
    }
    // Hidden and not destroyed, as it remains a child of this object.
    if (arrow) arrow->SetShown(false);
}

void FlyingEffect::Tint(Engine::Elements element) { TintParts(Owner(), element); }

// --- hits -----------------------------------------------------------------------------------------------------------------

struct EffectChance {                                                       // how effects vary decides nothing
    explicit EffectChance(Platform::World&) {}
    std::minstd_rand Random;
};

void randomRot::OnEnable() {
    auto& random = World().The<EffectChance>().Random;
    // The distribution needs its upper bound to be no lower than the first, so if the two are
    // given the wrong way round, the lower bound counts for both.
    auto between = [&](float least, float most) { return std::uniform_real_distribution<float>(least, std::max(least, most))(random); };
    float x = between(Xmin, Xmax), y = between(Ymin, Ymax), z = between(Zmin, Zmax);
    Owner().SetRotation(Platform::Quat::Euler({x, y, z}));
}

struct HitScreens {                                                         // hits since the last one of their kind has ended
    explicit HitScreens(Platform::World&) {}
    std::map<std::string, int32_t> Count;
};

void HitEffectScreen::OnEnable() {
    auto* hub = ClientHandler::Of(World());
    if (HitScreen.empty() || !hub || !hub->BattleClient) return;
    // Of three hits at once only the first makes the screen effect; the others just raise the
    // count to 2 and 3.
    if (++World().The<HitScreens>().Count[HitScreen] > 1) return;
    World().The<Platform::Content>().Make(HitScreen, hub->BattleClient->Screen().SpecialAbilityEffects);
}

// Erased and not lowered: the first hit to end clears the count, and the next to begin makes a new
// screen effect. Erasing a name that was never counted does nothing.
void HitEffectScreen::OnDisable() { World().The<HitScreens>().Count.erase(HitScreen); }

}
