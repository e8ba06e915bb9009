/*
 * Tests lists that come to rest on an element: a pager whose pages fill the window, a list of
 * figures that snaps to the middle, and tabs that are tied to pages. The fixtures build their
 * objects from markup and record the events of the list, so the tests can compare what was
 * reported with what is seen. Gestures, wheel turns and calls from code are each followed by
 * enough time for the movement to end, except where the movement itself is to be interrupted.
 */
#include "client/ui/lists/horizontal_scroll_snap.h"
#include "client/ui/lists/snap_list.h"
#include "client/ui/widgets/tabs.h"
#include "tests/support/content_stage.h"

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;
using testing::ElementsAre;

namespace {

struct Snapping : ContentStage {
    // Hides the function of the base and lets the stage run briefly, so that the layout has sizes
    // and positions before anybody asks for them.
    Object& Make(const std::string& test) {
        auto& made = ContentStage::Make(test);
        Stage.Run(0.1);
        return made;
    }
};

struct TurnedPages : Snapping {
    // The order of the members matters: Pages is looked up in Root and must come after it.
    Object& Root = Make(R"(<pager id="Test" w="500" h="600"><box name="A" back="#fff"/><box name="B" back="#fff"/>
        <box name="C" back="#fff"/><box name="D" back="#fff"/><box name="E" back="#fff"/></pager>)");
    HorizontalScrollSnap& Pages = *Root.TryGet<HorizontalScrollSnap>();
    std::vector<std::pair<int32_t, int32_t>> Starts;
    std::vector<int32_t> Ends;

    TurnedPages() {
        // The callbacks are added after Make has run, so the opening of the first page is not in
        // the records.
        Pages.OnStartSnap.Add([this](int32_t page, int32_t before) { Starts.emplace_back(page, before); });
        Pages.OnSnap.Add([this](int32_t page) { Ends.push_back(page); });
    }
    std::string Seen() const {
        std::string names;
        for (auto& page : Root.Find("Content")->Children())
            if (page->Active()) names += page->Name;
        return names;
    }
    // Goes to the page and then clears both records, so that a test sees only the events of what
    // it does next.
    void Open(int32_t page) {
        Pages.OpenScreen(page, true, true);
        Stage.Run(0.1);
        Starts.clear();
        Ends.clear();
    }
};

}

TEST_F(TurnedPages, AFingerTurnsThem) {
    struct Case { float Move; double Seconds; int32_t Page; };              // from page 3 of 0 to 4; a page is 500 wide
    // Slow drags turn the page only beyond its width: 400 of 500 falls back to page 3, 560 goes
    // on. Fast ones need less: 300 in 0.2 seconds turns, 100 doesn't. A drag to the left has a
    // negative move and leads to a higher page.
    for (auto [move, seconds, page] : {Case{-400, 1, 3}, Case{-560, 1, 4}, Case{560, 1, 2}, Case{-300, 0.2, 4}, Case{300, 0.2, 2}, Case{100, 0.2, 3}}) {
        Open(3);
        Stage.Drag("D", {{move, 0}}, seconds);
        Stage.Run(1);
        EXPECT_EQ(Pages.CurrentScreen(), page) << move << " in " << seconds;
        // A page that falls back is reported too, as the pair (3, 3), and each drag starts and
        // ends just once.
        EXPECT_THAT(Starts, ElementsAre(std::pair(page, 3)));
        EXPECT_THAT(Ends, ElementsAre(page));
        EXPECT_EQ(Seen(), std::string(1, char('A' + page)));
        EXPECT_NEAR(Root.Find("Content")->Child(size_t(page)).Size().X, 500, 0.1);
    }
}

