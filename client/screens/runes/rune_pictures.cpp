/*
 * Makes rune pictures from templates, paints them from a rune's data and fills rows with its
 * bonuses. The InstantiateRune overloads share the one that picks a template by slot; for a real
 * rune, RefreshRune then paints it and can be called again on the same picture. Picture and Bonus
 * are short-lived views bound to scene objects for one call, so no rune is remembered here; the
 * element's Id tells later which rune a picture shows.
 */
#include "client/screens/runes/rune_pictures.h"

#include "client/screens/runes/rune_element.h"
#include "client/screens/runes/rune_filter.h"
#include "client/screens/runes/rune_list.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/info_client.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct RunePictures::Picture : ViewOf<RunePictures::Picture> {
    static inline const Strings Of{"Items/Runes/RunePrefab01", "Items/Runes/RunePrefab02", "Items/Runes/RunePrefab03",
                                   "Items/Runes/RunePrefab04", "Items/Runes/RunePrefab05"};
    Link<RuneElement> Element{*this, ""};
    Link<Image> Body{*this, "RuneImage"}, Icon{*this, "IconImage"}, Quality{*this, "RuneQuality"};
    Link<Object> Level{*this, "RuneLevel"};
    Link<Text> LevelText{*this, "RuneLevel/Text"};

    explicit Picture(Object& object) { Bind(object); }
    Picture() = default;
    void Show(int32_t place, RuneRarity rarity, RuneQuality quality, const std::string& icon, Color tint) {
        Body->Sprite = Format("Rune{0}{1}", place, rarity);
        Icon->Sprite = Format("RuneIcon{0}", icon);
        Icon->Color = tint;
        // The image is switched on again as well as off, because a picture may be painted anew for
        // another rune.
        bool isMarked = quality != RuneQuality::Normal;
        Quality->SetEnabled(isMarked);
        if (isMarked) Quality->Sprite = Format("RuneQuality_{0}", quality);
    }
};

struct RunePictures::Bonus : ViewOf<RunePictures::Bonus> {
    static inline const Strings Of{"Menu/RuneBonus", "RuneUpgrade/SmallBonus"};
    Link<Image> Icon{*this, "Icon"};
    // The name is optional, so rows without one can use the same view; ShowBonus then leaves it
    // out.
    Link<Text> Name{*this, "StatName", Optional}, Value{*this, "CurrentValue"};
    Link<InfoButton> Info{*this, ""};
};

void RunePictures::RegisterTypes(Types& types) {
    types.Add<RuneElement>("RuneElement");
    types.Add<RuneFilter>("RuneFilter")
        .Field("ResetButton", &RuneFilter::ResetButton)
        .Field("FilterDataSaveKey", &RuneFilter::FilterDataSaveKey);
    types.Add<RuneList>("RuneList")
        .Field("RuneFilter", &RuneList::SetRuneFilter)
        .Field("SortingDropdown", &RuneList::SortingDropdown)
        .Field("ReverseSorting", &RuneList::ReverseSorting)
        .Field("EmptyComponent", &RuneList::EmptyComponent);
}

RunePictures::RunePictures(MetaClient& client) : ClientBase(client) {}
RunePictures::~RunePictures() = default;

RuneElement& RunePictures::InstantiateRune(int32_t slot) {
    // A slot out of range gets the nearest template: -1 becomes 0. The upper end relies on
    // Hero::RuneSlots not exceeding the number of templates in Of.
    auto& object = world.The<Content>().Make(Picture::Of[size_t(std::clamp(slot, 0, Hero::RuneSlots - 1))], world.Workshop);
    return object.GetOrAdd<RuneElement>();
}

Object& RunePictures::InstantiateRune(const Rune& rune, bool showLevel, bool addIcon) {
    auto& picture = InstantiateRune(rune.Slot);
    picture.Id = rune.Id();
    RefreshRune(rune, picture, showLevel, addIcon);
    return picture.Owner();
}

Object& RunePictures::InstantiateRune(RuneRarity rarity, RuneQuality quality, RuneSetStat set) {
    // The template of slot 0 serves as the base, but place 0 picks a body sprite that no real slot
    // uses, since RefreshRune counts places from 1.
    Picture picture(InstantiateRune(0).Owner());
    picture.Show(0, rarity, quality, Format("{0}", set), {});               // it may be for any place
    picture.Level->SetActive(false);
    picture.Element->Id = RuneId("Blank");
    return picture.Root();
}

void RunePictures::RefreshRune(const Rune& rune, RuneElement& element, bool showLevel, bool addIcon) {
    auto* hero = metagame.HeroEngine->TryGetHero(rune.EquippedHeroId());
    // The set's colour is used only if a hero wears the rune and the set is active among that
    // hero's runes; a rune without a hero gets the default tint.
    bool completesSet = hero && RuneUtils::IsRuneSetActive(hero->Runes(), rune);
    Picture picture(element.Owner());
    // Slots count from 0 and sprites from 1, so slot 0 asks for Rune1 followed by the rarity.
    picture.Show(rune.Slot + 1, rune.Rarity, rune.Quality, addIcon ? Format("{0}", rune.RuneSetStat) : "Unknown",
                 completesSet ? ToColor(rune.RuneSet().ColorValues) : Color());
    picture.Level->SetActive(showLevel);
    picture.LevelText->SetText(Format("{0}{1}", Localized("abbreviation.level"), rune.Level));
}

Object& RunePictures::InstantiateRuneImage(Object& frame, const Rune& rune) {
    // The old picture goes first, or a second call would add another. Scaling needs the parent, so
    // it comes last.
    DespawnChildren(frame);
    auto& picture = InstantiateRune(rune, false, true);
    picture.SetParent(frame);
    ScaleToParent(picture);
    return picture;
}

std::string RunePictures::RuneName(const Rune& rune) const { return Format(Localized("rune.name"), rune.RuneSet().Name()); }

void RunePictures::RefreshBonuses(std::span<const Ref<Object>> rows, const Rune& rune, bool explainSecondary) {
    for (size_t i = 0; i < rows.size(); i++) {
        auto& row = *rows[i];
        // Row 0 is the main bonus and row i the secondary one at i - 1. With two secondary
        // bonuses, rows 0 to 2 are shown and the rest hidden; this also keeps the index below
        // within bounds, as hidden rows past the first are not filled.
        row.SetActive(i <= rune.SecondaryBonuses.size());
        if (i == 0)
            ShowBonus(row, rune.MainBonusStat, rune.MainBonusValue(), rune.MainBonusType(), Format("Rune.Bonus.{0}", rune.MainBonusStat));
        else if (row.ActiveSelf()) {
            int32_t index = int32_t(i) - 1;
            auto stat = rune.SecondaryBonuses[i - 1].Stat;
            ShowBonus(row, stat, rune.SecondaryBonusValue(index), rune.SecondaryBonusType(index),
                      explainSecondary ? Format("Rune.SecondaryBonus.{0}", stat) : "");
        }
    }
}

void RunePictures::ShowBonus(Object& row, RuneStat stat, int32_t value, RuneType type, const std::string& info) {
    Bonus bonus;
    bonus.Bind(row);
    bonus.Icon->Sprite = Format("{0}", stat);
    if (bonus.Name) bonus.Name->SetText(Localized(Format("stat.{0}", stat)));
    bonus.Value->SetText(FormatBonus(value, type));
    bonus.Info->SetInfoId(info);
}

// A value of 12 becomes +12% as a percentage and +12 otherwise.
std::string FormatBonus(int32_t value, RuneType type) { return Format("+{0}{1}", value, type == RuneType::Percentage ? "%" : ""); }

}
