/*
 * Builds the decks of a room once, while it is being entered. The normal deck starts from the
 * configured cards, gains elements from leader skills and cards from awaken skills, and is then
 * shuffled. The tutorial and override decks keep their configured order.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/room.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/monster_data.h"
#include "engine/config/tutorial_data.h"

#include <algorithm>

namespace Qor::Engine {

static Card MakeCard(const DeckData& data) { return Card(data.Value, data.AltValue, data.Elements, data.Label, data.AltLabel); }

void Room::BuildDecks() {
    // Compares the whole element value: a card of two elements stays unless exactly that pair is
    // listed.
    auto& missing = battle.DungeonData.MissingDeckElements;
    std::vector<Card> cards;
    for (auto& card : battle.Conf.cards)
        if (std::ranges::find(missing, card.Elements) == missing.end()) cards.push_back(card);
    // Comes before the awaken skills, so the cards these add get no elements from the leaders.
    ApplyLeaderSkillToDeck(cards);
    ApplyAwakenSkillsToDeck(cards);
    deck = Deck(std::move(cards));
    deck.Shuffle(random.Next());

    auto& tutorialDungeons = battle.Conf.tutorialGlobals->TutorialDungeonIds;
    bool isFirstTutorialRoom = Index < 2 && !tutorialDungeons.empty() && battle.DungeonData.Id == tutorialDungeons[0];
    tutorialDeck = Deck(battle.Conf.tutorialCards);
    // Elsewhere the deck exists but is used up from the start.
    if (!isFirstTutorialRoom) tutorialDeck.Deplete();

    std::vector<Card> override;
    for (int32_t number : Data.OverrideDeck) override.push_back(MakeCard(battle.Conf.deckdata.At(number)));
    overrideDeck = Deck(std::move(override));
}

// The leader and the friend may add elements to each card. The friend tries only where the leader has failed.
void Room::ApplyLeaderSkillToDeck(std::vector<Card>& cards) {
    auto& leader = battle.GetSkill(battle.Setup.LeaderSkill);
    auto& reinforcement = battle.GetSkill(battle.Setup.ReinforcementSkill);
    if (leader.GemBoost < 1 && reinforcement.GemBoost < 1) return;
    // From 100 on no random number is drawn. With 30 for the leader and 20 for the friend, the
    // friend boosts 20 percent of the remaining 70, or 14 percent of the cards.
    auto boosts = [&](const SkillData& skill) { return skill.GemBoost > 99 || random.Next().WithPercentage(skill.GemBoost); };
    for (auto& card : cards) {
        if (boosts(leader)) card.Elements |= leader.Elements;
        else if (boosts(reinforcement)) card.Elements |= reinforcement.Elements;
    }
}

// These cards aren't checked against the dungeon's missing elements, and a number listed twice
// adds two cards.
void Room::ApplyAwakenSkillsToDeck(std::vector<Card>& cards) const {
    for (auto* hero : battle.HeroObjects())
        for (auto& skill : hero->AwakenSkills)
            for (int32_t number : skill->DeckBoostCards) cards.push_back(MakeCard(battle.Conf.deckdata.At(number)));
}

}
