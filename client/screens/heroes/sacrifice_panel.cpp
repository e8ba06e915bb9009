/*
 * Lets the player choose which heroes to give up for a recipe. Each material has a slot and, at
 * the same index in chosen, a group of heroes; current is the index of the material being chosen
 * for. Opening a slot shows the panel with its candidates, each tap on a hero changes the group
 * and redraws slot, list and counts, and closing keeps or clears that one group. SetMaterials has
 * to come first, as it sizes the groups that all the rest index into.
 */
#include "client/screens/heroes/sacrifice_panel.h"

#include "client/screens/heroes/fusion_client.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_collection_list.h"
#include "client/screens/heroes/hero_find_client.h"
#include "client/screens/heroes/hero_material.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "engine/config/config.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Gives the key of the first reason that applies, or an empty text if nothing holds the hero. The
// order decides what the player reads: a favorite in a locked party is "favorite" for a recipe,
// but "locked" otherwise, where being a favorite is asked last.
std::string_view WhatHolds(const MetaClient& meta, const HeroId& id, bool forRecipe) {
    auto& metagame = meta.Hub.Game.Metagame();
    auto& parties = *metagame.PartyEngine;
    auto& hero = metagame.HeroEngine->GetHero(id);
    if (metagame.GuildFuseEngine->GuildFuseRequestHeroId() == id) return "request";
    if (parties.IsPartyMember(PartyType::Normal, id)) return "party";
    if (metagame.PvPEngine->IsPvPPartyMember(id)) return "fort";
    if (parties.IsPartyMember(PartyType::Maze, id)) return "maze";
    if (forRecipe && meta.FusionClient->IsFusionSacrifice(id)) return "fuse";
    if (forRecipe && hero.IsFavorite) return "favorite";
    if (forRecipe && hero.HeroData().IsExpMonster) return "expmaterial";
    if (forRecipe && hero.HeroData().IsEvolveMaterial) return "evolvematerial";
    if (parties.IsInLockedParty(id)) return "locked";
    if (parties.IsReviving(id)) return "reviving";
    return hero.IsFavorite ? "favorite" : "";
}

struct SacrificePanel::Parts : ViewOf<SacrificePanel::Parts> {
    static inline const Strings Of{"Heroes/SacrificePanel"};
    Link<Panel> Root{*this, ""};
    Link<HeroCollectionList> SacrificeList{*this, "SacrificeList"};
    Link<Object> CurrentSacrifice{*this, "CurrentSacrifice"};
    Link<Text> Selected{*this, "SelectedSacrifices"}, Required{*this, "RequiredSacrifices"}, MaterialName{*this, "MaterialName"};
    Link<Button> CloseButton{*this, "CloseButton"}, SelectButton{*this, "SelectSacrificesButton"}, FindButton{*this, "FindButton"};
};

SacrificePanel::SacrificePanel(MetaClient& client, Object& panel, Object& slots, SacrificeUse use, Rule rule)
    : meta(client), metagame(meta.Hub.Game.Metagame()), slots(slots), use(use), rule(std::move(rule)), parts(std::make_unique<Parts>()) {
    parts->Bind(panel);
    OnTap(*parts->SelectButton, [this] {
        Close(true);
        parts->SelectButton->World().The<Input>().DelaySecondTap();                           // what gives them up lies behind this button
    });
    OnTap(*parts->CloseButton, [this] { Close(false); });
    meta.Hub.BackKeys->Add(*parts->CloseButton, 300);
    meta.HeroesChanged.Add(*this, [this] {
        auto& owned = metagame.Player.HeroCollection();                     // some may have gone for something else meanwhile
        // Drops heroes who are no longer owned from all groups, so that no slot counts them or
        // offers them up.
        for (auto& group : chosen) std::erase_if(group, [&](auto& hero) { return !owned.HasHero(hero); });
        if (parts->Root->IsShown()) parts->SacrificeList->Refresh();
    });
}
SacrificePanel::~SacrificePanel() = default;

