#pragma once

#include "client/visuals/hero_layout.h"
#include "engine/foundation/ids.h"
#include "engine/rules/heroes/hero_engine.h"

#include <functional>
#include <string>
#include <utility>

namespace Qor::Client {

// What a hero's card shows and does, as functions of its id. What a screen doesn't replace shows nothing.
struct HeroLayoutCallbacks {
    template<class T> using Of = std::function<T(const Engine::QorId&)>;
    using Tap = std::function<void(const Engine::QorId&, Platform::Object& card)>;
    explicit HeroLayoutCallbacks(Engine::Metagame& metagame);

    Of<bool> IsPowerActive, IsLevelActive, IsStarsActive, IsElementActive, IsPartySizeActive;
    Of<std::string> GetPowerText, GetLevelText, GetLevelLabel, GetPartySizeText, GetInUseText, GetPartyText, GetCardType, GetMazeText;
    Of<int32_t> GetStars, GetMaxStars, MarkerCount;                         // without a GetMaxStars it has reached all
    Of<bool> IsPartyLeader, IsPartyMember, IsFavorite, IsInUse, IsNew, IsVisible, ShowMarkerCount, ShowOverLimit, ShowProgressBar;
    Of<Engine::Elements> GetElement;
    Of<ElementStates> GetElementState;
    Of<Engine::HeroRecommended> Recommended;
    Of<std::pair<float, float>> GetProgressBarFills;
    Of<MazeHeroState> GetMazeState;
    Tap OnClick, OnMazeClick;
};

// The id with which such a function is called, as what it is.
inline Engine::HeroId AsHero(const Engine::QorId& id) { return Engine::HeroId(id.StringValue()); }
inline Engine::HeroDataId AsKind(const Engine::QorId& id) { return Engine::HeroDataId(id.StringValue()); }

struct HeroLayoutCallbacks_hero : HeroLayoutCallbacks {                     // owned heroes
    explicit HeroLayoutCallbacks_hero(Engine::Metagame& metagame);
};
struct HeroLayoutCallbacks_herodata : HeroLayoutCallbacks {                 // kinds of heroes, and heroes of others
    explicit HeroLayoutCallbacks_herodata(Engine::Metagame& metagame);
};
struct HeroLayoutCallbacks_monster : HeroLayoutCallbacks {
    explicit HeroLayoutCallbacks_monster(Engine::Metagame& metagame);
};

}
