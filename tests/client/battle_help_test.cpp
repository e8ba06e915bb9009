/*
 * Checks what accompanies a fight: loot and chests, the guild's chat, items, choosing a target and
 * its damage preview, hasty input, and music. The fixtures build on a played battle, where tests
 * tap the screen as a player would and reach into the rules to set up rare situations. Changes to
 * the rules are posted as events where the client has to notice them. Moves take time to be shown,
 * so most tests settle before they compare the display with the rules. A settled battle may also
 * be over.
 */
#include "tests/support/played_battle.h"

#include "client/battle/battle_monster.h"
#include "client/battle/battle_music.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/damage_preview.h"
#include "client/battle/field_rewards.h"
#include "client/battle/monster_field.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/battle_monster.h"
#include "engine/config/ability_data.h"
#include "engine/config/monster_data.h"
#include "engine/messages/battle_events.h"
#include "engine/messages/game_events.h"
#include "engine/rules/guild/guild_engine.h"
#include "platform/ui/screen.h"
#include "tests/support/battle_kinds.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

using namespace Engine;
using ::testing::IsEmpty;

// What surrounds a fight: loot, items, what there is to know about a monster, music.
struct BattleHelp : PlayedBattle {
    using PlayedBattle::PlayedBattle;
    // The tests rely on what the dungeon offers, for example at least two monsters in the first
    // room of the default one. Those that need another name it.
    void Begin(const char* dungeon = "dung2") {
        PlayedBattle::Begin();
        Enter(dungeon);
    }
    BattleClient& Battle() { return *Hub->BattleClient; }
    BattleEngine& Rules() { return *Game.BattleEngine(); }
    void Settle() { ASSERT_TRUE(Stage.RunUntil([&] { return CanMove() || IsOver(); }, 30)) << State(); }

    // --- loot ---
    size_t Lying() { return Battle().Screen().EffectPanel->ChildCount() - 1; }      // beside the place for effects
    // Puts the gold either openly into the loot or into a chest, and drops it where the first
    // living monster stands. At least one monster must therefore be alive.
    void Leave(int32_t gold, bool inChest) {
        DungeonRewards rewards;
        RewardChest chest;
        (inChest ? chest.Gold : rewards.Gold) = gold;
        if (inChest) rewards.AddChest(chest);
        Battle().FieldRewards->Drop(rewards, Battle().MonsterField->PlaceOf(Rules().LiveMonsters()[0]));
    }
};

TEST_F(BattleHelp, LootFliesWhenAllChestsAreOpen) {
    Begin();
    Leave(20, false);
    Leave(30, true);
    Stage.Run(1);
    // During the fight a touch leaves the chest closed, so the open gold and the chest are the two
    // things that lie there.
    Stage.Tap("EffectPanel/BattleChest");
    EXPECT_EQ(Lying(), 2u) << "The fight isn't over.";
    // Collecting waits for closed chests. The result stays true as long as it runs, here beyond
    // three seconds, until the chest is opened.
    auto collecting = Battle().FieldRewards->Collect();
    Stage.Run(3);
    EXPECT_TRUE(collecting);
    ASSERT_TRUE(CanOpenChest());
    // With a chest waiting, the move to make is to open it. Its gold then lies beside the open
    // gold and the chest, which makes three.
    TapMove();
    Stage.Run(0.1);
    EXPECT_EQ(Lying(), 3u) << "It spills what it had.";
    Stage.Run(3);
    EXPECT_FALSE(collecting);
    EXPECT_EQ(Lying(), 0u);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(BattleHelp, AutomaticPlayOpensChests) {
    Begin();
    // Must be set before collecting begins. The same three seconds that end in waiting for a
    // player are enough here for the chest to be opened and all loot to be gone.
    Battle().Shown.AutoPlay = true;
    Leave(30, true);
    auto collecting = Battle().FieldRewards->Collect();
    Stage.Run(3);
    EXPECT_FALSE(collecting);
    EXPECT_EQ(Lying(), 0u);
}

TEST_F(BattleHelp, TheBackKeyLeadsOnFromTheResult) {
    Begin("dung1");
    // Each turn wins a room if the cards can be dealt and otherwise lets time pass or makes a
    // move. The limit of 200 keeps a battle that does not end from holding up the test forever.
    for (int moves = 0; moves < 200 && !IsOver(); moves++) {
        if (Hub->BattleClient && CanTap("DealButton/Button")) Battle().BattleControls->CheatWinRoom();
        Stage.Run(0.5);
        if (CanMove()) TapMove();
        if (!Stage.At("Overlays/Victory").Active()) continue;
        // A back press in the fight could open the pause window, so it must have no such effect
        // while the victory is shown.
        Stage.PressBack();
        Stage.Run(0.1);
        EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None) << "No pause over the victory.";
    }
    auto& screens = *Hub->ScreenHandler;
    ASSERT_EQ(screens.CurrentScreen(), ScreenType::DungeonReward);
    // Several presses are allowed, because the first may only speed up the display. After 20
    // without success the check below fails.
    for (int presses = 0; presses < 20 && screens.CurrentScreen() == ScreenType::DungeonReward; presses++) {
        Stage.PressBack();                                                  // first it only hurries
        Stage.Run(0.5);
    }
    EXPECT_EQ(screens.CurrentScreen(), ScreenType::MainMenuNavigation);
}

