#pragma once

#include "engine/messages/game_events.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

// Something that the rules don't allow: the dialogs that say so, each with the values in its text ("NotEnoughGold 100 20").
struct Refusal {
    std::vector<std::string> Dialogs;
    std::function<void(TestGame&)> Prepare, Try;
};

// What is refused costs nothing and is not sent.
inline void ExpectRefused(const std::vector<Refusal>& refusals) {
    for (auto& refusal : refusals) {
        SCOPED_TRACE(testing::PrintToString(refusal.Dialogs));
        TestGame game;
        if (refusal.Prepare) refusal.Prepare(game);
        game.Told();
        game.Player().StateAfter();
        game.Requests.All.clear();
        refusal.Try(game);
        game.Settle();
        std::vector<std::string> dialogs;
        for (auto& event : game.Events)
            if (auto* info = dynamic_cast<Qor::Engine::InfoEvent*>(event.get())) {
                dialogs.push_back(info->NotificationId.StringValue());
                for (auto& value : info->DescriptionVariables) dialogs.back() += " " + value.ToString();
            }
        EXPECT_EQ(dialogs, refusal.Dialogs);
        EXPECT_THAT(game.Requests.All, testing::IsEmpty());
        EXPECT_EQ(game.Player().StateBefore(), std::nullopt);
    }
}
