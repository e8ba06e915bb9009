#pragma once

#include "client/shell/holds.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/localization.h"
#include "platform/scene/object.h"
#include "platform/scene/signal.h"

#include <vector>

namespace Qor::Client {

// What a configured dialog shows this time. Whoever gives it calls asks a question: it gets a way to decline if it was configured
// without one, which the back key takes, too.
struct Showing {
    std::vector<Value> Variables;                                           // of the description
    std::vector<std::function<void()>> Calls;                               // of the confirming and of the declining button
    bool AllowCancel = true;                                                // false for a notice, whose call costs nothing
    bool DeclineLoses = false;                                              // then only the declining button declines
    Engine::NamedTexts Texts;                                               // by the part that shows them
    Engine::HeroId HeroId;
    std::vector<Engine::HeroId> HeroIds;
    bool ForceNew = false;                                                  // beside an open one with the same id
};

// The dialogs: each is shown at once, above those that are there, or waits for its screen and page.
class NotificationHandler : public Platform::Living {
public:
    explicit NotificationHandler(ClientHandler& hub);
    ~NotificationHandler() override;

    Platform::Ref<Notification> Send(const Engine::NotificationDataId& id, Showing showing = {});
    Platform::Ref<Notification> Send(Engine::NotificationData data, bool forceNew = false);     // not configured
    Hold Pause() { return pauses.Take(); }                                  // those of the main menu's pages wait
    bool IsPaused() const { return pauses.Any(); }
    size_t ActiveCount() const;                                             // on the display
    bool IsAsking() const;                                                  // one of them waits for the player
    bool IsTelling() const;                                                 // one goes by itself; another would cover it
    Platform::Ref<Notification> TryGetNotification(const Engine::NotificationDataId& id) const;     // shown or waiting, not closing
    void ShowPending();                                                     // those that may show now
    Platform::Signal<> HeroesAsked;                                         // a button leads to the heroes page
private:
    bool MayShow(const Engine::NotificationData& data) const;

    ClientHandler& hub;
    Holds pauses;
    std::vector<Platform::Ref<Notification>> notifications;                 // all that have not begun to close
    int32_t sent = 0;
};

}
