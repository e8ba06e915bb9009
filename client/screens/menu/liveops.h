#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"

#include <string>

namespace Qor::Client {

// News of the realm, a page for each: an announcement, or offers. What is new opens by itself, once a day.
class Liveops : public ClientBase {
public:
    explicit Liveops(MetaClient& client);
    ~Liveops() override;
    static void RegisterTypes(Platform::Types& types);

    bool OpenLiveopsScreen(const std::string& eventId);                     // empty: the first active one
    void TryShowUnseenLiveopsEvents();                                      // leaves what is unseen to the MenuQueue
    void Restart();                                                         // the server has sent others, which may open again today
    void RefreshLiveopsScreens();                                           // the open event and all tabs
    void RefreshTimers() override;
    std::string ShownEvent() const;                                         // empty while none is open
    int64_t LastSeen(const std::string& event) const;                       // in milliseconds; 0: never
private:
    struct Parts;
    struct EventPage;
    struct OfferPage;
    void Close();
    void Build();
    void AddPage(const Engine::LiveopsEventData& event);
    std::vector<std::shared_ptr<const Engine::ProductData>> OffersOf(const Engine::LiveopsEventData& event) const;
    void ShowOffers(const Engine::LiveopsEventData& event, Platform::Object& list);
    std::string Today() const;
    std::string FindUnseen() const;                                         // the most important one; empty: none
    bool IsSeen(const Engine::LiveopsEventData& event) const;
    void MarkSeen(const std::string& event);
    Routine ShowUnseen();

    const std::unique_ptr<Parts> parts;
    int32_t shownCount = -1;                                                // how many there were when they last opened by themselves
};

}
