#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// The runes tab of a hero: what he wears, the sets, the runes of one set, and one rune in full.
class HeroRunes : public ClientBase {
public:
    explicit HeroRunes(MetaClient& client);
    ~HeroRunes() override;

    void BindRune(const Engine::RuneId& rune, bool setActivated, bool playAnimations);           // shows a rune in its slot
    void UnbindRune(int32_t slot, bool playAnimations);
    void RefreshRuneSlot(int32_t slot, const Engine::Rune* rune, bool locked);                   // at once; null for an empty slot
    void RefreshRuneSlot(int32_t slot, const Engine::RuneId& rune);
    void OpenRunePanel(const Engine::RuneId& rune);
    void CloseRunePanel();
    void EquipRune(const Engine::RuneId& rune, const Engine::HeroId& hero);                      // the rules ask first, then tell
    void UnequipRune(const Engine::RuneId& rune, const Engine::HeroId& hero);
    void DisableRuneDismantle();
    void RefreshPlayer() override;
private:
    struct Category;
    struct Parts;
    const Engine::Hero* CurrentHero() const;                                // null for none
    void OpenTab();
    void LeaveTab();
    void FollowRune(const Engine::RuneId& rune);                            // it has changed, or is gone
    // slots
    void RefreshSlots();
    void RefreshSlot(int32_t slot);
    void MarkSelected();
    void TouchSlot(int32_t slot);
    Routine PostBind(Engine::RuneId id, int32_t slot, bool setActivated);
    Routine PostUnbind(int32_t slot);
    void LightSet(const Engine::Rune& rune);
    // sets and their runes
    void FillCategories();
    void OpenSet(Engine::RuneSetStat set);
    void CloseSet();
    void ShowView(bool set);
    void ClearRunesIsNew(Engine::RuneSetStat set);
    void TouchRune(RuneElement& rune);
    void RefreshPanel();
    Routine ShowPanel(Engine::RuneId rune);

    const std::unique_ptr<Parts> parts;
    Engine::RuneSetStat openSet = Engine::RuneSetStat::Unknown;
    Engine::RuneId selected;                                                // in the panel
    Platform::Running moving;                                               // into its slot, or out of it
};

}
