/*
 * Enters the client's list and widget components into a type registry, each under a text name with
 * the fields and methods that can be reached by name. One function takes the scroll views, lists
 * and layout helpers, the other the bars, texts, tabs, buttons and proxies. Both only fill the
 * registry they are given and keep no state here. A second template argument names the base of a
 * type, and a base that is added here stands before the types built on it. DisablePart makes the
 * functions behind the two named calls at the end.
 */
#include "client/ui/widget_types.h"

#include "client/ui/lists/door_selector.h"
#include "client/ui/lists/dragable_list.h"
#include "client/ui/lists/dynamic_ui_list.h"
#include "client/ui/lists/element_field.h"
#include "client/ui/lists/grid_list.h"
#include "client/ui/lists/horizontal_layout_position.h"
#include "client/ui/lists/layout_behaviours.h"
#include "client/ui/lists/ui_list_container.h"
#include "client/ui/widgets/display_helpers.h"
#include "client/ui/widgets/event_proxy.h"
#include "client/ui/widgets/fader.h"
#include "client/ui/widgets/localization_field.h"
#include "client/ui/widgets/lockable_button.h"
#include "client/ui/widgets/min_max_slider.h"
#include "client/ui/widgets/panel.h"
#include "client/ui/widgets/parallax.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/ui/widgets/rolling_number.h"
#include "client/ui/widgets/submit_input_field.h"
#include "client/ui/widgets/tabs.h"
#include "client/ui/widgets/text_helpers.h"
#include "platform/ui/scroll_list.h"

