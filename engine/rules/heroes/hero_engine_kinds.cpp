/*
 * Answers questions about kinds of heroes from the config: the forms a kind comes from and leads
 * to, its material group, what heroes cost, and how much of the codex is owned. The form queries
 * walk the links through Forms and read their answer off the resulting list. The material queries
 * look the kind up in lists of the globals. HeroIsSummonOnly and GetMaxHeroCost need a scan of the
 * whole config, so they keep the result in members of the engine and can't be const.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"

#include <algorithm>

namespace Qor::Engine {

// --- forms ---

// The kind and those that the links lead to. They end at an empty or unknown id, or where they come back to a form.
static std::vector<const HeroData*> Forms(const QorConfig& conf, const HeroDataId& kind, HeroDataId HeroData::*link) {
    // The asked kind goes in first, so the list is never empty and callers may take back() without
    // a test.
    std::vector<const HeroData*> forms{&conf.heroes.At(kind)};
    for (;;) {
        auto* next = conf.heroes.Find(forms.back()->*link);
        if (!next || std::ranges::find(forms, next) != forms.end()) return forms;
        forms.push_back(next);
    }
}

static std::vector<HeroDataId> Ids(const std::vector<const HeroData*>& forms) {
    std::vector<HeroDataId> ids;
    for (auto* form : forms) ids.push_back(form->Id);
    return ids;
}

std::vector<HeroDataId> HeroEngine::GetHeroAllForms(const HeroDataId& kind, bool sort) const {
    // Both walks start with the kind itself, and the search below drops the second copy. With A, B
    // and C in a row and B asked for, this gives B, A, C; if stars rise along the row, sorting
    // makes it A, B, C.
    auto forms = Forms(conf, kind, &HeroData::PreviousForm);
    for (auto* next : Forms(conf, kind, &HeroData::NextForm))
        if (std::ranges::find(forms, next) == forms.end()) forms.push_back(next);
    if (sort) std::ranges::stable_sort(forms, {}, &HeroData::Stars);
    return Ids(forms);
}
std::vector<HeroDataId> HeroEngine::GetHeroNextForms(const HeroDataId& kind) const { return Ids(Forms(conf, kind, &HeroData::NextForm)); }

HeroDataId HeroEngine::GetMaxFormHeroDataId(const HeroDataId& kind) const { return Forms(conf, kind, &HeroData::NextForm).back()->Id; }
int32_t HeroEngine::GetHeroMaxStars(const HeroDataId& kind) const { return Forms(conf, kind, &HeroData::NextForm).back()->Stars; }

// --- materials ---

static bool Contains(const std::vector<HeroDataId>& kinds, const HeroDataId& kind) { return std::ranges::find(kinds, kind) != kinds.end(); }

bool HeroEngine::HeroIsAwakenNormalMaterial(const HeroDataId& kind) const { return Contains(conf.globals->AwakenMaterialIds, kind); }
bool HeroEngine::HeroIsAwakenConvertMaterial(const HeroDataId& kind) const { return Contains(conf.globals->AwakenConvertIds, kind); }
bool HeroEngine::HeroIsAwakenReinforceMaterial(const HeroDataId& kind) const {
    return Contains(conf.globals->AwakenReinforceIds, kind) || Contains(conf.globals->AwakenReinforceSilverIds, kind) ||
           Contains(conf.globals->AwakenReinforceGoldIds, kind);
}
bool HeroEngine::HeroIsAwakenMaterial(const HeroDataId& kind) const {
    return HeroIsAwakenNormalMaterial(kind) || HeroIsAwakenReinforceMaterial(kind) || HeroIsAwakenConvertMaterial(kind);
}

std::string HeroEngine::GetHeroCardType(const HeroDataId& kind) const {
    auto& data = conf.heroes.At(kind);
    // The first match wins, so a kind in one of the awaken lists is shown as such whatever its
    // other flags say. A kind that matches nothing gets an empty string.
    if (HeroIsAwakenNormalMaterial(kind)) return "AwakenNormal";
    if (HeroIsAwakenReinforceMaterial(kind)) return "AwakenReinforce";
    if (HeroIsAwakenConvertMaterial(kind)) return "AwakenConvert";
    if (data.IsExpMonster) return "Exp";
    if (data.IsGoldMaterial) return "Gold";
    if (data.IsSacrifice) return "Sacrifice";
    return data.IsEvolveMaterial ? "Evolve" : "";
}

// --- lists ---

bool HeroEngine::HeroIsSummonOnly(const HeroDataId& kind) {
    // The list is built on the first call and reused after that. A monster counts if it has both a
    // chance to be captured as new and a kind to be captured as.
    if (captureHeroes.empty())
        for (auto& [id, monster] : conf.monsters)
            if (monster->ChanceToCaptureNew > 0 && !monster->CaptureId.IsEmpty()) captureHeroes.push_back(monster->CaptureId);
    return !Contains(captureHeroes, kind);
}

HeroDataId HeroEngine::GetDummyHeroDataId() const { return conf.globals->DummyReinforcementHeroIds.at(0); }

int32_t HeroEngine::GetHeroCost(const HeroId& hero) const { return GetHero(hero).Cost(); }

int32_t HeroEngine::GetMaxHeroCost() {
    // A negative value means that the maximum hasn't been worked out yet; later calls skip the
    // scan.
    if (maxHeroCost < 0)
        for (auto& [id, data] : conf.heroes) maxHeroCost = std::max(maxHeroCost, data.Cost);
    return maxHeroCost;
}

int32_t HeroEngine::GetCodexHeroTotalCount() const { return int32_t(metagame.CodexHeroes().size()); }
int32_t HeroEngine::GetCodexHeroOwnedCount() const {
    return int32_t(std::ranges::count_if(metagame.CodexHeroes(), [&](auto& kind) { return player.CodexIsHeroOwned(kind); }));
}

}
