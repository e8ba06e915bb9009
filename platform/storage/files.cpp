/*
 * Reads files whole and writes them through POSIX descriptors that close themselves and turn a
 * failure to open, write or flush into an exception. A replacement is built beside the file and
 * renamed over it.
 */
#include "platform/storage/files.h"

#include <cerrno>
#include <fstream>
#include <system_error>

#include <fcntl.h>
#include <unistd.h>

namespace Qor::Platform {

namespace {

class Descriptor {
public:
    Descriptor(const std::filesystem::path& file, int flags) : name(file), number(::open(file.c_str(), flags | O_CLOEXEC, 0600)) {
        // Throwing here skips the destructor, so a descriptor that never opened is not closed.
        Check(number >= 0);
    }
    Descriptor(const Descriptor&) = delete;
    ~Descriptor() { ::close(number); }

    void Write(std::string_view bytes) {
        // A write may take only part of the bytes, or be interrupted by a signal before any.
        while (!bytes.empty()) {
            auto written = ::write(number, bytes.data(), bytes.size());
            if (written < 0 && errno == EINTR) continue;
            Check(written >= 0);
            bytes.remove_prefix(size_t(written));
        }
    }
    void Flush() { Check(::fsync(number) == 0); }
private:
    void Check(bool succeeded) const {
        if (!succeeded) throw std::system_error(errno, std::generic_category(), name.string());
    }

    std::filesystem::path name;
    int number;
};

}

std::optional<std::string> ReadFile(const std::filesystem::path& file) {
    std::error_code error;
    auto size = std::filesystem::file_size(file, error);
    if (error) return std::nullopt;
    std::string bytes(size, 0);
    std::ifstream stream(file, std::ios::binary);
    stream.read(bytes.data(), std::streamsize(size));
    // A file that has shrunk since its size was asked counts as unreadable.
    return size_t(stream.gcount()) == size ? std::optional(std::move(bytes)) : std::nullopt;
}

void ReplaceFile(const std::filesystem::path& file, std::string_view bytes) {
    auto folder = std::filesystem::absolute(file).parent_path();
    // In the same folder, as a rename replaces a file in one step only within one file system.
    auto unfinished = file;
    unfinished += ".new";
    try {
        std::filesystem::create_directories(folder);
        Descriptor fresh(unfinished, O_WRONLY | O_CREAT | O_TRUNC);
        fresh.Write(bytes);
        fresh.Flush();                                                      // before the name points to it
        std::filesystem::rename(unfinished, file);
        // The rename itself is sure to be on the disk only when the folder is flushed too.
        Descriptor(folder, O_RDONLY | O_DIRECTORY).Flush();
    } catch (...) {
        std::error_code ignored;
        std::filesystem::remove(unfinished, ignored);
        throw;
    }
}

// Without O_CREAT, a missing file is an error.
void AddToFile(const std::filesystem::path& file, std::string_view bytes) { Descriptor(file, O_WRONLY | O_APPEND).Write(bytes); }
void FlushFile(const std::filesystem::path& file) { Descriptor(file, O_RDONLY).Flush(); }

}
