#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

// Remembers the random seeds with which the player has lost the current level, so that the next try gets another deal.
class UsedSeedManager {
public:
    static constexpr size_t MaxUsedSeedSize = 2;

    void Initialize();
    void Clear() { _seeds.clear(); }
    void Save();
    void AddSeed(int64_t seed);
    void ClearSeeds(int64_t exclude);
    const std::vector<int64_t>& UsedSeeds() const { return _seeds; }

private:
    std::vector<int64_t> _seeds;  // the oldest first
};
