/*
 * Measures where lists put their rows and what happens when these are scrolled or dragged.
 * PlacedRows builds plain objects on a bare stage and reads their places back as whole numbers,
 * and Ring gives the carousel a set of numbered rows. The last test needs a running game, as its
 * cards are made from the player's heroes. Layouts are worked out while the stage runs, so places
 * are read after a Frame or Run.
 */
#include "client/game/types.h"
#include "client/ui/lists/dragable_list.h"
#include "client/ui/lists/dynamic_carousel_list.h"
#include "client/ui/lists/horizontal_layout_position.h"
#include "client/ui/lists/layout_behaviours.h"
#include "client/ui/lists/ui_list_container.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;
using testing::ElementsAre;

namespace {

struct PlacedRows : testing::Test {
    ::Stage Stage;
    Object& Add(Object& parent, std::string name, Place place) {
        auto& object = parent.AddChild(std::move(name));
        object.SetPlace(place);
        return object;
    }
    // From the left edge of its parent, or from the top
    static int Left(const Object& object) {
        // The way over the world and back brings object and parent into one space, whatever their
        // anchors and pivots are. Rounding takes out small float errors.
        auto& parent = *object.Parent();
        return int(std::lround(parent.ToLocal(object.ToWorld(object.Rect().Min)).X - parent.Rect().Min.X));
    }
    static int Down(const Object& object) {
        auto& parent = *object.Parent();
        return int(std::lround(parent.Rect().Max().Y - parent.ToLocal(object.ToWorld(object.Rect().Max())).Y));
    }
};

}

TEST_F(PlacedRows, ARowClosesUpWhenThereIsNoRoom) {
    // The field is 600 wide. Four cards of 200 need 800, so they stand 600 / 4 = 150 apart and
    // overlap. Right counts from the other edge, with the first card at 600 - 200 = 400. In the
    // middle each card is centred on its share of the field: the first of four at 75 - 100 = -25,
    // the first of two at 150 - 50 = 100. With room to spare, left and right keep the cards' own
    // width as the distance.
    struct Case { PositionAlignment Alignment; int32_t Width, Count; std::vector<int> Lefts; };
    const Case cases[] = {
        {PositionAlignment::Left, 200, 4, {0, 150, 300, 450}},  {PositionAlignment::Right, 200, 4, {400, 250, 100, -50}},
        {PositionAlignment::Middle, 200, 4, {-25, 125, 275, 425}}, {PositionAlignment::Left, 100, 2, {0, 100}},
        {PositionAlignment::Right, 100, 2, {500, 400}}, {PositionAlignment::Middle, 100, 2, {100, 400}},
    };
    for (auto& [alignment, width, count, lefts] : cases) {
        auto& field = Add(Stage.Canvas, "Field", {.W = 600, .H = 100});
        auto& row = field.Add<HorizontalLayoutPosition>();
        row.Alignment = alignment;
        row.IgnoreStrings = {"Ground"};
        auto& ground = Add(field, "Ground", {.W = 600, .H = 100});
        std::vector<int> found;
        for (int32_t i = 0; i < count; i++) Add(field, "Card", {.W = float(width), .H = 50});
        Stage.Frame();
        for (auto& card : field.Children())
            if (card != ground) found.push_back(Left(*card));
        EXPECT_EQ(found, lefts);
        EXPECT_EQ(Left(ground), 0);
        row.Resize = true;
        field.SetH(200);
        Stage.Run(0.1);
        // The height has grown from 50 to 200, and the width follows by the same factor of 4.
        // Child 0 is the ground, so child 1 is the first card.
        EXPECT_EQ(field.Child(1).Size(), Vec2(float(width) * 4, 200));
        field.Destroy();
    }
}

TEST_F(PlacedRows, AContainerShowsOnlyRowsInView) {
    auto& view = Add(Stage.Canvas, "View", {.W = 400, .H = 100});
    auto& content = view.AddChild("Content");
    content.SetRectangle({0, 1}, {0, 1}, {0, 1}, {}, {400, 100});
    auto& list = content.Add<UiListContainer>();
    list.Direction = UiListContainerDirection::Vertical;
    list.InnerDimension = 3;
    list.Margin = 10;
    list.ViewPortRect = view;
    list.EnableLazyInit = true;
    std::vector<Ref<Object>> rows;
    for (int i = 0; i < 8; i++) {
        rows.push_back(Stage.World.Workshop.AddChild("Row"));
        rows.back()->SetSize({100, 50});
        list.Add(*rows.back());
    }
    Stage.Frame();
    auto shown = [&] {
        std::string which;
        // A dash stands for a row that no longer exists, so the zeros after Clear show that the
        // list switches rows off and does not destroy them.
        for (auto& row : rows) which += !row ? '-' : row->ActiveSelf() ? '1' : '0';
        return which;
    };
    // Eight rows in threes make lines at 0, 60 and 120, and the view of 100 shows the first two.
    // The height is 3 * 50 + 2 * 10 = 170. A full line is 3 * 100 + 2 * 10 = 320 wide and centred
    // in 400, so it starts at 40 and its second row at 150.
    EXPECT_EQ(shown(), "11111100");
    EXPECT_EQ(content.Size(), Vec2(400, 170));
    EXPECT_THAT((std::vector{Left(*rows[1]), Down(*rows[1]), Left(*rows[3]), Down(*rows[3])}), ElementsAre(150, 0, 40, 60));
    content.SetAnchoredPosition({0, 50});                                   // the first line only touches the view
    Stage.Frame();
    EXPECT_EQ(shown(), "00011111");
    list.Remove(*rows[3]);
    Stage.Frame();
    EXPECT_EQ(Left(*rows[4]), 40) << "the others close up";
    list.Remove(*rows[0]);
    EXPECT_EQ(list.ElementCount(), 6u) << "one that is out of view";
    list.Clear();
    EXPECT_EQ(shown(), "00000000");
    EXPECT_EQ(list.ElementCount(), 0u);
}

