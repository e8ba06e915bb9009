#include "client/shell/loading_bar.h"

#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/widgets/progress_bar.h"
#include "core/format.h"
#include "platform/scene/view.h"
#include "platform/scene/world.h"
#include "platform/ui/text.h"

#include <cmath>

namespace Qor::Client {

struct LoadingBar::Parts : Platform::View {
    static inline const Platform::Strings Of{"Screens/Loading"};
    Platform::Link<Platform::Text> Message{*this, "Message"};
    Platform::Link<ProgressBar> Progress{*this, "Progress"};
};

void LoadingBar::RegisterTypes(Platform::Types& types) { types.AddView<Parts>(); }

LoadingBar::LoadingBar(ClientHandler& hub) : hub(hub), parts(std::make_unique<Parts>()) {
    parts->Bind(hub.ScreenHandler->MakeScreen(Engine::ScreenType::Loading).Owner());
    hub.World.Clips.Add<&LoadingBar::Move>(*this);
}
LoadingBar::~LoadingBar() = default;

// The first messages move the bar far, the last ones far again.
void LoadingBar::Message(const std::string& newMessage) {
    messages.insert(newMessage);
    float part = float(messages.size()) / float(maximum);
    target = (7 * std::pow(part, 0.18867923f) + std::pow(part, 8.0f)) / 8;
    message = newMessage;
    showsMessage = false;
}

void LoadingBar::Show(const std::string& newMessage, float part) {
    target = part;
    message = newMessage;
    showsMessage = true;
}

void LoadingBar::SetMaximum(int32_t newMaximum) {
    maximum = newMaximum;
    messages.clear();
}

void LoadingBar::Move() {
    if (current == target) return;
    bool isClose = std::abs(target - current) < 0.01f;
    current = target >= 1 || current > target || isClose ? target : std::lerp(current, target, std::min(hub.World.Time.Delta, 1.0f));
    float shown = std::min(current, 1.0f);
    parts->Message->SetText(showsMessage ? Format("{0} {1:P0}", message, shown) : Format("{0:P0}", shown));
    parts->Progress->SetInstant(0.08f + 0.92f * shown, 1, 0);
}

}