TEST_F(TurnedPages, CodeOpensThem) {
    EXPECT_EQ(Seen(), "A");
    Pages.OpenScreen(0, false, false);
    EXPECT_TRUE(Starts.empty()) << "it is there already";
    // 99 is far beyond the last page, E at index 4, and still starts a slide instead of failing.
    Pages.OpenScreen(99, false, false);
    EXPECT_TRUE(Ends.empty());
    Stage.Run(0.15);
    EXPECT_GT(Seen().size(), 1u) << "what it passes is seen";
    Pages.OpenScreen(0, false, false);                                      // back, before it has arrived
    Stage.Run(1);
    // The slide that was turned around must not report its old goal, only the page where it really
    // ends.
    EXPECT_THAT(Ends, ElementsAre(0));

    Pages.OpenScreen(2, true, false);
    Stage.World.The<Input>().Wheel(Stage.World.The<Screen>().Pixels() * 0.5f, {0, -100});
    Stage.Frame();
    EXPECT_EQ(Seen(), "C") << "a wheel turns no pages";
    // Narrower pages put page 2 at another position. The list has to move along, or it would stand
    // between pages.
    Root.SetW(300);
    Stage.Run(0.1);
    EXPECT_EQ(Pages.CurrentScreen(), 2) << "another size of the window";
    EXPECT_EQ(Seen(), "C");
    // Switching the pager off and on takes it back to its first page.
    Root.SetActive(false);
    Root.SetActive(true);
    EXPECT_EQ(Seen(), "A");
    EXPECT_EQ(Stage.Log.size(), 0u);
}

// --- figures ----------------------------------------------------------------------------------------------------------

struct Figures : Snapping {
    Object& Root = Make(R"(<snaplist id="Test" w="500" h="600">
        <box name="A" w="200" h="300" back="#fff"><Button/></box><box name="B" w="200" h="300" back="#fff"><Button/></box>
        <box name="C" w="200" h="300" back="#fff"><Button/></box><box name="D" w="200" h="300" back="#fff"><Button/></box></snaplist>)");
    SnapList& List = *Root.TryGet<SnapList>();
    std::string Told;
    Figures() {
        List.OnSnapItem.Add([this](Object& item) { Told += item.Name; });
    }
    // Gives the bare name if the nearest figure is within 1.5 of the middle, otherwise the name
    // with its distance, negative to the left. A failing comparison so tells how far off it is.
    // The list must not be empty.
    std::string Middle() {
        auto item = List.NearestItem();
        float off = Root.ToLocal(item->ToWorld(item->Rect().Center())).X - Root.Rect().Center().X;
        return std::abs(off) < 1.5f ? item->Name : Format("{0} off by {1}", item->Name, off);
    }
};

TEST_F(Figures, TheNearestComesToTheMiddle) {
    EXPECT_EQ(Middle(), "A");
    // 130 is more than half of a figure's width of 200 and brings the next one; the 60 further
    // down is less, and B comes back.
    Stage.Drag("B", {{-130, 0}}, 1);                                        // on a button: the list is meant
    Stage.Run(2);
    EXPECT_EQ(Middle(), "B");
    Stage.Drag("B", {{-60, 0}}, 1);
    Stage.Run(2);
    EXPECT_EQ(Middle(), "B");
    EXPECT_EQ(Told, "B") << "once for each that comes";

    List.CenterToItem(List.Content->Child(3));
    Stage.Run(0.1);
    Stage.Tap("Content");                                                   // a touch stops it on its way
    Stage.Run(2);
    // Where the touch stops the list isn't fixed, so any figure will do. One letter means that it
    // stands in the middle, as a distance would make the text longer.
    EXPECT_EQ(Middle().size(), 1u) << Middle();
    List.CenterToItem(List.Content->Child(3));
    Stage.Run(2);
    EXPECT_EQ(Middle(), "D");

    Stage.World.The<Input>().Wheel(Stage.World.The<Screen>().Pixels() * 0.5f, {0, 20});
    Stage.Run(2);
    EXPECT_EQ(Middle(), "C") << "a wheel leads to the one beside it";

    List.Reset();
    // An empty list has no nearest item and has to say so with an empty reference.
    EXPECT_FALSE(List.NearestItem());
    Stage.Run(0.1);
    EXPECT_EQ(Stage.Log.size(), 0u);
}

