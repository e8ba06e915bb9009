/*
 * Fills views with what a rune is, what dismantling it yields and what runes are made of. The
 * functions keep no state: they read the player, the hero or the configuration and write into the
 * objects handed to them. Shards, symbols and essences go through one file-local Show, which sets
 * an icon and, where the place has an info button, the text behind it.
 */
#include "client/screens/runes/rune_details.h"

#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_stars.h"
#include "client/visuals/info_client.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/runes/rune_engine.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

void RuneCard::Show(MetaClient& meta, const Rune& rune) {
    auto& metagame = meta.Hub.Game.Metagame();
    auto& set = rune.RuneSet();
    auto text = [&](std::string_view key) { return metagame.GetLocalization(key); };
    meta.RunePictures->InstantiateRuneImage(*Picture, rune);
    Glow->Sprite = Format("{0}Glow", rune.Rarity);
    // The rarity's number is also the count of stars, out of six.
    RefreshStars(*Stars, int32_t(rune.Rarity), 6);
    Name->SetText(meta.RunePictures->RuneName(rune));
    // Two lookups are nested: the localized word for this quality is put into a localized pattern.
    Quality->SetText(Format(text("word.quality"), text(Format("quality.{0}", rune.Quality))));
    meta.RunePictures->RefreshBonuses({Bonuses.begin(), Bonuses.end()}, rune, true);
    Set->SetInfoId(Format("Rune.RuneSet.{0}", set.Stat));
    SetIcon->Sprite = Format("RuneIcon{0}", set.Stat);
    SetIcon->Color = ToColor(set.ColorValues);
    SetName->SetText(Format(text("runeset.name"), set.Name()));
    SetBonusIcon->Sprite = std::string(NameOf(set.Stat));
    SetBonus->SetText(Format("+{0}%", set.Bonus));
}

// Adds up the lower and upper bounds separately, so runes that give 2 to 4 and 3 to 5 make 5 to 9.
// No matching runes give 0 to 0.
ShardRange DismantlingShards(const Player& player, const std::vector<RuneId>& runes, RuneShardType type) {
    ShardRange shards;
    for (auto& id : runes) {
        auto rune = player.GetCollectedRune(id);
        // An id that is no longer in the collection is skipped, as is a rune whose rarity yields
        // the other kind of shards.
        if (!rune || rune->RuneRarityGlobals().DisenchantShardType != type) continue;
        shards.Least += rune->RuneRarityGlobals().MinDisenchantShardGain;
        shards.Most += rune->RuneRarityGlobals().MaxDisenchantShardGain;
    }
    return shards;
}

void RefreshRunePreview(Object& row, const Hero& hero) {
    auto runes = hero.Runes();
    for (size_t i = 0; i < runes.size(); i++) {
        // Slots are named from 1, so the rune at index 0 belongs to "Slot01".
        auto slot = row.Search(Format("Slot0{0}", i + 1));
        slot->Search("Locked")->SetActive(false);
        auto marks = slot->Search("Rarity");
        marks->SetActive(bool(runes[i]));
        // The marks are found by name: just the child called like the rarity stays on. For an
        // empty slot the loop does not run, since the parent of the marks is already hidden and
        // there is no rarity to read.
        for (size_t k = 0; runes[i] && k < marks->ChildCount(); k++) marks->Child(k).SetActive(marks->Child(k).Name == NameOf(runes[i]->Rarity));
    }
}

// --- what they are made of ---

static void Show(Object& place, std::string sprite, Color color, std::string info, std::vector<Value> variables) {
    // The place must have a child "Icon"; its Image is added if it lacks one.
    auto& icon = place.Search("Icon")->GetOrAdd<Image>();
    icon.Sprite = std::move(sprite);
    icon.Color = color;
    auto button = place.Get<InfoButton>();
    // The info button is optional, and a place without it still gets its icon.
    if (!button) return;
    button->SetInfoId(std::move(info));
    button->DescriptionVariables = std::move(variables);
}

void ShowOwnedShards(const Player& player, Text& rune, Text& soul) {
    rune.SetText(player.GetRuneShardCount(RuneShardType::Rune));
    soul.SetText(player.GetRuneShardCount(RuneShardType::Soul));
}

void ShowRuneShard(Object& place, RuneShardType type) {
    bool isSoul = type == RuneShardType::Soul;
    Show(place, isSoul ? "SoulShard" : "WaterShard", {}, isSoul ? "SoulShards" : "RuneShards", {});
}

void ShowRuneSymbol(Object& place, const Metagame& metagame, RuneSetStat set) {
    auto& data = metagame.Conf.runeSets.At(set);
    Show(place, Format("RuneIcon{0}", set), ToColor(data.ColorValues), "RuneSymbol", {data.Name()});
}

// The first name stands alone, later ones follow a comma, and the last follows the localized
// "and". With three sets, index 1 takes the comma because 2 < 3, and index 2 takes the word. One
// set gives its bare name, none an empty string.
static std::string SourcesOf(const Metagame& metagame, RuneEssence essence) {                // "Health, Attack and Dodge"
    std::string names;
    auto sets = metagame.RuneEngine->GetEssenceSourceSets(essence);
    for (size_t i = 0; i < sets.size(); i++) {
        auto name = metagame.Conf.runeSets.At(sets[i]).Name();
        if (i == 0) names = name;
        else names += i + 1 < sets.size() ? ", " + name : Format(" {0} {1}", metagame.GetLocalization("word.and"), name);
    }
    return names;
}

void ShowRuneEssence(Object& place, const Metagame& metagame, RuneEssence essence) {
    auto name = metagame.GetLocalization(Format("runeessences.{0}", essence));
    // The order counts: the description gets the essence's name as its first variable and the sets
    // as its second.
    Show(place, "WhiteEssence", EssenceToColor(essence), "RuneEssence", {name, SourcesOf(metagame, essence)});
}

}