void SacrificePanel::SetMaterials(std::vector<HeroSacrificeData> newMaterials) {
    // The groups must match the materials one to one, so earlier choices go with the old
    // materials. Nothing is redrawn here; the slots follow with the next RefreshSlots.
    materials = std::move(newMaterials);
    chosen.assign(materials.size(), {});
    current = -1;
}

// Looks through all groups but the one at besides. IsFree passes current there, so a hero chosen
// for the open slot stays free and can be tapped again to be taken out.
bool SacrificePanel::IsChosen(const HeroId& hero, int32_t besides) const {
    for (size_t i = 0; i < chosen.size(); i++)
        if (int32_t(i) != besides && std::ranges::count(chosen[i], hero)) return true;
    return false;
}

// --- the slots of the recipe ---

bool SacrificePanel::RefreshSlots() {
    bool isComplete = true;
    for (size_t i = 0; i < slots->ChildCount(); i++) {
        auto& slot = slots->Child(i);
        slot.SetActive(i < materials.size());
        // ShowSlot also draws, so the loop goes on after an incomplete slot instead of stopping
        // there. Slots beyond the materials are hidden and don't count.
        if (i < materials.size() && !ShowSlot(int32_t(i), slot)) isComplete = false;
    }
    return isComplete;
}

// Draws one material into any slot object given, be it the one in the recipe or the larger view
// inside the panel, and returns whether it is complete.
bool SacrificePanel::ShowSlot(int32_t index, Object& slot) {
    auto& material = materials[size_t(index)];
    auto isValid = [&](const HeroId& hero) { return rule(hero, material, true); };
    return RefreshHeroMaterialSlot(index, slot, material, chosen, isValid, [this](int32_t material) { Open(material); });
}

// --- choosing for one of them ---

void SacrificePanel::Open(int32_t material) {
    if (material < 0 || size_t(material) >= materials.size()) return;
    // Has to be set before the calls below, which all read the material or the group at this
    // index.
    current = material;
    parts->Root->Show();
    parts->MaterialName->SetText(Describe(materials[size_t(material)]));
    ShowFindButton();
    ShowList();
    ShowCounts();
}

void SacrificePanel::Close(bool keepChoice) {
    parts->Root->Hide();
    // Only the group of the open slot is cleared. With slot 0 filled and slot 1 open, closing
    // without keeping empties slot 1 and leaves slot 0 alone.
    if (!keepChoice && current >= 0) chosen[size_t(current)].clear();
    RefreshSlots();
    Closed();
}

void SacrificePanel::AskToGiveUp(std::function<void()> giveUp) {
    if (!RefreshSlots()) return giveUp();                                   // the rules say who is missing
    std::vector<HeroId> heroes;
    for (auto& group : chosen) heroes.insert(heroes.end(), group.begin(), group.end());
    // Evolve materials are left out of the question only. They stay in their groups and are given
    // up with the rest.
    std::erase_if(heroes, [this](auto& id) { return metagame.HeroEngine->GetHero(id).HeroData().IsEvolveMaterial; });          // made for it
    meta.Dialogs->AskToGiveAway(heroes, std::move(giveUp));
}

std::vector<HeroId> SacrificePanel::Candidates() const {
    auto wanted = materials[size_t(current)];
    // For an evolution the search is widened from one element to any, on a copy of the material.
    // The rule still gets the unchanged material and has the last word on each hero.
    if (use == SacrificeUse::Evolution && wanted.Type == HeroSacrificeType::Element) wanted.Type = HeroSacrificeType::Random;
    return GetHeroAvailableSacrifices(metagame, wanted, [&](auto& hero) { return rule(hero, materials[size_t(current)], true); });
}

// Asks the rule with false where Candidates asks with true. A hero who passes only the latter is
// listed, but marked as in use.
bool SacrificePanel::IsFree(const HeroId& hero) const { return rule(hero, materials[size_t(current)], false) && !IsChosen(hero, current); }

