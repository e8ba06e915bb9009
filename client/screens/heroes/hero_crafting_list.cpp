/*
 * Turns the player's hero pieces into a list of possible crafts and hands the tapped one to the
 * callback from Init. Populate reduces the piece counts to HeroRecipe values, and Show looks up
 * craft data and counts again from the recipe alone. Both must therefore read a recipe alike: a
 * filled Hero means that very hero, an empty one means chance, within Element if that is set. Init
 * has to come first, since Populate adds nothing without a callback.
 */
#include "client/screens/heroes/hero_crafting_list.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/hero_material.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/texts.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/craft_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct HeroCraftingList::Row : ViewOf<HeroCraftingList::Row> {
    static inline const Strings Of{"HeroCraftingLayout"};
    Link<Object> HeroPreview{*this, "HeroPreview"};
    Link<Image> HeroPiece{*this, "HeroPiece"};
    Link<Text> Name{*this, "Name"}, Description{*this, "Description"}, CraftingCost{*this, "CraftingCost/Amount"}, TotalHeroPieces{*this, "TotalHeroPieces"},
        UniversalPieceCount{*this, "UniversalPieceCount"};
    Link<ProgressBar> RawPieces{*this, "RawPieceProgresBar"}, TotalPieces{*this, "TotalPieceProgresBar"};
    Link<Button> CraftButton{*this, "CraftButton"};
};

void HeroCraftingList::RegisterTypes(Types& types) {
    types.Add<HeroCraftingList>("HeroCraftingList").Field("EmptyComponent", &HeroCraftingList::EmptyComponent);
}

HeroCraftingList::HeroCraftingList()
    : recipes(std::make_unique<TemplateRows<HeroRecipe, Row>>(*this, [this](auto& recipe, auto& row, int32_t) { Show(row, recipe); })) {}
HeroCraftingList::~HeroCraftingList() = default;

// The callback is stored before Refresh, because Populate gives up as long as it is empty.
void HeroCraftingList::Init(std::function<void(const HeroRecipe&)> newCraft) {
    craft = std::move(newCraft);
    Refresh();
}

bool HeroCraftingList::Populate() {
    if (!craft) return false;
    auto& game = ClientHandler::Of(World())->Game;
    auto& rules = *game.Metagame().CraftEngine;
    auto& player = game.Player();
    // One piece of its own is enough to list a hero, however many the craft needs; Show grays the
    // button until there are enough.
    for (auto& id : rules.GetCraftableHeroIds())
        if (player.HeroPieceRawCount(id) != 0) AddItem(*recipes, {.Hero = id, .Stars = game.Configs().heroes.At(id).Stars});
    // Show dereferences these same lookups without a test, so a recipe of chance may be added only
    // after its lookup has succeeded here.
    for (int32_t stars = 1; stars <= 6; stars++) {
        if (rules.TryGetRandomHeroCraft(stars) && player.HeroRandomPieceRawCount(stars) >= 1) AddItem(*recipes, {.Stars = stars});
        for (auto element : MainElements)
            if (rules.TryGetRandomHeroCraft(stars, element) && player.HeroRandomPieceRawCount(stars, element) >= 1)
                AddItem(*recipes, {.Stars = stars, .Element = element});
    }
    return true;
}

void HeroCraftingList::Show(Row& row, const HeroRecipe& recipe) {
    auto& hub = *ClientHandler::Of(World());
    auto& rules = *hub.Game.Metagame().CraftEngine;
    auto& player = hub.Game.Player();
    bool isHero = !recipe.Hero.IsEmpty();
    // Hero is tested first, so for a certain hero Stars matters only for the universal pieces and
    // the picture of the piece.
    auto& data = isHero             ? rules.GetHeroCraftDataByHeroId(recipe.Hero)
                 : recipe.Element ? *rules.TryGetRandomHeroCraft(recipe.Stars, *recipe.Element)
                                  : *rules.TryGetRandomHeroCraft(recipe.Stars);
    int32_t own = isHero             ? player.HeroPieceRawCount(recipe.Hero)
                  : recipe.Element ? player.HeroRandomPieceRawCount(recipe.Stars, *recipe.Element)
                                   : player.HeroRandomPieceRawCount(recipe.Stars);
    int32_t usable = isHero             ? player.HeroPieceCount(recipe.Hero)
                     : recipe.Element ? player.HeroRandomPieceCount(recipe.Stars, *recipe.Element)
                                      : player.HeroRandomPieceCount(recipe.Stars);
    int32_t universal = player.HeroUniversalPieceCount(recipe.Stars), needed = data.PieceCount;
    row.Name->SetText(data.Name(hub.Game.Configs()));
    row.Description->SetText(data.Description(hub.Game.Configs()));
    row.CraftingCost->SetText(PriceText(data.GoldCost, player.Gold()));

    // With 50 needed, 30 owned, 40 universal and 70 usable, the row reads "50/50" and "+20". With
    // 60 owned no help is needed: it reads "60/50", and the second text, which would be negative,
    // is hidden.
    bool isHelped = universal > 0 && own < needed;
    row.TotalHeroPieces->SetText(Format("{0}/{1}", isHelped ? std::min(needed, usable) : own, needed));
    row.UniversalPieceCount->Owner().SetActive(isHelped);
    row.UniversalPieceCount->SetText(Format("+{0}", std::min(needed - own, universal)));
    row.RawPieces->SetInstant(float(own), float(needed), 0);
    row.TotalPieces->SetInstant(float(usable), float(needed), 0);
    row.HeroPiece->Sprite = Format("{0}Piece", Rarity(recipe.Stars));
    ShowPreview(*row.HeroPreview, recipe);
    // The recipe is copied into the handler, as the reference may not last until the tap. The
    // callback is read only then, so a later Init also counts for rows already on show.
    OnTap(*row.CraftButton, [this, recipe] { craft(recipe); });
    // Only pieces decide about the gray; too little gold leaves the button as it is.
    row.CraftButton->Owner().GetOrAdd<VisibilityGroup>().Gray = usable < needed;        // and still says why, when touched
}

void HeroCraftingList::ShowPreview(Object& place, const HeroRecipe& recipe) {
    auto& hub = *ClientHandler::Of(World());
    // The old preview goes first, or a row shown a second time would pile them up.
    DespawnChildren(place);
    if (recipe.Hero.IsEmpty()) {
        ShowAnyHero(place, recipe.Stars, recipe.Element);
        return;
    }
    // The hero is copied for the same reason as the recipe in Show, and MetaClient is looked up
    // only at the tap.
    auto explain = [&hub, hero = recipe.Hero] { hub.MetaClient->HeroInfo->OpenHeroInfo(hero, {.ShowAvailability = true}); };
    hub.HeroHandler->AddKind(place, recipe.Hero, explain);
}

}
