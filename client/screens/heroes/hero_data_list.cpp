/*
 * Shows kinds of heroes as small cards from two sources, where mystery heroes have a card layout
 * and callbacks of their own. Init stores the sources and refreshes, and so does a change of the
 * sorting dropdown without new sources. Populate then asks the sources again and gives each hero a
 * number to sort by, the smallest first.
 */
#include "client/screens/heroes/hero_data_list.h"

#include "client/shell/client_handler.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/game/game.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct HeroDataList::Cards : ItemClass<HeroDataId, HeroLayout> {
    std::shared_ptr<HeroLayoutCallbacks> Callbacks;

    Cards(const HeroDataList& list, bool isMystery) {
        Instantiate = [&list, isMystery] {
            auto& cards = *ClientHandler::Of(list.World())->HeroHandler;
            return isMystery ? cards.InstantiateMysteryHeroLayoutSmall() : cards.InstantiateMenuHeroLayoutSmall();
        };
        // Callbacks is read when a card is configured, so Init can exchange it without new Cards.
        // The captured pointer holds because the list keeps its Cards on the heap and never moves
        // them.
        Configure = [this](HeroLayout& card, const HeroDataId& id, int32_t) { card.ResetHeroLayoutSmall(id, id, true, Callbacks); };
        Destroy = [](HeroLayout& card) { card.Owner().Destroy(); };
    }
};

void HeroDataList::RegisterTypes(Types& types) {
    types.Add<HeroDataList>("HeroDataList").Field("SortingDropdown", &HeroDataList::SortingDropdown).Field("KeepsOrder", &HeroDataList::KeepsOrder);
}

HeroDataList::HeroDataList() : heroes(std::make_unique<Cards>(*this, false)), mysteryHeroes(std::make_unique<Cards>(*this, true)) {}
HeroDataList::~HeroDataList() = default;

void HeroDataList::Awake() {
    DynamicScrollList::Awake();
    // A change before Init does no harm, since Populate returns early without callbacks.
    if (SortingDropdown) SortingDropdown->OnChange.Add(*this, [this](int32_t) { Refresh(); });
}

void HeroDataList::Init(Source newHeroes, Source newMysteryHeroes, std::shared_ptr<HeroLayoutCallbacks> callbacks,
                        std::shared_ptr<HeroLayoutCallbacks> mysteryCallbacks) {
    getHeroes = std::move(newHeroes);
    getMysteryHeroes = std::move(newMysteryHeroes);
    heroes->Callbacks = std::move(callbacks);
    mysteryHeroes->Callbacks = std::move(mysteryCallbacks);
    Refresh();
    if (auto view = Get<WexlScrollRect>()) view->ResetPosition();
}

bool HeroDataList::Populate() {
    constexpr int64_t beforeAllOthers = 1'000'000'000;
    // The callbacks of the ordinary cards stand for a finished Init; without them mystery heroes
    // aren't added either.
    if (!heroes->Callbacks) return false;
    if (getMysteryHeroes)
        for (auto& id : getMysteryHeroes()) AddItem(*mysteryHeroes, id, GetSortPriority(id) - beforeAllOthers);
    if (getHeroes)
        for (auto& id : getHeroes()) AddItem(*heroes, id, GetSortPriority(id));
    return true;
}

// Negative, so that more stars come first: 5 stars with index 120 give -50,120,000, ahead of index
// 80 with -50,080,000. An index below 10,000 can't outweigh a star.
int64_t HeroDataList::GetDefaultSortPriority(const HeroData& hero) { return -(int64_t(hero.Stars) * 10'000'000 + int64_t(hero.Index) * 1'000); }

int64_t HeroDataList::GetSortPriority(const HeroDataId& id) const {
    if (KeepsOrder) return 0;
    constexpr int64_t weight = 1'000'000'000;                               // above stars and index
    auto& hero = ClientHandler::Of(World())->Game.Configs().heroes.At(id);
    // No dropdown counts as 0, and values without a case sort by stars and index.
    switch (SortingDropdown ? SortingDropdown->Value() : 0) {
        case 1: return -(int64_t(hero.Stars) * 1'000 + hero.Index);
        // The lower element value comes first: 1 gives -99 weights, 2 gives -98. Stars and index
        // decide within an element.
        case 2: return GetDefaultSortPriority(hero) - (100 - int64_t(hero.Elements)) * weight;
        case 4: return GetDefaultSortPriority(hero) - hero.Cost * weight;
        default: return GetDefaultSortPriority(hero);
    }
}

}
