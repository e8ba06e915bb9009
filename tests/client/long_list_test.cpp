/*
 * Drives a scroll list whose rows exist only near the visible part, on a small and a large
 * display. NumberList supplies plain numbers in two kinds of rows and counts how often rows are
 * made, filled and destroyed. The fixture builds a window around it, and Seen reads back the texts
 * in view while checking that rows stand where their items are. The tests then scroll, refresh,
 * resize and jump, and compare what is seen with the numbers expected.
 */
#include "client/ui/lists/dynamic_scroll_list.h"
#include "platform/ui/text.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

#include <numeric>
#include <set>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;

namespace {

// Empty markers: a row carries one of them, so a test can tell which kind a row was made for.
struct HeroRow : Component {};
struct GuildRow : Component {};

// Numbers: every third one is a low hero row, the others are guild rows.
struct NumberList : DynamicScrollList {
    std::vector<int32_t> Numbers;
    ItemClass<int32_t, HeroRow> Heroes;
    ItemClass<int32_t, GuildRow> Guilds;
    // Counted in the row callbacks, so a test can tell a reused row from a new one and a list at
    // rest from one that keeps filling.
    int Made = 0, Destroyed = 0, Filled = 0;
    // Steer what Populate does at its end: Ready is its answer, Fails makes it throw.
    bool Ready = true, Fails = false;

    void Awake() override {
        DynamicScrollList::Awake();
        SetUp(Heroes, 60);
        SetUp(Guilds, 100);
    }
    template<class Row>
    void SetUp(ItemClass<int32_t, Row>& kind, float height) {
        // The height is captured by value, since the callback is called long after SetUp has
        // returned.
        kind.Instantiate = [this, height] {
            Made++;
            auto& row = World().Workshop.AddChild("Row");
            row.SetPlace({.H = height});
            row.template Add<Text>();
            return Ref<Row>(row.template Add<Row>());
        };
        kind.Configure = [this](Row& row, int32_t number, int32_t index) {
            Filled++;
            // The text holds both number and index, so a row filled for the wrong item or left
            // with an old index shows in a comparison: item 7 at place 7 reads "7 at 7".
            row.Owner().template Get<Text>()->SetText(Format("{0} at {1}", number, index));
        };
        kind.Destroy = [this](Row& row) {
            Destroyed++;
            row.Owner().Destroy();
        };
    }
    bool Populate() override {
        for (int32_t number : Numbers) {
            if (number % 3 == 0) AddItem(Heroes, number);
            else AddItem(Guilds, number);
        }
        // Thrown only after the items have been added, so the list has to drop a half finished
        // refresh and not merely an empty one.
        if (Fails) throw std::runtime_error("no data");
        return Ready;
    }
};

struct LongListTest : testing::TestWithParam<Vec2> {
    Stage stage{GetParam()};
    NumberList* list = nullptr;
    WexlScrollRect* view = nullptr;

