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

// Lasts until its owner lets go of it or goes himself. It can't be copied: in a callback that somebody keeps, a copy would last unseen.
class Hold {
public:
    Hold() = default;
    explicit Hold(std::shared_ptr<const void> something) : something(std::move(something)) {}
    Hold(Hold&&) = default;
    Hold& operator=(Hold&&) = default;
    explicit operator bool() const { return bool(something); }
private:
    std::shared_ptr<const void> something;
};

// Hands out holds on something that several flows may want at the same time: it lasts while anyone has one.
class Holds {
public:
    Hold Take() {
        auto something = latest.lock();
        if (!something) latest = something = std::make_shared<char>();
        return Hold(std::move(something));
    }
    bool Any() const { return !latest.expired(); }
private:
    std::weak_ptr<const void> latest;
};

}
