#pragma once

#include "client/shell/holds.h"
#include "platform/scene/object.h"

#include <functional>
#include <optional>

namespace Qor::Client {

// The player waits for the server: an object above everything takes all touches. An answer that has not come after a while won't come
// any more, and he is told a way on.
class ActionBlocker : public Platform::Living {
public:
    static constexpr double Patience = 20;                                  // seconds, for whatever the server has to answer

    explicit ActionBlocker(Platform::Object& cover);
    Hold Block();
    Hold BePatient() { return patient.Take(); }                             // something else takes the touches: only the time counts
    // For a request: he waits until this is called, or until nobody can call it any more. What follows the answer may ask him something.
    template<class Call>
    auto Until(Call answered) {
        return [hold = std::make_shared<Hold>(Block()), answered = std::move(answered)](auto&&... answer) {
            *hold = {};
            answered(std::forward<decltype(answer)>(answer)...);
        };
    }
    auto Until() { return Until([](auto&&...) {}); }
    bool IsOn() const { return holds.Any() || patient.Any(); }
    std::function<void()> OnPatienceEnds = [] {};
private:
    void Watch();
    Holds holds, patient;
    std::optional<double> since;
    Platform::Ref<Platform::Object> cover;
};

}
