#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The tab of the maze's window that sells heroes and their pieces for maze points.
class MazeShop : public ClientBase {
public:
    explicit MazeShop(MetaClient& client);
    ~MazeShop() override;

    void Refresh();
    void Speak();                                                           // another line of the seller
    void RefreshTimers() override;
private:
    struct Parts;
    struct Item;
    bool CanBeShown(const Engine::MazeShopData& offer) const;
    void Show(const Engine::MazeShopData& offer, int32_t index, Item& item);
    void ShowHero(const Engine::HeroDataId& hero, Item& item);
    void ShowPieces(const Engine::HeroPieceRewardData& pieces, Item& item);
    void AskForNewGoods();
    void Buy(int32_t index);
    const std::unique_ptr<Parts> parts;
};

}
