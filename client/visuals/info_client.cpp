/*
 * Opens a small popup with an explanation beside a target and closes it at the next touch. An
 * InfoButton waits for its kind of touch and hands itself to the InfoClient, which gathers the
 * values and passes them to Open. Open first raises ProcessTouch, to which the client itself
 * listens, so the old popup goes before the new one is made. The popup and the button that opened
 * it are remembered together, and the Explain functions prepare buttons beforehand.
 */
#include "client/visuals/info_client.h"

#include "client/shell/client_handler.h"
#include "client/shell/client_signals.h"
#include "client/visuals/texts.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/notification_data.h"
#include "engine/foundation/str.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/ui/screen.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

InfoClient::InfoClient(ClientHandler& hub) : hub(hub) {
    auto& signals = hub.World.The<ClientSignals>();
    signals.ProcessTouch.Add<&InfoClient::CloseCurrentInfo>(*this);
    signals.CloseCurrentInfo.Add<&InfoClient::CloseCurrentInfo>(*this);
    hub.World.Poll.Add<&InfoClient::FollowTouches>(*this);
}

// A touch on something that does not react closes it, too, but not the one that this touch has opened.
void InfoClient::FollowTouches() {
    // The exchange keeps the state of the last poll, so only the start of a touch counts and a
    // held finger does nothing more.
    bool wasTouched = std::exchange(isTouched, hub.World.The<Input>().IsTouched());
    // If this touch has just replaced popup A by B, shown is B and shownBefore still A, so B
    // stays. That is why shownBefore is updated last.
    if (isTouched && !wasTouched && shown == shownBefore) CloseCurrentInfo();
    shownBefore = shown;
}

void InfoClient::InstantiateInfo(const InfoDataId& id, Object& target, std::vector<Value> variables, Vec2 offset) {
    Open(id, target, variables, offset, nullptr);
}

void InfoClient::InstantiateInfo(InfoButton& button) {
    // Describe wins over the stored variables and is asked anew at each opening.
    auto variables = button.Describe ? button.Describe() : button.DescriptionVariables;
    Open(button.InfoId, button.TargetObjectOverride ? *button.TargetObjectOverride : button.Owner(), variables, button.PivotOffset, &button);
}

// Among many icons it tells which one is explained.
static void PointAt(Object& popup, float target, bool isBelow) {
    // The tip's middle stays 26 from either side of the popup: at a width of 300, a target at 290
    // moves to 274, and the tip's edge to 264. The clamp needs a popup at least 52 wide.
    constexpr float half = 10, corner = 16;
    auto tip = popup.Search(isBelow ? "LowerTip" : "UpperTip");
    if (!tip) return;
    auto place = tip->Place();
    place.Inset = {std::clamp(target, corner + half, popup.Size().X - corner - half) - half, isBelow ? 0 : -6.0f, 0, isBelow ? -6.0f : 0};
    tip->SetPlace(place);
    tip->SetActive(true);
}

void InfoClient::Open(const InfoDataId& id, Object& target, const std::vector<Value>& variables, Vec2 offset, InfoButton* button) {
    // Listeners to the signal may destroy the target, so it is held by a Ref and tested
    // afterwards. An unknown id still closes the open popup but opens nothing.
    Ref<Object> place = target;
    hub.World.The<ClientSignals>().ProcessTouch();                          // closes the open one
    auto* info = hub.Game.Configs().infos.Find(id);
    if (!info || !place) return;

    auto& content = hub.World.The<Content>();
    auto own = Format("Menu/Info/InfoPrefab{0}", id);
    // Its own template is used only if the data asks for it and the content has it. The popup is
    // filled in the workshop and moved to the canvas afterwards.
    auto& popup = content.Make(info->HasCustomTemplate && content.Has(own) ? own : "Menu/InfoPopup", hub.World.Workshop);
    if (auto text = popup.Search("Description")) {
        auto description = info->Description();
        text->GetOrAdd<Text>().SetText(variables.empty() ? description : FormatValues(description, variables));
    }
    if (auto title = popup.Search("Title")) title->SetActive(false);        // these explanations have none

    auto& canvas = hub.DialogCanvas;
    // The target may lie in another layer, so its middle goes through world and pixels into the
    // canvas's coordinates, where 0 is the centre.
    auto middle = canvas.ToLocal(hub.World.The<Screen>().PixelsOf(place->Layer(), place->ToWorld(place->Rect().Center())));
    // Automatic opens towards the centre: above a target in the lower half, below one in the upper
    // half, unless a negative offset.Y asks for above.
    bool isAbove = info->InfoPosition == InfoPosition::Top || (info->InfoPosition == InfoPosition::Automatic && (middle.Y <= 0 || offset.Y < 0));
    bool isAtRight = button && button->UseAsParent ? button->OverrideSide == InfoSide::Right : middle.X <= 0;
    popup.SetParent(canvas);
    auto half = popup.Size() * 0.5f;
    auto room = canvas.Size() * 0.5f - half - Vec2(8, 8);
    float height = place->Rect().Size.Y * 0.5f + half.Y + 10;
    // The popup's near edge reaches 40 past the target's middle: with the middle at -100 and half
    // a width of 150, its centre is at 10 and its left edge at -140. The size of offset.Y moves it
    // away from the target on either side.
    Vec2 at{middle.X + (isAtRight ? half.X - 40 : 40 - half.X) + offset.X,
            middle.Y + (isAbove ? height : -height) + (isAbove ? 1.0f : -1.0f) * std::abs(offset.Y)};
    at = {std::clamp(at.X, -room.X, room.X), std::clamp(at.Y, -room.Y, room.Y)};
    popup.SetAnchoredPosition(at);
    // Uses the position after clamping, so the tip still points at the target when the canvas edge
    // has pushed the popup aside. In the example above it gets 40.
    PointAt(popup, middle.X - at.X + half.X, isAbove);
    shown = popup;
    opener = button;
}

