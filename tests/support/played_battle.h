#pragma once

#include "client/battle/battle_client.h"
#include "client/battle/battle_controls.h"
#include "client/game/screen_player.h"
#include "client/shell/notification_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/room.h"
#include "platform/ui/button.h"
#include "tests/support/screen_run.h"

// A battle on the screen, played by a finger.
struct PlayedBattle : ScreenRun {
    explicit PlayedBattle(const std::string& player = "veteran", const PlayerChange& change = {}) : ScreenRun(player, change) {
        Hub->OpenBundle = [this](std::string name) { return OpenBundle(Stage.World, std::move(name)); };
    }

    void Enter(const std::string& dungeon) {                                // from the main menu, until the first move can be made
        ASSERT_TRUE(TryEnter(dungeon) && CanMove()) << State();
    }
    using Way = std::function<bool(Qor::Engine::QorGame&)>;
    bool TryEnter(const std::string& dungeon) {
        return TryEnter([&](auto& game) { return game.TryEnterDungeon(Qor::Engine::DungeonId(dungeon)); });
    }
    bool TryEnter(const Way& way) {                                         // false: the party may not, or the battle hangs
        if (!way(Game)) return false;
        auto asked = [&] { return CanTap("YesButton") || CanTap("OkButton"); };
        bool begun = false;
        auto hasFallen = [&] {                                              // some monsters strike first
            begun |= bool(Hub->BattleClient);
            return begun && (CanTap("CancelButton") || IsOver());
        };
        while (Stage.RunUntil([&] { return CanMove() || asked() || hasFallen(); }, 30) && asked()) {
            bool refused = !CanTap("YesButton");
            Stage.Tap(refused ? "OkButton" : "YesButton");                  // without a friend, without items
            Stage.Run(0.5);
            if (refused && !Hub->BattleClient) return false;                // else it was news
        }
        return CanMove() || hasFallen();
    }
    bool IsOver() const {                                                   // and its result, or a menu, is there
        auto& screens = *Hub->ScreenHandler;
        return !Hub->BattleClient && !screens.ScreenChangeInProgress() && screens.CurrentScreen() != Qor::Engine::ScreenType::Loading;
    }
    bool CanMove() const { return Hub->BattleClient && Qor::Client::NextTouch(*Hub->BattleClient, eyes); }
    bool CanOpenChest() const {                                             // it shakes, in a room that was won
        return CanMove() && Qor::Client::NextTouch(*Hub->BattleClient, eyes)->Name == "BattleChest";
    }
    void TapMove() { Stage.Tap(*Qor::Client::NextTouch(*Hub->BattleClient, eyes)); }
    bool CanTap(std::string_view name) const {
        auto button = Stage.World.Root.Search(name);
        auto touch = button ? button->Get<Qor::Platform::Button>() : nullptr;
        return touch && button->Active() && touch->IsInteractable();
    }
    bool EmptyChest() {                                                     // a touch further; false: none is open
        for (auto* touch : {"ChestOpening/Background", "Summary/Hurry", "Summary/ClaimButton"})
            if (CanTap(touch) && Stage.IsWithinReach(Stage.At(touch))) return Stage.Tap(touch), true;
        return false;
    }
    std::string State() const {                                             // why nobody is asked for a move
        Hub->ThrowFailure();
        return Hub->BattleClient ? Hub->BattleClient->DescribeEvents() : "there is no battle";
    }
private:
    Qor::Platform::Onlooker eyes{Stage.World};
    static Qor::Routine OpenBundle(Qor::Platform::World& world, std::string name) {
        auto& content = world.The<Qor::Platform::Content>();
        if (!content.Has("Dungeon/corridor")) content.AddFolder("sandbox/data/bundles/" + name);
        co_return;
    }
};
