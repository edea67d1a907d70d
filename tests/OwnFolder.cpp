#include <gtest/gtest.h>

#include <filesystem>
#include <stdlib.h>
#include <string>

namespace {
// Gives each test program its own folder for temporary files. Several test programs run at the same time, and in a shared folder they would
// find each other's purchases.
class OwnFolder : public testing::EmptyTestEventListener {
    void OnTestProgramStart(const testing::UnitTest&) override {
        auto name = testing::TempDir() + "quilted-lantern-tests-XXXXXX";
        if (!mkdtemp(name.data()))
            return;
        _path = name;
        setenv("TEST_TMPDIR", (_path + "/").c_str(), 1);
    }
    void OnTestProgramEnd(const testing::UnitTest&) override {
        std::error_code error;
        if (!_path.empty())
            std::filesystem::remove_all(_path, error);
    }

    std::string _path;
};

[[maybe_unused]] const bool IsOwn = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new OwnFolder);
    return true;
}();
}  // namespace
