#pragma once

#include "client/fwd.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "platform/scene/ref.h"

#include <string>
#include <string_view>

namespace Qor::Client {

// A controller: it shows the rules' state on its screen, and tells the rules what the player does there.
class ClientBase : public Platform::Living {
public:
    virtual void RefreshTimers() {}                                         // when its screen appears, then once a second
    virtual void RefreshPlayer() {}                                         // the player has changed
    bool IsSeen() const;                                                    // its screen is there, a window in front
protected:
    explicit ClientBase(MetaClient& client, Engine::ScreenType screen = Engine::ScreenType::None);

    template<class Parts>
    std::unique_ptr<Parts> Bound(std::string_view overlay = "") const {     // its view
        auto view = std::make_unique<Parts>();
        view->Bind(Place(overlay));
        return view;
    }
    // An answer from outside the rules, which may come when the login has ended.
    template<class Call>
    auto WhileHere(Call call) {
        return [self = Platform::Ref<ClientBase>(*this), call = std::move(call)](auto&&... values) {
            if (self) call(std::forward<decltype(values)>(values)...);
        };
    }
    void Start(std::string name, Routine routine);                          // ends with the login
    std::string Localized(std::string_view key) const;
    void OnBack(Platform::Button& button, int32_t priority, std::function<void()> call);        // a tap or the back key

    MetaClient& meta;
    ClientHandler& hub;
    Platform::World& world;
    ScreenHandler& screens;
    Engine::QorGame& game;
    Engine::Metagame& metagame;
    Engine::Player& player;
    const Engine::QorConfig& conf;
    UIScreen* const screen;                                                 // null for a controller without one
private:
    Platform::Object& Place(std::string_view overlay) const;
};

}
