#pragma once

#include "client/fwd.h"
#include "core/format.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "platform/ui/button.h"

namespace Qor::Client {

ENUM(InfoSide, int32_t, Left, Right)
ENUM(InfoTriggerType, int32_t, OnPointerDown, OnPointerUp, OnPointerClick)

// Small explanations beside what was touched; the next touch closes them. There is one at a time.
class InfoClient : public Platform::Living {
public:
    explicit InfoClient(ClientHandler& hub);

    void InstantiateInfo(const Engine::InfoDataId& id, Platform::Object& target, std::vector<Value> variables = {},
                         Platform::Vec2 offset = {});
    void InstantiateInfo(InfoButton& button);
    bool IsOpen() const { return bool(shown); }
    void CloseCurrentInfo();
    void CloseInfo(const InfoButton& button);                               // only when this one has opened it
private:
    void FollowTouches();
    void Open(const Engine::InfoDataId& id, Platform::Object& target, const std::vector<Value>& variables, Platform::Vec2 offset,
              InfoButton* button);
    ClientHandler& hub;
    Platform::Ref<Platform::Object> shown, shownBefore;                     // in the last frame
    bool isTouched = false;
    Platform::Ref<InfoButton> opener;
};

// A button that explains something.
class InfoButton : public Platform::Button {
public:
    Engine::InfoDataId InfoId;                                              // what a touch explains; empty: nothing
    std::vector<Value> DescriptionVariables;
    std::function<std::vector<Value>()> Describe;                           // the same, asked for when it opens
    bool InfoEnabled = true;
    InfoTriggerType TriggerType = InfoTriggerType::OnPointerClick;          // OnPointerUp: also when the finger has left it
    bool UseAsParent = false;                                               // it opens inside the button, at OverrideSide
    InfoSide OverrideSide = InfoSide::Left;
    Platform::Vec2 PivotOffset;
    Platform::Ref<Platform::Object> TargetObjectOverride;                   // beside which it opens instead of the button

    void SetInfoId(std::string id) { InfoId = Engine::InfoDataId(std::move(id)); }
    void OnPointerDown(Platform::PointerEvent& event) override;
    void OnPointerUp(Platform::PointerEvent& event) override;
    void OnPointerClick(Platform::PointerEvent& event) override;
    void OnDisable() override;
private:
    void OpenInfoAt(InfoTriggerType moment);
};

// What these buttons explain, with the values of the moment at which they are touched.
void ExplainAbility(InfoButton& button, const Engine::AbilityData& ability, int32_t level, int32_t cooldownLeft);
void ExplainStatus(InfoButton& button, Engine::ActorStatus status, int32_t turnsLeft, int32_t turnsTotal, int32_t value);
void ExplainAlignment(InfoButton& button, const Engine::HeroAlignmentDataId& alignment);        // none: an empty text
void ExplainPlayer(InfoButton& button);                                     // the player's experience, the next level's, and the id

// Lies behind an open explanation and takes the touch that closes it.
class InfoClickFilter : public Platform::Component, public Platform::IPointerDown {
public:
    void OnPointerDown(Platform::PointerEvent& event) override;
};

}
