#include "App/GameRun.h"
#include "Engine/Frame/Time.h"

#include "TempFolder.h"

#include <SDL.h>
#include <gtest/gtest.h>

TEST(FrameLoop, RestsWhereNothingMoves) {
    TempFolder folder;
    RunOptions options;
    options.show = "UI/Popup/AlertPopup";
    options.shot = "without a window";
    options.data = folder.path;
    GameRun game(options);
    for (int i = 0; i < 5; ++i) {  // until all is there
        game.Step(0.4f);
        game.Draw();
    }
    auto leave = [](uint32_t, void*) -> uint32_t {
        SDL_Event quit{SDL_QUIT};
        SDL_PushEvent(&quit);
        return 0;
    };
    SDL_InitSubSystem(SDL_INIT_TIMER);
    SDL_AddTimer(2000, leave, nullptr);
    auto before = Time::Frame();
    game.Play();
    auto frames = Time::Frame() - before;
    EXPECT_LT(frames, 90u);
}