// Runs on over several frames, so it holds the popup by a Ref and tests it again after the clip,
// when something else may have destroyed it. Without an Animator it goes at once.
static Routine Vanish(Ref<Object> popup) {
    auto clips = popup->Get<Animator>();
    if (clips) co_yield clips->Play("Close");
    if (popup) popup->Destroy();
}

void InfoClient::CloseCurrentInfo() {
    // Emptying shown first makes IsOpen false while the clip still plays, and a second call finds
    // nothing to close.
    if (auto popup = std::exchange(shown, nullptr)) hub.World.Coroutines.Start("Vanish", Vanish(popup));
    opener = nullptr;
}

// A popup opened without a button has no opener, so no button can close it this way.
void InfoClient::CloseInfo(const InfoButton& button) {
    if (opener == &button) CloseCurrentInfo();
}

void InfoButton::OpenInfoAt(InfoTriggerType moment) {
    auto* hub = ClientHandler::Of(World());
    // The three handlers below each report their moment, and only the one equal to TriggerType
    // opens anything.
    if (hub && InfoEnabled && moment == TriggerType) hub->InfoClient->InstantiateInfo(*this);
}

void InfoButton::OnPointerDown(PointerEvent& event) {
    Button::OnPointerDown(event);
    OpenInfoAt(InfoTriggerType::OnPointerDown);
}

void InfoButton::OnPointerUp(PointerEvent& event) {
    Button::OnPointerUp(event);
    if (!event.Dragging) OpenInfoAt(InfoTriggerType::OnPointerUp);          // else the list below it is meant
}

void InfoButton::OnPointerClick(PointerEvent& event) {
    Button::OnPointerClick(event);
    World().The<Audio>().Play("UITap");
    OpenInfoAt(InfoTriggerType::OnPointerClick);
}

// A button that is switched off takes its own explanation with it and leaves that of another
// alone.
void InfoButton::OnDisable() {
    Button::OnDisable();
    if (auto* hub = ClientHandler::Of(World())) hub->InfoClient->CloseInfo(*this);
}

// The ability is captured by reference and must outlive the button; level and cooldown are fixed
// at this call, while the text is built at opening.
void ExplainAbility(InfoButton& button, const AbilityData& ability, int32_t level, int32_t cooldownLeft) {
    button.Describe = [&button, &ability, level, cooldownLeft]() -> std::vector<Value> {
        auto& needs = ability.TokenRequirements;
        // Level 1 reads entry 0, and levels past the end read the last: level 5 with three entries
        // reads entry 2. The empty list is handled first, as the clamp would otherwise get an
        // upper bound of -1.
        int32_t needed = needs.empty() ? 0 : needs[size_t(std::clamp(level - 1, 0, int32_t(needs.size()) - 1))];
        auto& metagame = ClientHandler::Of(button.World())->Game.Metagame();
        return {FormatAbilityDescription(metagame, ability, level, Format("{0}/{1}", cooldownLeft, needed))};
    };
}

void ExplainStatus(InfoButton& button, ActorStatus status, int32_t turnsLeft, int32_t turnsTotal, int32_t value) {
    constexpr int32_t lasting = 1000;
    auto* hub = ClientHandler::Of(button.World());
    // From 1000 turns on a status counts as lasting, and the button keeps whatever it explained
    // before.
    if (turnsLeft >= lasting || !hub) return;
    auto name = Str::ToLowerInvariant(NameOf(status));
    auto description = hub->Game.Metagame().GetLocalization(Format("info.actorstatus.{0}.desc", name));
    auto turns = Format("{0}/{1}", turnsLeft, turnsTotal);
    bool changesStat = HasAny(status, ActorStatus::StatMods);
    button.InfoId = InfoDataId(changesStat ? "ActorStatus.ExtraInfo1" : "ActorStatus.ExtraInfo2");
    button.DescriptionVariables = {description, turns};
    if (!changesStat) return;
    // The sign comes from the status, not from the value: a decrease with 50 reads -50%. The
    // change goes between description and turns, so the two info entries number their placeholders
    // differently.
    auto change = Format(HasAny(status, ActorStatus::StatModsDecrease) ? "-{0}%" : "+{0}%", value);
    button.DescriptionVariables = {description, change, turns};
}

void ExplainAlignment(InfoButton& button, const HeroAlignmentDataId& alignment) {
    button.Describe = [&button, alignment]() -> std::vector<Value> {
        auto* data = ClientHandler::Of(button.World())->Game.Configs().heroAlignmentDatas.Find(alignment);
        return {data ? data->Description() : ""};
    };
}

void ExplainPlayer(InfoButton& button) {
    // The player is looked up at opening, so the numbers are current even if the button was
    // prepared long before.
    button.Describe = [&button]() -> std::vector<Value> {
        auto& player = ClientHandler::Of(button.World())->Game.Player();
        return {player.Experience(), player.CurrentPlayerProgressionData().ExperienceRequired, player.Id()};
    };
}

void InfoClickFilter::OnPointerDown(PointerEvent&) { World().The<ClientSignals>().ProcessTouch(); }

}
