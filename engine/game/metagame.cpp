/*
 * Builds the rules outside battles and offers a few values that they share. The constructor makes
 * the engines in two groups, with the guild's state handed over in between, and sets up empty
 * parties once all engines exist. It also makes itself the current source of texts, which the
 * destructor takes back. The remaining methods derive their results from the player's id or the
 * configuration.
 */
#include "engine/game/metagame.h"

#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/language.h"
#include "engine/game/game.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/arena/pvp_shop_engine.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/chests/reward_engine.h"
#include "engine/rules/chests/voucher_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/events/liveops_event_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/guild/guild_shop_engine.h"
#include "engine/rules/heroes/awaken_engine.h"
#include "engine/rules/heroes/craft_engine.h"
#include "engine/rules/heroes/evolution_engine.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/hero_search_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/heroes/summon_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/energy_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "engine/rules/map/maze_shop_engine.h"
#include "engine/rules/map/simulation_engine.h"
#include "engine/rules/options/account_engine.h"
#include "engine/rules/options/video_ad_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "engine/rules/shop/shop_engine.h"

namespace Qor::Engine {

// The comma fold runs from left to right, so the order of the arguments is the order of
// construction. An engine's constructor finds the earlier engines in the metagame, while the later
// ones are still null.
template<class... Engines>
static void Make(Metagame& metagame, std::unique_ptr<Engines>&... engines) {
    ((engines = std::make_unique<Engines>(metagame)), ...);
}

Metagame::Metagame(QorGame& game, Texts texts, std::shared_ptr<Pb::Game::GuildState> guild, const QorNoise& noise)
    : Game(game), Conf(game.Configs()), Player(game.Player()), Events(game.Events()), Random(noise, 5),     // the first five are nobody's
      texts(std::move(texts)) {
    // Set before the engines are made, so that this object is already the current one while their
    // constructors run.
    CurrentLocalization = this;
    CountIn(GetActiveLocale(game.Callbacks.Language()));
    Make(*this, HeroEngine, PartyEngine, RuneEngine, AwakenEngine, CraftEngine, RewardEngine, VoucherEngine, AccountEngine,
         DailyRewardEngine, VideoAdEngine, FriendEngine, GuildEngine, GuildFuseEngine, GuildShopEngine, GuildBossEngine, PvPEngine,
         PvPShopEngine, EnergyEngine);
    // The guild engine must exist for this, and the engines of the second group can already rely
    // on the guild's state in their constructors.
    GuildEngine->SetGuildState(std::move(guild));
    Make(*this, FusionEngine, EvolutionEngine, ShopEngine, SummonEngine, InventoryEngine, DungeonEngine, AchievementEngine,
         DailyQuestEngine, EventEngine, OfferEngine, LiveopsEventEngine, ConfigEventEngine, MazeEngine, MazeShopEngine, SimulationEngine,
         DynamicEventEngine, HeroSearchEngine);
    PartyEngine->SetEmptyParty();
    MazeEngine->SetEmptyParty();
    // Comes after the empty party has been set, so the skills are refreshed with that party in
    // place.
    PartyEngine->RefreshLeaderSkills();
    GuildEngine->ResetGuildIconPreviews();
}

Metagame::~Metagame() {
    // At a new login the next metagame is constructed before the old one is destroyed. The pointer
    // then belongs to the new one and must not be cleared.
    if (CurrentLocalization == this) CurrentLocalization = nullptr;
}

// Depends on the player's id alone, so it is the same at every login, unlike Random.
QorNoise Metagame::NewPlayerNoise() const { return QorNoise(Player.Id().StringValue()); }

// Looks through all rows, so their order does not matter; an empty table gives 0.
int32_t Metagame::GetPlayerMaxLevel() const {
    int32_t highest = 0;
    for (auto& [level, row] : Conf.playerLevelProgression) highest = std::max(highest, level);
    return highest;
}

const std::vector<HeroDataId>& Metagame::CodexHeroes() {
    // Built at the first call and kept, so later changes to the configuration would not show.
    // While no hero qualifies, the list stays empty and is built again at each call.
    if (codexHeroes.empty()) {
        for (auto& [id, hero] : Conf.heroes)
            if (hero.Index > 0) codexHeroes.push_back(id);
        // Indices 3, 0 and 1 give the heroes with 1 and 3, as those without a positive index were
        // left out. Heroes with equal indices keep the order in which the loop met them.
        std::ranges::stable_sort(codexHeroes, {}, [&](const HeroDataId& id) { return Conf.heroes.At(id).Index; });
    }
    return codexHeroes;
}

}
