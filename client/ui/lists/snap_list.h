#pragma once

#include "platform/scene/component.h"
#include "platform/scene/object.h"
#include "platform/scene/signal.h"

namespace Qor::Client {

// A row of figures that snaps to one.
class SnapList : public Platform::Component {
public:
    Platform::Signal<Platform::Object&> OnSnapItem;
    void AddItem(Platform::Object& item);
    void Reset();                                                           // destroys the items
    void CenterToItem(Platform::Object& item);
    int32_t GetIndex(Platform::Object& item) const;
    Platform::Ref<Platform::Object> NearestItem() const;
};

}
