#pragma once

#include "client/fwd.h"
#include "core/enumeration.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "platform/scene/object.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Qor::Client {

ENUM(ElementStates, int32_t, Normal, Disabled, Highlighted, NotAvailable, Charging, Selected)              // names of the card's parts that show them
ENUM(HeroElementFunctions, int32_t, None, Collection, FusionCollection, Fusion, Battle, PartyCollection, Party, FriendCollection,
     SellCollection, ComboPreview, MonsterPreview, Other)
ENUM(MazeHeroState, int32_t, Normal, Dead, Reviving, Revived)

// Of the children that are named after members of the enumeration, only that of this value is seen.
template<NamedEnum E>
void ShowMember(Platform::Object& parent, E value) {
    auto shown = NameOf(value);
    for (auto& child : parent.Children())
        for (auto& member : MembersOf<E>())
            if (child->Name == member.Name) child->SetActive(child->Name == shown);
}

// What a touch finds: whose card it is, in which role, how marked.
class HeroElement : public Platform::Component {
public:
    std::string Id;                                                         // of a hero, a kind of hero, a monster, or a place in a list
    HeroElementFunctions ElementFunction = HeroElementFunctions::None;

    void InitElement(std::string id, HeroElementFunctions function);        // also how it looks and reacts in that role
    void SetState(ElementStates state);
    ElementStates State() const { return state; }
    Engine::HeroId HeroId() const { return Engine::HeroId(Id); }
    void Awake() override;
private:
    ElementStates state = ElementStates::Normal;
};

// A small hero card. What it shows comes from its callbacks, so that one template serves collection, party, shop and battle.
class HeroLayout : public Platform::Component {
public:
    HeroLayout();
    ~HeroLayout() override;
    Platform::Ref<Client::HeroElement> HeroElement;

    // Shows this hero as the callbacks say; the last two mark who is over the collection's limit.
    void ResetHeroLayoutSmall(const Engine::QorId& id, const Engine::HeroDataId& base, bool heroElement,
                              std::shared_ptr<HeroLayoutCallbacks> callbacks, int32_t index = -1, int32_t filteredCount = 0);
    void Refresh();                                                         // asks the callbacks again
    void SetGray(bool gray);
private:
    struct Parts;
    void Tell(std::function<void(const Engine::QorId&, Platform::Object&)> HeroLayoutCallbacks::*tap);
    void ShowMarks();
    void ShowTexts();
    void ShowElement();
    void ShowMaze();
    void ShowProgress();
    const std::unique_ptr<Parts> parts;
    std::shared_ptr<HeroLayoutCallbacks> callbacks;
    Engine::QorId id;
};

struct HeroPiece {
    Engine::HeroPieceType Type = Engine::HeroPieceType::Hero;
    Engine::HeroDataId Hero;
    int32_t Stars = 0;
    Engine::Elements Element = Engine::Elements::None;
};

// A card of pieces: of one hero, of any hero of a rarity, or universal ones.
class HeroPieceLayout : public Platform::Component {
public:
    void Show(const HeroPiece& piece, const Engine::Metagame& metagame);
};

// A card that turns through heroes, one after the other. Its clip calls InitNextFlip while the next face cannot be seen.
class HeroFlipper : public Platform::Component {
public:
    bool Shuffle = true;
    Platform::Ref<Platform::Object> HeroParent, HeroParent2;                // its two faces

    void SetHeroes(std::vector<Engine::HeroDataId> heroes);
    void InitNextFlip();
    void OnDestroy() override;
private:
    void ShuffleHeroes();
    void Turn(size_t index, int32_t newFace);
    Platform::Ref<HeroLayout> MakeCard(const Engine::HeroDataId& hero);
    std::vector<Engine::HeroDataId> heroes;
    std::vector<std::pair<Engine::HeroDataId, Platform::Ref<HeroLayout>>> cards;        // kept as long as the flipper
    Engine::HeroDataId current;
    size_t currentIndex = 0;
    int32_t face = 0;
};

}
