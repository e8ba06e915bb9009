#include "client/battle/game_card.h"

namespace Qor::Client {

void GameCard::OnSpawned() {
    Card = {};
    HandIndex = 0;
}

}
