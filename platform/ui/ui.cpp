/*
 * Prepares a world for user interface and ties the widget types to the names under which they are
 * registered. AddInterface asks the world for its layout and input and then passes the world's
 * type table to RegisterUiTypes, which can also be called alone on another table.
 */
#include "platform/ui/ui.h"

#include "platform/draw/space.h"
#include "platform/ui/dropdown.h"
#include "platform/ui/input_field.h"
#include "platform/ui/screen.h"
#include "platform/ui/scroll_view.h"

namespace Qor::Platform {

void AddInterface(World& world) {
    world.The<Layout>();
    world.The<Input>();
    RegisterUiTypes(world.Types);
}

// The quoted names are independent of the C++ ones: renaming a member leaves its registered name
// as it was.
void RegisterUiTypes(Types& t) {
    t.Add<Canvas>("Canvas");
    t.Add<Backdrop>("Backdrop").Field("Sides", &Backdrop::Sides);
    t.Add<Container>("Container");
    t.Add<Camera>("Camera").Field("OrthographicSize", &Camera::OrthographicSize);
    t.Add<SpaceCamera, Camera>("SpaceCamera").Field("FieldOfView", &SpaceCamera::FieldOfView);
    t.Add<Mask>("Mask").Field("Fade", &Mask::Fade);
    t.Add<Hole>("Hole").Field("Around", &Hole::Around);
    t.Add<HitTester>("HitTester");
    t.Add<NearestOnTop>("NearestOnTop");
    t.Add<VisibilityGroup>("VisibilityGroup")
        .Field("Alpha", &VisibilityGroup::Alpha)
        .Field("Gray", &VisibilityGroup::Gray)
        .Field("Interactable", &VisibilityGroup::Interactable)
        .Field("BlocksTouches", &VisibilityGroup::BlocksTouches);
    t.Add<DrawingLayer>("DrawingLayer").Field("SortingLayer", &DrawingLayer::SortingLayer).Field("Order", &DrawingLayer::Order);
    t.Add<Selectable>("Selectable").Field("Interactable", &Selectable::Interactable);
    // Only Click is listed here; Interactable stands in the row of Selectable, which is given as
    // the second type.
    t.Add<Button, Selectable>("Button").Call("Click", &Button::Click);
    t.Add<Toggle, Selectable>("Toggle").Field("Mark", &Toggle::Mark);
    // Min and Max are bound to SetMin and SetMax, while the other three are bound to the members
    // themselves.
    t.Add<Slider, Selectable>("Slider")
        .Field("Fill", &Slider::Fill)
        .Field("Handle", &Slider::Handle)
        .Field("WholeNumbers", &Slider::WholeNumbers)
        .Field("Min", &Slider::SetMin)
        .Field("Max", &Slider::SetMax);
    t.Add<InputField, Selectable>("InputField").Field("TextPart", &InputField::TextPart).Field("Placeholder", &InputField::Placeholder);
    t.Add<Dropdown, Selectable>("Dropdown");
    t.Add<ScrollView>("ScrollView")
        .Field("Content", &ScrollView::Content)
        .Field("Horizontal", &ScrollView::Horizontal)
        .Field("Vertical", &ScrollView::Vertical)
        .Field("Inertia", &ScrollView::Inertia);
}

}
