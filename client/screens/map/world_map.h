#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"
#include "platform/scene/object.h"

namespace Qor::Engine { struct Area; }

namespace Qor::Client {

// The world: its areas, the places beside them, and the chest that fills with stars. It is drawn anew whenever the map opens.
class WorldMap : public ClientBase {
public:
    explicit WorldMap(MetaClient& client);
    ~WorldMap() override;

    void OpenMapDefaults();                                                 // opens the panels for what is selected
    void SetMapScrolling(bool enabled);
    void ShowProgress(Platform::Object& dots, const std::vector<Engine::DungeonId>& dungeons);      // full when finished, a ring when open
    Routine PlayWorld(std::string trigger);                                 // waits until the world is visible, then triggers its clip
    void RefreshTimers() override;
private:
    struct Parts;
    struct AreaView;
    struct PlaceView;
    struct PlaceState;
    void Build();
    void ShowArea(const Engine::AreaDataId& id, const Engine::AreaDataId& before);
    void ShowLeader(AreaView& view);                                        // where the player is
    void ShowStars(AreaView& view, const Engine::Area& area);
    void ShowAreaToCome(Platform::Object& place);                           // nobody can go there yet
    void MarkLastArea();                                                    // whose dungeons were listed last
    void ShowPlaces();
    void ShowBoss();
    void ShowPlace(std::string_view name, PlaceState state);
    void ShowStarChest();
    void ShowFog(const Engine::AreaData& area);
    void ShowLastChange();
    bool IsInView(const Platform::Object& part) const;                      // no panel or other screen lies over it
    bool IsInSight(const Platform::Object& area) const;                     // the player has scrolled there
    Routine UnlockArea(Platform::Ref<Platform::Object> area, std::string id);
    Routine Dissolve(Platform::Ref<Platform::Object> fog, float delay);
    Routine PlayOnce(std::string trigger, Engine::TutorialSlideDataId slide, float delay);
    const std::unique_ptr<Parts> parts;
    struct Change {                                                         // of the whole world, by an area that opens or is completed
        std::string Trigger;
        Engine::TutorialSlideDataId Slide;
        float SlideDelay = 0;
    };
    std::vector<Change> changes;                                            // until now; the last one is seen
};

}