TEST_F(Figures, AShortDragLeadsToTheNextOne) {
    List.SnapType = SnappingType::THRESHOLD;
    List.SetThreshold(0.25f);
    struct Case { float Move; const char* Middle; };
    // Each case starts where the one before has ended. A move of 50, a quarter of the width, isn't
    // enough; 80 leads one further in the direction of the drag, and 0 stays.
    for (auto [move, middle] : {Case{-50, "A"}, Case{-80, "B"}, Case{-80, "C"}, Case{80, "B"}, Case{0, "B"}}) {
        Stage.Drag("Test", {{move, 0}}, 1);
        Stage.Run(2);
        EXPECT_EQ(Middle(), middle) << move;
    }
    List.SetThreshold(0);
    Stage.Tap("Content");
    Stage.Run(2);
    EXPECT_EQ(Middle(), "C") << "a touch is enough";
}

struct Carousel : Snapping {
    // With a width of 200 and a gap of -120 the middles are 80 apart and neighbours overlap by
    // 120.
    Object& Root = Make(R"(<snaplist id="Test" w="500" h="300"><SnapList SortingCurve="0 1 0"/><set name="Content" gap="-120"/>
        <box each="A B C" name="{}" w="200" h="300" back="#fff"/></snaplist>)");
};

TEST_F(Carousel, TheFigureInTheMiddleLiesOnTop) {
    auto& list = *Root.TryGet<SnapList>();
    auto onTopBetween = [&](std::string_view one, std::string_view other) {
        // The point halfway between two middles is 40 from each and so lies on both figures. The
        // first hit tells which one is on top.
        Vec2 point = (Stage.At(one).Position().XY() + Stage.At(other).Position().XY()) * 0.5f;
        return Stage.World.The<Input>().HitsAt(point).at(0)->Name;
    };
    list.CenterToItem(1);
    Stage.Run(2);
    EXPECT_EQ(onTopBetween("A", "B"), "B");
    EXPECT_EQ(onTopBetween("B", "C"), "B");
    list.CenterToItem(0);
    Stage.Run(2);
    EXPECT_EQ(onTopBetween("A", "B"), "A");
    // Only the drawing order may change. The index must stay, or CenterToItem would lead to
    // another figure.
    EXPECT_EQ(list.GetIndex(Stage.At("C")), 2) << "their order stays";
}

// "More" is a second page of "One".
TEST_F(Snapping, APageStaysOpenBesideItsProxy) {
    auto& root = Make(R"(<col id="Test" w="500" h="600"><row name="Buttons"><button name="One" text="1"><Tab/></button>
        <button name="More" text="2"><ProxyScreenTab MainScreenTab="One"/></button><button name="Other" text="3"/></row>
        <pager name="Pages" grow="1"><SlideTabManager/><box back="#fff"/><box back="#fff"/><box back="#fff"/></pager></col>)");
    auto& manager = *root.Search("Pages")->Get<SlideTabManager>();
    std::string told;
    std::vector<Ref<Tab>> tabs;
    for (auto name : {"One", "More", "Other"}) {
        auto& button = *root.Search(name);
        auto& tab = button.GetOrAdd<Tab>();
        tab.TabButton = button.Get<Button>();
        // Openings are written with a plus and closings with a minus, in the order in which they
        // come. The callbacks have to be there before SetTabs, which opens the first tab.
        tab.OnOpen.Add([&told](Tab& own) { told += "+" + own.Id; });
        tab.OnClose.Add([&told](Tab& own) { told += "-" + own.Id; });
        tabs.push_back(tab);
    }
    manager.SetTabs(tabs);
    Stage.Run(0.5);
    EXPECT_EQ(std::exchange(told, ""), "+One");
    auto open = [&](std::string_view id) {
        manager.OpenTab(id);
        Stage.Run(2);
        // The exchange empties the record, so each call returns only its own events.
        return std::exchange(told, "");
    };
    // One isn't closed here, as More belongs to it. Going back to One then closes only More.
    EXPECT_EQ(open("More"), "+More");
    EXPECT_EQ(open("One"), "+One-More");
    EXPECT_EQ(open("Other"), "+Other-One");
    EXPECT_EQ(open("More"), "+One+More-Other") << "alone it brings its main page with it";
    // Leaving the proxy closes its main page as well, and the new tab opens before the old ones
    // close.
    EXPECT_EQ(open("Other"), "+Other-One-More");
}