// --- the guild ------------------------------------------------------------------------------------------------------------

struct GuildInBattle : BattleHelp {
    // Starts from the "champion" state, since the chat needs a player who has a guild.
    GuildInBattle() : BattleHelp("champion") {}
};

TEST_F(GuildInBattle, IsTalkedToOverTheFight) {
    Begin("dung1");
    Stage.Tap("ChatButton");
    Stage.Run(0.3);
    Stage.Tap("Chat/Input");
    // The text goes through the input as typed keys and Enter, so the way from the field to the
    // guild's feed is covered as well.
    Stage.World.The<Platform::Input>().Type("Help!");
    Stage.World.The<Platform::Input>().PressKey(Platform::Key::Enter);
    Stage.Run(1);
    EXPECT_EQ(Game.Metagame().GuildEngine->GuildFeed().back()->Message, "Help!");
    EXPECT_THAT(Stage.Texts(), ::testing::Contains(::testing::Field(&::Stage::ReadText::Text, "Help!")));
    // Touching a hero opens his abilities, and the chat has to close at once for them: no time
    // runs before the check.
    Stage.Tap("HeroField/" + Battle().Rules().Heroes()[0].StringValue());
    EXPECT_FALSE(Stage.At("BattleScreen/Chat").Active()) << "It would cover the hero's abilities.";
    Stage.Run(0.3);
    Stage.Tap("SpecialAbilityMenu/CloseButton");
    Stage.Run(0.3);
    Stage.Tap("ChatButton");
    Stage.PressBack();
    EXPECT_FALSE(Stage.At("BattleScreen/Chat").Active());
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

// --- items ----------------------------------------------------------------------------------------------------------------

struct ItemsInBattle : BattleHelp {
    // Slot01 holds the first and Slot02 the second, which is how the tests below touch them.
    const ItemDataId Heal{"HealLarge"}, Energy{"EnergySmall"};

    // The energy item is equipped before the battle starts, so that it has its slot when the
    // screen is built.
    void Begin() {
        Game.Player().EquipItem(Energy, 1);
        BattleHelp::Begin();
        Stage.Run(0.5);
    }
    int32_t Count(const ItemDataId& item) { return Game.Player().GetEquippedItemCount(item); }
    void Touch(const char* name) {
        Stage.Tap(name);
        Stage.Run(0.5);
    }
};

TEST_F(ItemsInBattle, HelpTheWholeParty) {
    Begin();
    Touch("Slot01/Item");
    EXPECT_EQ(Stage.TextOf("ItemName"), "Greater Healing Draught");
    Touch("UseButton");
    // With full health the item is refused with a notice, and none of the two may be used up.
    EXPECT_TRUE(Hub->NotificationHandler->TryGetNotification(NotificationDataId("Item.HealthFull")));
    Touch("Notifications/OkButton");
    EXPECT_EQ(Count(Heal), 2);
    // Two rounds use up the two draughts: one is left after the first and none after the second.
    // Each begins with damage, since full health would refuse the item again.
    for (int32_t left : {1, 0}) {
        Rules().ReduceHealth(4000);
        int32_t before = Rules().State().GetCombinedHealth();
        // The refused attempt may have left the menu open, and another touch on the slot would
        // close it.
        if (!Stage.At("ItemUseMenu").Active()) Touch("Slot01/Item");
        Stage.Tap("UseButton");
        ASSERT_TRUE(Stage.RunUntil([&] { return Count(Heal) == left; }));
        // Taps on the button in the frames right after a use must not take a second draught. The
        // count is therefore compared once more after the fight has settled.
        for (int again = 0; again < 6; again++) {                           // while the menu closes
            if (Stage.IsWithinReach(Stage.At("UseButton"))) Stage.Tap("UseButton");
            Stage.Frame();
        }
        Settle();
        EXPECT_GT(Rules().State().GetCombinedHealth(), before);
        EXPECT_EQ(Count(Heal), left);
        EXPECT_FALSE(Stage.At("ItemUseMenu").Active());
    }
    EXPECT_FALSE(Stage.At("ItemSlots/Slot01").Active()) << "The last one is used.";
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(ItemsInBattle, AreGivenToAHero) {
    Begin();
    auto& hero = *Rules().HeroObjects()[1];
    auto charge = [&] { return Rules().State().GetHeroTokenCount(hero.Id); };
    // Two quick touches count as one and leave the menu open, where a touch after half a second
    // closes it. The three taps in a row further down must end with an open menu too.
    Stage.TapTwice("Slot02/Item", 0.4);
    EXPECT_TRUE(Stage.At("ItemUseMenu").Active());
    Touch("Slot02/Item");
    EXPECT_FALSE(Stage.At("ItemUseMenu").Active()) << "A later touch takes it back.";
    for (int quickly = 0; quickly < 3; quickly++) Stage.Tap("Slot02/Item");
    Stage.Run(0.5);
    EXPECT_TRUE(Stage.IsWithinReach(Stage.At("SingleButtons/CancelButton")));
    int32_t before = charge();
    // While an item waits for its hero, the touch gives it to him. The same touch would otherwise
    // open his abilities, so that menu must stay closed.
    Touch(("HeroField/" + hero.Id.StringValue()).c_str());
    Settle();
    EXPECT_GT(charge(), before);
    EXPECT_FALSE(Stage.At("SpecialAbilityMenu").Active());
    Touch("DealButton/Button");
    EXPECT_FALSE(Stage.At("ItemButton").Parent()->Shown()) << "With cards on the table it is too late.";
}

TEST_F(ItemsInBattle, AreNotWastedOnACursedHero) {
    Begin();
    auto& hero = *Rules().HeroObjects()[1];
    // The status is set on the hero of the rules, and the screen has to ask them before it uses
    // the item. The refusal costs nothing: the count stays the same.
    hero.AddStatus(ActorStatus::Cursed, {4}, {});
    int32_t before = Count(Energy);
    Touch("Slot02/Item");
    Touch(("HeroField/" + hero.Id.StringValue()).c_str());
    EXPECT_TRUE(Hub->NotificationHandler->TryGetNotification(NotificationDataId("Item.NoSkill")));
    EXPECT_EQ(Count(Energy), before);
    // Without the curse the same hero is allowed, so the refusal came from it. The ability is then
    // taken away to reach the second reason.
    hero.RemoveStatus(ActorStatus::Cursed, {});
    EXPECT_TRUE(Rules().CanUseSingleItem(Energy, hero.Id).Allowed);
    hero.Ability.Id = AbilityDataId("None");
    EXPECT_FALSE(Rules().CanUseSingleItem(Energy, hero.Id).Allowed) << "nor on one without an ability";
}

TEST_F(BattleHelp, WhoLetsTheFightPlayItselfHasNoChestToOpen) {
    Begin();
    bool lies = false;
    // Does its work while RunUntil asks it: it closes tutorials, leaves one chest in the last room
    // and turns automatic play on again whenever the player could act. It returns false once the
    // fight is over, which ends the wait.
    auto playsOn = [&] {
        if (CanTap("Tutorials/OKButton")) Stage.Tap("Tutorials/OKButton");  // a slide ends it
        auto* battle = Hub->BattleClient.Get();
        if (!battle || !battle->BattleControls->CanAct()) return !IsOver();
        // The assignment passes true, so the gold goes into a chest, and marks that this has
        // happened, so it happens once.
        if (!lies && battle->Shown.RoomIndex == battle->Shown.Rooms) Leave(30, lies = true);
        battle->BattleControls->EnableAutoPlay();
        return true;
    };
    ASSERT_TRUE(Stage.RunUntil([&] { return !playsOn(); }, 300)) << State();
    // Without a chest the run would prove nothing.
    EXPECT_TRUE(lies);
}

// --- the target -----------------------------------------------------------------------------------------------------------

struct Targets : BattleHelp {
    using BattleHelp::BattleHelp;
    // Returns the name in the open info panel, or an empty text if the touch has closed it or did
    // not open it. The index counts living monsters, so it shifts when one dies.
    std::string Touched(size_t index) {
        Stage.Tap(Rules().LiveMonsters()[index].StringValue() + "/TouchArea");
        Stage.Run(0.3);
        return Stage.At("MonsterInfo").Active() ? Stage.At("MonsterInfo/Name").Get<Platform::Text>()->GetText() : "";
    }
    std::string NameOf(size_t index) { return Rules().GetMonsterData(Rules().LiveMonsters()[index]).Name(); }
    // As the health bar foretells it.
    int32_t Foretold(const BattleMonsterId& id) {
        // The third bar is read while it is visible and the first one otherwise. A fill is a share
        // of the maximum health: 0.4 of 500 gives 200. Negative fills count as 0.
        auto& bars = Battle().Monster(id).Health().SubBars;
        auto& shown = *bars[bars[2]->IsVisible() ? 2 : 0];
        return int32_t(std::lround(std::max(shown.CurrentFill(), 0.0f) * float(Rules().State().GetMonsterMaxHealth(id))));
    }
};

TEST_F(Targets, AreChosenByTouch) {
    Begin();
    ASSERT_GE(Rules().LiveMonsters().size(), 2u);
    // Two quick touches must choose the second monster and not choose it and drop it again. A
    // later touch on the chosen one does drop it, which the end of the test checks.
    Stage.TapTwice(Rules().LiveMonsters()[1].StringValue() + "/TouchArea", 0.4);
    EXPECT_EQ(Battle().Shown.Target, Rules().LiveMonsters()[1]);
    EXPECT_EQ(Touched(0), NameOf(0));
    EXPECT_EQ(Touched(1), NameOf(1));
    EXPECT_EQ(Battle().Shown.Target, Rules().LiveMonsters()[1]);
    EXPECT_EQ(Touched(1), "");
    EXPECT_TRUE(Battle().Shown.Target.IsEmpty());
    EXPECT_FALSE(Stage.World.Root.Search("TargetIndicatorPrefab"));
}

// Whoever is aimed at stands in front of the others, who must not become deaf by that.
struct Rivals : Targets {
    // The arena and the titan need the "champion" state.
    Rivals() : Targets("champion") {}
};
TEST_F(Rivals, AreMetWhereverTheyAreTouched) {
    PlayedBattle::Begin();
    // The opponents are not there at once, so the test waits for them before it enters the arena.
    Stage.RunUntil([&] { return !Game.Metagame().PvPEngine->PvPOpponents().empty(); });
    ASSERT_TRUE(TryEnter(BattleKinds::EnterArena) && CanMove());
    auto rivals = Rules().LiveMonsters();
    ASSERT_GE(rivals.size(), 4u);
    auto& screen = Stage.World.The<Platform::Screen>();
    auto& input = Stage.World.The<Platform::Input>();
    TapMove();
    Settle();
    Battle().BattleControls->CheatBlackJack();                              // the light of its cards reaches up to them
    Stage.Run(3);
    // Each rival is aimed at in turn, and for each aim all of them are probed, because the one in
    // front could cover its neighbours.
    for (auto& aimedAt : rivals) {
        Battle().BattleControls->Touch(aimedAt);
        Stage.Run(0.3);
        for (auto& id : rivals) {
            auto& rival = Battle().Monster(id);
            auto* area = &rival.View.TouchArea->Owner();
            // Takes x and y as shares of the part's rectangle. With Min (-50, -80) and size (100,
            // 160), the shares 0.1 and 0.5 give the point (-40, 0). That point is turned into
            // world and then screen coordinates, and the foremost hit there must lead to this
            // rival's own touch area.
            auto meets = [&](const Platform::Object& part, float x, float y) {
                auto rect = part.Rect();
                Platform::Vec2 at = rect.Min + rect.Size * Platform::Vec2(x, y);
                auto hits = input.HitsAt(screen.PixelsOf(part.Layer(), part.ToWorld(at)));
                auto touched = hits.empty() ? nullptr : Platform::Input::HandlerOf<Platform::IPointerDown>(hits[0]);
                EXPECT_EQ(touched.Get(), area) << id.StringValue() << " at " << x << ", " << y << " of " << part.Name;
            };
            // The share 0.02 lies just inside the edge of the touch area, where a neighbour or the
            // light of the cards could get in the way.
            for (float x : {0.1f, 0.3f, 0.5f, 0.7f, 0.9f}) {
                meets(*area, x, 0.02f);
                meets(*rival.Bar.Health->Owner().Search("Frame"), x, 0.5f);
            }
            for (float x : {0.3f, 0.5f, 0.7f})
                for (float y : {0.1f, 0.5f, 0.8f}) meets(rival.View.Portrait, x, y);
        }
    }
}

// The titan stands alone, so it is aimed at by itself.
TEST_F(Rivals, RemainTheAimOfAQuickFinger) {
    PlayedBattle::Begin();
    ASSERT_TRUE(BattleKinds::EnterTitan(Game));
    Platform::Ref<Platform::Object> titan;
    // Answers the question about a missing friend and looks for the titan until it can be reached.
    // The room is asked for first, because without one there are no living monsters to name.
    auto isSeen = [&] {
        if (CanTap("YesButton")) Stage.Tap("YesButton");                    // without a friend
        if (Hub->BattleClient && Rules().Room()) titan = Stage.World.Root.Search(Rules().LiveMonsters()[0].StringValue() + "/TouchArea");
        return titan && titan->Active() && Stage.IsWithinReach(*titan);
    };
    ASSERT_TRUE(Stage.RunUntil(isSeen, 30)) << State();
    // The tap comes in the first moment in which the titan can be reached. As a touch on a chosen
    // monster can drop the choice, the aim must still be there afterwards.
    Stage.Tap(*titan);
    Settle();
    EXPECT_EQ(Battle().Shown.Target, Rules().LiveMonsters()[0]);
}

TEST_F(Targets, NobodyButWhoDrawsAllBlowsIsChosen) {
    Begin();
    auto rivals = Rules().LiveMonsters();
    // AddStatus changes the rules and returns the event. Posting it lets the screen learn of the
    // change, and the run gives it time to show it.
    Rules().Events.Post(Rules().GetMonster(rivals[1])->AddStatus(ActorStatus::Taunting, {4}));
    Stage.Run(1);
    EXPECT_EQ(Touched(0), "");
    EXPECT_FALSE(Stage.World.Root.Search("InfoPopup"));
    EXPECT_EQ(Touched(1), NameOf(1));
    EXPECT_EQ(Touched(1), "");
    // The monster still has Taunting but is hidden as well, so the others can be chosen again.
    Rules().Events.Post(Rules().GetMonster(rivals[1])->AddStatus(ActorStatus::Hidden, {4}));       // then it draws none
    Stage.Run(1);
    EXPECT_EQ(Touched(0), NameOf(0));
    EXPECT_EQ(Touched(0), "");
    // The second touch has dropped the choice, so this shows where blows fall when nobody is
    // chosen and the taunting one is hidden.
    TapMove();
    Settle();
    EXPECT_TRUE(Battle().Monster(rivals[0]).Health().SubBars[1]->IsVisible()) << "The blows fall there.";
}

TEST_F(Targets, GiveWayToWhoBeginsToDrawAllBlows) {
    Begin();
    auto rivals = Rules().LiveMonsters();
    // Makes a move, waits, and names the monster that bears the target indicator. The indicator is
    // a child of the monster's object, so its parent has the monster's id as name.
    auto aimedAt = [&](const char* move) {
        Stage.Tap(move);
        Settle();
        return Stage.At("TargetIndicatorPrefab").Parent()->Name;
    };
    Touched(0);
    Rules().Events.Post(Rules().GetMonster(rivals[1])->AddStatus(ActorStatus::Taunting, {4}));
    EXPECT_EQ(aimedAt("DealButton/Button"), rivals[1].StringValue());
    EXPECT_TRUE(Battle().Monster(rivals[1]).Health().SubBars[1]->IsVisible()) << "The blows fall there.";
    Rules().Events.Post(Rules().GetMonster(rivals[1])->RemoveStatus(ActorStatus::Taunting));
    // The player's choice is kept while another monster draws the blows, and it counts again once
    // the status is removed.
    EXPECT_EQ(aimedAt("HitButton"), rivals[0].StringValue()) << "whom the player chose";
}

TEST_F(Targets, RemainSoWhenTouchedWhileTheyDrawAllBlows) {
    Begin();
    Touched(0);
    auto& drawing = *Rules().GetMonster(Rules().LiveMonsters()[1]);
    // So much health keeps the monster alive through the round that is played below. A dead one
    // could not be touched.
    drawing.SetHealth(1'000'000);
    Rules().Events.Post(drawing.AddStatus(ActorStatus::Taunting, {20}));
    // Plays until the cards can be dealt again, so that the status has lasted over a whole round
    // when the monster is touched.
    do {
        TapMove();
        Settle();
    } while (!CanTap("DealButton/Button"));
    Stage.Tap("ItemButton");
    Stage.Run(0.3);
    EXPECT_EQ(Touched(1), NameOf(1));
    EXPECT_FALSE(Stage.At("ItemSlots").Shown()) << "They lie where that is told.";
}

// The bar knows before the stand what will be left, whatever defence, elements and traits make of the blows.
TEST_F(Targets, LoseWhatTheirBarForetells) {
    Begin();
    // Critical hits, destruction and dodging depend on chance, which a forecast cannot know. With
    // all three at 0 the blows can be compared with the bar.
    for (auto* hero : Rules().HeroObjects()) hero->Base.CriticalChance = hero->Base.Destroy = 0;
    auto target = Rules().LiveMonsters()[0];
    Rules().GetMonster(target)->Base.Dodge = 0;
    Touched(0);
    int compared = 0;
    while (Hub->BattleClient && Rules().State().GetMonsterHealth(target) > 0) {
        while (!CanTap("StandButton")) {
            TapMove();
            Settle();
        }
        // The bar moves to its new value, so it is read only after a second.
        Stage.Run(1);
        int32_t foretold = Foretold(target), before = Rules().State().GetMonsterHealth(target);
        Stage.Tap("StandButton");
        Stage.Run(1);
        int32_t left = Rules().State().GetMonsterHealth(target);
        // The forecast is read back from a fill and rounded, so it may be off by one point.
        EXPECT_NEAR(foretold, left, 1) << "of " << before;
        // Counts the rounds in which the target really lost health. If there were none, the
        // comparisons would have shown nothing.
        compared += left < before;
        Settle();
    }
    EXPECT_GT(compared, 0);
}

TEST_F(Targets, AreKnownAsFarAsTheDisplayGoes) {
    Begin();
    // Resistance to all these statuses gives the panel much to tell. It is set in the
    // configuration before the panel is opened.
    Game.Configs().monsters.At(Rules().GetMonsterData(Rules().LiveMonsters()[0]).Id)->StatusResistance = ActorStatus::StatMods;
    Touched(0);
    // Two buttons of 62 take 124, so on a canvas 400 wide the panel must stay below 276.
    float buttons = 2 * 62;                                                 // beside it, at the edges
    EXPECT_LT(Stage.At("MonsterInfo").Size().X, Stage.World.The<Platform::Screen>().CanvasSize().X - buttons);
}

TEST_F(Targets, LoseNothingWhileNothingCanHurtThem) {
    Begin();
    auto target = Rules().LiveMonsters()[0];
    int32_t health = Rules().State().GetMonsterHealth(target);
    Touched(0);
    // Plays on until the bar foretells a loss. Only then does it mean something that the same hand
    // foretells none under the conditions below.
    for (Stage.Run(1); Foretold(target) >= health; Settle()) TapMove();
    auto expectNothing = [&] {
        // The preview gets a fresh copy of the state, made after the status was set, since an
        // earlier copy would not contain it.
        Battle().DamagePreview->Show(std::make_shared<const BattleState>(Rules().State()), target);
        Stage.Run(1);
        EXPECT_EQ(Foretold(target), health);
    };
    auto& monster = *Rules().GetMonster(target);
    // Each status is removed before the next is added, so each must protect by itself, and so must
    // the damage reduction at the end.
    for (auto status : {ActorStatus::Immune, ActorStatus::DivineShield}) {
        monster.AddStatus(status, {4});
        expectNothing();
        monster.RemoveStatus(status);
    }
    auto armour = std::make_shared<AwakenSkillData>();
    armour->DamageReduction = 1000000;
    monster.AwakenSkills.push_back(armour);
    expectNothing();
}

// --- music ----------------------------------------------------------------------------------------------------------------

TEST_F(BattleHelp, AHastySecondTouchSpoilsNoHand) {
    Begin();
    // With this much health no monster dies early, so the room lasts until a fitting hand has
    // come.
    for (auto& id : Rules().LiveMonsters()) Rules().GetMonster(id)->SetHealth(1'000'000);
    auto hand = [&] { return Battle().Shown.Hand; };
    // Looks for a hand of at most 10. An ace counted as 11 then makes 21 at most, so the hand
    // cannot be lost by it.
    for (; hand().BestValue() > 10 || !CanTap("HitButton"); Settle()) TapMove();
    Battle().BattleControls->CheatAce(Elements::Fire);
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("HitButton"); }));
    // Pressing without moving and for only 0.05 seconds must not draw a card once the ace has made
    // the hand good.
    Stage.Drag("HitButton", {{}}, 0.05);
    EXPECT_TRUE(CanTap("HitButton")) << "An ace has made it a good one.";
    for (bool isSeen = false; !isSeen;) {
        Settle();
        ASSERT_FALSE(IsOver());
        // The check needs a hand worth exactly 11 that can be hit. With others a move is made and
        // the loop tries again, until the battle would be over, which the ASSERT catches.
        if (hand().BestValue() != 11 || !CanTap("HitButton")) {
            TapMove();
            Stage.Frame();
            continue;
        }
        int32_t before = hand().CardCount();
        Stage.Tap("HitButton");
        for (double held : {0.3, 0.05}) {                                   // first from before the next card can be had until after
            Stage.Run(0.15);
            Stage.Drag("HitButton", {{}}, held);
        }
        // If the hand went over the limit with a single card, nothing can be said about the later
        // touches, and another hand is tried. Two or more new cards count as seen, so that the
        // comparison below fails.
        isSeen = hand().BestValue() <= Hand::Limit || hand().CardCount() > before + 1;         // else the first card was too much
        if (isSeen) EXPECT_EQ(hand().CardCount(), before + 1);
    }
}

