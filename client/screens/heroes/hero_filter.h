#pragma once

#include "client/screens/heroes/filter.h"
#include "client/screens/heroes/hero_filter_data.h"

#include <memory>
#include <string>

namespace Qor::Client {

// The filter of a list of heroes. A player can keep several settings, and choose among them.
class HeroFilter : public Filter {
public:
    HeroFilter();
    ~HeroFilter() override;
    static void RegisterTypes(Platform::Types& types);

    std::string FilterDataSaveKey = "Heroes";                               // lists with another key have settings of their own
    int32_t CurrentFilterIndex = 0;
    const HeroFilterData& FilterData() const { return data; }
    bool HeroPassesFilter(const Engine::HeroId& hero) const;
    bool NoFilter() const override { return data == Defaults(); }
    void SelectDefaults() override;                                         // the first of the kept settings, cleared
    void Awake() override;
protected:
    void ResetFilterData() override;
    void LoadFilterData() override;
    void SaveFilters() override;
    void RefreshInternal() override;
private:
    struct Limits;
    struct Parts;
    Engine::Metagame& Metagame() const;
    int32_t MaxLevel() const;
    int32_t MaxSize() const;
    HeroFilterData Defaults() const;
    std::string CreateSaveKey(std::string_view key) const;
    bool TrySearch(const std::string& text);
    void Wire(Limits& limits, int32_t most);
    void Show(Limits& limits, int32_t most);

    const std::unique_ptr<Parts> parts;
    HeroFilterData data;
    std::string search;                                                     // as typed, also when it can't be understood
    bool isSearchValid = true;
};

}
