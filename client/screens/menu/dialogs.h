#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/localization.h"

namespace Qor::Client {

struct RewardItem;

// Dialogs with cards and rewards.
class Dialogs : public ClientBase {
public:
    explicit Dialogs(MetaClient& client);

    Platform::Ref<Notification> ShowInfo(const Engine::InfoEvent& event);   // of a refusal, with product card or dismantling gains
    Platform::Ref<Notification> ShowInfo(const Engine::BattleInfoEvent& event);
    void AnnounceGuildBoss();                                               // when the menu is free; the answer leads there
    void AskToGiveAway(const std::vector<Engine::HeroId>& heroes, Action giveAway, const std::vector<Engine::RuneId>& runes = {},
                       const char* question = "Sacrifice.Dear");            // at once, unless somebody of worth is among them
    void AskToUseUp(const Engine::RuneId& rune, Action useUp, const char* question = "Rune.Sacrifice");
    void TellPartyCost(const Engine::HeroId& refused);                      // what it would be with him
    void SendRewardNotification(const Engine::RewardData& reward);
    void SendRewardNotification(const std::vector<RewardItem>& items, const std::string& titleKey = "");
    void SendRemains(const Engine::RewardData& reward, float delay);        // of something that broke: no reason for a feast
    void TriggerLevelUp(const Engine::Player& player, int32_t levels);      // then perhaps the question for a rating
private:
    void AskToTakeApart(const std::vector<Engine::RuneId>& runes, Action takeApart);
    void OfferProduct(Notification& dialog, const std::shared_ptr<const Engine::IInAppProduct>& product, const std::vector<Action>& calls);
    Platform::Ref<Notification> ShowRewards(const std::vector<RewardItem>& items, Engine::NamedTexts texts = {});
    Routine ShowGuildBoss();
    void AskForRating();
};

}
