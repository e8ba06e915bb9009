#pragma once

#include "client/shell/holds.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/localization.h"
#include "platform/scene/object.h"
#include "platform/scene/signal.h"

#include <vector>

namespace Qor::Client {

// What a configured dialog shows this time. Whoever gives it calls asks a question: it gets a way to decline if it was configured
// without one, which the back key and a touch beside it take, too.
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

// The dialogs. Each waits for its screen and page, and then until the player has answered what is there: only what he has just
// touched in an open dialog brings another one over it.
class NotificationHandler : public Platform::Living {
public:
    explicit NotificationHandler(ClientHandler& hub);
    ~NotificationHandler() override;

    Platform::Ref<Notification> Send(const Engine::NotificationDataId& id, Showing showing = {});
    Platform::Ref<Notification> Send(Engine::NotificationData data, bool forceNew = false);     // not configured: over all that is there
    Hold Pause() { return pauses.Take(); }                                  // those of the main menu's pages wait
    bool IsPaused() const { return pauses.Any(); }
    size_t ActiveCount() const;                                             // on the display, or next in turn
    bool IsAsking() const;                                                  // one of them waits for the player
    bool IsBusy() const;                                                    // so does one of them, or a slide that covers the screen
    Platform::Ref<Notification> TryGetNotification(const Engine::NotificationDataId& id) const;     // shown or waiting, not closing
    void ShowPending();                                                     // those that may show now
    Platform::Signal<> HeroesAsked;                                         // a button leads to the heroes page
private:
    Platform::Ref<Notification> Send(Engine::NotificationData data, bool forceNew, bool isUrgent);
    bool MayShow(const Engine::NotificationData& data) const;
    void ShowInTurn(Notification& dialog);
    void Show(Notification& dialog);
    void GoOn();

    ClientHandler& hub;
    Holds pauses;
    std::vector<Platform::Ref<Notification>> next;                          // they only wait for the one that is there
    bool isTouched = false;                                                 // since the latest came
    std::vector<Platform::Ref<Notification>> notifications;                 // all that have not begun to close
    int32_t sent = 0;
};

}
