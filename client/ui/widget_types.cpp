#include "client/ui/widget_types.h"

#include "client/ui/lists/dynamic_ui_list.h"
#include "client/ui/lists/u_scroll_list.h"
#include "client/ui/widgets/display_helpers.h"
#include "client/ui/widgets/localization_field.h"
#include "client/ui/widgets/progress_bar.h"
#include "platform/ui/scroll_list.h"

namespace Qor::Client {

using namespace Platform;

void RegisterListTypes(Types& t) {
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
    t.Add<UScrollList, WexlScrollRect>("UScrollList").Field("CullItems", &UScrollList::CullItems);

    using Line = DynamicHorizontalOrVerticalLayoutGroup;
    t.Add<DynamicHorizontalLayoutGroup, Container>("DynamicHorizontalLayoutGroup")
        .Field("childForceExpandWidth", &Line::SetChildForceExpandWidth)
        .Field("childForceExpandHeight", &Line::SetChildForceExpandHeight)
        .Field("FitToSize", &Line::FitToSize);
    t.Add<DynamicVerticalLayoutGroup, Container>("DynamicVerticalLayoutGroup")
        .Field("childForceExpandWidth", &Line::SetChildForceExpandWidth)
        .Field("childForceExpandHeight", &Line::SetChildForceExpandHeight)
        .Field("FitToSize", &Line::FitToSize);
    t.Add<DynamicGridLayoutGroup, Container>("DynamicGridLayoutGroup")
        .Field("startCorner", &DynamicGridLayoutGroup::SetStartCorner)
        .Field("startAxis", &DynamicGridLayoutGroup::SetStartAxis)
        .Field("cellSize", &DynamicGridLayoutGroup::SetCellSize)
        .Field("constraint", &DynamicGridLayoutGroup::SetConstraint)
        .Field("constraintCount", &DynamicGridLayoutGroup::SetConstraintCount);

    t.Add<ScrollList>("StackedList")                                        // the plain name is that of the snapping list
        .Field("ScrollOrientation", &ScrollList::ScrollOrientation)
        .Field("ScrollContent", &ScrollList::ScrollContent)
        .Field("Margin", &ScrollList::Margin)
        .Field("Spacing", &ScrollList::Spacing);
}

void RegisterWidgetTypes(Types& t) {
    t.Add<LocalizationField>("LocalizationField").Field("localizationKey", &LocalizationField::localizationKey);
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
    t.Add<SubBar>("SubBar")
        .Field("Animate", &SubBar::Animate)
        .Field("AllowHide", &SubBar::AllowHide)
        .Call("Refresh", &SubBar::Refresh)
        .Call("ResetFill", &SubBar::FinishHide);
    t.Add<ProgressBarRefresher>("ProgressBarRefresher").Field("ProgressBar", &ProgressBarRefresher::ProgressBar);
    t.Add<ProgressionMarkers>("ProgressionMarkers").Field("Markers", &ProgressionMarkers::SetMarkerObjects);
    t.Add<ColorProgressionMarkers, ProgressionMarkers>("ColorProgressionMarkers")
        .Field("EnableColor", &ColorProgressionMarkers::EnableColor)
        .Field("DisableColor", &ColorProgressionMarkers::DisableColor);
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
    t.Add<MatchCameraSize>("MatchCameraSize").Field("MainCamera", &MatchCameraSize::MainCamera);
    t.Add<TextStyleComponent>("TextStyleComponent")
        .Field("StyleId", &TextStyleComponent::StyleId)
        .Field("textDisabledColor", &TextStyleComponent::textDisabledColor)
        .Field("textEnabledColor", &TextStyleComponent::textEnabledColor);
}

}
