/*
 * Sets up a small game for tests that read what the rules report and which steps they post for
 * achievements. A test calls Follow for a family, lets the player act, and then reads the metric
 * lines from Reports or the achievement steps from Progress. Own, Config and Reports all refer
 * into the one TestGame, so a change through one of them is seen by the others.
 */
#pragma once

#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/quest_data.h"
#include "engine/foundation/str.h"
#include "engine/messages/game_events.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

// A player whose reports and achievements are looked at.
struct PlayerFixture : testing::Test {
    TestGame Game;
    Qor::Engine::Player& Own = Game.Player();
    Qor::Engine::QorConfig& Config = Game.Config();
    RecordedMetrics& Reports = Game.Callbacks.Reports;
    const Qor::Engine::Econ econ{Qor::Engine::TrackingSource::shop, "buy", "thing", Qor::Engine::TargetCategory::iap};

    // Drops what building the game has already reported, so that a test finds only the lines of
    // its own actions.
    PlayerFixture() { Reports.Take(); }

    // Puts the first achievement of a family under way, so that its steps are posted.
    void Follow(const std::string& family) {
        // "Merchant" becomes "Merchant01" here, and Progress cuts the last two characters off
        // again.
        Qor::Engine::AchievementDataId id(family + "01");
        auto& achievement = Config.achievements[id];
        achievement.Id = id;
        achievement.Type = Qor::Engine::AchievementType::Persistent;
        Own.RemoveAchievement(id);
        Own.AddAchievement(id, Qor::Engine::AchievementStage::InProgress, 0);
    }
    // The steps since the last call: "Merchant 5".
    std::vector<std::string> Progress() {
        std::vector<std::string> steps;
        for (auto& event : Game.Game.Events().GetEvents())
            if (auto step = std::dynamic_pointer_cast<Qor::Engine::AchievementProgressionEvent>(event)) {
                auto& id = step->AchievementDataId.StringValue();
                steps.push_back(Qor::Format("{0} {1}", id.substr(0, id.size() - 2), step->Increase));
            }
        return steps;
    }
    Qor::Engine::ChestDataId KindOfChest(Qor::Engine::ChestUnlockType type) const {
        for (auto& [id, kind] : Config.chests)
            if (kind.UnlockType == type) return id;
        // A missing kind ends the test instead of handing on an empty id.
        throw std::out_of_range("The game has no such chest");
    }
};
