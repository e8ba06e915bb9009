#pragma once

#include "client/fwd.h"

namespace Qor::Client {

// Raises a flag for as long as it lives, however that ends.
class Raised {
public:
    explicit Raised(bool& flag) : flag(flag) { flag = true; }
    ~Raised() { flag = false; }
    Raised(const Raised&) = delete;
private:
    bool& flag;
};

// Hands out holds on something that several flows may want at the same time: it lasts while anyone has one.
class Holds {
public:
    Hold Take() {
        Hold hold = latest.lock();
        if (!hold) latest = hold = std::make_shared<char>();
        return hold;
    }
    bool Any() const { return !latest.expired(); }
private:
    std::weak_ptr<const void> latest;
};

}
