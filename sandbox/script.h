#pragma once

#include "core/enumeration.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Qor::Sandbox {

// What goes wrong on the line: something is not sent at all, or only its first half, and then the line closes; its first half is
// sent as if it were all; it is damaged; or nothing comes any more while the line stays open. Or it is left out, and all else
// comes; or it takes long: a piece of it leaves whenever something else wants to; or more of it comes than there is.
ENUM(Fault, int32_t, Drop, Cut, Shorten, Garble, Stall, Omit, Trickle, Swell)

// What a test wants to happen, and what did happen.
struct Script {
    std::multimap<std::string, Fault> Faults;                               // each once, at a message, a bundle or "auth"
    std::optional<std::string> AuthReply;                                   // instead of its own

    struct Request { std::string Name; int32_t SequenceId; };
    std::vector<Request> Requests;                                          // C2S_TuneRune and its like, as they were accepted
    std::vector<std::string> Logins;                                        // C2S_Authenticate and C2S_Reconnect
    std::string Complaint;                                                  // why a session was ended last

    std::optional<Fault> Next(const std::string& point) {
        auto planned = Faults.find(point);
        if (planned == Faults.end()) return std::nullopt;
        auto fault = planned->second;
        Faults.erase(planned);
        return fault;
    }
};

}
