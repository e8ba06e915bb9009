#pragma once

#include "platform/scene/object.h"

#include <functional>
#include <vector>

namespace Qor::Client {

ENUM(UiListContainerDirection, int32_t, Horizontal, Vertical)

// Content of a scroll view. It knows the sizes of all its rows, and may have objects only for those in view.
class UiListContainer : public Platform::Component {
public:
    using Initializer = std::function<Platform::Object&()>;                 // makes or shows a row
    using Hider = std::function<void(Platform::Object&)>;                   // gets rid of it

    UiListContainerDirection Direction = UiListContainerDirection::Horizontal;       // where lines follow each other
    float Margin = 0;                                                       // between rows and between lines
    int32_t InnerDimension = 0;                                             // rows in a line
    Platform::Ref<Platform::Object> ViewPortRect;
    bool FitBounds = true;                                                  // else only as long as its rows, along its direction
    bool EnableLazyInit = false;                                            // only what is in view is shown

    void Add(Platform::Object& row);
    void Add(Platform::Vec2 size, Initializer initializer, Hider hider);
    void Remove(const Platform::Object& row);                               // those after it close up
    void Clear();
    void ForceUpdate();
    size_t ElementCount() const { return elements.size(); }
    std::vector<Platform::Ref<Platform::Object>> ActiveElements() const;
    void LateUpdate() override;
private:
    struct Element {
        Platform::Rect Position;                                            // from the upper left corner; Y grows upwards
        Initializer Show;
        Hider Hide;
        Platform::Ref<Platform::Object> Instance;                           // as it was last shown
        bool IsShown = false;
    };
    void Place();
    Platform::Rect Viewport() const;
    void HideElement(Element& element);
    void ShowElement(Element& element, float aside);
    std::vector<Element> elements;
    Platform::Vec2 bounds, lastPosition;
    bool changed = false;
};

}
