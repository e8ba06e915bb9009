#include "client/reactions/screen_callbacks.h"

#include "client/shell/client_handler.h"
#include "client/shell/screen_handler.h"
#include "client/shell/social_wrapper.h"
#include "client/shell/word_filter.h"

namespace Qor::Client {

bool ScreenCallbacks::IsRunning() const { return Hub && Hub->IsRunning; }
Engine::ScreenType ScreenCallbacks::CurrentScreen() const { return Hub ? Hub->ScreenHandler->CurrentScreen() : Engine::ScreenType::None; }
const Engine::DebugSettings& ScreenCallbacks::DebugSettings() const { return Hub ? Hub->DebugSettings : EngineCallbacks::DebugSettings(); }


bool ScreenCallbacks::IsBlockedWord(const std::string& text) const { return Hub && Hub->World.The<WordFilter>().IsMatch(text); }
void ScreenCallbacks::SocialLocalUserAuthenticated(std::function<void(bool)> callback) {
    if (!Hub) return;
    Hub->World.The<SocialWrapper>().IsAuthenticated([login = Platform::Ref(*this), callback = std::move(callback)](bool isSignedIn) {
        if (login) callback(isSignedIn);                                    // the answer takes a while
    });
}
void ScreenCallbacks::SocialReportProgress(const std::string& achievementId, int32_t progression, int32_t goal,
                                           std::function<void(bool)> callback) {
    if (Hub) Hub->World.The<SocialWrapper>().SetAchievementSteps(achievementId, progression, goal, std::move(callback));
}

}
