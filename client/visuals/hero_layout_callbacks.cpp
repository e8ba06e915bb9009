/*
 * Answers what a hero card asks about an id, through a table of replaceable functions. The base
 * constructor gives a neutral answer to every question and leaves only the two taps empty. The
 * derived constructors run after it and overwrite what they know about owned heroes, kinds of
 * heroes or monsters, and a screen can then replace single entries. The functions keep references
 * to the metagame and its engines, so these must outlive them.
 */
#include "client/visuals/hero_layout_callbacks.h"

#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/party_engine.h"

namespace Qor::Client {

using namespace Engine;

namespace {

// The value lives in the closure and each call returns a copy of it, whatever the id.
template<class T>
auto Always(T value) {
    return [value = std::move(value)](const QorId&) { return value; };
}

}

HeroLayoutCallbacks::HeroLayoutCallbacks(Metagame& metagame) {
    // Each name in such a chain gets its own copy of the function, so replacing one later leaves
    // the others as they are.
    IsPowerActive = IsLevelActive = IsStarsActive = IsElementActive = IsPartySizeActive = Always(false);
    IsPartyLeader = IsPartyMember = IsFavorite = IsInUse = IsNew = ShowOverLimit = ShowProgressBar = Always(false);
    IsVisible = ShowMarkerCount = Always(true);
    GetPowerText = GetLevelText = GetPartySizeText = GetInUseText = GetCardType = GetMazeText = Always(std::string());
    GetLevelLabel = GetPartyText = [&metagame](const QorId&) { return metagame.GetLocalization("abbreviation.level"); };
    GetStars = GetMaxStars = MarkerCount = Always(int32_t(0));
    GetElement = Always(Elements::None);
    GetElementState = Always(ElementStates::Normal);
    Recommended = Always(HeroRecommended::Neutral);
    GetProgressBarFills = Always(std::pair(0.0f, 0.0f));
    GetMazeState = Always(MazeHeroState::Normal);
}

HeroLayoutCallbacks_hero::HeroLayoutCallbacks_hero(Metagame& metagame) : HeroLayoutCallbacks(metagame) {
    auto& rules = *metagame.HeroEngine;
    // The written return type keeps this a reference; without it each question would copy the
    // whole Hero. The functions below hold this lambda by value, as the local one ends with the
    // constructor.
    auto of = [&rules](const QorId& id) -> const Hero& { return std::as_const(rules).GetHero(AsHero(id)); };
    // At the hero's maximum level the text is put between yellow colour tags, below it the text
    // stays plain. Number and label both go through here, so they change colour together.
    auto asLevel = [of](const QorId& id, const auto& text) {
        return Format(of(id).IsMaxLevel() ? "<color=#ffff00ff>{0}</color>" : "{0}", text);
    };
    IsPowerActive = IsLevelActive = IsStarsActive = IsElementActive = Always(true);
    ShowMarkerCount = Always(false);
    GetPowerText = [&rules](const QorId& id) { return Format("{0}", rules.GetHeroPower(AsHero(id))); };
    GetLevelText = [of, asLevel](const QorId& id) { return asLevel(id, of(id).Level); };
    GetLevelLabel = [&metagame, asLevel](const QorId& id) { return asLevel(id, metagame.GetLocalization("abbreviation.level")); };
    GetStars = [of](const QorId& id) { return of(id).HeroData().Stars; };
    GetMaxStars = [&rules, of](const QorId& id) { return rules.GetHeroMaxStars(of(id).HeroDataId); };
    // IsPartySizeActive is a separate switch and stays false from the base, although the text is
    // filled in here.
    GetPartySizeText = [&metagame, &rules](const QorId& id) {
        return Format(metagame.GetLocalization("word.size") + " {0}", rules.GetHeroCost(AsHero(id)));
    };
    // Leading either the ordinary party or the PvP party is enough; membership below is joined in
    // the same way.
    IsPartyLeader = [&metagame](const QorId& id) {
        return metagame.PartyEngine->IsPartyLeader(AsHero(id)) || metagame.PvPEngine->IsPvPPartyLeader(AsHero(id));
    };
    IsPartyMember = [&metagame](const QorId& id) {
        return metagame.PartyEngine->IsPartyMember(AsHero(id)) || metagame.PvPEngine->IsPvPPartyMember(AsHero(id));
    };
    IsFavorite = [of](const QorId& id) { return of(id).IsFavorite; };
    GetElement = [of](const QorId& id) { return of(id).Elements(); };
    GetCardType = [&rules, of](const QorId& id) { return rules.GetHeroCardType(of(id).HeroDataId); };
}

// Unlike for owned heroes, the switches for power, level, stars and element stay false here,
// though stars and element have answers.
HeroLayoutCallbacks_herodata::HeroLayoutCallbacks_herodata(Metagame& metagame) : HeroLayoutCallbacks(metagame) {
    auto of = [&metagame](const QorId& id) -> const HeroData& { return metagame.Conf.heroes.At(HeroDataId(id.StringValue())); };
    ShowMarkerCount = Always(false);
    GetStars = [of](const QorId& id) { return of(id).Stars; };
    GetMaxStars = [&metagame, of](const QorId& id) { return metagame.HeroEngine->GetHeroMaxStars(of(id).Id); };
    GetPartySizeText = [&metagame, of](const QorId& id) { return Format(metagame.GetLocalization("word.size") + " {0}", of(id).Cost); };
    GetElement = [of](const QorId& id) { return of(id).Elements; };
    GetCardType = [&metagame, of](const QorId& id) { return metagame.HeroEngine->GetHeroCardType(of(id).Id); };
}

HeroLayoutCallbacks_monster::HeroLayoutCallbacks_monster(Metagame& metagame) : HeroLayoutCallbacks(metagame) {
    auto of = [&metagame](const QorId& id) -> const MonsterData& { return *metagame.Conf.monsters.At(MonsterDataId(id.StringValue())); };
    IsStarsActive = IsElementActive = Always(true);
    ShowMarkerCount = Always(false);
    GetLevelText = [of](const QorId& id) { return Format("{0}", of(id).Level); };
    GetStars = [of](const QorId& id) { return of(id).Stars; };
    // An empty function, not one that returns 0: calling it would throw std::bad_function_call, so
    // whoever asks must test it first.
    GetMaxStars = nullptr;
    // A monster can list several elements; the first one counts, and an empty list gives None.
    GetElement = [of](const QorId& id) { return AtOr(of(id).Elements, 0, Elements::None); };     // at full health
}

}
