#pragma once

#include "client/fwd.h"
#include "engine/config/notification_data.h"
#include "platform/scene/view.h"
#include "platform/ui/input.h"

namespace Qor::Client {

// What is told in passing stands here, where it covers nothing that is needed: in the latest of these places to appear.
class NoteRoom : public Platform::Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};

// A dialog: texts, buttons and what they do.
class Notification : public Platform::Component, public Platform::IPointerClick {
public:
    bool HideOnBackgroundClick = false;                                     // a touch beside it closes it, without a call

    Notification();
    ~Notification() override;

    void Init(ClientHandler& hub, Engine::NotificationData shown, int32_t backPriority);
    void Show();
    void Hide(bool cancel);                                                 // closes it; the first call counts
    const Engine::NotificationData& Data() const { return data; }
    bool IsRunning() const { return running; }                              // on the display
    bool IsClosing() const { return closing; }

    void Update() override;
    void OnPointerClick(Platform::PointerEvent&) override;
private:
    struct Parts;
    struct Answer {
        size_t Call = 0;                                                    // of the data's
        bool Hides = false, Cancels = false;
        Engine::ScreenType Next = Engine::ScreenType::None;
    };
    void ShowTexts();
    void ShowHeroes();
    void WireButtons(int32_t backPriority);
    using ButtonLink = Platform::Link<Platform::Button>;
    Platform::Ref<Platform::Button> WireAnswers(const ButtonLink& yes, const ButtonLink& no, Engine::ScreenType agreed, Engine::ScreenType declined);
    void Wire(const ButtonLink& button, Answer answer);
    void Press(const Answer& answer);
    void TouchBeside();
    void TakeRoom();
    void Pass();                                                            // a note goes, and all its calls come

    const std::unique_ptr<Parts> parts;
    ClientHandler* hub = nullptr;
    Engine::NotificationData data;
    float shownFor = 0;
    bool running = false, closing = false;
};

}
