/*
 * Holds the index of the chosen option, shows that option in the children named Text and Image,
 * and opens a list to choose another. Show puts a cover over the canvas, AddList finds the place
 * for the list on it and AddOption makes the row of one option, whose click goes back through Hide
 * and SetValue. The list is built anew by each Show, so it needs no updating while it is closed.
 */
#include "platform/ui/dropdown.h"

#include "platform/audio/interface_sounds.h"
#include "platform/ui/screen.h"
#include "platform/ui/scroll_view.h"

namespace Qor::Platform {

// The open list goes first because its rows hold indices into the old options. Refresh is called
// here as well, since SetValue returns early on an unchanged index although the text behind it may
// be new.
void Dropdown::SetOptions(std::vector<Option> newOptions) {
    Hide();
    options = std::move(newOptions);
    SetValue(value, false);
    Refresh();
}

void Dropdown::SetValue(int32_t index, bool notify) {
    // Without options the index becomes 0, so a value set before the options is lost.
    index = std::clamp(index, 0, std::max(int32_t(options.size()) - 1, 0));
    if (index == value) return;
    value = index;
    Refresh();
    if (notify) OnChange(value);
}

void Dropdown::Refresh() {
    if (options.empty() || !IsAttached()) return;                           // the content's own text stays
    auto& option = options[size_t(value)];
    if (auto caption = Owner().Search("Text"); caption && caption->TryGet<Text>()) caption->TryGet<Text>()->SetText(option.Text);
    if (auto picture = Owner().Search("Image"); picture && picture->TryGet<Image>()) picture->TryGet<Image>()->Sprite = option.Sprite;
}

void Dropdown::OnPointerClick(PointerEvent&) {
    if (IsInteractable()) Show();
}

// The list hangs from the canvas, not from the dropdown, and would stay open without this.
void Dropdown::OnDisable() {
    Selectable::OnDisable();
    Hide();
}

bool Dropdown::OnKey(Key key) {
    if (key != Key::Back || !opened) return false;
    Hide();
    return true;
}

void Dropdown::Hide() {
    if (opened) opened->Destroy();
}

// --- the open list ------------------------------------------------------------------------------------------------------

// A touch on the list takes the focus from the dropdown; the back key still closes it.
class ListKeys : public Component, public IFocus {
public:
    // Checked before use, because the list is not below the dropdown and the two can go at
    // different times.
    Ref<Dropdown> Of;
    void OnSelect() override {}
    void OnDeselect() override {}
    bool OnKey(Key key) override { return Of && Of->OnKey(key); }
};

void Dropdown::Show() {
    if (opened || options.empty()) return;
    auto* screen = &Owner();
    while (screen->Parent() && !screen->TryGet<Canvas>()) screen = screen->Parent();
    auto& cover = screen->AddChild("DropdownList");
    opened = cover;
    cover.SetLayer(Owner().Layer());
    auto& layer = cover.Add<DrawingLayer>();
    layer.SortingLayer = "Foreground";
    layer.Order = 1000;
    cover.Add<Button>().OnClick.Add<&Dropdown::Hide>(*this);
    cover.Add<ListKeys>().Of = *this;
    auto& list = AddList(cover);
    for (int32_t i = 0; i < int32_t(options.size()); i++) AddOption(list, i);
    // Brings the middle of the chosen row to the middle of the view, as far as the ends allow.
    // Rows of 40, a view of 200, 10 options and value 6 give 6.5 * 40 - 100 = 160, within the
    // hidden 200.
    float row = Owner().Size().Y, view = list.Parent()->Place().H.Value, hidden = std::max(row * float(options.size()) - view, 0.0f);
    list.Slide({0, std::clamp((float(value) + 0.5f) * row - view / 2, 0.0f, hidden)});         // to the chosen one
}

// Below the dropdown, or above it where there is more room.
Object& Dropdown::AddList(Object& cover) {
    Rect own = Owner().Rect(), room = cover.Rect();
    Vec2 from = cover.ToLocal(Owner().ToWorld(own.Min)).XY() - room.Min, to = cover.ToLocal(Owner().ToWorld(own.Max())).XY() - room.Min;
    // Counted from the cover's lower left corner, upwards. In a room 600 high, a dropdown from 100
    // to 140 with 10 options wants 400; there are 100 below and 460 above, so the list goes up
    // from 140.
    float wanted = (to.Y - from.Y) * float(options.size()), below = from.Y, above = room.Size.Y - to.Y;
    bool goesDown = below >= wanted || below >= above;
    float height = std::min(wanted, goesDown ? below : above);
    auto& frame = cover.AddChild("List");
    float bottom = goesDown ? from.Y - height : to.Y;
    frame.SetPlace({.W = to.X - from.X, .H = height, .Dock = Dock::Left | Dock::Bottom, .Inset = {from.X, 0, 0, bottom}});
    auto& panel = frame.Add<Panel>();
    if (auto* own = Owner().TryGet<Panel>()) static_cast<Look&>(panel) = *own;
    // The dropdown's own look may be translucent; the list has to hide what it lies on.
    panel.Top.A = panel.Bottom.A = 1;
    frame.Add<Mask>();
    auto& content = frame.AddChild("Content");
    content.Add<Container>();
    frame.Add<ScrollView>().Content = content;
    return content;
}

void Dropdown::AddOption(Object& list, int32_t index) {
    auto& option = options[size_t(index)];
    auto& row = list.AddChild(option.Text);
    row.SetPlace({.H = Owner().Size().Y});
    // Picking the option that is already chosen just closes the list, as SetValue then returns
    // early without a signal.
    row.Add<Button>().OnClick.Add(*this, [this, index] {
        Hide();
        SetValue(index);
    });
    if (auto sounds = Owner().Get<ButtonSounds>()) row.Add<ButtonSounds>().pointerDownSound = sounds->pointerDownSound;
    if (index == value) {
        auto& mark = row.Add<Panel>();
        mark.Top = mark.Bottom = {1, 1, 1, 0.12f};
        if (auto* own = Owner().TryGet<Panel>()) mark.Radius = own->Radius;
    }
    float margin = 16;
    if (!option.Sprite.empty()) {
        auto& picture = row.AddChild("Image");
        picture.SetPlace({.W = 28, .H = 28, .Dock = Dock::Left, .Inset = {margin, 0, 0, 0}});
        picture.Add<Image>().Sprite = option.Sprite;
        // The picture's 28 and a gap of 8, so the text starts at 52.
        margin += 36;
    }
    auto& label = row.AddChild("Text");
    label.SetPlace({.Inset = {margin, 0, 16, 0}});
    auto& text = label.Add<Text>();
    if (auto caption = Owner().Search("Text"); caption && caption->TryGet<Text>()) {
        auto style = caption->TryGet<Text>()->Style();
        style.Lines = 0;                                                    // long ones can be told apart
        text.SetStyle(style);
        text.Color = caption->TryGet<Text>()->Color;
    }
    text.SetText(option.Text);
}

}
