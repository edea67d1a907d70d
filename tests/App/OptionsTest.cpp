#include "App/GameRun.h"
#include "App/PlayScript.h"

#include "TempFolder.h"

#include <gtest/gtest.h>

#include <fstream>

namespace {
std::string FailureOf(FunctionRef<void()> run) {
    try {
        run();
        return "none";
    } catch (const std::exception& failure) {
        return failure.what();
    }
}
}  // namespace

// A wrong option must fail, so that a developer or a script doesn't take the run for a success.
TEST(Options, InvalidValuesAreRefused) {
    struct Case {
        std::vector<const char*> words;
        const char* says;
    };
    for (auto& [words, says] : {Case{{"--shot", ""}, "--shot needs a value"},
                                {{"--after", "inf"}, "\"inf\" is not a number"},
                                {{"--size", "nanx900"}, "\"nan\" is not a number"},
                                {{"--size", "50x900"}, "between 100x100"},
                                {{"--shot", "a.png", "--script", "steps"}, "add a line to the script"}}) {
        std::vector<char*> arguments{const_cast<char*>("QuiltedLantern")};
        for (auto* word : words)
            arguments.push_back(const_cast<char*>(word));
        auto failure = FailureOf([&] { RunOptions::Parse(static_cast<int>(arguments.size()), arguments.data()); });
        EXPECT_NE(failure.find(says), std::string::npos) << failure;
    }
}

TEST(Options, ErrorsNameUnusableFileOrTemplate) {
    TempFolder folder;
    auto file = folder.path + "/empty";
    std::ofstream(file).flush();
    EXPECT_NE(FailureOf([&] { PlayScript(folder.path); }).find("can't be read"), std::string::npos);
    EXPECT_NE(FailureOf([&] { PlayScript{file}; }).find("is empty"), std::string::npos);

    RunOptions options;
    options.shot = "without a window";
    options.data = file;
    EXPECT_NE(FailureOf([&] { GameRun run(options); }).find("can't create the folder"), std::string::npos);
    options.data = folder.path;
    options.show = "UI/Popup/AlrtPopup";
    EXPECT_NE(FailureOf([&] { GameRun run(options); }).find("AlrtPopup"), std::string::npos);
}
