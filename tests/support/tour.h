#pragma once

#include "art/pictures.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/menu/navigation.h"
#include "client/shell/action_blocker.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/ui_screen.h"
#include "platform/draw/renderer.h"
#include "platform/ui/graphic.h"
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include <set>

// The ways to all screens, by taps from the main menu. What begins with "?" is touched only when it is there, and "=A" waits until A can
// be. "@h8" opens a hero, "+2 List" chooses the first two heroes of a list who are free. "*" fights until the battle is over, "*10" for
// so many moves. Somebody new goes on from where he is, and never back.
struct TourStop {
    std::string Player, Name;                                                       // screen type, and the tab where there are several
    std::vector<std::string> Taps;
};
const std::vector<std::vector<TourStop>>& WholeTour();                             // in parts that can be visited side by side

struct Tour : PlayedBattle {
    const std::string Player;
    explicit Tour(const std::string& player, const PlayerChange& change = {}) : PlayedBattle(player, change), Player(player) {}
    void TestBody() override {}
    void Begin() {
        if (IsNew()) Stage.RunUntil([&] { return Hub->IsRunning; }, 20);
        else PlayedBattle::Begin();
        Settle();
    }

    // What went wrong at this stop; empty when it was reached and the way back worked. A folder gets its picture.
    std::string Visit(const TourStop& stop, const std::string& folder) {
        try {
            Go(stop.Taps);
        } catch (const std::exception& error) {
            GoBack();
            return stop.Name + ": " + error.what();
        }
        if (!folder.empty()) {
            Stage.Run(0.5);                                                 // what came last has appeared
            Stage.SavePicture(folder + "/" + stop.Name + ".png");
        }
        auto lines = Stage.Log.Take();
        for (auto& image : Stage.World.Root.AllInChildren<Qor::Platform::Image>())
            if (!image->Sprite.empty() && !Qor::Art::IsDrawn(image->Sprite)) lines.push_back("there is no drawing of " + image->Sprite);
        for (auto& text : Stage.World.Root.AllInChildren<Qor::Platform::Text>())
            if (text->GetText().find('{') != std::string::npos) lines.push_back("nobody has filled in " + text->GetText());
        if (auto stale = Stale(); !stale.empty()) lines.push_back(stale);
        if (!IsNew() && !GoBack()) return stop.Name + ": no way back from " + Place();
        return lines.empty() ? "" : stop.Name + ": " + lines.front();
    }
    void Go(const std::vector<std::string>& taps) {
        for (std::string tap : taps) {
            if (IsOnHeroes(tap) || IsWait(tap)) {
                Settle();
                continue;
            }
            bool isOptional = tap.starts_with("?");
            if (isOptional) tap.erase(0, 1);
            if (isOptional && !eyes.CanTap(tap)) continue;
            if (tap.starts_with("*")) Fight(tap.size() > 1 ? std::stoi(tap.substr(1)) : 500);
            else {
                if (!isOptional) Stage.RunUntil([&] { return eyes.CanTap(tap); }, 5);
                Stage.Tap(tap);
            }
            Settle();
        }
    }
    bool GoBack() {                                                         // to the main menu
        for (int presses = 0; presses < 30 && !IsHome(); presses++) {
            if (Hub->BattleClient) LeaveBattle();
            else if (auto* way = WayOn()) Stage.Tap(way);
            else Stage.PressBack();
            Stage.Run(0.8);
        }
        return IsHome();
    }
    // What stands there only once player, heroes and badges are refreshed, and what no longer does; empty when nothing was stale.
    std::string Stale() {
        if (!Hub->MetaClient || Hub->BattleClient) return "";
        Hub->RefreshTimers(true);                                           // they may be a second old
        Stage.Frame(0);                                                     // what is due just now comes before
        auto before = Sight();
        Hub->RefreshPlayerStats();
        Meta().HeroesChanged();
        Stage.Frame(0);                                                     // no time goes by
        auto after = Sight();
        std::string stale;
        for (auto& thing : before)
            if (!after.contains(thing)) stale += " -" + thing;
        for (auto& thing : after)
            if (!before.contains(thing)) stale += " +" + thing;
        return stale.empty() ? "" : "only a refresh puts this right:" + stale;
    }
protected:
    const Qor::Platform::Onlooker eyes{Stage.World};

