#pragma once

#include "client/fwd.h"
#include "core/enumeration.h"
#include "engine/foundation/ids.h"
#include "platform/scene/component.h"

namespace Qor::Client {

// names of the card's parts that show them
ENUM(ElementStates, int32_t, Normal, Disabled, Highlighted, NotAvailable, Charging, Selected)
ENUM(HeroElementFunctions, int32_t, None, Collection, FusionCollection, Fusion, Battle, PartyCollection, Party, FriendCollection,
     SellCollection,
     ComboPreview, MonsterPreview, Other)
ENUM(HeroRecommended, int32_t, Negative = -1, Neutral = 0, Positive = 1, HighlyPositive = 2)
ENUM(MazeHeroState, int32_t, Normal, Dead, Reviving, Revived)

// What a touch finds: whose card it is, in which role, how marked.
class HeroElement : public Platform::Component {
public:
    std::string Id;
    HeroElementFunctions ElementFunction = HeroElementFunctions::None;
    void InitElement(std::string id, HeroElementFunctions function);
    void SetState(ElementStates state);
    Engine::HeroId HeroId() const;
};

// A small hero card.
class HeroLayout : public Platform::Component {
public:
    Platform::Ref<Client::HeroElement> HeroElement;
    // Shows this hero as the callbacks say; the last two mark who is over the limit.
    void ResetHeroLayoutSmall(const Engine::QorId& id, const Engine::HeroDataId& base, bool heroElement,
                              std::shared_ptr<HeroLayoutCallbacks> callbacks, int32_t index = -1, int32_t filteredCount = 0);
    void Refresh();                                                         // asks the callbacks again
    void SetGray(bool gray);
};

class HeroPieceLayout : public Platform::Component {};

class HeroFlipper : public Platform::Component {
public:
    void SetHeroes(std::vector<Engine::HeroDataId> heroes);                 // turns through them
};

}