    // Builds a window of 400 by 600 with spacing 10. Rows 0, 3 and 6 are 60 high, the others 100,
    // so three rows with their gaps take 290: row 3 begins at 290, row 6 at 580 and row 7 at 650.
    // That is why rows 0 to 6 are in view at the start.
    void Build(int32_t count) {
        auto& window = stage.Canvas.AddChild("List");
        window.SetPlace({.W = 400, .H = 600});
        window.Add<Mask>();
        auto& content = window.AddChild("Content");
        view = &window.Add<WexlScrollRect>();
        view->Content = content;
        auto& group = content.Add<DynamicVerticalLayoutGroup>();
        group.SetSpacing({10, 10});
        group.SetChildForceExpandHeight(false);
        list = &window.Add<NumberList>();
        Show(count);
    }
    // Replaces the numbers by 0 to count - 1 and lets the list run for a moment, so that rows are
    // laid out before a test looks at them.
    void Show(int32_t count) {
        list->Numbers.resize(size_t(count));
        std::iota(list->Numbers.begin(), list->Numbers.end(), 0);
        list->Refresh();
        stage.Run(0.2);
    }
    // What a player sees, from the top, and that each row stands where its item is.
    std::vector<std::string> Seen() {
        std::vector<std::string> texts;
        Rect window = view->Owner().Rect();
        // The lower edge of the content as the window sees it; element rectangles are counted from
        // there, with Y growing upwards.
        float start = view->Owner().ToLocal(list->RectContent().ToWorld(list->RectContent().Rect().Min)).Y;
        for (size_t i = 0; i < list->GetElements().size(); i++) {
            auto& element = *list->GetElements()[i];
            float bottom = start + element.rect().Min.Y;
            // Rows that only touch the edge of the window are not in view; the small margin
            // absorbs rounding.
            if (bottom >= window.Max().Y - 0.01f || bottom + element.rect().Size.Y <= window.Min.Y + 0.01f) continue;
            // An item in view without a row is a hole in the list. It is reported as a text, so
            // that comparisons fail on it and tests can look for it.
            if (!element.instance) {
                texts.push_back("nothing");
                continue;
            }
            EXPECT_NEAR(view->Owner().ToLocal(element.instance->ToWorld(element.instance->Rect().Min)).Y, bottom, 0.1) << i;
            texts.push_back(element.instance->Get<Text>()->GetText());
        }
        return texts;
    }
    // Texts of an unsorted list filled by Show, where number and index are the same.
    std::vector<std::string> Numbers(int from, int to) {
        std::vector<std::string> texts;
        for (int i = from; i <= to; i++) texts.push_back(Format("{0} at {0}", i));
        return texts;
    }
};

TEST_P(LongListTest, FiveThousandRowsNeedOnlyThoseInView) {
    Build(5000);
    EXPECT_EQ(Seen(), Numbers(0, 6));
    std::set<std::string> passed;
    // Looking at each frame, and not only after a flick, catches holes that would last for a
    // single frame.
    for (int i = 0; i < 10; i++) {                                          // flicks, with the list running on in between
        stage.Drag("List", {{0, 250}}, 0.1);
        for (int frame = 0; frame < 10; frame++) {
            stage.Frame();
            for (auto& text : Seen()) passed.insert(text);
        }
    }
    EXPECT_GT(passed.size(), 50u);
    EXPECT_FALSE(passed.contains("nothing"));
    EXPECT_LT(list->Made, 20);
    EXPECT_EQ(list->Destroyed, 0);
    for (auto& element : list->GetElements())
        if (element->instance) {
            // A reused row may only go to an item of its own kind: multiples of three need a hero
            // row.
            EXPECT_EQ(bool(element->instance->Get<HeroRow>()), std::any_cast<int32_t>(element->source) % 3 == 0);
        }

    // Long enough for the last flick to run out; the count of fillings means something only once
    // the velocity is exactly zero.
    stage.Run(6);
    EXPECT_EQ(view->Velocity, Vec2());
    int filled = list->Filled;
    stage.Run(0.5);
    EXPECT_EQ(list->Filled, filled) << "a list at rest does nothing";
    EXPECT_EQ(stage.Log.size(), 0u);
}

TEST_P(LongListTest, WhatComesLateBeginsAtItsStart) {
    // The list is empty at first, so its position is set before there is anything to scroll. A
    // normalized position of 1 is the start.
    Build(0);
    Show(50);
    EXPECT_NEAR(view->NormalizedPosition(), 1, 0.001);
}

TEST_P(LongListTest, TheMiddleRowStaysWhenRowsAboveGrow) {
    Build(300);
    view->ResetPositionInstant({0, 0.5f});
    stage.Drag("List", {{0, 40}});
    view->StopMovement();
    stage.Run(0.2);
    auto seen = Seen();
    // Finding the row by its text is unambiguous, because the text contains the index.
    auto& middle = *std::ranges::find_if(list->GetElements(), [&](auto& element) {
        return element->instance && element->isVisible && element->instance->template Get<Text>()->GetText() == seen[seen.size() / 2];
    });
    float before = middle->instance->Position().Y;
    // Rows of 60 and of 100 both grow to 140, so each one above the middle would push it by 80 or
    // 40 if the list did not make up for it.
    for (auto& element : list->GetElements())
        if (element->isVisible && element.get() != middle.get()) element->instance->SetH(140);
    stage.Run(0.2);
    // Positions are divided by the scale of the screen, so that the tolerance of 1 means the same
    // on both displays.
    EXPECT_NEAR(middle->instance->Position().Y / stage.World.The<Screen>().Scale(), before / stage.World.The<Screen>().Scale(), 1);
    EXPECT_FALSE(std::ranges::count(Seen(), "nothing"));
}

TEST_P(LongListTest, RefreshedWithFewerItemsItGivesRowsBack) {
    Build(100);
    int rows = list->Made;
    Show(3);
    EXPECT_EQ(Seen(), Numbers(0, 2));
    // Numbers 0 to 2 need one hero row and two guild rows; all other rows made so far must be
    // gone.
    EXPECT_EQ(list->Destroyed, rows - 3);

    auto& empty = stage.Canvas.AddChild("Empty");
    auto& loading = stage.Canvas.AddChild("Loading");
    list->EmptyComponent = empty;
    list->LoadingComponent = loading;
    // With no items and Populate answering false, both hints are shown and the content is hidden.
    list->Ready = false;
    Show(0);
    EXPECT_TRUE(empty.ActiveSelf());
    EXPECT_TRUE(loading.ActiveSelf());
    EXPECT_FALSE(list->RectContent().ActiveSelf());
    list->Ready = true;
    Show(4);
    EXPECT_FALSE(empty.ActiveSelf());
    EXPECT_FALSE(loading.ActiveSelf());
    EXPECT_EQ(Seen(), Numbers(0, 3));

    list->Fails = true;
    Show(50);
    // Populate had already added all 50 items when it threw, yet the four old ones remain in view
    // and one entry is logged.
    EXPECT_EQ(Seen(), Numbers(0, 3)) << "the list keeps what it had";
    EXPECT_EQ(stage.Log.Take().size(), 1u);
    list->Fails = false;
    Show(50);
    EXPECT_EQ(Seen(), Numbers(0, 6));
}

TEST_P(LongListTest, AnItemThatStaysKeepsItsRow) {
    Build(0);
    // Returns the address of the second item's row, which is compared for identity and not for
    // content.
    auto rowOfTheSecond = [&](std::vector<int32_t> numbers) {
        list->Numbers = std::move(numbers);
        list->Refresh();
        stage.Run(0.2);
        return list->GetElements()[1]->instance.Get();
    };
    auto* row = rowOfTheSecond({3, 1, 2});
    // Changing 3 to 4 turns the first item from a hero row into a guild row, the same kind that
    // item 1 uses. Its row must not be taken away for that.
    EXPECT_EQ(rowOfTheSecond({4, 1, 2}), row) << "a finger may be on it, whatever row the first needs now";
}

TEST_P(LongListTest, ItemsStandByPriorityThenKeyThenOrder) {
    Build(0);
    struct Item { int64_t Priority; Value Key; };
    // Lower priority comes first, so item 4 with -5 leads and item 0 with 2 ends the list. Among
    // those with priority 1 the missing key precedes "a" and "a" precedes "b"; items 1 and 5 are
    // equal in both and keep their order.
    const Item items[] = {{2, {}}, {1, "b"}, {1, "a"}, {1, {}}, {-5, 7}, {1, "b"}};
    struct Sorted : NumberList {
        std::span<const Item> Items;
        bool Populate() override {
            for (int32_t i = 0; auto& item : Items) AddItem(Heroes, i++, item.Priority, item.Key);
            return true;
        }
    };
    auto& sorted = list->Owner().Add<Sorted>();
    sorted.Items = items;
    sorted.DoPopulate();
    std::vector<int32_t> order;
    for (auto& element : sorted.GetElements()) order.push_back(element->origIndex);
    EXPECT_THAT(order, testing::ElementsAre(4, 3, 2, 1, 5, 0));
    // The span refers to the local array, which ends with this test while the stage of the fixture
    // lives on.
    sorted.Destroy();
}

TEST_P(LongListTest, ItGoesToAnItem) {
    Build(100);
    auto isInMiddle = [&](int32_t number) {
        auto seen = Seen();
        return seen[seen.size() / 2] == Format("{0} at {0}", number);
    };
    list->ScrollToItem(50, true);
    stage.Run(0.2);
    EXPECT_TRUE(isInMiddle(50));
    list->ScrollToItem(51, true);
    stage.Run(0.2);
    EXPECT_TRUE(isInMiddle(50)) << "an item in view needs no jump";
    // The items are int32_t, so a string with the same digits matches none of them and the list
    // stays where it is.
    list->ScrollToItem(std::string("51"), true);                            // there is none
    list->ScrollToItem(52, false);
    stage.Run(1);
    EXPECT_FALSE(isInMiddle(52)) << "it glides for two seconds";
    stage.Run(1.2);
    EXPECT_TRUE(isInMiddle(52));

    list->ScrollToIndex(99, true);
    stage.Run(0.2);
    // The last item cannot reach the middle, as there is nothing below it; it stands at the lower
    // end.
    EXPECT_EQ(Seen().back(), "99 at 99");
    // Only 0 to 99 exist here, so the wish has to wait until a refresh brings item 150.
    list->ScrollToItem(150, true);
    stage.Run(0.2);
    Show(200);                                                              // now it is there
    EXPECT_TRUE(isInMiddle(150));
    list->ScrollToItem(3, false);
    list->Owner().SetActive(false);
    list->Owner().SetActive(true);
    stage.Run(1);
    EXPECT_TRUE(isInMiddle(150)) << "a hidden list forgets the wish";
    list->ScrollToItem(3, false);
    stage.Drag(list->Owner().Name, {{0, 40}}, 0.2);
    // Longer than a whole glide, so a glide that went on despite the finger would have arrived by
    // now.
    stage.Run(3);
    EXPECT_FALSE(isInMiddle(3)) << "whoever takes the list keeps it";
}

TEST_P(LongListTest, AGlideThatIsCutShortLeavesNoGap) {
    Build(100);
    // Dragging down at the start pulls the content past its edge, which gives a normalized
    // position above 1.
    stage.Drag("List", {{0, -300}}, 0.1);
    ASSERT_GT(view->NormalizedPosition(), 1.001f) << "pulled beyond its start";
    list->ScrollToItem(50, false);
    // One frame is enough for the glide to begin but not to reach valid ground before the list is
    // hidden.
    stage.Frame();
    list->Owner().SetActive(false);
    list->Owner().SetActive(true);
    stage.Run(1);
    EXPECT_LE(view->NormalizedPosition(), 1.001f) << "no touch has brought it back";
}

INSTANTIATE_TEST_SUITE_P(Displays, LongListTest, testing::Values(Vec2{295, 500}, Vec2{1080, 2400}));

}
