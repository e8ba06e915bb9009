#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

// An empty folder of a test's own, which ends with it. It comes before the members that write their files when they end.
struct FreshFolder : std::filesystem::path {
    FreshFolder() : path(Make()) {}
    FreshFolder(const FreshFolder&) = delete;
    ~FreshFolder() { std::filesystem::remove_all(*this); }
private:
    static std::string Make() {
        std::string name = std::filesystem::temp_directory_path() / "qor-test-XXXXXX";
        return mkdtemp(name.data());                                        // which fills in the letters
    }
};