TEST_F(BattleHelp, EveryPlaceHasItsMusic) {
    Begin();
    auto& music = *Battle().BattleMusic;
    auto& audio = Stage.World.The<Platform::Audio>();
    auto &great = audio.Playlist("PlaylistController1"), &place = audio.Playlist("PlaylistController2");
    // The names are the playlists expected afterwards, and IsGreat tells which of the two players
    // is to be heard. In these cases the place gets its music in room 1 and keeps "none" in the
    // later rooms.
    struct Case { int32_t Room; RoomType Type; const char *Place, *Great; bool IsGreat; };
    for (auto& [room, type, ofPlace, ofGreat, isGreat] : std::vector<Case>{{1, RoomType::Area03, "Area09", "none", false},
                                                                           {1, RoomType::Area07, "Area03", "none", false},
                                                                           {1, RoomType::FinalBoss, "Area02", "FinalBoss", true},
                                                                           {2, RoomType::Area03, "none", "none", false},
                                                                           {3, RoomType::MidBoss, "none", "MidBoss", true}}) {
        // Both players are set back before each case, so no playlist or volume of the case before
        // can pass for a result.
        place.Change("none");
        great.Change("none", false);
        great.FadeTo(0, 0);
        music.SelectDungeonMusic(room, type);
        music.HandleRoomEnteredSoundEvents(room, type);
        Stage.Run(0.5);
        EXPECT_EQ(place.Current(), ofPlace);
        EXPECT_EQ(great.Current(), ofGreat);
        EXPECT_EQ(great.Volume(), isGreat ? 1 : 0);
        EXPECT_EQ(place.IsPlaying(), !isGreat);
    }
    NormalDungeonFinishedEvent finished;
    finished.Won = true;
    music.StopMusic(finished);
    Stage.Run(0.2);
    // Volumes are not negative, so a sum of 0 means that both are silent.
    EXPECT_EQ(great.Volume() + place.Volume(), 0);
    // Giving up leads to the title music even though Won is still true, and the playlist changes
    // at once, without time running.
    finished.GiveUp = true;
    music.StopMusic(finished);
    EXPECT_EQ(great.Current(), "Title");
}

}
}
