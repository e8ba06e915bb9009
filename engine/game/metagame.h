#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/localization.h"
#include "engine/foundation/noise.h"
#include "engine/fwd.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Qor::Engine {

// Requests whose screen goes on only when the server has answered. Each place holds one; a second request of its kind
// replaces the first one's callback. Whoever handles the answer takes the callback out before calling it.
struct PendingServerContainer {
    std::function<void(bool success, RuneId rune)> RuneCraftingAction;
    int32_t RuneConvertBonusPending = 0;                                    // open requests; the last answer calls the callback
    std::function<void(RuneModificationResult)> RuneConvertBonusAction, RuneResetAction;
    std::function<void()> SimulationAction;
    std::shared_ptr<NormalDungeonFinishedEvent> SimulationEvent;
    std::function<void()> CraftSuperiorHeroAction, CraftHeroAction;
    std::function<void(HeroDataId hero)> CraftRandomHeroAction;
    std::function<void(bool success)> DynamicEventBuyItemAction, MazeBuyItemAction, VoucherClaimAction, AwakenHeroAction;
    std::function<void(bool success)> ClaimQuestAction, ClaimBoostAction;
    std::shared_ptr<ResultEvent> ClaimQuestResultEvent, ClaimBoostResultEvent;
};

class EnergyEngine;
ENUM(TinkererSpeechType, int32_t, Open, Craft)

// The rules outside battles: one engine for each theme, in the order in which they are made, and what they share.
class Metagame : public ILocalization {
public:
    using Texts = std::unordered_map<std::string, std::string>;             // by key in lower case
    Metagame(QorGame& game, Texts texts, std::shared_ptr<Pb::Game::GuildState> guild, const QorNoise& noise);
    ~Metagame() override;

    QorGame& Game;
    QorConfig& Conf;
    Engine::Player& Player;
    EventQueue& Events;
    RandomState Random;                                                     // another one at every login: for what no server repeats
    PendingServerContainer PendingServer;

    std::unique_ptr<Engine::HeroEngine> HeroEngine;
    std::unique_ptr<Engine::PartyEngine> PartyEngine;
    std::unique_ptr<Engine::RuneEngine> RuneEngine;
    std::unique_ptr<Engine::AwakenEngine> AwakenEngine;
    std::unique_ptr<Engine::CraftEngine> CraftEngine;
    std::unique_ptr<Engine::RewardEngine> RewardEngine;
    std::unique_ptr<Engine::VoucherEngine> VoucherEngine;
    std::unique_ptr<Engine::AccountEngine> AccountEngine;
    std::unique_ptr<Engine::DailyRewardEngine> DailyRewardEngine;
    std::unique_ptr<Engine::VideoAdEngine> VideoAdEngine;
    std::unique_ptr<Engine::FriendEngine> FriendEngine;
    std::unique_ptr<Engine::GuildEngine> GuildEngine;
    std::unique_ptr<Engine::GuildFuseEngine> GuildFuseEngine;
    std::unique_ptr<Engine::GuildShopEngine> GuildShopEngine;
    std::unique_ptr<Engine::GuildBossEngine> GuildBossEngine;
    std::unique_ptr<Engine::PvPEngine> PvPEngine;
    std::unique_ptr<Engine::PvPShopEngine> PvPShopEngine;
    std::unique_ptr<Engine::EnergyEngine> EnergyEngine;

    std::unique_ptr<Engine::FusionEngine> FusionEngine;
    std::unique_ptr<Engine::EvolutionEngine> EvolutionEngine;
    std::unique_ptr<Engine::ShopEngine> ShopEngine;
    std::unique_ptr<Engine::SummonEngine> SummonEngine;
    std::unique_ptr<Engine::InventoryEngine> InventoryEngine;
    std::unique_ptr<Engine::DungeonEngine> DungeonEngine;
    std::unique_ptr<Engine::AchievementEngine> AchievementEngine;
    std::unique_ptr<Engine::DailyQuestEngine> DailyQuestEngine;
    std::unique_ptr<Engine::EventEngine> EventEngine;
    std::unique_ptr<Engine::OfferEngine> OfferEngine;
    std::unique_ptr<Engine::LiveopsEventEngine> LiveopsEventEngine;
    std::unique_ptr<Engine::ConfigEventEngine> ConfigEventEngine;
    std::unique_ptr<Engine::MazeEngine> MazeEngine;
    std::unique_ptr<Engine::MazeShopEngine> MazeShopEngine;
    std::unique_ptr<Engine::SimulationEngine> SimulationEngine;
    std::unique_ptr<Engine::DynamicEventEngine> DynamicEventEngine;
    std::unique_ptr<Engine::HeroSearchEngine> HeroSearchEngine;

    // One run of it: takes the next action and hands out its handler's routine, or publishes what was posted.
    Routine MetagameRoutine();

    QorNoise NewPlayerNoise() const;                                        // the root of every draw that the server repeats
    int32_t GetPlayerMaxLevel() const;
    const std::vector<HeroDataId>& CodexHeroes();

    // --- features, texts, countries (metagame_texts.cpp) ---
    static Texts CreateLocalization(const Pb::Config::L10N& rows);          // texts may hold others: "${key}"
    bool IsFeatureEnabled(std::string_view feature) const;
    std::string GetLocalization(std::string_view key) const override;
    const std::vector<std::string>& GetCountryCodes();                      // with five regions; in the order of their names
    std::string GetRandomTinkererSpeech(TinkererSpeechType type);
    std::string GetRandomMazeShopSpeech();
private:
    Texts texts;
    std::vector<HeroDataId> codexHeroes;
    std::vector<std::string> countryCodes;
};

}
