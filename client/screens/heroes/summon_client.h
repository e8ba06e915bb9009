#pragma once

#include "client/screens/heroes/hero_sale.h"
#include "client/shell/holds.h"
#include "platform/scene/routines.h"

#include <list>
#include <vector>

namespace Qor::Client {

// Summoned heroes as cards, face down: the player turns them over, looks at each, and may sell some at once.
class SummonClient : public ClientBase {
public:
    explicit SummonClient(MetaClient& client);
    ~SummonClient() override;
    static void RegisterTypes(Platform::Types& types);

    bool ongoingSummon = false;                                             // a summon is being shown
    Hold PendingSummon;                                                     // touches wait from the request until its answer
    void RefreshSummonInfo(Engine::SummonType type) { summonType = type; }  // what the next result belongs to
    void ShowSummon(std::vector<Engine::HeroId> heroes);                    // the answer has come
    void ShowCard(const Engine::HeroId& hero);                              // only one, and the player may leave at any time
private:
    struct Parts;
    struct Card;
    void Open();
    void LayOut(const std::vector<Engine::HeroId>& heroes);
    Routine ShowCards();
    void Appear(Card& card);
    bool IsDone() const;                                                    // all have been turned over
    void ShowSale();

    // --- turning ---
    void Touch(Card& card);
    void EndEntrance();                                                     // the first card is touched
    void TurnOver(Card& card);
    Routine Reveal(Card& card);
    void ShowCharacter(const Engine::Hero& hero);
    void PlayTurn() const;
    Routine WriteRarity();
    bool SkipReveal();                                                      // false: nobody hurries past a legend
    void FinishReveal();

    void Exit();
    const std::unique_ptr<Parts> parts;
    HeroSale sale;
    std::list<Card> cards;                                                  // in the order in which they lie there
    Platform::Running presentation, reveal, rarityText;
    Engine::SummonType summonType = Engine::SummonType::Soft;
    Engine::Rarity rarity = Engine::Rarity::None;                           // of the card turned last
    Card* turning = nullptr;                                                // while its hero is revealed
    bool canTouch = false, isCharacterSeen = false;
};

}