// The callbacks look up the group and the rule when they are called, not now. That is why a plain
// Refresh of the list is enough after a choice.
void SacrificePanel::ShowList() {
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    callbacks->IsPartySizeActive = callbacks->IsPartyLeader = callbacks->IsPartyMember = [](auto&) { return false; };
    callbacks->GetElementState = [this](auto& id) {
        return std::ranges::count(chosen[size_t(current)], AsHero(id)) ? ElementStates::Selected : ElementStates::Normal;
    };
    callbacks->IsInUse = [this](auto& id) { return !IsFree(AsHero(id)); };
    callbacks->GetInUseText = [this](auto& id) { return InUseText(AsHero(id)); };
    callbacks->IsNew = [this](auto& id) { return meta.HeroCollection->IsNew(AsHero(id)); };
    callbacks->OnClick = [this](auto& id, auto&) { Choose(AsHero(id)); };
    parts->SacrificeList->Init({.GetHeroes = [this] { return Candidates(); }, .Callbacks = std::move(callbacks)});
}

std::string SacrificePanel::InUseText(const HeroId& hero) const {
    // A hero taken by another slot is named first, as WhatHolds doesn't look into this panel's
    // groups. If it finds no reason either, the general "inuse" text is shown; on the altar a maze
    // party reads simply as "party".
    auto reason = IsChosen(hero, current) ? "fuse" : WhatHolds(meta, hero);
    if (use == SacrificeUse::Altar && reason == "maze") reason = "party";
    return metagame.GetLocalization(Format("herolayout.{0}", std::string(reason.empty() ? "inuse" : reason)));
}

void SacrificePanel::Choose(const HeroId& hero) {
    if (!IsFree(hero)) return;
    auto& group = chosen[size_t(current)];
    // The erase does the first half of the toggle: if it removed the hero, the tap is done. If it
    // found none, the hero is added while there is room. With a Count of 3 and three chosen, a
    // fourth is refused with a message and the group stays as it was.
    if (std::erase(group, hero) == 0) {
        if (int32_t(group.size()) < materials[size_t(current)].Count) group.push_back(hero);
        else meta.Hub.NotificationHandler->Send(NotificationDataId("SuperiorHeroes.TooManySacrifices"));
    }
    ShowSlot(current, slots->Child(size_t(current)));
    parts->SacrificeList->Refresh();
    ShowCounts();
    Changed();
}

void SacrificePanel::ShowCounts() {
    // The two texts read as one: two chosen of three show "2" and "/3".
    parts->Selected->SetText(chosen[size_t(current)].size());
    parts->Required->SetText(Format("/{0}", materials[size_t(current)].Count));
    ShowSlot(current, *parts->CurrentSacrifice);
}

void SacrificePanel::ShowFindButton() {
    auto& wanted = materials[size_t(current)].HeroDataId;
    bool canFind = use == SacrificeUse::Altar && !wanted.IsEmpty() && metagame.IsFeatureEnabled("HeroFind_Altar");
    parts->FindButton->Owner().SetActive(canFind);
    // The hero's id is captured as a copy, since the materials may be replaced before the button
    // is tapped.
    OnTap(*parts->FindButton, [this, wanted] {
        Close(false);
        meta.HeroFindClient->OpenHeroFind(wanted);
    });
}

std::string SacrificePanel::Describe(const HeroSacrificeData& material) const {
    // The count comes first for every text, followed by the values given: 2 heroes of 3 stars fill
    // the first two places with 2 and 3.
    auto text = [&](std::string_view key, const auto&... values) { return Format(metagame.GetLocalization(key), material.Count, values...); };
    switch (material.Type) {
        case HeroSacrificeType::Hero: return text("altar.material.hero", metagame.Conf.heroes.At(material.HeroDataId).Name());
        case HeroSacrificeType::Element:
            // Outside the altar an element material is described like a random one, by count and
            // stars alone.
            if (use == SacrificeUse::Altar) return text("altar.material.element", material.Stars, LocalizedElement(material.Element));
            [[fallthrough]];
        default: return text("altar.material.random", material.Stars);
    }
}

}
