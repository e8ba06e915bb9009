/*
 * Answers for the phone services out of plain members: an account that may be set, achievement
 * steps and best scores. SignIn decides whether the player counts as signed in, and the other
 * methods store values only in that state. What can't be done is told to the player in a
 * notification, and callers get their answers through Answer in a later frame.
 */
#include "client/shell/vx_plugin.h"

#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "core/setting.h"
#include "engine/config/notification_data.h"
#include "platform/ui/open_url.h"

namespace Qor::Client {

void VxPlugin::Refuse(const char* service) {
    auto* hub = ClientHandler::Of(world);
    if (!hub) return;
    // The service is part of the key: "games" reads device.games.title and device.games.desc.
    auto text = [&](const char* part) { return Engine::GetLocalization(Format("device.{0}.{1}", service, part)); };
    Engine::NotificationData notice(text("title"), text("desc"), Engine::NotificationPosition::Middle, Engine::NotificationType::Ok, {});
    notice.Id = Engine::NotificationDataId(service);
    notice.FormatedDescription = notice.Description();
    notice.DialogLayer = notice.ForceBackButton = true;
    notice.NotificationHide = Engine::NotificationHideSetting::Both;
    notice.SetYesLabel(Engine::GetLocalization("word.ok"));
    hub->NotificationHandler->Send(std::move(notice));
}

void VxPlugin::SignIn(bool isImplicit, SignInAnswer answer) {
    isSignedIn = Account.has_value();
    // An implicit attempt fails without a notice, since the player has not asked for it.
    if (!isSignedIn && !isImplicit) Refuse("games");
    // Without an account the answer carries an empty id and name along with false.
    auto account = Account.value_or(GamesAccount());
    Answer(std::move(answer), isSignedIn, account.Id, account.Name);
}

void VxPlugin::SetSteps(const std::string& id, int32_t steps, std::function<void(bool)> answer) {
    if (isSignedIn) Achievements[id] = steps;
    Answer(std::move(answer), isSignedIn);
}

void VxPlugin::SubmitScore(const std::string& id, int64_t score, std::function<void(bool)> answer) {
    // Keeps the higher one: 300 after 500 leaves 500, and the answer is still true. An unknown
    // board starts at 0, so a first score below that is stored as 0.
    if (isSignedIn) Scores[id] = std::max(Scores[id], score);
    Answer(std::move(answer), isSignedIn);
}

static std::string HelpPage() { return Setting("QOR_HELP_PAGE"); }
bool VxPlugin::HasHelpDesk() { return !HelpPage().empty(); }
void VxPlugin::OpenHelpPage() {
    if (HasHelpDesk()) Platform::OpenUrl(HelpPage());
    else Refuse("help");
}

}
