#include <gmock/gmock.h>

#include <filesystem>

int main(int argc, char** argv) {
    std::filesystem::current_path(QOR_SOURCES);                             // wherever a test is started, it finds content/
    testing::InitGoogleMock(&argc, argv);
    return RUN_ALL_TESTS();
}