namespace {

// Rows are made in the workshop and named after their number, which is how the test tells them
// apart. Count is read when the list is filled, so it has to be set before Refresh.
struct Ring : DynamicCarouselList {
    int32_t Count = 0;
    ItemClass<int32_t, Object> Numbers;
    void Awake() override {
        DynamicCarouselList::Awake();
        Numbers.Instantiate = [this] {
            auto& row = World().Workshop.AddChild("Row");
            row.SetPlace({.H = 150});
            return Ref<Object>(row);
        };
        Numbers.Configure = [](Object& row, int32_t number, int32_t) { row.Name = std::to_string(number); };
        Numbers.Destroy = [](Object& row) { row.Destroy(); };
    }
    bool Populate() override {
        for (int32_t i = 0; i < Count; i++) AddItem(Numbers, i);
        return true;
    }
};

}

TEST_F(PlacedRows, ACarouselHasNoEnds) {
    RegisterClientTypes(Stage.World);
    Stage.World.The<Content>().AddFolder("content");
    Stage.World.The<Content>().AddFile("test.xml", R"(<content><longlist id="Test" name="Ring" w="400" h="400"/></content>)");
    auto& window = Stage.World.The<Content>().Make("Test", Stage.Canvas);
    auto& content = *window.Find("Content");
    auto& ring = window.Add<Ring>();
    ring.Count = 5;
    ring.Refresh();
    Stage.Run(0.2);
    ring.ScrollToIndex(2, false);
    Stage.Run(2.2);
    auto middle = [&] {
        // A row counts as the middle one within 75 of the window's origin, which is half of its
        // height of 150.
        for (auto& row : content.Children())
            if (std::abs(window.ToLocal(row->Position()).Y) <= 75) return row->Name;
        return std::string();
    };
    EXPECT_EQ(middle(), "2");
    std::string passed;
    for (int i = 0; i < 30; i++) {                                          // more than there are in the list
        // One drag is as long as a row is high, and stopping the movement keeps a swing from
        // adding to it, so the next number comes up. Thirty drags go round the five rows six
        // times.
        Stage.Drag("Ring", {{0, 150}}, 0.3);
        window.Get<WexlScrollRect>()->StopMovement();
        Stage.Frame();
        passed += middle();
    }
    EXPECT_THAT(passed, testing::HasSubstr("340123401234"));
}

// --- cards that are pulled out --------------------------------------------------------------------------------------------

TEST_F(ScreenRun, ACardIsPulledOutOfItsListAndDropped) {
    Begin();
    Stage.World.The<Content>().AddFile("test.xml", R"(<content><box id="Test" back="#000">
        <box name="Target" dock="top" w="400" h="200" back="#444"><DragTarget/></box><box name="DragPanel"/>
        <box name="Cards" dock="bottom" w="500" h="250" back="#222"><DragableList Content="Content" Horizontal="1" Vertical="0" DragPanel="DragPanel"/>
            <row name="Content" gap="10" slot="1"/></box></box></content>)");
    auto& root = Stage.World.The<Content>().Make("Test", Hub->DialogCanvas);
    auto& list = *root.Search("Cards")->Get<DragableList>();
    auto& target = *root.Search("Target")->Get<DragTarget>();
    for (auto& id : Game.Player().HeroCollection().CollectedHeroes()) {
        auto card = Hub->HeroHandler->InstantiateMenuHeroLayoutSmall();
        card->ResetHeroLayoutSmall(id, Game.Metagame().HeroEngine->GetHero(id).HeroDataId, true,
                                   std::make_shared<HeroLayoutCallbacks_hero>(Game.Metagame()));
        list.AddItem(card->Owner());
        if (list.GetItems().size() == 5) break;
    }
    Stage.Run(0.5);
    auto pull = [&](Vec2 way) {
        Stage.Drag("Cards", {way * 0.5f, way});
        Stage.Run(0.5);
    };
    pull({0, 600});
    ASSERT_EQ(target.GetItems().size(), 1u);
    // The dropped card shows the same hero as the first one in the list, and the list still has
    // five at the end: dropping takes nothing out of it.
    EXPECT_EQ(target.GetItems()[0]->Get<HeroLayout>()->HeroElement->Id, list.GetItems()[0]->Get<HeroLayout>()->HeroElement->Id);
    EXPECT_EQ(target.GetItems()[0]->LocalPosition().XY(), Vec2()) << "in the middle";
    pull({0, 300});                                                         // beside the target
    target.CanAdd = false;
    pull({0, 600});
    EXPECT_EQ(target.GetItems().size(), 1u);
    // Neither the miss nor the refusal may leave a card hanging on the panel it is dragged on.
    EXPECT_EQ(root.Search("DragPanel")->ChildCount(), 0u);
    EXPECT_EQ(list.GetItems().size(), 5u);
    auto& area = target.Owner();
    Stage.TapAt(Stage.World.The<Screen>().PixelsOf(area.Layer(), area.ToWorld(area.Rect().Min + Vec2(5, 5))));       // beside the card
    EXPECT_EQ(target.GetItems().size(), 0u);
}
