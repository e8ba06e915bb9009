/*
 * Wraps zlib for two uses with different lifetimes of state. Deflate resets its stream on each
 * call, so every result stands alone, while Inflate keeps its stream between calls, so pieces must
 * arrive complete and in order. InflateWhole uses a fresh helper and insists on the stream's end.
 */
#include "core/zlib_helper.h"

#include <stdexcept>

namespace Qor {

static constexpr size_t MostInflated = 128 << 20;                            // the largest record, the configuration, has a few millions

static void Check(int result, const char* message) {
    if (result != Z_OK) throw std::runtime_error(message);
}

static void SetInput(z_stream& stream, std::string_view bytes) {
    // zlib declares its input pointer without const but only reads through it.
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
}

static void SetOutput(z_stream& stream, char* bytes, size_t size) {
    stream.next_out = reinterpret_cast<Bytef*>(bytes);
    stream.avail_out = uInt(size);
}

// z_stream() zeroes the allocator fields, which tells zlib to use its own.
ZlibHelper::Deflating::Deflating() : z_stream() { Check(deflateInit(this, Z_BEST_SPEED), "Unable to compress bytes!"); }
ZlibHelper::Inflating::Inflating() : z_stream() { Check(inflateInit(this), "Unable to uncompress bytes!"); }

std::string ZlibHelper::Deflate(std::string_view bytes) {
    if (deflating) deflateReset(&*deflating);
    else deflating.emplace();
    // deflateBound gives the upper limit for this size, so one call with Z_FINISH can complete the
    // stream.
    std::string compressed(deflateBound(&*deflating, uLong(bytes.size())), 0);
    SetInput(*deflating, bytes);
    SetOutput(*deflating, compressed.data(), compressed.size());
    if (deflate(&*deflating, Z_FINISH) != Z_STREAM_END) throw std::runtime_error("Unable to compress bytes!");
    compressed.resize(deflating->total_out);
    return compressed;
}

std::string ZlibHelper::Inflate(std::string_view piece) {
    if (!inflating) inflating.emplace();
    SetInput(*inflating, piece);
    std::string bytes;
    int result = Z_OK;
    do {
        char buffer[16384];
        SetOutput(*inflating, buffer, sizeof buffer);
        result = inflate(&*inflating, Z_SYNC_FLUSH);
        if (result != Z_OK && result != Z_STREAM_END && result != Z_BUF_ERROR) throw std::runtime_error("Damaged compressed bytes!");
        bytes.append(buffer, sizeof buffer - inflating->avail_out);
        // Checked after each buffer, so a call exceeds the limit by at most 16384 bytes before it
        // throws.
        if (bytes.size() > MostInflated) throw std::runtime_error("The compressed bytes would fill the memory!");
    } while (result == Z_OK && inflating->avail_out == 0);
    streamHasEnded = result == Z_STREAM_END;
    // Empty output is valid only at the stream's end, as when an empty text was compressed.
    if (bytes.empty() && !streamHasEnded) throw std::runtime_error("Failed to uncompress bytes, inflate returned nothing!");
    return bytes;
}

std::string InflateWhole(std::string_view bytes) {
    ZlibHelper zlib;
    auto whole = zlib.Inflate(bytes);
    if (!zlib.StreamHasEnded()) throw std::runtime_error("The end of the compressed bytes is missing!");
    return whole;
}

}
