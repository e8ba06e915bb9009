#pragma once

#include "client/fwd.h"
#include "core/ordered_map.h"
#include "platform/scene/component.h"

#include <string>
#include <vector>

namespace Qor::Client {

// What the badges count. Each controller says what those of its kind tell the player.
class MarkerManager {
public:
    explicit MarkerManager(ClientHandler& hub) : hub(hub) {}

    void Add(std::string kind, std::function<int32_t()> count);
    void RefreshAllMarkers(const std::string& id = "");                     // those of this id, or all, count anew
    int32_t Count(const std::string& kind) const;                           // 0 when nobody counts these
private:
    ClientHandler& hub;
    OrderedMap<std::string, std::function<int32_t()>> counts;
};

// A badge. Content gives it an id, by which it is refreshed, and what it counts when that is something else.
class Marker : public Platform::Component {
public:
    std::string Id, Kind;
    Platform::Ref<Platform::Object> MarkerObject;                           // seen while there is something to count
    Platform::Ref<Platform::Text> MarkerText;
    Platform::Ref<Platform::Animator> Animator;
    std::string BooleanKey;                                                 // its value while there is something to count

    void SetCount(std::function<int32_t()> newCount);                       // of its own: on a row, or for one hero
    void Refresh();
    void OnEnable() override { Refresh(); }
private:
    std::function<int32_t()> count;
};

}
