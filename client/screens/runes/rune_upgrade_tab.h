#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// One of the ways to better a rune. It has the rune while its page is open.
class RuneUpgradeTab : public ClientBase {
public:
    explicit RuneUpgradeTab(MetaClient& client);
    virtual void Open(const Engine::RuneId& rune);                          // with nothing chosen
    void Close();                                                           // also ends the result that it shows
protected:
    virtual void Clear() {}                                                 // nothing is chosen any more
    virtual void Show(Engine::Rune& rune) = 0;
    void Refresh();
    std::shared_ptr<Engine::Rune> CurrentRune() const;                      // null while it is closed
    void TellChange(const Engine::RuneId& rune);                            // it is another one now
    // The button rests until the clip has ended; then all is drawn anew, and these secondary bonuses stand out.
    void ShowResult(Platform::Button& button, Platform::Animator& circle, std::string trigger, std::vector<int32_t> changed);
    virtual Platform::Object& BonusRow(size_t index) = 0;                   // the main bonus has the first
    bool IsShowingResult() const { return bool(result); }
    void PlaySound(const std::string& group, const std::string& variation = "", float delay = 0) const;
    static int32_t ModificationsLeft(const Engine::Rune& rune);
private:
    Routine PlayResult(Platform::Ref<Platform::Button> button, Platform::Ref<Platform::Animator> circle, std::string trigger,
                       std::vector<int32_t> changed);
    Engine::RuneId current;
    Platform::Running result;
};

}
