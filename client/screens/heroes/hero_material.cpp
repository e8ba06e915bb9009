/*
 * Finds which of the player's heroes can be given up for a material, and draws a material's slot
 * with its card, count and state. The filter keeps the collected heroes that fit the material and
 * pass the caller's test, and the slot runs the same filter to tell whether enough of them exist.
 * No choice is kept here: the caller passes in the chosen heroes and gets each tap back through a
 * callback with the slot's index.
 */
#include "client/screens/heroes/hero_material.h"

#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout.h"
#include "client/visuals/hero_stars.h"
#include "client/visuals/icons.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

namespace {

struct UnknownHero : ViewOf<UnknownHero> {
    static inline const Strings Of{"MenuRandomHeroUILayoutPrefab"};
    Link<Object> Stars{*this, "Stars"}, ElementPlace{*this, "ElementPlace"};
    Link<Image> Element{*this, "Element"};
};

struct MaterialSlot : ViewOf<MaterialSlot> {
    static inline const Strings Of{"Heroes/MaterialSlot"};
    Link<Object> Hero{*this, "Hero"}, Ready{*this, "Ready"}, Add{*this, "Add"}, Available{*this, "Add/Available"}, Unavailable{*this, "Add/Unavailable"};
    Link<Text> Amount{*this, "Amount"};
};

}

// A Hero material names one kind and ignores stars and element. The others need the exact star
// count; Random stops there, and the rest also compare the element for equality, so sharing one
// element out of several is not a match.
static bool Fits(const HeroData& kind, const HeroSacrificeData& material) {
    if (material.Type == HeroSacrificeType::Hero) return kind.Id == material.HeroDataId;
    return kind.Stars == material.Stars && (material.Type == HeroSacrificeType::Random || kind.Elements == material.Element);
}

// Erases from a local list, so the collection itself stays whole. The caller's test runs only for
// heroes that already fit the material.
std::vector<HeroId> GetHeroAvailableSacrifices(Metagame& metagame, const HeroSacrificeData& material, const HeroTest& isValid) {
    auto heroes = metagame.Player.HeroCollection().CollectedHeroes();
    std::erase_if(heroes, [&](auto& id) { return !Fits(metagame.HeroEngine->GetHero(id).HeroData(), material) || !isValid(id); });
    return heroes;
}

Object& ShowAnyHero(Object& place, int32_t stars, std::optional<Elements> element) {
    auto& card = place.World().The<Content>().Make("MenuRandomHeroUILayoutPrefab", place);
    UnknownHero view;
    view.Bind(card);
    RefreshStars(*view.Stars, stars, stars);
    view.ElementPlace->SetActive(element.has_value());
    if (element) {
        ShowMember(card, *element);
        view.Element->Sprite = ElementIcon(*element);
    }
    ScaleToParent(card);
    return card;
}

bool RefreshHeroMaterialSlot(int32_t index, Object& slot, const HeroSacrificeData& material, const std::vector<std::vector<HeroId>>& chosen,
                             const HeroTest& isValid, std::function<void(int32_t)> onClick) {
    auto& hub = *ClientHandler::Of(slot.World());
    // Throws if the index has no entry in chosen, so the caller needs one list for each material,
    // even an empty one.
    auto count = int32_t(chosen.at(size_t(index)).size());
    bool isComplete = count == material.Count;
    MaterialSlot view;
    view.Bind(slot);
    auto onTap = [index, onClick = std::move(onClick)] { onClick(index); };
    // A slot is drawn again after each change, and without this the new card would be added to the
    // old one.
    DespawnChildren(*view.Hero);
    bool isOfElement = material.Type == HeroSacrificeType::Element;
    if (material.Type == HeroSacrificeType::Hero) hub.HeroHandler->AddKind(*view.Hero, material.HeroDataId, onTap).SetGray(!isComplete);
    else OnTap(ShowAnyHero(*view.Hero, material.Stars, isOfElement ? std::optional(material.Element) : std::nullopt).GetOrAdd<Button>(), onTap);

    view.Amount->SetText(Format("{0}/{1}", count, material.Count));
    view.Amount->Color = isComplete ? AmountColor(true) : Color{};
    view.Ready->SetActive(isComplete);
    view.Add->SetActive(!isComplete);
    if (isComplete) return true;
    // Compares with the whole Count, not with what is still lacking: with 1 of 3 chosen, three
    // heroes must still pass the filter.
    bool isAvailable = int32_t(GetHeroAvailableSacrifices(hub.Game.Metagame(), material, isValid).size()) >= material.Count;
    view.Available->SetActive(isAvailable);
    view.Unavailable->SetActive(!isAvailable);
    return false;
}

}
