#pragma once

#include "core/format.h"
#include "protocol/game.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// What a player can spend or lose, by name, for whoever compares it before and after.
struct Belongings : std::map<std::string, int64_t> {
    explicit Belongings(const Qor::Pb::Game::PlayerState& player) {
        auto& own = *this;
        own["gold"] = player.Gold;
        own["gems"] = player.FreeGems + player.PaidGems;
        own["honor"] = player.Honor;
        own["energy"] = player.Energy;
        own["passes"] = player.PvpEnergy;
        own["breath"] = player.GuildBossEnergy;
        own["loot tickets"] = player.LootTickets;
        own["summons"] = player.FreeSummons + player.FreeRareSummons;
        own["grand chest keys"] = player.GrandChestKeyCount;
        own["moondust"] = player.EvolveCurrency;
        own["stardust"] = player.PremiumEvolveCurrency;
        own["guild points"] = player.GuildPoints;
        own["arena points"] = player.PvpPoints;
        own["maze points"] = player.MazePoints;
        for (auto* scrolls : {&player.SkillScrolls, &player.RoyalScrolls, &player.DivineScrolls, &player.ComboScrolls})
            for (auto count : *scrolls) own["scrolls"] += count;
        own["heroes"] = int64_t(player.HeroCollection->Heroes.size());
        own["runes"] = int64_t(player.RunesCompressed.size());
        own["chests"] = int64_t(player.TimerChests.size());
        for (auto& item : player.Items) own["potions"] += item->Count;
        for (auto& shards : player.RuneShards) own["rune shards"] += shards->Count;
        for (auto& symbols : player.RuneSymbols) own["symbols"] += symbols->Count;
        for (auto& essences : player.RuneEssences) own["essences"] += essences->Count;
        for (auto& stones : player.RuneStones) own["rune stones"] += stones->Count;
        for (auto& pieces : player.HeroPieces) own["pieces of heroes"] += pieces->Count;
        for (auto& key : player.PortalKeyStates) own["portal keys"] += key->Count;
    }
    struct Loss { std::string What; int64_t Amount; };
    std::vector<Loss> LostIn(const Belongings& later) const {
        std::vector<Loss> lost;
        for (auto& [what, amount] : *this)
            if (auto now = later.find(what); now == later.end() || now->second < amount) lost.push_back({what, amount - (now == later.end() ? 0 : now->second)});
        return lost;
    }
};
