#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "client/ui/lists/template_rows.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Qor::Client {

struct CraftingRow;

// Something that the workshop makes, or what that takes.
struct CraftingItem {
    std::string Name, Description, Icon;
    int32_t Count = 0, RequiredCount = 0;                                   // owned; taken by one craft
    std::vector<CraftingItem> Materials;
    int32_t Cost = 0;                                                       // gold
    std::function<void()> Craft;
    bool operator==(const CraftingItem& other) const {
        return Name == other.Name && Icon == other.Icon && Count == other.Count && RequiredCount == other.RequiredCount;
    }
};

// What one tab of the workshop can make.
class CraftingList : public DynamicScrollList {
public:
    CraftingList();
    ~CraftingList() override;
    static void RegisterTypes(Platform::Types& types);
    void Init();
    bool Populate() override;
protected:
    virtual void AddRecipes() = 0;
    void Add(CraftingItem item, int64_t sortPriority = 0);
    void Finish();                                                          // whatever came of a craft
    ClientHandler* hub = nullptr;
private:
    void Show(const CraftingItem& item, CraftingRow& row) const;
    const std::unique_ptr<TemplateRows<CraftingItem, CraftingRow>> rows;
};

class PotionCraftingList : public CraftingList {
    void AddRecipes() override;
};

// A row for each element and kind of scroll.
class ScrollCraftingList : public CraftingList {
    void AddRecipes() override;
    CraftingItem Describe(Engine::ScrollType type, Engine::Elements element) const;
};

}
