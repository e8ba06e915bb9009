#pragma once

#include "client/screens/client_base.h"

#include <string>

namespace Qor::Client {

struct RewardItem;

// Live events: the list, then the quests or the goods of one, and the offers that go with them.
class DynamicEventClient : public ClientBase {
public:
    explicit DynamicEventClient(MetaClient& client);
    ~DynamicEventClient() override;

    void OpenDynamicEventsScreen();
    void OpenQuestPanel(const std::string& eventId);                        // panels of the open screen
    void OpenOffersPanel();
    void Restart();                                                         // the server has sent other events
    void RefreshQuestPanel();                                               // or the list, when the open event has gone
    void RefreshTimers() override;
    bool IsNew(const std::string& eventId) const;                           // running, and the player has never seen it
private:
    struct Row;
    struct Quest;
    struct Item;
    struct Parts;
    void RefreshEvents();
    void Show(const std::string& id, Row& row);
    void ShowTime(const std::string& id, Row& row);
    void ShowOffer();
    void CloseQuestPanel();
    void ShowQuests(const Engine::DynamicEventData& event);
    void ShowQuest(const Engine::DynamicEventData& event, const std::string& id, Quest& row);
    void ShowShop(const Engine::DynamicEventData& event);
    void ShowItem(const Engine::DynamicEventData& event, const Engine::DynamicEventShopItemData& item, Item& row);
    void ExplainItem(const RewardItem& item, Platform::Object& card);
    void AskToBuy(const Engine::DynamicEventData& event, const Engine::DynamicEventShopItemData& item, Platform::Ref<Platform::Object> card);
    void Buy(const std::string& event, const std::string& item, Platform::Ref<Platform::Object> card);
    void Explain(Platform::Button& button, const char* usual, const std::string& own);      // what the event itself says goes first

    const std::unique_ptr<Parts> parts;
    std::string selected;                                                   // whose quests or goods are open
};

}
