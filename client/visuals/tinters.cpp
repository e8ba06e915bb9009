/*
 * Colours the graphics of an object by element or rarity. The derived tinters only choose a
 * colour; HeroTinter::Tint applies and remembers it, and LateUpdate can apply it again each frame.
 * Calling ElementTinter::Init before Start settles the colour, since Start then leaves it alone.
 */
#include "client/visuals/tinters.h"

#include "client/shell/client_handler.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_layout.h"
#include "client/visuals/scene_scripts.h"
#include "core/log.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/hero_engine.h"

#include <array>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

void HeroTinter::Tint(Color color) {
    // Alpha replaces the alpha of the colour passed in, which is ignored.
    current = {color.R, color.G, color.B, Alpha};
    for (auto& graphic : Owner().GetAll<Graphic>()) graphic->Color = current;
    // Only the first colour of the trail changes; an empty list stays empty.
    if (auto trail = Owner().Get<Trail>(); trail && !trail->colors.empty()) trail->colors.front() = current;
}

void HeroTinter::LateUpdate() {
    if (TintEveryFrame) Tint(current);
}

static std::optional<Color> ColorOf(Elements element) {
    static const std::array<std::pair<Elements, Color>, 5> colors{{{Elements::Fire, {1, 0, 0, 1}},
                                                                   {Elements::Water, {0, 0, 1, 1}},
                                                                   {Elements::Nature, {0, 1, 0, 1}},
                                                                   {Elements::Light, {1, 0.92156863f, 0.015686275f, 1}},
                                                                   {Elements::Dark, {1, 0, 1, 1}}}};
    for (auto& [known, color] : colors)
        if (known == element) return color;
    return std::nullopt;
}

// Of whoever stands above it.
Elements ElementTinter::ElementOfActor() const {
    auto* hub = ClientHandler::Of(World());
    auto actor = Owner().InParents<HeroElement>(true);
    // A missing hub, HeroElement or hero ends in Elements::None, which callers take as no element
    // found.
    auto* hero = hub && actor ? hub->Game.Metagame().HeroEngine->TryGetHero(actor->HeroId()) : nullptr;
    return hero ? hero->Elements() : Elements::None;
}

void ElementTinter::Init(Elements element) {
    isInited = true;
    auto color = ColorOf(element);
    // The given element comes first, then that of the actor above. If neither has a colour, a
    // warning is logged and magenta is used, the same as for Dark.
    if (!color) color = ColorOf(ElementOfActor());
    if (!color) ClientLog.Warning("Couldn't find proper color for element {0}!", element);
    Tint(color.value_or(Color{1, 0, 1, 1}));
}

void ElementTinter::Start() {
    // Passing None makes Init look to the actor. Without one, nothing is tinted and no warning is
    // logged.
    if (!isInited && ElementOfActor() != Elements::None) Init(Elements::None);
}

void TintParts(Object& object, Elements element) {
    for (auto& tinter : object.AllInChildren<ElementTinter>(true)) tinter->Init(element);
}

void RarityTinter::Init(Rarity rarity) { Tint(GetHeroRarityColor(rarity)); }

}
