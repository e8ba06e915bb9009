/*
 * Registers the visual components under the names content uses, with the members that can be set
 * from there. Each Add ties a string to a class, and the calls chained to it list fields, curves
 * and methods. The strings are separate from the C++ names: a class or member can be renamed here
 * as long as its string stays.
 */
#include "client/visuals/visual_types.h"

#include "client/visuals/background_blur.h"
#include "client/visuals/capture_tools.h"
#include "client/visuals/hero_layout.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/scene_scripts.h"
#include "client/visuals/tinters.h"
#include "platform/content/animator.h"
#include "platform/ui/text.h"

namespace Qor::Client {

void RegisterVisualTypes(Platform::Types& t) {
    // The count function is not listed, as it comes from code through SetCount.
    t.Add<Marker>("Marker")
        .Field("Id", &Marker::Id)
        .Field("Kind", &Marker::Kind)
        .Field("MarkerObject", &Marker::MarkerObject)
        .Field("MarkerText", &Marker::MarkerText)
        .Field("Animator", &Marker::Animator)
        .Field("BooleanKey", &Marker::BooleanKey)
        .Field("BooleanKind", &Marker::BooleanKind)
        .Field("RefreshAll", &Marker::RefreshAll);
    t.Add<HeroElement>("HeroElement");
    // Call registers a method by name, where Field registers a value.
    t.Add<HeroFlipper>("HeroFlipper")
        .Field("Shuffle", &HeroFlipper::Shuffle)
        .Field("HeroParent", &HeroFlipper::HeroParent)
        .Field("HeroParent2", &HeroFlipper::HeroParent2)
        .Call("InitNextFlip", &HeroFlipper::InitNextFlip);
    // The second type names the base class. InfoId is handed to SetInfoId, while the others are
    // bound directly.
    t.Add<InfoButton, Platform::Button>("InfoButton")
        .Field("InfoId", &InfoButton::SetInfoId)
        .Field("TriggerType", &InfoButton::TriggerType)
        .Field("UseAsParent", &InfoButton::UseAsParent)
        .Field("OverrideSide", &InfoButton::OverrideSide)
        .Field("PivotOffset", &InfoButton::PivotOffset)
        .Field("TargetObjectOverride", &InfoButton::TargetObjectOverride);
    t.Add<InfoClickFilter>("InfoClickFilter");
    // Alpha and TintEveryFrame are listed only here; ElementTinter and RarityTinter name
    // HeroTinter as their base instead of repeating them.
    t.Add<HeroTinter>("HeroTinter").Field("Alpha", &HeroTinter::Alpha).Field("TintEveryFrame", &HeroTinter::TintEveryFrame);
    t.Add<ElementTinter, HeroTinter>("ElementTinter");
    // fillPercentage is entered twice under one name: as a field with a set value, and as a curve
    // that clips can drive.
    t.Add<SetImageFillPercentage>("SetImageFillPercentage")
        .Field("fillPercentage", &SetImageFillPercentage::fillPercentage)
        .Field("animate", &SetImageFillPercentage::animate)
        .Curve("fillPercentage", &SetImageFillPercentage::fillPercentage);
    // The order of the colours matters, because GetColor picks them by index.
    t.Add<ColorContainer>("ColorContainer").Field("Colors", &ColorContainer::Colors);
    // The bends arrive as text, and their setters turn them into curves. target is not listed;
    // InstantiateFlight sets it at run time.
    t.Add<coinAttract>("CoinAttract")
        .Field("lifeTime", &coinAttract::lifeTime)
        .Field("spread", &coinAttract::spread)
        .Field("easing", &coinAttract::easing)
        .Field("impactFx", &coinAttract::impactFx)
        .Field("sideBend", &coinAttract::SetSideBend)
        .Field("verticleBend", &coinAttract::SetVerticleBend);
    // The length of the lists has a meaning: a single colour fades out, while two or more are
    // spread evenly over a copy's life.
    t.Add<Trail>("Trail")
        .Field("colors", &Trail::colors)
        .Field("widths", &Trail::widths)
        .Field("lifeTime", &Trail::lifeTime)
        .Field("vertexDistance", &Trail::vertexDistance)
        .Field("emit", &Trail::emit);
    t.Add<BackgroundBlur>("BackgroundBlur");
    t.Add<Billboard>("Billboard");
    // SetResetRotation throws unless it gets exactly three numbers. The rotation takes effect only
    // with ResetOnEnable.
    t.Add<Vx_ModelRotator>("Vx_ModelRotator")
        .Field("speedX", &Vx_ModelRotator::speedX)
        .Field("speedY", &Vx_ModelRotator::speedY)
        .Field("speedZ", &Vx_ModelRotator::speedZ)
        .Field("ResetOnEnable", &Vx_ModelRotator::ResetOnEnable)
        .Field("ResetRotation", &Vx_ModelRotator::SetResetRotation);
    // width and height default to 0, which holds the object at its local origin.
    t.Add<circularMotion>("CircularMotion")
        .Field("speed", &circularMotion::speed)
        .Field("width", &circularMotion::width)
        .Field("height", &circularMotion::height);
    t.Add<TextureScroll>("TextureScroll")
        .Field("scrollSpeedU", &TextureScroll::scrollSpeedU)
        .Field("scrollSpeedV", &TextureScroll::scrollSpeedV);
    // Driven by a clip, Cutoff causes a new painting in each frame in which it has changed.
    t.Add<CutoutShaderProxy>("CutoutShaderProxy").Field("Cutoff", &CutoutShaderProxy::Cutoff).Curve("Cutoff", &CutoutShaderProxy::Cutoff);
    // Without a Target the object stays where it is.
    t.Add<FollowFillAmount>("FollowFillAmount").Field("Target", &FollowFillAmount::Target);
    t.Add<CAptureGif>("CaptureGif")
        .Field("ScreenshotWidth", &CAptureGif::ScreenshotWidth)
        .Field("ScreenshotDir", &CAptureGif::ScreenshotDir)
        .Field("ScreenshotPrefix", &CAptureGif::ScreenshotPrefix)
        .Field("noOfFrames", &CAptureGif::noOfFrames)
        .Field("stuffToRender", &CAptureGif::stuffToRender);
    t.Add<videoCaptureC>("VideoCapture").Field("OutputPrefix", &videoCaptureC::OutputPrefix).Field("capture", &videoCaptureC::capture);
    t.Add<RarityTinter, HeroTinter>("RarityTinter");
}

}
