/*
 * Builds the cards, figures and small faces that stand for heroes and monsters. Menu cards are
 * spawned from a pool and carry the pool's name so that they can go back; the rest is made from
 * content by Make. Both start in the world's Workshop without a place, and are then put under a
 * parent here or by the caller. Portrait names go through PortraitOf, so kinds that share a
 * picture resolve alike everywhere.
 */
#include "client/visuals/hero_handler.h"

#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/info_client.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "platform/content/content.h"
#include "platform/scene/pools.h"
#include "platform/scene/world.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// A kind that the tables lack gets its own id back, so callers can build a sprite name without
// looking the kind up first.
std::string PortraitOf(const Metagame& metagame, const HeroDataId& hero) {
    auto* kind = metagame.Conf.heroes.Find(hero);
    return (kind && !kind->PortraitId.IsEmpty() ? kind->PortraitId : hero).StringValue();
}

Ref<HeroLayout> HeroHandler::SpawnCard(const std::string& templateName, PooledInstance* parent) {
    const std::string poolName = "Heroes/UILayouts";
    // The same pool name goes to Spawn and to PooledInstance, and the two have to agree for the
    // card to return where it came from. GetOrAdd is used because a card that comes back from the
    // pool may already have its components.
    auto& card = hub.World.The<Pools>()[poolName].Spawn(templateName, hub.World.Workshop);
    auto& instance = card.GetOrAdd<PooledInstance>();
    if (parent) instance.Init(poolName, *parent);
    else instance.Init(poolName);
    return card.GetOrAdd<HeroLayout>();
}

Ref<HeroLayout> HeroHandler::InstantiateMenuHeroLayoutSmall(PooledInstance* parent) { return SpawnCard("MenuHeroUILayoutPrefab", parent); }
Ref<HeroLayout> HeroHandler::InstantiateMysteryHeroLayoutSmall() { return SpawnCard("MenuMysteryHeroPrefab", nullptr); }

HeroLayout& HeroHandler::AddKind(Object& place, const HeroDataId& hero, std::function<void()> onTap, bool heroElement) {
    auto callbacks = std::make_shared<HeroLayoutCallbacks_herodata>(hub.Game.Metagame());
    callbacks->IsStarsActive = callbacks->IsElementActive = [](auto&) { return true; };
    if (onTap) callbacks->OnClick = [onTap = std::move(onTap)](auto&, auto&) { onTap(); };
    auto card = InstantiateMenuHeroLayoutSmall();
    // The kind stands in for the hero's id as well, since no owned hero is behind this card. The
    // reset comes after the callbacks are complete, because it draws the card from them at once.
    card->ResetHeroLayoutSmall(hero, hero, heroElement, callbacks);
    card->Owner().SetParent(place);
    ScaleToParent(card->Owner());
    return *card;
}

// The caller has to give the object a parent, else it stays in the Workshop.
Object& HeroHandler::Make(std::string_view id) { return hub.World.The<Content>().Make(id, hub.World.Workshop); }

Object& HeroHandler::InstantiateBattleHeroLayoutSmall() { return Make("Heroes/UILayouts/BattleHeroUILayoutPrefab"); }

static std::string_view HealthBarOf(MonsterType type) {
    switch (type) {
        case MonsterType::Normal: return "Heroes/UILayouts/HealthBar";
        case MonsterType::PvP: return "Heroes/UILayouts/PvPHealthBar";
        case MonsterType::GuildBoss: return "Heroes/UILayouts/GuildBossHealthBar";
        // Whatever has no bar of its own above gets the boss bar, including types added later.
        default: return "Heroes/UILayouts/BossHealthBar";
    }
}

Object& HeroHandler::InstantiateBattleMonsterLayoutLarge(const HeroDataId& portrait, MonsterType type) {
    auto& figure = Make("Heroes/UILayouts/BattleMonsterLargeUILayoutPrefab");
    auto& bar = Make(HealthBarOf(type));
    // The template's name differs by type, so the bar gets one fixed name by which it can be
    // found.
    bar.Name = "HealthBar";
    bar.SetParent(figure);
    ShowFigure(*figure.Search("HeroPortrait"), portrait);
    return figure;
}

Object& HeroHandler::ShowFigure(Object& place, const HeroDataId& hero, Color shade) {
    DespawnChildren(place);
    auto& figure = Make(Format("HeroLargePortraits/{0}_LargePortrait", PortraitOf(hub.Game.Metagame(), hero)));
    figure.Name = "LargePortrait";
    if (auto image = figure.Get<Image>()) image->Color = shade;
    figure.SetParent(place);
    return figure;
}

void HeroHandler::ShowOnStage(Object& stage, const HeroDataId& hero) {
    // Uses At, so the hero has to be in the tables, unlike in ShowFace. A hero of several elements
    // is shown in the light of the first.
    auto element = NameOf(First(hub.Game.Configs().heroes.At(hero).Elements));
    // Goes through every element, not just the hero's, so that the ground of the hero shown before
    // is switched off.
    for (auto& member : MembersOf<Elements>())
        if (auto ground = stage.Search(member.Name)) ground->SetActive(member.Name == element);
    if (auto glow = stage.Search("Glow")) glow->GetOrAdd<Image>().Sprite = Format("{0}Glow", element);
    if (auto place = stage.Search("HeroPortrait")) ShowFigure(*place, hero);
}

Object& HeroHandler::InstantiateCustomLayoutLarge(const std::string& image) {
    auto& stage = Make("Heroes/Stage");
    stage.Search("HeroPortrait")->GetOrAdd<Image>().Sprite = image;
    return stage;
}

void HeroHandler::ShowFace(Object& place, const HeroDataId& hero) {
    auto* data = hub.Game.Configs().heroes.Find(hero);
    auto face = place.Search("Face");
    // An unknown kind hides the face instead of removing it, and the next known kind uses it
    // again.
    if (face) face->SetActive(data != nullptr);
    if (!data) return;
    if (!face) {
        face = Make("Menu/HeroFace");
        // This is the name that the search above looks for; without it each call would add another
        // face.
        face->Name = "Face";
        face->SetParent(place);
        ScaleToParent(*face);
    }
    ShowMember(*face, First(data->Elements));
    face->Search("Portrait")->GetOrAdd<Image>().Sprite = Format("{0}_Portrait", PortraitOf(hub.Game.Metagame(), hero));
}

Ref<HeroPieceLayout> HeroHandler::InstantiateHeroPieceLayout(const HeroPiece& piece) {
    auto& card = Make("Menu/HeroPieceLayout").GetOrAdd<HeroPieceLayout>();
    ResetHeroPieceLayout(card, piece);
    return card;
}

void HeroHandler::ResetHeroPieceLayout(HeroPieceLayout& card, const HeroPiece& piece) { card.Show(piece, hub.Game.Metagame()); }

void HeroHandler::InstantiateTraits(Object& parent, Traits traits) {
    DespawnChildren(parent);
    for (auto trait : Enumerate(traits)) {
        auto& icon = Make("Traits/TraitIconPrefab");
        if (auto image = icon.Search("Icon")) image->GetOrAdd<Image>().Sprite = Format("{0}TraitIcon", trait);
        icon.GetOrAdd<InfoButton>().InfoId = InfoDataId(Format("Traits.{0}", trait));
        icon.SetParent(parent);
    }
}

}
