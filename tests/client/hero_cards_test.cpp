/*
 * Puts hero cards and trait buttons on the dialog canvas of a running screen and checks what they
 * show and how they answer touches. A card asks its HeroLayoutCallbacks what to display, so the
 * tests replace single callbacks and call Refresh to see the new answers. Explanations are opened
 * through an InfoButton or directly through InfoClient, and the stage has to run for a moment
 * before their text is read.
 */
#include "client/shell/client_signals.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/notification_data.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/party_engine.h"
#include "platform/ui/text.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;
using namespace testing;

namespace {

struct HeroCards : ScreenRun {
    // The card shares ownership of the callbacks, so a test that keeps its own pointer can still
    // change the answers afterwards.
    Platform::Ref<HeroLayout> Card(const QorId& id, const HeroDataId& base, std::shared_ptr<HeroLayoutCallbacks> callbacks) {
        auto card = Hub->HeroHandler->InstantiateMenuHeroLayoutSmall();
        card->Owner().SetParent(Hub->DialogCanvas);
        card->ResetHeroLayoutSmall(id, base, true, std::move(callbacks));
        return card;
    }
    // The part has to exist in the card, even if hidden, since the result of Search is used
    // without a check.
    bool Sees(const Platform::Ref<HeroLayout>& card, std::string_view part) { return card->Owner().Search(part)->Active(); }
};

}

TEST_F(HeroCards, ShowAHeroAsTheScreenSays) {
    Begin();
    auto& metagame = Game.Metagame();
    HeroId leader = metagame.PartyEngine->GetCurrentParty(PartyType::Normal).Leader();
    auto& hero = metagame.HeroEngine->GetHero(leader);
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    HeroId tapped;
    callbacks->OnClick = [&](auto& id, auto&) { tapped = HeroId(id.StringValue()); };
    auto card = Card(leader, hero.HeroDataId, callbacks);
    // Stage finds things by name, so the card needs one of its own before it can be tapped.
    card->Owner().Name = "LeaderCard";
    EXPECT_TRUE(Sees(card, "PartyLeader"));
    EXPECT_TRUE(Sees(card, NameOf(hero.Elements())));
    EXPECT_THAT(card->Owner().Search("Level")->Get<Platform::Text>()->GetText(), HasSubstr(Format("{0}", hero.Level)));
    // The parts are numbered by stars: a hero with three of them must show Star3.
    EXPECT_EQ(Sees(card, "Star" + std::to_string(hero.HeroData().Stars)), true);

    Stage.Tap("LeaderCard");
    EXPECT_EQ(tapped, leader);

    callbacks->IsInUse = [](auto&) { return true; };                        // the screen's answers have changed
    callbacks->GetInUseText = [](auto&) { return std::string("In the maze"); };
    card->Refresh();
    EXPECT_EQ(Stage.TextOf("InUseText"), "In the maze");
    callbacks->GetMazeState = [](auto&) { return MazeHeroState::Dead; };
    card->Refresh();
    // IsInUse still answers true here, so this also shows that a hero dead in the maze gets the
    // maze overlay instead of the inactive one.
    EXPECT_FALSE(Sees(card, "InactiveOverlay"));
    EXPECT_TRUE(Sees(card, "MazeOverlay"));
    // Two elements joined by | have one common picture rather than that of either.
    callbacks->GetElement = [](auto&) { return Elements::Light | Elements::Dark; };
    card->Refresh();
    EXPECT_EQ(card->Owner().Search("ElementImage")->Get<Platform::Image>()->Sprite, "LightEclipse");
}

TEST_F(HeroCards, MayGoToAnotherHeroWhileTheirTapIsAnswered) {
    Begin();
    auto heroes = Game.Player().HeroCollection().CollectedHeroes();
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(Game.Metagame());
    auto kind = [&](const HeroId& id) { return Game.Metagame().HeroEngine->GetHero(id).HeroDataId; };
    std::string tapped;
    Platform::Ref<HeroLayout> card;
    // The handler gives its own card another hero and other callbacks while it is still running,
    // and reads id only afterwards. Both the handler and the id have to outlive that change.
    callbacks->OnClick = [&](auto& id, auto&) {
        card->ResetHeroLayoutSmall(heroes[1], kind(heroes[1]), true, std::make_shared<HeroLayoutCallbacks_hero>(Game.Metagame()));
        tapped = id.StringValue();
    };
    // Moved, not copied: the test keeps no pointer that would hold the callbacks alive during the
    // tap. The handler sees the card because it captured the variable by reference.
    card = Card(heroes[0], kind(heroes[0]), std::move(callbacks));
    card->Owner().Name = "Card";
    Stage.Tap("Card");
    EXPECT_EQ(tapped, heroes[0].StringValue());
}

TEST_F(HeroCards, AnExplanationMayWaitUntilTheFingerIsLiftedWhereverThatIs) {
    Begin();
    auto& row = Hub->DialogCanvas.AddChild("Row");
    Hub->HeroHandler->InstantiateTraits(row, Traits::Flying);
    auto& button = *row.Child(0).Get<InfoButton>();
    button.InfoId = Game.Configs().infos.begin()->first;
    Stage.Frame();
    // The finger goes down on the button and is lifted 200 away. That is no click, so the first
    // moment opens nothing, while OnPointerUp still does. The closed case runs first, before any
    // explanation has been opened.
    for (auto [moment, opens] : {std::pair(InfoTriggerType::OnPointerClick, false), std::pair(InfoTriggerType::OnPointerUp, true)}) {
        button.TriggerType = moment;
        Stage.Drag(button.Owner(), {{0, 200}});
        Stage.Run(0.3);
        EXPECT_EQ(!Stage.TextOf("Description").empty(), opens) << NameOf(moment);
    }
}

TEST_F(HeroCards, AnExplanationOpensBesideItsButtonAndClosesWithTheNextTouch) {
    Begin();
    auto& row = Hub->DialogCanvas.AddChild("Row");
    Hub->HeroHandler->InstantiateTraits(row, Traits::Flying | Traits::Undead);
    // Two traits make two buttons, and the test stops here if they don't, because Child(1) is used
    // below.
    ASSERT_EQ(row.ChildCount(), 2u);
    auto id = Game.Configs().infos.begin()->first;
    Hub->InfoClient->InstantiateInfo(id, row.Child(0));
    Stage.Run(0.3);
    EXPECT_THAT(Stage.TextOf("Description"), Not(IsEmpty()));
    // Reports a touch by signal alone; the second half of the test goes through real input
    // instead.
    Stage.World.The<ClientSignals>().ProcessTouch();
    Stage.Run(0.5);
    EXPECT_EQ(Stage.TextOf("Description"), "");
    Hub->InfoClient->InstantiateInfo(id, row.Child(1));                     // the same one again
    Stage.Run(0.3);
    EXPECT_THAT(Stage.TextOf("Description"), Not(IsEmpty()));
    auto& input = Stage.World.The<Platform::Input>();
    input.Press({5, 5});                                                    // on nothing
    // The press lasts for some frames before the release, as a finger's would.
    Stage.Run(0.1);
    input.Release({5, 5});
    Stage.Run(0.3);
    EXPECT_EQ(Stage.TextOf("Description"), "");
}
