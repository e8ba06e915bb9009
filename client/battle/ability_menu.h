/*
 * Declares the menu of a hero's skills and the views through which it reaches the scene.
 * AbilityMenuView is bound once for the whole menu, while a SkillView is bound on each refresh to
 * whichever look of a skill panel is showing. Callers toggle, hide, refresh or lock the menu;
 * opening goes through Toggle, so the lock is checked in one place.
 */
#pragma once

#include "client/battle/battle_client.h"
#include "engine/foundation/enums.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Engine {
struct LeveledAbility;
}

namespace Qor::Client {

struct AbilityMenuView : Platform::ViewOf<AbilityMenuView> {
    static inline const Platform::Strings Of{"Battle/AbilityMenu"};
    Platform::Link<Platform::Text> HeroName{*this, "HeroName"};
    Platform::Link<Platform::Button> CloseButton{*this, "CloseButton"};
    Platform::Link<Platform::Object> Ability{*this, "SpecialAbility"}, Combo{*this, "ComboAbility"}, NoSkill{*this, "NoSkill"};
    // The sizes of these lists limit how many traits and statuses can be seen at once.
    Platform::Links<Platform::Object> Traits{*this, "Traits/Trait*"}, Statuses{*this, "ActiveStatuses/Status*"};
};

// Ability and combo share this layout, and so does each look of a panel, so a part that is renamed
// in one has to be renamed in all.
struct SkillView : Platform::ViewOf<SkillView> {
    static inline const Platform::Strings Of{"Battle/Skill"};
    Platform::Link<Platform::Image> Icon{*this, "Icon"}, Fill{*this, "Fill"};
    Platform::Link<Platform::Text> Name{*this, "SkillName"}, Description{*this, "Description"}, Turns{*this, "Turns"}, Cooldown{*this, "Cooldown"};
    Platform::Link<Platform::Object> Partner{*this, "HeroCard1"}, OtherPartners{*this, "HeroCard2"};
};

// A hero's abilities, to be used by a touch; with them the hero's traits and statuses.
class AbilityMenu : public BattlePart {
public:
    explicit AbilityMenu(BattleClient& battle);
    ~AbilityMenu() override;

    void Toggle(const Engine::BattleHeroId& hero);
    void Hide();
    void Refresh();                                                         // if it is open
    void EnableSkillUi() { isEnabled = true; }                              // it may be opened
    void DisableSkillUi();                                                  // and hides it
private:
    // A snapshot made by Refresh. It is copied into tap handlers, yet Ability stays a reference
    // into the rules' hero, which must therefore outlive it.
    struct Skill {
        const Engine::LeveledAbility& Ability;
        Engine::AbilityUseState State;
        int32_t Tokens;
        bool IsCombo;
    };
    void Open(const Engine::BattleHeroId& newHero);
    void ShowSkill(Platform::Object& panel, const Skill& skill);
    void ShowPartners(const SkillView& view, const Engine::AbilityData& combo);
    void ShowTraits();
    void ShowStatuses();
    void Use(const Skill& skill);

    AbilityMenuView view;
    // Empty while the menu is closed.
    Engine::BattleHeroId hero;                                              // whose menu is open
    // Starts out locked: Toggle opens nothing until EnableSkillUi has been called.
    bool isEnabled = false;
};

}
