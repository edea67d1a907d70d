#include "../SeededRun.h"
#include "GameMechanics/RestlessGame.h"
#include "LevelFiles.h"
#include "Utility/Parallel.h"

#include <gtest/gtest.h>

#include <mutex>

// Each run plays the small levels with another seed. UNDO_GAMES=200 plays this many games of every level. That takes some minutes, and
// finds faults that happen once in a hundred thousand games.
TEST(Undo, RestoresStateWhileCardsStillFly) {
    auto* wanted = std::getenv("UNDO_GAMES");
    size_t games = wanted ? std::strtoull(wanted, nullptr, 10) : 2;
    auto names = wanted ? LevelFiles::All() : LevelFiles::Small();
    std::mutex lock;
    InParallel(names.size(), [&](size_t i) {
        auto level = LevelSettings::Read(LevelFiles::Read(names[i])).Input;
        for (size_t game = 0; game < games; ++game)
            try {
                RestlessGame::Play(level, (SeededRun::Seed() * names.size() + i) * 1000003 + game);
            } catch (const std::exception& failure) {
                std::lock_guard guard(lock);
                ADD_FAILURE() << names[i] << ", game " << game << " of LEVELS_SEED=" << SeededRun::Seed() << ": " << failure.what();
                break;
            }
    });
}
