#pragma once

#include <optional>
#include <string>
#include <string_view>

#include <zlib.h>

namespace Qor {

// Compresses requests, each for itself, and inflates one stream that goes on from frame to frame.
class ZlibHelper {
public:
    std::string Deflate(std::string_view bytes);
    std::string Inflate(std::string_view piece);                            // std::runtime_error when it is damaged or holds nothing
    bool StreamHasEnded() const { return streamHasEnded; }
private:
    struct Deflating : z_stream {
        Deflating();
        ~Deflating() { deflateEnd(this); }
    };
    struct Inflating : z_stream {
        Inflating();
        ~Inflating() { inflateEnd(this); }
    };
    std::optional<Deflating> deflating;                                     // both are made when they are first needed
    std::optional<Inflating> inflating;
    bool streamHasEnded = false;
};

std::string InflateWhole(std::string_view bytes);                           // std::runtime_error also when its end is missing

}
