#pragma once

#include "client/fwd.h"
#include "engine/config/hero_data.h"
#include "engine/rules/heroes/sacrifices.h"
#include "platform/scene/signal.h"

namespace Qor::Client {

// What keeps a hero from being given up, as the last word of a text's key; empty: nothing does. Recipes also look at fusions and kinds.
std::string_view WhatHolds(const MetaClient& meta, const Engine::HeroId& hero, bool forRecipe = true);

// The materials of a recipe: their slots on the screen, and the panel in which the player chooses who is given up for each.
class SacrificePanel : public Platform::Living {
public:
    // May this hero be given up for the material? With inUseIsValid also one whom the player could free for it.
    using Rule = std::function<bool(const Engine::HeroId& hero, const Engine::HeroSacrificeData& material, bool inUseIsValid)>;
    SacrificePanel(MetaClient& client, Platform::Object& panel, Platform::Object& slots, Engine::SacrificeUse use, Rule rule);
    ~SacrificePanel() override;

    Platform::Signal<> Changed;                                             // another choice, which the slots show already
    Platform::Signal<> Closed;

    void SetMaterials(std::vector<Engine::HeroSacrificeData> materials);    // nobody is chosen yet
    const Engine::SacrificeGroups& Chosen() const { return chosen; }
    bool IsChosen(const Engine::HeroId& hero, int32_t besides = -1) const;  // for any other material
    bool RefreshSlots();                                                    // true: all are complete
    void Open(int32_t material);
    void Close(bool keepChoice);
    void AskToGiveUp(std::function<void()> giveUp);                         // at once, unless somebody of worth is among the chosen

    struct Parts;                                                           // of "Heroes/SacrificePanel"
private:
    bool ShowSlot(int32_t index, Platform::Object& slot);
    void ShowList();
    void ShowCounts();
    void ShowFindButton();
    void Choose(const Engine::HeroId& hero);
    bool IsFree(const Engine::HeroId& hero) const;
    std::vector<Engine::HeroId> Candidates() const;
    std::string Describe(const Engine::HeroSacrificeData& material) const;
    std::string InUseText(const Engine::HeroId& hero) const;

    MetaClient& meta;
    Engine::Metagame& metagame;
    Platform::Ref<Platform::Object> slots;
    const Engine::SacrificeUse use;
    const Rule rule;
    const std::unique_ptr<Parts> parts;
    std::vector<Engine::HeroSacrificeData> materials;
    Engine::SacrificeGroups chosen;                                         // for each material
    int32_t current = -1;                                                   // the material whose panel was opened last
};

}
