/*
 * Checks in what order and at what moments the menu queue runs the routines given to it. Both
 * tests add routines made by Show, which note their number in a list when they run, and then
 * compare that list after some frames.
 */
#include "client/screens/menu/menu_queue.h"
#include "client/shell/main_menu_page.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

#include <numeric>

using namespace Qor;
using namespace Qor::Client;

// The coroutine keeps references, so the queue and the list must outlive it. Its body waits until
// the queue runs it: the second test relies on the list staying empty after Add.
static Routine Show(MenuQueue& queue, std::vector<int>& shown, int number, int more) {
    shown.push_back(number);
    for (int next = 1; next <= more; next++) queue.Add(MainMenuPage::Any, "news", Show(queue, shown, number + next, 0));
    co_yield Nothing;
}

// A season begins, and what tells it has more to tell.
TEST_F(ScreenRun, WhatOpensByItselfMayBringMore) {
    Begin();
    std::vector<int> shown, all(33);
    std::iota(all.begin(), all.end(), 0);
    // Number 0 adds 1 to 32 while it is itself being run, so the queue grows under way and still
    // has to keep the order of adding.
    Meta().MenuQueue->Add(MainMenuPage::Any, "season", Show(*Meta().MenuQueue, shown, 0, 32));
    Stage.Run(5);
    EXPECT_EQ(shown, all);
    EXPECT_THAT(Stage.Log.Take(), testing::IsEmpty());
}

TEST_F(ScreenRun, NothingOpensByItselfWhileAPartyIsChanged) {
    Begin();
    std::vector<int> shown;
    for (auto* touch : {"Navigation/Heroes", "MainMenuNavigation/MainContent/PartyEditButton"}) {
        Stage.Tap(touch);
        Stage.Run(1);
    }
    Meta().MenuQueue->Add(MainMenuPage::Any, "titan", Show(*Meta().MenuQueue, shown, 0, 0));
    Stage.Run(1);
    EXPECT_THAT(shown, testing::IsEmpty());
    Stage.Tap("ReadyBar/PartyReadyButton");
    Stage.Run(1);
    EXPECT_THAT(shown, testing::SizeIs(1));
}
