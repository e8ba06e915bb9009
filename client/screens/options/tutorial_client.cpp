#include "client/screens/options/tutorial_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct TutorialClient::Parts : Platform::View {};
void TutorialClient::RegisterTypes(Platform::Types&) {}
TutorialClient::TutorialClient(MetaClient& meta) : ClientBase(meta) {}
TutorialClient::~TutorialClient() = default;
bool TutorialClient::OpenSlide(const Engine::TutorialSlideDataId& slide, std::vector<Action> opened,
                               std::vector<Action> closed) { return Missing(); }
void TutorialClient::OpenMainMenuSlide(const Engine::TutorialSlideDataId& slide) { Missing(); }
const Engine::TutorialSlideDataId& TutorialClient::CurrentTutorialSlideId() const {
    Missing();
    static const Engine::TutorialSlideDataId none; return none; }
bool TutorialClient::NextSlideOnAction(std::string_view action) { return Missing(); }
void TutorialClient::CheckRankDependentUnlocks() { Missing(); }

}
