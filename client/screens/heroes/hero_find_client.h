#pragma once

#include "client/screens/client_base.h"
#include "client/screens/heroes/hero_search.h"

namespace Qor::Client {

// Where to get a hero.
class HeroFindClient : public ClientBase {
public:
    explicit HeroFindClient(MetaClient& client);
    ~HeroFindClient() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenHeroFind(const Engine::HeroDataId& hero);
private:
    struct Parts;
    struct Row;
    struct Words;
    void Show();
    void SortSources(std::vector<ClientHeroSearchResult>& results) const;   // story dungeons last, as they lie on the map
    bool IsVisible(const ClientHeroSearchResult& result) const;
    std::string Disguise(const Engine::DungeonId& dungeon) const;           // the monster that he is there
    Words Describe(const Engine::HeroSourceInfo& source) const;
    void ConfigureItem(Platform::Object& row, const ClientHeroSearchResult& result);

    const std::unique_ptr<Parts> parts;
    Engine::HeroDataId wanted;
};

}
