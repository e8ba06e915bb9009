#pragma once

#include "client/screens/client_base.h"
#include "client/shell/holds.h"
#include "core/ordered_map.h"
#include "engine/foundation/ids.h"
#include "platform/scene/geometry.h"

namespace Qor::Client {

// Slides: what the game explains, one after the other. Each waits for a button or for something that the player does.
class TutorialClient : public ClientBase {
public:
    explicit TutorialClient(MetaClient& client);
    ~TutorialClient() override;

    // True when it opens now; else it is parked until its screen comes, with its calls, or it may not be shown.
    bool OpenSlide(const Engine::TutorialSlideDataId& slide, std::vector<Action> opened = {}, std::vector<Action> closed = {});
    void OpenWhenFree(const Engine::TutorialSlideDataId& slide);            // not during a battle or another slide; only the latest waits
    bool OpenFirstTraining();                                               // with the gift for it, once
    void OpenMainMenuSlide(const Engine::TutorialSlideDataId& slide);       // once the main menu's main page is open
    const Engine::TutorialSlideDataId& CurrentTutorialSlideId() const { return current; }      // empty for none
    bool IsSlideWaiting() const { return !waiting.IsEmpty(); }
    void SendOnwards();                                                     // at home: the first time towards the map
    bool NextSlideOnAction(std::string_view action);                        // the player did this; true when a slide followed
    void CheckRankDependentUnlocks();                                       // shows or locks the runes tab
    bool IsMapNext() const;                                                 // the first chest opens by itself: nothing else to show
private:
    struct Slide;
    struct Parked {
        Engine::TutorialSlideDataId Id;
        std::vector<Action> Opened, Closed;
    };
    bool MayOpen(const Engine::TutorialSlideData& slide) const;
    bool CanLearnFromScrolls() const;
    Routine Open(const Engine::TutorialSlideData& slide, std::vector<Action> opened);
    Routine EndWhenOutOfReach(const Engine::TutorialSlideData& slide, bool isOfBattle);
    Platform::Ref<Platform::Object> Lit(const Engine::TutorialSlideData& slide) const;
    bool HasToWait() const;
    void Show(const Engine::TutorialSlideData& slide);
    void PointAtHeroes(const Engine::TutorialSlideData& slide);
    void MoveNoteUp();
    void PlaceBubble(const Platform::Rect& hero);
    Platform::Ref<Platform::Object> Speaker(Engine::SpeechBubbleAnchor anchor) const;
    Platform::Ref<Platform::Object> Highlighted(Engine::HighlightAreaAnchor anchor, Engine::ScreenType screen) const;
    Routine OpenWaiting();
    Routine OpenAtHome(Engine::TutorialSlideDataId slide);
    void PlayStory(const Engine::TutorialSlideDataId& slide);               // the music and the map's moves of some slides
    bool NextSlide();
    void Close(bool endsChain);
    void OpenParked(Engine::ScreenType screen);

    Platform::Object& place;
    std::unique_ptr<Slide> shown;
    Engine::TutorialSlideDataId current, waiting;
    std::vector<Action> closed;                                             // of the whole chain
    OrderedMap<Engine::ScreenType, Parked> parked;
    Hold page, backKey;                                                     // the main menu's pages stay, and nothing below closes
    double openedAt = 0;
};

}
