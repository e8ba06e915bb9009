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

    // Dear ones are counted only when their own id is asked for, not with all others.
    void Add(std::string kind, std::function<int32_t()> count, bool isDear = false);
    void RefreshAllMarkers(const std::string& id = "");                     // those of this id, or all, count anew
    int32_t Count(const std::string& kind) const;                           // 0 when nobody counts these
private:
    ClientHandler& hub;
    struct Kind {
        std::function<int32_t()> Count;
        bool IsDear;
    };
    OrderedMap<std::string, Kind> kinds;
};

// A badge. Content gives it an id, or several, by which it is refreshed, and what it counts when that is something else.
class Marker : public Platform::Component {
public:
    std::vector<std::string> Id;
    std::string Kind;
    Platform::Ref<Platform::Object> MarkerObject;                           // seen while there is something to count
    Platform::Ref<Platform::Text> MarkerText;
    Platform::Ref<Platform::Animator> Animator;
    std::string BooleanKey;                                                 // its value while there is something to count
    std::string BooleanKind;                                                // or something of this other kind
    bool RefreshAll = false;                                                // whoever sees it needs the others of its id up to date, too

    void SetCount(std::function<int32_t()> newCount);                       // of its own: on a row, or for one hero
    void Refresh();
    void OnEnable() override;
private:
    friend class MarkerManager;
    const std::string& CountedKind() const;
    std::function<int32_t()> count;
};

}
