/*
 * Plays the scene after a hero has been made from others: the altar's screen leaves, the cards of
 * those given up fly in group by group, then the new hero's portrait appears. Start runs Play as a
 * routine kept in showing, and IsRunning goes by that. Play calls ShowHero and MakeCards before it
 * changes to the result's screen, so names and cards are in place when it opens. The confirm
 * button is unlocked in the last step and leads back to the altar.
 */
#include "client/screens/heroes/superior_hero_result.h"

#include "client/screens/heroes/superior_heroes.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/scene_tools.h"
#include "client/shell/screen_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_stars.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct SuperiorHeroResult::Parts : ViewOf<SuperiorHeroResult::Parts> {
    static inline const Strings Of{"Screens/SuperiorHeroesResult"};
    Link<Object> Background{*this, "Background"}, HeroPortrait{*this, "HeroPortrait"}, HeroStars{*this, "HeroStars"}, Sacrifices{*this, "Sacrifices"};
    Link<Text> Name{*this, "HeroName"}, Description{*this, "HeroDescription"}, Rarity{*this, "Rarity"};
    Link<Button> ConfirmButton{*this, "ConfirmButton"};
    Cue Open{*this, "Open"}, Appear{*this, "Appear"}, Finish{*this, "Finish"};
};

SuperiorHeroResult::SuperiorHeroResult(MetaClient& client) : ClientBase(client, ScreenType::SuperiorHeroesResult), parts(Bound<Parts>()) {
    OnBack(*parts->ConfirmButton, 275, [this] { Close(); });
    screen->Disabled.Add(*this, [this] { showing.Stop(); });                // whatever led away from here
}
SuperiorHeroResult::~SuperiorHeroResult() = default;

// Play takes both by value: the routine outlives this call, and references could dangle after its
// first pause.
void SuperiorHeroResult::Start(const HeroDataId& hero, const SacrificeGroups& given) { showing = hub.Start("SuperiorHeroResultRoutine", Play(hero, given)); }

Routine SuperiorHeroResult::Play(HeroDataId hero, SacrificeGroups given) {
    constexpr float leaving = 1, opening = 2, betweenCards = 0.2f, betweenGroups = 0.75f, appearing = 1;
    auto& altar = screens.Screen(ScreenType::SuperiorHeroes);
    // The altar takes no touches while it leaves, or the player could start something on it. Once
    // its screen is disabled they are allowed again, for the next opening.
    auto& touches = altar.Owner().GetOrAdd<VisibilityGroup>().Interactable;
    if (auto clips = altar.Get<Animator>()) clips->SetTrigger("ShowResults");
    world.The<Audio>().Play("Summon", {.Variation = "Superior"});
    touches = false;                                                        // it has done its work
    co_yield WaitSeconds(leaving);
    screens.DisableScreen(ScreenType::SuperiorHeroes);
    touches = true;
    parts->ConfirmButton->Interactable = false;
    parts->HeroPortrait->SetActive(false);
    ShowHero(hero);
    auto cards = MakeCards(given);
    co_yield screens.GoToScreen(ScreenType::SuperiorHeroesResult).Wait();
    parts->Open.Go();
    co_yield WaitSeconds(opening);
    // Two groups of 3 cards take 2 * (3 * 0.2 + 0.75) = 2.7 seconds; an empty group still takes
    // its 0.75.
    for (auto& group : cards) {
        for (auto& card : group) {
            if (!card) continue;
            card->Owner().SetActive(true);
            card->SetTrigger("FlyIn");
            co_yield WaitSeconds(betweenCards);
        }
        co_yield WaitSeconds(betweenGroups);
    }
    // Waits for the slowest card; one whose clip has already ended costs no frame.
    for (auto& group : cards)
        for (auto& card : group)
            while (card && card->Playing("FlyIn")) co_yield Nothing;
    parts->Appear.Go();
    parts->HeroPortrait->SetActive(true);
    co_yield WaitSeconds(appearing);
    parts->Finish.Go();
    parts->ConfirmButton->Interactable = true;
}

void SuperiorHeroResult::ShowHero(const HeroDataId& id) {
    auto& hero = conf.heroes.At(id);
    parts->Name->SetText(hero.Name());
    parts->Description->SetText(hero.Description());
    // The number of stars is taken as the rarity itself, so the two scales must agree.
    parts->Rarity->SetText(Localized(Format("rarity.{0}", Engine::Rarity(hero.Stars))));
    parts->Rarity->Color = GetHeroRarityColor(Engine::Rarity(hero.Stars));
    RefreshStars(*parts->HeroStars, hero.Stars, hero.Stars);
    hub.HeroHandler->ShowOnStage(*parts->Background, id);
}

std::vector<std::vector<Ref<Animator>>> SuperiorHeroResult::MakeCards(const SacrificeGroups& given) {
    DespawnChildren(*parts->Sacrifices);
    std::vector<std::vector<Ref<Animator>>> cards;
    size_t count = 0;
    for (auto& group : given) {
        count += group.size();
        // An empty group gets its entry too, so the cards keep the grouping of given.
        cards.emplace_back();
        for (auto& id : group) {
            auto& card = world.The<Content>().Make("Heroes/GivenUp", *parts->Sacrifices);
            hub.HeroHandler->ShowFace(*card.Search("Hero"), metagame.HeroEngine->GetHero(id).HeroDataId);
            // Hidden until its turn in Play, which switches it on and sets off its clip.
            card.SetActive(false);
            cards.back().push_back(card.GetOrAdd<Animator>());
        }
    }
    constexpr size_t inLine = 8;
    constexpr float line = 68, margins = 16;                                // there is room for all before they come
    auto place = parts->Sacrifices->Place();
    // Rounds up to whole lines of 8: 17 cards give (17 + 7) / 8 = 3 lines and a height of 3 * 68 +
    // 16 = 220. Without cards one line remains, 84.
    place.H = line * float(std::max<size_t>((count + inLine - 1) / inLine, 1)) + margins;
    parts->Sacrifices->SetPlace(place);
    return cards;
}

void SuperiorHeroResult::Close() {
    // The main menu comes first, and the altar is opened after it.
    meta.Navigation->OpenTab(MainMenuPage::Main);
    screens.GoToScreen(ScreenType::MainMenuNavigation);
    meta.SuperiorHeroes->OpenSuperiorHeroScreen();
}

}
