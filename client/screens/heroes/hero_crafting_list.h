#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "client/ui/lists/template_rows.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"

#include <optional>

namespace Qor::Client {

// What pieces can become: a certain hero, any hero of so many stars, or one of an element.
struct HeroRecipe {
    Engine::HeroDataId Hero;                                                // empty: chance decides
    int32_t Stars = 0;
    std::optional<Engine::Elements> Element;
    bool operator==(const HeroRecipe&) const = default;
};

class HeroCraftingList : public DynamicScrollList {
public:
    HeroCraftingList();
    ~HeroCraftingList() override;
    static void RegisterTypes(Platform::Types& types);
    void Init(std::function<void(const HeroRecipe&)> craft);
    bool Populate() override;
private:
    struct Row;
    void Show(Row& row, const HeroRecipe& recipe);
    void ShowPreview(Platform::Object& place, const HeroRecipe& recipe);
    std::function<void(const HeroRecipe&)> craft;
    const std::unique_ptr<TemplateRows<HeroRecipe, Row>> recipes;
};

}
