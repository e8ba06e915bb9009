#pragma once

#include "client/ui/lists/wexl_scroll_rect.h"
#include "core/ordered_map.h"
#include "platform/scene/pools.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

using Platform::Object;

// On a row of a list, while its parts are switched off because it is out of view. The row keeps its size.
class CulledRow : public Platform::Component, public Platform::ISpawned {
public:
    void Cull(bool outOfView);
    void OnSpawned() override { Cull(false); }
private:
    bool culled = false;
    std::vector<Ref<Object>> hidden;                                        // those that were on
};

// Rows made by screens, directly under the content or in named groups with a header.
class UScrollList : public WexlScrollRect, public Platform::IPointerDown, public Platform::IPointerUp {
public:
    bool CullItems = false;
    bool Hidden = false;

    virtual void Add(Object& item);
    void Replace(Object& old, Object& item);
    void AddGroupIfNew(const std::string& groupName, Object& groupObject, Object& groupHeader) {
        AddGroupIfNew(groupName, groupName, groupObject, groupHeader, 0);
    }
    // Slot 0 or 1; the header and the container are copies of what is given.
    void AddGroupIfNew(const std::string& groupName, const std::string& headerTitle, Object& groupObject, Object& groupHeader,
                       int groupObjectIndex);
    void AddWithGroupAndHeader(Object& item, const std::string& groupName, Object& groupObject, Object& groupHeader, int groupObjectIndex) {
        AddWithGroupAndHeader(item, groupName, groupName, groupObject, groupHeader, groupObjectIndex);
    }
    void AddWithGroupAndHeader(Object& item, const std::string& groupName, const std::string& headerTitle, Object& groupObject,
                               Object& groupHeader, int groupObjectIndex);
    void EnableGroup(const std::string& groupName);                         // without its empty containers
    void DisableGroup(const std::string& groupName);
    void HideShowEmptyGroup(const std::string& name);
    virtual void Remove(Ref<Object> item, bool destroyOrDespawn);
    void Clear();

    std::vector<Ref<Object>> GetItems() const { return Content->Children(); }
    void CenterToGroup(const std::string& groupname);                       // to its header
    void CenterToItemInstant(int32_t itemIndex);                            // and stays there
    void CenterToItem(int32_t itemIndex) { CenterToPosition(GetItemPosition(itemIndex)); }
    void ShowWholeItem(int32_t itemIndex);                                  // glides there when a part of it is out of view
    void CenterTo(const Object& part);                                      // glides there; a part of a row, too
    float GetItemPosition(int32_t itemIndex) const;                         // the normalised position that centres a row
    void Sort();
    virtual void SortInternal() {}
    void Cull();
    void HideItems();
    void ShowItems();

    using WexlScrollRect::ResetPosition;
    void ResetPosition(Vec2 target) override;
    void Awake() override;
    void OnDisable() override;
    void Update() override;
    void OnPointerDown(PointerEvent&) override;
    void OnPointerUp(PointerEvent&) override { pointerDown = false; }
protected:
    bool pointerDown = false;
private:
    float OffsetOf(const Object& part) const;                               // of its middle from that of the view
    void CullRows();
    Object& MakeContainer(Object& groupObject);
    static void Adopt(Object& parent, Object& item);
    Ref<Platform::VisibilityGroup> visibilityGroup;
    OrderedMap<std::string, std::array<Ref<Object>, 2>> groups;             // its containers, each made when first used
    OrderedMap<std::string, Ref<Object>> headers;
};

}
