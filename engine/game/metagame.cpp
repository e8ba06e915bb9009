#include "engine/game/metagame.h"

#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/game/game.h"
#include "engine/player/player.h"
#include "engine/rules/account_engine.h"
#include "engine/rules/achievement_engine.h"
#include "engine/rules/awaken_engine.h"
#include "engine/rules/config_event_engine.h"
#include "engine/rules/craft_engine.h"
#include "engine/rules/daily_quest_engine.h"
#include "engine/rules/daily_reward_engine.h"
#include "engine/rules/dungeon_engine.h"
#include "engine/rules/dynamic_event_engine.h"
#include "engine/rules/energy_engine.h"
#include "engine/rules/event_engine.h"
#include "engine/rules/evolution_engine.h"
#include "engine/rules/friend_engine.h"
#include "engine/rules/fusion_engine.h"
#include "engine/rules/guild_boss_engine.h"
#include "engine/rules/guild_engine.h"
#include "engine/rules/guild_fuse_engine.h"
#include "engine/rules/guild_shop_engine.h"
#include "engine/rules/hero_engine.h"
#include "engine/rules/hero_search_engine.h"
#include "engine/rules/inventory_engine.h"
#include "engine/rules/liveops_event_engine.h"
#include "engine/rules/maze_engine.h"
#include "engine/rules/maze_shop_engine.h"
#include "engine/rules/offer_engine.h"
#include "engine/rules/party_engine.h"
#include "engine/rules/pvp_engine.h"
#include "engine/rules/pvp_shop_engine.h"
#include "engine/rules/reward_engine.h"
#include "engine/rules/rune_engine.h"
#include "engine/rules/shop_engine.h"
#include "engine/rules/simulation_engine.h"
#include "engine/rules/summon_engine.h"
#include "engine/rules/video_ad_engine.h"
#include "engine/rules/voucher_engine.h"

namespace Qor::Engine {

template<class... Engines>
static void Make(Metagame& metagame, std::unique_ptr<Engines>&... engines) {
    ((engines = std::make_unique<Engines>(metagame)), ...);
}

Metagame::Metagame(QorGame& game, Texts texts, std::shared_ptr<Pb::Game::GuildState> guild, const QorNoise& noise)
    : Game(game), Conf(game.Configs()), Player(game.Player()), Events(game.Events()), Random(noise), texts(std::move(texts)) {
    CurrentLocalization = this;
    Make(*this, HeroEngine, PartyEngine, RuneEngine, AwakenEngine, CraftEngine, RewardEngine, VoucherEngine, AccountEngine,
         DailyRewardEngine, VideoAdEngine, FriendEngine, GuildEngine, GuildFuseEngine, GuildShopEngine, GuildBossEngine, PvPEngine,
         PvPShopEngine, EnergyEngine);
    GuildEngine->SetGuildState(std::move(guild));
    // In this order those that need noise take the next child of the stream.
    Make(*this, FusionEngine, EvolutionEngine, ShopEngine, SummonEngine, InventoryEngine, DungeonEngine, AchievementEngine,
         DailyQuestEngine, EventEngine, OfferEngine, LiveopsEventEngine, ConfigEventEngine, MazeEngine, MazeShopEngine, SimulationEngine,
         DynamicEventEngine, HeroSearchEngine);
    PartyEngine->SetEmptyParty();
    MazeEngine->SetEmptyParty();
    PartyEngine->RefreshLeaderSkills();
    GuildEngine->ResetGuildIconPreviews();
}

Metagame::~Metagame() {
    if (CurrentLocalization == this) CurrentLocalization = nullptr;
}

QorNoise Metagame::NewPlayerNoise() const { return QorNoise(Player.Id().StringValue()); }

int32_t Metagame::GetPlayerMaxLevel() const {
    int32_t highest = 0;
    for (auto& [level, row] : Conf.playerLevelProgression) highest = std::max(highest, level);
    return highest;
}

const std::vector<HeroDataId>& Metagame::CodexHeroes() {
    if (codexHeroes.empty()) {
        for (auto& [id, hero] : Conf.heroes)
            if (hero.Index > 0) codexHeroes.push_back(id);
        std::ranges::stable_sort(codexHeroes, {}, [&](const HeroDataId& id) { return Conf.heroes.At(id).Index; });
    }
    return codexHeroes;
}

}
