#pragma once

#include "client/screens/client_base.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/ids.h"

#include <optional>

namespace Qor::Client {

// A tab that sells for points: the guild's and the arena's shop. A tap buys at once.
class PointShop : public ClientBase {
public:
    ~PointShop() override;
    void RefreshPlayer() override;
protected:
    enum class Kind { Hero, Pieces, Summon, Rune, Item };
    struct Good {
        Engine::HeroDataId Hero;                                            // a hero, or whose pieces these are
        std::optional<Engine::HeroPieceRewardData> Pieces;
        std::string Icon, Name, Description;
        Engine::RewardData Reward;                                          // flies in when it has been bought
        int32_t Stars = 0;                                                  // below 1: it has none
        std::string Info;                                                   // what its round button tells; heroes open theirs
        int32_t SeasonLimit = 0;                                            // below 1: none
        std::string Product;                                                // as the season counts it
    };
    struct Section {
        Client::PointShop::Kind Kind;
        const char *Banner, *Mismatch;                                      // what is told when goods lack prices
        std::vector<std::optional<Good>> Goods;                             // by their places in the configuration; none: it can't be sold
        std::vector<int32_t> Prices;
        std::function<bool(int32_t place)> Buy;
    };
    PointShop(MetaClient& client, std::string list, std::string currency, Engine::ShopTab tab);

    void Build(std::vector<Section> sections);                              // empty ones are left out
    Good HeroGood(const Engine::HeroDataId& hero) const;
    std::optional<Good> PiecesGood(const Engine::HeroPieceRewardData& pieces) const;
    Good SummonGood(Engine::Elements element) const;
    std::optional<Good> ItemGood(const Engine::ItemDataId& item) const;
    virtual int32_t BoughtThisSeason(const std::string&) const { return 0; }
private:
    struct Parts;
    struct Row;
    void Add(const Section& section, size_t place, Platform::Object& parent);
    void ShowPrice(Row& row);
    void Buy(const Row& row);
    void Celebrate(const Row& row);
    const std::unique_ptr<Parts> parts;
    const std::string currency;                                             // its picture
    const Engine::ShopTab tab;
};

std::string PiecesName(const Engine::Metagame& metagame, const Engine::HeroPieceRewardData& pieces);

}
