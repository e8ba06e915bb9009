#pragma once

#include "platform/scene/world.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Qor::Client {

// The services that phones have for games: reminders, a games service with accounts and achievements, push messages, a help desk;
// world.The<VxPlugin>(). This device has none of them, so it keeps what it is told, and tells who asks for more. Answers come in a
// later frame.
class VxPlugin {
public:
    explicit VxPlugin(Platform::World& world) : world(world) {}

    // --- reminders that are shown while the game is closed ---
    struct Reminder {
        int64_t Milliseconds;                                               // from now
        int32_t Id;
        std::string Title, Body;
    };
    std::vector<Reminder> Reminders;
    void ScheduleNotification(Reminder reminder) { Reminders.push_back(std::move(reminder)); }
    void CancelNotification(int32_t id) { std::erase_if(Reminders, [id](auto& one) { return one.Id == id; }); }
    void CancelAllNotifications() { Reminders.clear(); }

    // --- the games service ---
    struct GamesAccount { std::string Id, Name; };
    std::optional<GamesAccount> Account;                                    // who would be signed in
    std::map<std::string, int32_t> Achievements;                            // their steps, by the service's ids
    using SignInAnswer = std::function<void(bool success, std::string id, std::string name)>;
    void IsSignedIn(std::function<void(bool)> answer) { Answer(std::move(answer), isSignedIn); }
    void SignIn(bool isImplicit, SignInAnswer answer);
    void SignOut(bool /*clearAutoLogin*/) { isSignedIn = false; }
    void Unlock(const std::string& id, std::function<void(bool)> answer) { SetSteps(id, 1, std::move(answer)); }
    void SetSteps(const std::string& id, int32_t steps, std::function<void(bool)> answer);
    void Increment(const std::string& id, std::function<void(bool)> answer) { SetSteps(id, Achievements[id] + 1, std::move(answer)); }
    void ShowAchievements() {}
    std::map<std::string, int64_t> Scores;                                  // the best ones, by leaderboard
    void SubmitScore(const std::string& id, int64_t score, std::function<void(bool)> answer);
    void GetScore(const std::string& id, std::function<void(int64_t)> answer) { Answer(std::move(answer), Scores[id]); }
    void ShowLeaderboard(const std::string& /*id*/) {}

    // --- push messages ---
    std::optional<std::string> PushToken;                                   // without one nobody ever answers
    void GetToken(std::function<void(std::string)> answer) {
        if (PushToken) Answer(std::move(answer), *PushToken);
    }

    // --- the help desk: a page of the web, where QOR_HELP_PAGE names one ---
    static bool HasHelpDesk();
    void HSLogin(const std::string&, const std::string&) {}
    void HSShowFAQs() { OpenHelpPage(); }
    void HSShowConversation(const std::string&) { OpenHelpPage(); }
    template<class Value>
    void HSSetMetadata(const std::string&, const Value&) {}
private:
    template<class Call, class... Values>
    void Answer(Call answer, Values... values) {
        if (answer) world.Post([=] { answer(values...); });
    }
    void Refuse(const char* service);                                       // in words for the player
    void OpenHelpPage();
    Platform::World& world;
    bool isSignedIn = false;
};

}
