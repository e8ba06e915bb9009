/*
 * Answers the engine's questions about the client and forwards its requests to the screens,
 * through a Hub pointer that may still be null. The functions here test Hub first, and those that
 * need a MetaClient controller test MetaClient too, so an early call gets a default answer or does
 * nothing.
 */
#include "client/reactions/screen_callbacks.h"

#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/intro.h"
#include "client/screens/shop/shop_purchases.h"
#include "client/shell/client_handler.h"
#include "client/shell/screen_handler.h"
#include "client/shell/social_wrapper.h"
#include "client/shell/word_filter.h"

namespace Qor::Client {

bool ScreenCallbacks::IsRunning() const { return Hub && Hub->IsRunning; }
Engine::ScreenType ScreenCallbacks::CurrentScreen() const { return Hub ? Hub->ScreenHandler->CurrentScreen() : Engine::ScreenType::None; }
const Engine::DebugSettings& ScreenCallbacks::DebugSettings() const { return Hub ? Hub->DebugSettings : EngineCallbacks::DebugSettings(); }

void ScreenCallbacks::ShopClientEnableOverlay() { if (Hub && Hub->MetaClient) Hub->MetaClient->ShopPurchases->EnableOverlay(); }
void ScreenCallbacks::ShopClientDisableOverlay() { if (Hub && Hub->MetaClient) Hub->MetaClient->ShopPurchases->DisableOverlay(); }
void ScreenCallbacks::TriggerLevelUp(const Engine::Player& player, int32_t levels) {
    if (Hub && Hub->MetaClient) Hub->MetaClient->Dialogs->TriggerLevelUp(player, levels);
}

std::string ScreenCallbacks::CleanName(const std::string& name) const {
    // Works on a copy, because TrimAndValidateNameString changes its argument in place. Without a
    // MetaClient the name comes back as it was.
    auto clean = name;
    if (Hub && Hub->MetaClient) Hub->MetaClient->Intro->TrimAndValidateNameString(clean);
    return clean;
}
bool ScreenCallbacks::IsBlockedWord(const std::string& text) const { return Hub && Hub->World.The<WordFilter>().IsMatch(text); }
void ScreenCallbacks::SocialLocalUserAuthenticated(std::function<void(bool)> callback) {
    // Without a Hub the callback isn't called at all, not even with false, so a caller can't count
    // on an answer.
    if (!Hub) return;
    // The lambda tests its reference to this object before it calls back; if that test fails, the
    // answer is dropped.
    Hub->World.The<SocialWrapper>().IsAuthenticated([login = Platform::Ref(*this), callback = std::move(callback)](bool isSignedIn) {
        if (login) callback(isSignedIn);                                    // the answer takes a while
    });
}
void ScreenCallbacks::SocialReportProgress(const std::string& achievementId, int32_t progression, int32_t goal,
                                           std::function<void(bool)> callback) {
    if (Hub) Hub->World.The<SocialWrapper>().SetAchievementSteps(achievementId, progression, goal, std::move(callback));
}

}
