#pragma once

#include "client/screens/client_base.h"
#include "client/screens/heroes/return_place.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// How a hero is trained: the others fly into the circle one by one, then his experience and his values rise. A touch makes the first half
// faster, and ends the second.
class FusionResult : public ClientBase {
public:
    explicit FusionResult(MetaClient& client);
    ~FusionResult() override;

    void Show(const Engine::HeroFuseData& fusion);                          // nothing when nobody was given up
private:
    struct Parts;
    struct Donor {
        Engine::HeroDataId Kind;
        int32_t Level;
    };
    enum class Stage { None, Sacrifices, Levels };
    std::vector<Donor> Donors() const;
    void Prepare();
    Routine Play();
    std::vector<Platform::Ref<Platform::Animator>> MakeCards(const std::vector<Donor>& donors);
    void ShowLuck();                                                        // by how much they gave more
    Routine PlaySacrifices(std::vector<Donor> donors);
    Routine PlayLevels();
    Routine Count(float from, float to, float rate);                        // the gained experience
    Routine Fill(int32_t from, int32_t to, int32_t required);               // the bar of a level
    Routine FillCircle(float seconds);
    Routine WaitOrSkip(float seconds);
    void ShowExperience(int32_t experience, int32_t required);
    void ShowLevel(int32_t level);
    void ShowValues(int32_t level, bool isNew);
    void Hurry();
    void End();
    void Exit();

    const std::unique_ptr<Parts> parts;
    Engine::HeroFuseData fusion;
    Stage stage = Stage::None;
    bool isHurried = false, isSkipped = false;
    float counted = 0;
    Platform::Running playing, counting, circle;
};

}
