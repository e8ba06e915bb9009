/*
 * Moves the loading screen's bar smoothly towards a target set by loading messages and download
 * progress. Message and Show both end in UpdateMessage, which only stores format, text and target;
 * Move, registered with the world's clips, draws them. Of several messages between two moves only
 * the last is seen.
 */
#include "client/shell/loading_bar.h"

#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/widgets/progress_bar.h"
#include "core/log.h"
#include "engine/foundation/overrides.h"
#include "platform/scene/view.h"
#include "platform/scene/world.h"
#include "platform/ui/text.h"

#include <cmath>
#include <utility>

namespace Qor::Client {

struct LoadingBar::Parts : Platform::ViewOf<LoadingBar::Parts> {
    static inline const Platform::Strings Of{"Screens/Loading"};
    Platform::Link<Platform::Text> Message{*this, "Message"};
    Platform::Link<ProgressBar> Progress{*this, "Progress"};
};

LoadingBar::LoadingBar(ClientHandler& hub) : hub(hub), parts(std::make_unique<Parts>()) {
    parts->Bind(hub.ScreenHandler->MakeScreen(Engine::ScreenType::Loading).Owner());
    hub.World.Clips.Add<&LoadingBar::Move>(*this);
}
LoadingBar::~LoadingBar() = default;

static void Log(const char* format, float part, const std::string& message) {
    if (Engine::ConfigurationOverride::Instance().EnableLoadingMessageLogging) WriteLog(LogLevel::Debug, "client", Format(format, part, message));
}

// The first messages move the bar far, the last ones far again.
void LoadingBar::Message(const std::string& newMessage, float done) {
    messages.insert(newMessage);
    // A repeated message is no progress, since the set holds it once. With a maximum of 33 the
    // first message gives 1/33 and a target near 0.45, half of them about 0.77, and all of them (7
    // + 1) / 8 = 1.
    float part = (done + float(messages.size())) / float(maximum);
    UpdateMessage("{1:P0}", newMessage, (7 * std::pow(part, 0.18867923f) + std::pow(part, 8.0f)) / 8);
    Log("UpdateLoadMessage {0:P0}% {1}", target, message);
}

void LoadingBar::Show(const std::string& newMessage, float part) {
    UpdateMessage("{0} {1:P0}", newMessage, part);
    Log("UpdateIntermediateLoadingBar {0:P0}% {1}", target, message);
}

void LoadingBar::UpdateMessage(const std::string& newFormat, const std::string& newMessage, float part) {
    format = newFormat;
    message = newMessage;
    target = part;
    isWritten = false;
}

void LoadingBar::SetMaximum(int32_t newMaximum) {
    maximum = newMaximum;
    messages.clear();
}

void LoadingBar::Move() {
    if (std::exchange(isWritten, true) && current == target) return;
    bool isClose = std::abs(target - current) < 0.01f;
    // A full, lower or nearly reached target is taken at once, so the bar comes to rest. Otherwise
    // it covers the Delta part of the gap: from 0.2 towards 0.6 with 0.1 it gets to 0.24. The cap
    // at 1 keeps a slow frame from overshooting.
    current = target >= 1 || current > target || isClose ? target : std::lerp(current, target, std::min(hub.World.Time.Delta, 1.0f));
    float shown = std::min(current, 1.0f);
    parts->Message->SetText(Format(format, message, shown));
    parts->Progress->SetInstant(0.08f + 0.92f * shown, 1, 0);
}

}
