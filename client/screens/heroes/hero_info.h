#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "platform/scene/signal.h"

#include <memory>
#include <string>

namespace Qor::Client {

struct HeroInfoManner {
    bool ShowAdvancedTabs = false, ShowAvailability = false, Faded = false;
};

// A hero's details. Whoever has a tab or panel here listens, clears its own choice when another tab opens, and fills its tab
// when that opens.
class HeroInfo : public ClientBase {
public:
    explicit HeroInfo(MetaClient& client);
    ~HeroInfo() override;

    Platform::Signal<> Opened;                                              // a hero is shown
    Platform::Signal<const std::string&> TabOpened;                         // another tab, by its id
    Platform::Signal<> Closed;                                              // the window has gone
    void OpenHeroInfo(const Engine::HeroId& hero, HeroInfoManner manner = {});
    void OpenHeroInfo(const Engine::HeroDataId& hero, HeroInfoManner manner = {});       // a kind of hero
    // The same; in a dialog, or above another hero, only a word beside the card.
    void Explain(const Engine::HeroDataId& hero, Platform::Object& card, HeroInfoManner manner = {.ShowAvailability = true});
    const Engine::HeroId& CurrentHeroId() const { return current; }         // empty for none or a kind
    void SetCurrentHeroId(const Engine::HeroId& hero);                      // a choice without opening
    Engine::HeroDataId CurrentHeroDataId() const;                           // the hero's kind; empty for none
    bool ShowAdvancedTabs() const { return manner.ShowAdvancedTabs; }       // opened with runes, evolving and upgrades
    bool ShowAvailability() const { return manner.ShowAvailability; }       // it matters whom the player has
    void CloseHeroInfo(bool showOffers);                                    // perhaps with the hero's offers
    bool ShowHeroTargetedOffers(bool comesBack, bool force = true);         // unforced: those that may open by themselves; false: none

    // The hero menu: a row of heroes, where content has that screen.
    void CenterHeroList() { CenterHeroList(current); }
    void CenterHeroList(const Engine::HeroId& hero);
    void RefreshSelectedHero();                                             // takes the one in its middle
    void RefreshAndCenterHeroInfo(const Engine::HeroId& hero);
    void SnapHeroInfo();
    void RefreshTimers() override;
private:
    struct Parts;
    void Open(int32_t tab = 0);
    void OnTabChange(const std::string& tab);
    void Refresh();
    void ShowFrame();                                                       // what all tabs show
    void ShowLevel();
    void ShowStats();
    void ShowOwnersButtons();
    void SwitchFavorite();
    void Turn(int32_t step);                                                // to the next of the player's heroes
    bool MayOffer() const;                                                  // not too soon after the last time
    Platform::Ref<SnapList> HeroMenu() const;

    const std::unique_ptr<Parts> parts;
    HeroInfoManner manner;
    Engine::HeroId current;
    Engine::HeroDataId kind;                                                // while no hero is shown
    Engine::Traits shownTraits{};
};

}
