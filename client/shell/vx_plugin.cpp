#include "client/shell/vx_plugin.h"

namespace Qor::Client {

void VxPlugin::SignIn(bool, SignInAnswer answer) {
    isSignedIn = Account.has_value();
    auto account = Account.value_or(GamesAccount());
    Answer(std::move(answer), isSignedIn, account.Id, account.Name);
}

void VxPlugin::SetSteps(const std::string& id, int32_t steps, std::function<void(bool)> answer) {
    if (isSignedIn) Achievements[id] = steps;
    Answer(std::move(answer), isSignedIn);
}

void VxPlugin::SubmitScore(const std::string& id, int64_t score, std::function<void(bool)> answer) {
    if (isSignedIn) Scores[id] = std::max(Scores[id], score);
    Answer(std::move(answer), isSignedIn);
}

}