    bool IsOnHeroes(const std::string& step) {                              // then it is done
        if (step[0] == '@') Meta().HeroCollection->HandleHeroClick(Qor::Engine::HeroId(step.substr(1)), false);
        else if (step[0] == '+') Choose(step.substr(3), step[1] - '0');
        else return false;
        return true;
    }
private:
    void Choose(const std::string& list, int count) {
        for (auto& card : Stage.At(list + "/Content").Children()) {
            auto reason = card->Search("InactiveOverlay");
            if (count == 0 || !reason || reason->Active()) continue;
            Stage.Tap(*card);
            Stage.Run(0.1);
            count--;
        }
        if (count > 0) throw std::runtime_error("Too few are free in " + list);
    }
    bool IsWait(const std::string& step) {
        if (step[0] != '=') return false;
        if (!Stage.RunUntil([&] { return eyes.CanTap(step.substr(1)); }, 25)) throw std::runtime_error(step.substr(1) + " never came.");
        return true;
    }
    bool IsNew() const { return Player == "new"; }
    std::set<std::string> Sight() const {
        auto& screens = *Hub->ScreenHandler;
        auto& page = screens.Screen(screens.CurrentScreen()).Owner();
        bool isCovered = screens.CurrentWindowScreen() != Qor::Engine::ScreenType::None;        // it follows when the window closes
        std::set<std::string> seen;
        auto see = [&](auto& part, const std::string& what) {
            auto path = part.Owner().Path();
            bool isPassing = path.starts_with("/Interface/Notifications/Note");         // it comes and goes by itself
            if (part.ActiveAndEnabled() && !isPassing && !(isCovered && part.Owner().IsBelow(page))) seen.insert(path + " '" + what + "'");
        };
        for (auto& text : Stage.World.Root.AllInChildren<Qor::Platform::Text>()) see(*text, text->GetText());
        for (auto& image : Stage.World.Root.AllInChildren<Qor::Platform::Image>()) see(*image, image->Sprite);
        for (auto& button : Stage.World.Root.AllInChildren<Qor::Platform::Selectable>())
            if (button->IsInteractable()) see(*button, "answers");
        return seen;
    }
    void Fight(int moves) {
        Stage.RunUntil([&] { return CanMove(); }, 30);
        for (; moves > 0 && !IsOver(); moves--) {
            if (CanMove()) TapMove();
            if (!Stage.RunUntil([&] { return CanMove() || IsOver(); }, 30)) throw std::runtime_error(State());
        }
        Settle();
    }
    void Settle() {
        Stage.Run(1.2);
        Stage.RunUntil([&] { return !Hub->ScreenHandler->ScreenChangeInProgress() && !Hub->ActionBlocker->IsOn(); }, 10);
        for (int slides = 0; slides < 5 && CanTap("Tutorials/OKButton"); slides++) {
            Stage.Tap("Tutorials/OKButton");
            Stage.Run(0.5);
        }
        Hub->ThrowFailure();
    }
    std::string Place() const { return Qor::Format("{0}, {1}", Hub->ScreenHandler->CurrentScreen(), Hub->ScreenHandler->CurrentWindowScreen()); }
    bool IsHome() const {
        auto& screens = *Hub->ScreenHandler;
        return screens.CurrentScreen() == Qor::Engine::ScreenType::MainMenuNavigation && screens.CurrentWindowScreen() == Qor::Engine::ScreenType::None &&
               Meta().Navigation->CurrentTab() == Qor::Client::MainMenuPage::Main && Hub->NotificationHandler->ActiveCount() == 0;
    }
    Qor::Client::MetaClient& Meta() const { return *Hub->MetaClient; }
    const char* WayOn() const {                                             // where the back key does not lead on
        for (auto* name : {"Notifications/OkButton", "Summary/ClaimButton", "ChestOpening/Background", "HeroSummon/BackButton", "SummonCard",
                           "DungeonReward/HomeButton"})
            if (eyes.CanTap(name)) return name;
        return nullptr;
    }
    void LeaveBattle() {
        for (auto* tap : {"MenuButton/Button", "Settings/HomeButton", "Settings/ForfeitButton", "Notifications/YesButton"}) {
            if (eyes.CanTap(tap)) Stage.Tap(tap);
            Settle();
        }
    }
};
