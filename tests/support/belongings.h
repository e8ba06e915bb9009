/*
 * Turns a player's state into named amounts and finds those that shrank without a matching number
 * on the screen. A Glance is made before a touch: it keeps the amounts, and the numbers in the
 * texts that the onlooker gives. Touch comes next, with the button about to be pressed, and may
 * throw these numbers away. Unnamed then takes the later state, gets the losses from Belongings
 * and leaves out the excused ones.
 */
#pragma once

#include "client/shell/notification.h"
#include "core/format.h"
#include "platform/ui/onlooker.h"
#include "protocol/game.h"

#include <cctype>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

// What a player can spend or lose, by name, for whoever compares it before and after.
struct Belongings : std::map<std::string, int64_t> {
    explicit Belongings(const Qor::Pb::Game::PlayerState& player) {
        auto& own = *this;
        own["experience"] = player.TotalExperience;
        own["gold"] = player.Gold;
        // One sum for both kinds, so gems that move from one to the other are no loss.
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
        bool areLent = false;                                               // by the story, until he has chosen his first
        for (auto* stage : {"Intro", "TutorialDungeon", "InitialHeroSelection"}) areLent |= player.TutorialStage.Get() == stage;
        // Lent heroes count as 0, so their going is no loss: from 0 to 1 after the choice is a
        // gain.
        own["heroes"] = areLent ? 0 : int64_t(player.HeroCollection->Heroes.size());
        own["runes"] = int64_t(player.RunesCompressed.size());
        own["chests"] = int64_t(player.TimerChests.size());
        for (auto& [kind, scrolls] : {std::pair("skill", &player.SkillScrolls), {"royal", &player.RoyalScrolls},
                                      {"divine", &player.DivineScrolls}, {"combo", &player.ComboScrolls}})
            for (size_t i = 0; i < scrolls->size(); i++) own[Qor::Format("{0} scrolls {1}", kind, i)] = scrolls->at(i);
        for (auto& item : player.Items) own[Qor::Format("{0} potions", item->ItemId)] = item->Count;
        for (auto& shards : player.RuneShards) own[Qor::Format("shards {0}", shards->Type)] = shards->Count;
        for (auto& symbols : player.RuneSymbols) own[Qor::Format("symbols {0}", symbols->SymbolStat)] = symbols->Count;
        for (auto& essences : player.RuneEssences) own[Qor::Format("essences {0}", essences->Essence)] = essences->Count;
        for (auto& stones : player.RuneStones) own[Qor::Format("stones {0}", stones->Stone)] = stones->Count;
        // Kinds are added up here, while a repeated id in the loops around it would overwrite the
        // earlier count.
        for (auto& pieces : player.HeroPieces) own["pieces"] += pieces->Count;           // a recipe names how many of all kinds it takes
        for (auto& key : player.PortalKeyStates) own[Qor::Format("portal keys {0}", key->PortalKeyId)] = key->Count;
    }
    struct Loss { std::string What; int64_t Amount; };
    std::vector<Loss> LostIn(const Belongings& later) const {
        std::vector<Loss> lost;
        // 500 gold before and 380 later give a loss of 120. A name missing later counts as 0, so
        // its whole amount is lost; one that is only in the later state is a gain and isn't looked
        // at.
        for (auto& [what, amount] : *this)
            if (auto now = later.find(what), none = later.end(); now == none || now->second < amount)
                lost.push_back({what, amount - (now == none ? 0 : now->second)});
        return lost;
    }
};

// What a player has and reads at one moment. Whatever a touch takes from him must have been named by a number before, "150K" for much;
// only chests are there to be opened, and the price of one ticket is its picture.
struct Glance {
    Belongings Had;
    std::set<int64_t> Numbers;

    Glance(const Qor::Pb::Game::PlayerState& player, const Qor::Platform::Onlooker& eyes) : Had(player) {
        for (auto& [key, text] : eyes.Texts()) Read(text);
    }
    void Touch(const Qor::Platform::Object& button) {                       // who can't decline pays nothing, whatever can be read
        auto dialog = button.InParents<Qor::Client::Notification>();
        if (dialog && !dialog->Data().AllowCancel && button.Parent()->Name == "Buttons") Numbers.clear();
    }
    std::vector<std::string> Unnamed(const Qor::Pb::Game::PlayerState& later) const {
        std::vector<std::string> unnamed;
        // A loss of 150,000 is excused by 150000 or by 150, which is what Read makes of "150K".
        // The division rounds down, so 150 covers 150,999 too.
        for (auto& [what, amount] : Had.LostIn(Belongings(later)))
            if (what != "chests" && !(what == "loot tickets" && amount == 1) && !Numbers.contains(amount) &&
                !(amount >= 100'000 && Numbers.contains(amount / 1000)))
                unnamed.push_back(Qor::Format("{0} {1} are gone, and nothing said so", amount, what));
        return unnamed;
    }
private:
    void Read(const std::string& text) {                                    // "12,500" is one number
        // Positions past the end are no digits, which lets the loop look two ahead. The cast is
        // needed because isdigit must not get a negative char.
        auto isDigit = [&](size_t i) { return i < text.size() && std::isdigit(uint8_t(text[i])); };
        int64_t number = 0;
        for (size_t i = 0; i < text.size(); i++) {
            // The remainder keeps the last eleven digits before one is added, so a long row of
            // digits can't overflow.
            if (isDigit(i)) number = number % 100'000'000'000 * 10 + (text[i] - '0');
            // In "12,500" the 2 goes on because a digit follows the comma, and 12 waits until the
            // last 0 makes it 12500. In "3, 4" the space ends the 3.
            bool goesOn = isDigit(i + 1) || (text[i + 1] == ',' && isDigit(i + 2));
            if (isDigit(i) && !goesOn) Numbers.insert(std::exchange(number, 0));
        }
    }
};