namespace Qor::Client {

using namespace Platform;

// The scrolling types run from general to special: WexlScrollRect, UScrollList, SnapList,
// DragableList. Each names the one before it as its base and repeats none of its fields, so a
// field that all of them need belongs in the first block.
void RegisterListTypes(Types& t) {
    // PositionOnDisable is left out because it is a result: OnDisable overwrites it each time. By
    // default ForwardToParent and CanScroll are on and the four glue flags are off.
    t.Add<WexlScrollRect, ScrollView>("WexlScrollRect")
        .Field("ResetPositionOnEnable", &WexlScrollRect::ResetPositionOnEnable)
        .Field("DefaultResetPosition", &WexlScrollRect::DefaultResetPosition)
        .Field("ForwardToParent", &WexlScrollRect::ForwardToParent)
        .Field("CanScroll", &WexlScrollRect::CanScroll)
        .Field("BottomGlue", &WexlScrollRect::BottomGlue)
        .Field("TopGlue", &WexlScrollRect::TopGlue)
        .Field("LeftGlue", &WexlScrollRect::LeftGlue)
        .Field("RightGlue", &WexlScrollRect::RightGlue)
        .Field("CenteringSpeed", &WexlScrollRect::CenteringSpeed);
    // The text name is given apart from the C++ name, here and below. Renaming a class or member
    // in code leaves the text as it was, and whatever looks it up by the old text goes on working.
    t.Add<UScrollList, WexlScrollRect>("UScrollList").Field("CullItems", &UScrollList::CullItems);
    // Threshold, the curves and the axis coefficients are bound to Set methods, so a value for
    // them passes through the class's own code. Binding such a name straight to a member would
    // skip that code.
    t.Add<SnapList, UScrollList>("SnapList")
        .Field("SnapToItems", &SnapList::SnapToItems)
        .Field("SnapType", &SnapList::SnapType)
        .Field("SnapSpeed", &SnapList::SnapSpeed)
        .Field("VelocitySnapThreshold", &SnapList::VelocitySnapThreshold)
        .Field("Threshold", &SnapList::SetThreshold)
        .Field("SnapSound", &SnapList::SnapSound)
        .Field("PageCounter", &SnapList::PageCounter)
        .Field("ScaleCurve", &SnapList::SetScaleCurve)
        .Field("PositionCurve", &SnapList::SetPositionCurve)
        .Field("RotationCurve", &SnapList::SetRotationCurve)
        .Field("RotationAxisCoefficients", &SnapList::SetRotationAxisCoefficients)
        .Field("SortingCurve", &SnapList::SetSortingCurve);
    t.Add<DragableList, SnapList>("DragableList").Field("CanDrag", &DragableList::CanDrag).Field("DragPanel", &DragableList::DragPanel);
    // Names no base, so nothing is taken over from SnapList. The curve fields that have the same
    // names there are bound to this class's own setters, and a new one has to be added in both
    // blocks if both need it.
    t.Add<DragTarget>("DragTarget")
        .Field("PositionArea", &DragTarget::PositionArea)
        .Field("CanAdd", &DragTarget::CanAdd)
        .Field("Spacing", &DragTarget::Spacing)
        .Field("ScaleCurve", &DragTarget::SetScaleCurve)
        .Field("PositionCurve", &DragTarget::SetPositionCurve)
        .Field("RotationCurve", &DragTarget::SetRotationCurve)
        .Field("RotationAxisCoefficients", &DragTarget::SetRotationAxisCoefficients);
    // A type with nothing to set is added all the same, since this is what makes its name known to
    // the registry.
    t.Add<DragIgnore>("DragIgnore");
    t.Add<MainDoorElement>("MainDoorElement").Field("ScreenType", &MainDoorElement::ScreenType);
    t.Add<DoorSelector>("DoorSelector");
    // Built on UScrollList and not on SnapList: it shares the scrolling fields and CullItems, but
    // none of the snapping ones.
    t.Add<GridList, UScrollList>("GridList")
        .Field("ColumnCount", &GridList::ColumnCount)
        .Field("RowCount", &GridList::RowCount)
        .Field("FixedContentWidth", &GridList::FixedContentWidth)
        .Field("Spacing", &GridList::Spacing)
        .Field("ItemSize", &GridList::ItemSize)
        .Field("UseScaleResize", &GridList::UseScaleResize)
        .Field("MaintainRatio", &GridList::MaintainRatio);
    // A field that isn't given keeps its initial value from the class: horizontal, no margin,
    // FitBounds on and EnableLazyInit off, so showing only what is in view has to be asked for.
    // The rows are no fields; they come through Add while the program runs.
    t.Add<UiListContainer>("UiListContainer")
        .Field("Direction", &UiListContainer::Direction)
        .Field("Margin", &UiListContainer::Margin)
        .Field("InnerDimension", &UiListContainer::InnerDimension)
        .Field("ViewPortRect", &UiListContainer::ViewPortRect)
        .Field("FitBounds", &UiListContainer::FitBounds)
        .Field("EnableLazyInit", &UiListContainer::EnableLazyInit);
    t.Add<PageCounterMain>("PageCounterMain");
    // Field offers a value by name, Call a method to run. The two commands take part in the second
    // way and hold no value.
    t.Add<HorizontalScrollSnap>("HorizontalScrollSnap")
        .Field("StartingScreen", &HorizontalScrollSnap::StartingScreen)
        .Field("Speed", &HorizontalScrollSnap::Speed)
        .Field("FastSwipeThreshold", &HorizontalScrollSnap::FastSwipeThreshold)
        .Field("FastSwipeTarget", &HorizontalScrollSnap::FastSwipeTarget)
        .Field("SnapThreshold", &HorizontalScrollSnap::SnapThreshold)
        .Call("NextScreenCommand", &HorizontalScrollSnap::NextScreenCommand)
        .Call("PrevScreenCommand", &HorizontalScrollSnap::PrevScreenCommand);

    using Line = DynamicHorizontalOrVerticalLayoutGroup;
    // Line is short for the class whose setters serve both the row and the column. The same three
    // fields are listed for each of them, so a field added to one block usually belongs in the
    // next one too.
    t.Add<DynamicHorizontalLayoutGroup, Container>("DynamicHorizontalLayoutGroup")
        .Field("childForceExpandWidth", &Line::SetChildForceExpandWidth)
        .Field("childForceExpandHeight", &Line::SetChildForceExpandHeight)
        .Field("FitToSize", &Line::FitToSize);
    t.Add<DynamicVerticalLayoutGroup, Container>("DynamicVerticalLayoutGroup")
        .Field("childForceExpandWidth", &Line::SetChildForceExpandWidth)
        .Field("childForceExpandHeight", &Line::SetChildForceExpandHeight)
        .Field("FitToSize", &Line::FitToSize);
    // All five fields go through setters. They are the grid's own and not those of Line, so
    // FitToSize and the two expand fields aren't offered here.
    t.Add<DynamicGridLayoutGroup, Container>("DynamicGridLayoutGroup")
        .Field("startCorner", &DynamicGridLayoutGroup::SetStartCorner)
        .Field("startAxis", &DynamicGridLayoutGroup::SetStartAxis)
        .Field("cellSize", &DynamicGridLayoutGroup::SetCellSize)
        .Field("constraint", &DynamicGridLayoutGroup::SetConstraint)
        .Field("constraintCount", &DynamicGridLayoutGroup::SetConstraintCount);

    // From here to the end of this function no type names a base, so none of them takes over
    // fields from an earlier block.
    t.Add<HorizontalLayoutPosition>("HorizontalLayoutPosition")
        .Field("Alignment", &HorizontalLayoutPosition::Alignment)
        .Field("Resize", &HorizontalLayoutPosition::Resize)
        .Field("IgnoreStrings", &HorizontalLayoutPosition::IgnoreStrings);
    t.Add<FitToChildren>("FitToChildren");
    t.Add<PositionChildren>("PositionChildren").Field("Spacing", &PositionChildren::Spacing);
    t.Add<ForceStayPosition>("ForceStayPosition")
        .Field("Position", &ForceStayPosition::Position)
        .Field("Depth", &ForceStayPosition::Depth)
        .Field("ForceZ", &ForceStayPosition::ForceZ);
    t.Add<LayoutElementFitter>("LayoutElementFitter").Field("Target", &LayoutElementFitter::Target);
    // Field names count per type: Link, X and Y occur both here and in LinkSize, each time bound
    // to members of the type's own.
    t.Add<LinkPosition>("LinkPosition")
        .Field("Link", &LinkPosition::Link)
        .Field("X", &LinkPosition::X)
        .Field("Y", &LinkPosition::Y)
        .Field("Scale", &LinkPosition::Scale)
        .Field("Anchor", &LinkPosition::Anchor);
    t.Add<LinkSize>("LinkSize")
        .Field("Link", &LinkSize::Link)
        .Field("X", &LinkSize::X)
        .Field("Y", &LinkSize::Y)
        .Field("Offset", &LinkSize::Offset)
        .Field("MinimumSize", &LinkSize::MinimumSize);
    t.Add<PreserveAspect>("PreserveAspect").Field("RespectAxis", &PreserveAspect::RespectAxis);
    t.Add<ScaleChildrenToGridSize>("ScaleChildrenToGridSize");
    t.Add<TallScreenSafeArea>("TallScreenSafeArea").Field("Type", &TallScreenSafeArea::Type);
    // Size goes through a setter, while the other three are bound under the names of their
    // members.
    t.Add<ElementField>("ElementField")
        .Field("Size", &ElementField::SetSize)
        .Field("MaxWidth", &ElementField::MaxWidth)
        .Field("MinDistBetweenElements", &ElementField::MinDistBetweenElements)
        .Field("MinDistFromEdge", &ElementField::MinDistFromEdge);
    // Easily mixed up with ElementField above. They are two types, and each has a Size with a
    // setter of its own.
    t.Add<FieldElement>("FieldElement")
        .Field("Size", &FieldElement::SetSize)
        .Field("OriginalWidth", &FieldElement::OriginalWidth)
        .Field("OriginalHeight", &FieldElement::OriginalHeight);

    t.Add<ScrollList>("StackedList")                                        // the plain name is that of the snapping list
        .Field("ScrollOrientation", &ScrollList::ScrollOrientation)
        .Field("ScrollContent", &ScrollList::ScrollContent)
        .Field("Margin", &ScrollList::Margin)
        .Field("Spacing", &ScrollList::Spacing);
}

// Makes a function that turns off an object found by name below an ancestor of the object it is
// run on. The names are checked at once, when the function is made; the search happens anew on
// each run, so it sees the objects as they are then.
static std::function<void(Object&)> DisablePart(const Strings& names, int32_t levelsUp) {
    // No name at all is refused just like two, so names[0] below exists.
    if (names.size() != 1) throw std::invalid_argument("One name is expected.");
    // The name is copied into the function, which may be run after the list of names is gone.
    return [name = names[0], levelsUp](Object& object) {
        auto* above = &object;
        // Stops at the top of the tree. With two levels to climb from an object that has only a
        // parent, above ends as null and nothing is turned off.
        for (int32_t level = 0; level < levelsUp && above; level++) above = above->Parent();
        // A name that isn't found is passed over without an error. The last check keeps an object
        // from turning itself off when the search by name leads back to it.
        if (auto found = above ? above->Find(name) : nullptr; found && found != object) found->SetActive(false);
    };
}

// Mostly small types that stand alone. The few families, such as the markers, tabs and buttons,
// follow the same rule as the lists: the derived type lists only what it adds.
void RegisterWidgetTypes(Types& t) {
    t.Add<LocalizationField>("LocalizationField").Field("localizationKey", &LocalizationField::localizationKey);
    t.Add<LockedPanel>("LockedPanel").Field("UnlockRank", &LockedPanel::UnlockRank).Field("UnlockDungeonId", &LockedPanel::UnlockDungeonId);
    t.Add<LocalizationDropdown>("LocalizationDropdown").Field("LocalizationKeys", &LocalizationDropdown::LocalizationKeys);
    // Client::ProgressBar and the plain ProgressBar in the lines below are the same class, because
    // the client's own names go before those brought in by the using directive.
    t.Add<Client::ProgressBar>("ProgressBar")
        .Field("UseText", &ProgressBar::UseText)
        .Field("AnimateText", &ProgressBar::AnimateText)
        .Field("ShowMax", &ProgressBar::ShowMax)
        .Field("MaxFill", &ProgressBar::MaxFill)
        .Field("MinFill", &ProgressBar::MinFill)
        .Field("AllowEmpty", &ProgressBar::AllowEmpty)
        .Field("FillTime", &ProgressBar::FillTime)
        .Field("RelativeFillTime", &ProgressBar::RelativeFillTime)
        .Field("SubBars", &ProgressBar::SubBars)
        .Call("FinishFill", &ProgressBar::FinishFill);
    // The name ResetFill runs FinishHide. A search for a method called ResetFill in this class's
    // entry leads nowhere, and the text has to stay if the method is renamed.
    t.Add<SubBar>("SubBar")
        .Field("Animate", &SubBar::Animate)
        .Field("AllowHide", &SubBar::AllowHide)
        .Call("Refresh", &SubBar::Refresh)
        .Call("ResetFill", &SubBar::FinishHide);
    t.Add<ProgressBarRefresher>("ProgressBarRefresher").Field("ProgressBar", &ProgressBarRefresher::ProgressBar);
    // Markers is the outside name of SetMarkerObjects. The colored type below names this one as
    // its base and therefore lists just its two colors.
    t.Add<ProgressionMarkers>("ProgressionMarkers").Field("Markers", &ProgressionMarkers::SetMarkerObjects);
    t.Add<ColorProgressionMarkers, ProgressionMarkers>("ColorProgressionMarkers")
        .Field("EnableColor", &ColorProgressionMarkers::EnableColor)
        .Field("DisableColor", &ColorProgressionMarkers::DisableColor);
    // Field names copy the spelling of the members, including a small first letter: fpsText, but
    // AverageRefreshTime.
    t.Add<FPSCounter>("FPSCounter")
        .Field("fpsText", &FPSCounter::fpsText)
        .Field("averageText", &FPSCounter::averageText)
        .Field("minText", &FPSCounter::minText)
        .Field("yellowThreshold", &FPSCounter::yellowThreshold)
        .Field("redThreshold", &FPSCounter::redThreshold)
        .Field("AverageRefreshTime", &FPSCounter::AverageRefreshTime)
        .Field("MinRefreshTime", &FPSCounter::MinRefreshTime);
    t.Add<ForceUpdateUIElements>("ForceUpdateUIElements")
        .Field("AnimatorToTrack", &ForceUpdateUIElements::AnimatorToTrack)
        .Field("AnimationToTrack", &ForceUpdateUIElements::AnimationToTrack)
        .Field("OnlyDuringAnimation", &ForceUpdateUIElements::OnlyDuringAnimation)
        .Field("UpdateSelf", &ForceUpdateUIElements::UpdateSelf)
        .Field("UpdateGrandchildren", &ForceUpdateUIElements::UpdateGrandchildren);
    t.Add<KeepAliveBehaviour>("KeepAliveBehaviour").Field("Loops", &KeepAliveBehaviour::Loops);
    t.Add<MatchCameraSize>("MatchCameraSize").Field("MainCamera", &MatchCameraSize::MainCamera);
    t.Add<TextStyleComponent>("TextStyleComponent")
        .Field("StyleId", &TextStyleComponent::StyleId)
        .Field("textDisabledColor", &TextStyleComponent::textDisabledColor)
        .Field("textEnabledColor", &TextStyleComponent::textEnabledColor);
    t.Add<TextProxy>("TextProxy").Field("Texts", &TextProxy::Texts);
    t.Add<TextColor>("TextColor").Field("Text", &TextColor::Text).Field("colors", &TextColor::colors);
    t.Add<TextRefresher>("TextRefresher").Field("Text", &TextRefresher::Text).Field("Format", &TextRefresher::Format);
    t.Add<CallbackRefresher>("CallbackRefresher");
    t.Add<Fader>("Fader").Field("FadeTime", &Fader::FadeTime).Field("defaultElement", &Fader::defaultElement);
    // Here colors goes through a setter, whereas the field of the same name in TextColor is bound
    // directly.
    t.Add<CycleImageColors>("CycleImageColors")
        .Field("FadeTime", &CycleImageColors::FadeTime)
        .Field("CycleTime", &CycleImageColors::CycleTime)
        .Field("colors", &CycleImageColors::SetColors);
    t.Add<TipPanel>("TipPanel").Field("Text", &TipPanel::Text).Field("NextTipButton", &TipPanel::NextTipButton);
    t.Add<Panel>("Panel");
    t.Add<Tab>("Tab")
        .Field("Id", &Tab::Id)
        .Field("TabButton", &Tab::TabButton)
        .Field("Page", &Tab::Page)
        .Field("AlwaysActive", &Tab::AlwaysActive);
    // Adds a single field to those of Tab, which stands before it for that reason.
    t.Add<ProxyScreenTab, Tab>("ProxyScreenTab").Field("MainScreenTab", &ProxyScreenTab::MainScreenTab);
    t.Add<TabManager>("TabManager").Field("DefaultTab", &TabManager::DefaultTab);
    // Has no fields of its own here; DefaultTab is listed with its base.
    t.Add<SlideTabManager, TabManager>("SlideTabManager");
    // TabManager in this block is a member of TabAutoCycler and not the type that was added above
    // under the same name.
    t.Add<TabAutoCycler>("TabAutoCycler")
        .Field("TabManager", &TabAutoCycler::TabManager)
        .Field("ScrollRect", &TabAutoCycler::ScrollRect)
        .Field("Delay", &TabAutoCycler::Delay);
    // RefreshNumber is the one entry in these two functions that is bound with Curve. The curves
    // of SnapList and DragTarget are ordinary fields with setters.
    t.Add<RollingNumber>("RollingNumber")
        .Field("positiveTrigger", &RollingNumber::positiveTrigger)
        .Field("Prefix", &RollingNumber::Prefix)
        .Field("Suffix", &RollingNumber::Suffix)
        .Field("Abbreviate", &RollingNumber::Abbreviate)
        .Field("HideOnLimit", &RollingNumber::HideOnLimit)
        .Field("HideLimit", &RollingNumber::HideLimit)
        .Field("RollTime", &RollingNumber::RollTime)
        .Curve("RefreshNumber", &RollingNumber::RefreshNumber);
    // This type and the next three are all built on Button. EventButton and WexlButton list
    // nothing further, so their difference from a plain button lies in their classes and not in
    // their settings.
    t.Add<LockableButton, Button>("LockableButton")
        .Field("LockOverlay", &LockableButton::LockOverlay)
        .Field("UnlockRank", &LockableButton::UnlockRank)
        .Field("UnlockDungeonId", &LockableButton::UnlockDungeonId);
    t.Add<DelayedButton, Button>("DelayedButton").Field("Delay", &DelayedButton::Delay).Field("DelayEnabled", &DelayedButton::DelayEnabled);
    t.Add<EventButton, Button>("EventButton");
    t.Add<WexlButton, Button>("WexlButton");
    t.Add<RangeSlider, Slider>("RangeSlider");
    // Unlike RangeSlider it doesn't name Slider as its base, so it has just these three fields.
    t.Add<MinMaxSlider>("MinMaxSlider")
        .Field("MinSlider", &MinMaxSlider::MinSlider)
        .Field("MaxSlider", &MinMaxSlider::MaxSlider)
        .Field("Fill", &MinMaxSlider::Fill);
    t.Add<ParallaxItem>("ParallaxItem").Field("Multiplier", &ParallaxItem::Multiplier);
    // The two ends go through setters, while Items and ScrollRect are bound directly.
    t.Add<ParallaxMaster>("ParallaxMaster")
        .Field("Items", &ParallaxMaster::Items)
        .Field("ScrollRect", &ParallaxMaster::ScrollRect)
        .Field("LeftEnd", &ParallaxMaster::SetLeftEnd)
        .Field("RightEnd", &ParallaxMaster::SetRightEnd);
    t.Add<SubmitInputField, InputField>("SubmitInputField");
    t.Add<EventProxy>("EventProxy")
        .Field("TargetObject", &EventProxy::TargetObject)
        .Field("TargetParentName", &EventProxy::TargetParentName)
        .Field("TargetSiblingName", &EventProxy::TargetSiblingName)
        .Field("TargetComponentName", &EventProxy::TargetComponentName)
        .Field("PointerDownEvent", &EventProxy::PointerDownEvent)
        .Field("PointerUpEvent", &EventProxy::PointerUpEvent)
        .Field("ClickEvent", &EventProxy::ClickEvent)
        .Field("PointerEnterEvent", &EventProxy::PointerEnterEvent)
        .Field("PointerExitEvent", &EventProxy::PointerExitEvent)
        .Field("ClickPositionThreshold", &EventProxy::ClickPositionThreshold)
        .Field("ClickDurationThreshold", &EventProxy::ClickDurationThreshold);
    // Has three of the target fields of EventProxy, but as members of its own, since neither type
    // is the base of the other. TargetComponentName isn't among them.
    t.Add<DragProxy>("DragProxy")
        .Field("TargetObject", &DragProxy::TargetObject)
        .Field("TargetParentName", &DragProxy::TargetParentName)
        .Field("TargetSiblingName", &DragProxy::TargetSiblingName);
    // The names are checked when this function is called with them, not while the types are being
    // registered. One level up means that the search starts at the object's parent: for a button
    // in a row, the row is searched.
    t.AddCall("DisableSibling", [](const Strings& names) { return DisablePart(names, 1); });
    // Two levels up, the search starts at the parent of the parent: for a button in a row in a
    // list, the list is searched.
    t.AddCall("DisableParentSibling", [](const Strings& names) { return DisablePart(names, 2); });
}

}
