#pragma once

#include "client/screens/chests/chest_summary.h"
#include "client/screens/client_base.h"
#include "client/shell/holds.h"
#include "engine/foundation/ids.h"
#include "platform/scene/world.h"

namespace Qor::Client {

// A chest opens: its finds one after the other, then all of them.
class ChestOpening : public ClientBase {
public:
    explicit ChestOpening(MetaClient& client);
    ~ChestOpening() override;

    bool Begin();                                                           // before every request to open a chest; false: one is being opened
    bool IsOpening() const { return bool(opening); }
    bool IsReturningTo(Engine::ScreenType place) const { return returnsTo == place; }       // on this way the main menu appears first
    void Cancel();                                                          // the request has failed
    void OpenChest(const Engine::ChestId& chest, Engine::ScreenType backScreen, int32_t tabIndex);       // asks the rules for a timer chest
    void Show(const Engine::OpenChestEvent& event);                         // the rules have opened it
    void PostChestOpenTutorials(const Engine::ChestId& chest);              // the slide that follows this chest
    void DisableChestSummarySell();                                         // ends the summary's sell mode
private:
    struct Parts;
    struct Opened {
        Engine::ChestId Id;
        Engine::ScreenType BackScreen;
        int32_t Tab;
        EventPoints Points;
        bool MayHaveMore;                                                   // for a video
    };
    Routine Play(Platform::Running before, Opened chest);
    void Prepare(const Opened& chest);
    Routine ShowFinds(Opened chest);
    Routine OfferMore(Engine::ChestId chest);
    void ShowOffer(const Engine::ChestData& data);
    void AskForVideo(const Engine::ChestId& chest);
    Routine Reveal(const ChestFind* find, float readable);                  // a touch counts after so many seconds
    Routine PlayMusic();
    Routine Touched();
    Routine Leave(Opened chest);

    const std::unique_ptr<Parts> parts;
    const std::unique_ptr<ChestSummary> summary;
    Hold opening;                                                           // what opens by itself in the main menu waits
    Platform::Running playing;
    std::vector<ChestFind> finds;
    std::string picture;                                                    // of the closed chest
    Engine::ScreenType returnsTo = Engine::ScreenType::None;
    bool touched = false;
    enum class Offer { Open, Declined, Watching, Answered } offer = Offer::Open;
};

}
