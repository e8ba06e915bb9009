#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// Slides.
class TutorialClient : public ClientBase {
public:
    explicit TutorialClient(MetaClient& meta);
    ~TutorialClient() override;
    static void RegisterTypes(Platform::Types& types);

    // True when it opens now; else it is parked until its screen comes, or the battle has ended, with its calls.
    bool OpenSlide(const Engine::TutorialSlideDataId& slide, std::vector<Action> opened = {}, std::vector<Action> closed = {});
    void OpenMainMenuSlide(const Engine::TutorialSlideDataId& slide);       // on the main menu's main page
    const Engine::TutorialSlideDataId& CurrentTutorialSlideId() const;      // empty for none
    bool NextSlideOnAction(std::string_view action);                        // the player did this; true when a slide followed
    void CheckRankDependentUnlocks();                                       // shows or locks the runes tab
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
