#include "View/WalkingPath/WalkingPathPoint.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/Random/Random.h"
#include "View/User/UserProfileComponent.h"

#include <algorithm>

COMPONENT(PathWalker, Component, user, stand, myStand)
COMPONENT(WalkingPathPond, Component)
COMPONENT(WalkingPathExitPointVfx, Component, waterSplash, waterRipple)
COMPONENT(WalkingPathPoint, Component, people, exitPoints, rows, rowHeight)

void PathWalker::SetUser(const User& who) {
    user->SetUser(who);
    user->SetBadge(0);
    stand->SetActive(!who.IsMe());
    myStand->SetActive(who.IsMe());
}

// A player has fallen into the water: it splashes, and a ripple spreads and fades.
Routine WalkingPathExitPointVfx::Splash() {
    AudioManager::Instance().PlaySfx("LiveEvents/WalkingPath/walking_path_water_splash");
    auto ripple = waterRipple->Get<AtlasImage>();

    Tween::Scale(waterRipple, 3, 4);
    TweenExtensions::DOSafeFade(ripple, 0.8f, 2);

    waterSplash->SetLocalScale(0.4f);
    co_await Tween::Scale(waterSplash, 1.1f, 0.2f).Ease(Ease::OutBack);
    co_await TweenExtensions::DOSafeFade(waterSplash->Get<AtlasImage>(), 0, 0.4f);
    co_await Seconds(1.4);

    co_await TweenExtensions::DOSafeFade(ripple, 0, 2);
    Object().Destroy();
}

// ---- Places of the players

// Players stand in a group: one in front (index 0), and the others in rows behind, where they are smaller. Returns the place and size of
// one.
WalkingPathPoint::Slot WalkingPathPoint::FindSlot(int index) const {
    constexpr float Distance = 76;     // between two players in a row
    constexpr float MiddleShift = 56;  // moves both halves of the first row apart, so that they don't hide behind the player in front
    if (index == 0)
        return {{0, 14, 0}, 1.08f};

    auto countPlayersInRow = [this](int row) {
        size_t rowIndex = std::min(static_cast<size_t>(row), rows.size() - 1);
        return std::max(1, rows[rowIndex]);
    };
    int row = 0;
    int indexInRow = index - 1;
    while (indexInRow >= countPlayersInRow(row)) {
        indexInRow -= countPlayersInRow(row);
        ++row;
    }

    float x = (static_cast<float>(indexInRow) - static_cast<float>(countPlayersInRow(row) - 1) / 2) * Distance;
    if (row == 0)  // this row has an even number of players, so none of them stands in the middle
        x += x > 0 ? MiddleShift : -MiddleShift;
    float unevenness = static_cast<float>(index * 3 % 4) * 2 - 3;  // so that the row doesn't look like a line
    float y = 38 + static_cast<float>(row) * rowHeight + unevenness;
    float scale = std::max(0.7f, 0.86f - 0.05f * static_cast<float>(row));
    return {{x, y, 0}, scale};
}

// Creates the players of this group. The player of this device stands in front, in slot 0. The others begin with the last slot, because
// players further back must be drawn first.
void WalkingPathPoint::Initialize(const std::vector<const User*>& users) {
    people->DestroyChildren();
    _players.clear();

    Ref<SceneObject> me;
    int nextSlot = static_cast<int>(std::count_if(users.begin(), users.end(), [](auto* user) { return !user->IsMe(); }));
    for (auto* user : users) {
        int slotIndex = 0;
        if (!user->IsMe()) {
            slotIndex = nextSlot;
            --nextSlot;
        }

        auto slot = FindSlot(slotIndex);
        auto walker = SceneObject::FromTemplate("UI/Popup/HomeScreen/WalkingPath/PathWalker", people)->Get<PathWalker>();
        walker->SetUser(*user);
        walker->Object().SetLocalPosition(slot.place);
        walker->Object().SetLocalScale(slot.scale);
        _players.push_back(walker);
        if (user->IsMe())
            me = walker->Object();
    }

    if (me)
        me->MoveToFront();
}

void WalkingPathPoint::ShowPlayers() { TweenExtensions::DoGroupFade(people->Get<CanvasGroup>(), 1, 1); }

// ---- Next stop

// After a round, all players but the losers jump to the next stop of the path. The player in front jumps first, and the others 0.8 seconds
// later. Ends when the player in front has landed, so the caller can go on while the others jump.
Routine WalkingPathPoint::AnimateWinners(Ref<WalkingPathPoint> next, int losers) {
    next->Object().MoveToFront();  // so that no player jumps behind the old stop
    // The list begins with the losers, and ends with the player in front.
    auto firstWinner = _players.begin() + std::min(losers, static_cast<int>(_players.size()));
    Players jumpers(firstWinner, _players.end());
    _players.erase(firstWinner, _players.end());

    RunningRoutine jumpOfPlayerInFront;
    for (size_t i = 0; i < jumpers.size(); ++i) {
        size_t slotIndex = jumpers.size() - 1 - i;
        bool isInFront = slotIndex == 0;
        float delay = isInFront ? 0 : 0.8f + 0.02f * static_cast<float>(i);
        jumpers[i]->Object().SetParent(next->people);
        auto jump = StartRoutine(JumpTo(jumpers[i], next->FindSlot(static_cast<int>(slotIndex)), delay));
        if (isInFront)
            jumpOfPlayerInFront = jump;
    }
    next->_players = std::move(jumpers);
    co_await Until([jumpOfPlayerInFront] { return !jumpOfPlayerInFront.IsRunning(); });
}

// Lets a player jump to a place at the next stop.
Routine WalkingPathPoint::JumpTo(Ref<PathWalker> walker, Slot slot, float delay) {
    co_await Seconds(delay);
    AudioManager::Instance().PlaySfx("LiveEvents/WalkingPath/walking_path_winner_jump");
    auto stretching = Tween::Sequence();
    stretching.Append(Tween::Scale(walker->Object(), {0.98f * slot.scale, 1.02f * slot.scale, 1}, 0.25f));
    stretching.Append(Tween::Scale(walker->Object(), slot.scale, 0.25f));
    co_await Tween::LocalJump(walker->Object(), slot.place, 60, 1, 0.4f);
}

Routine WalkingPathPoint::AnimateLosers() {
    for (size_t i = 0; i < std::min(_players.size(), exitPoints.size()); ++i)
        StartRoutine(FallIntoWater(_players[i], exitPoints[i]));
    co_await Seconds(_players.empty() ? 0 : 0.4);
}

// A player who has lost this round jumps into the water, sinks and disappears.
Routine WalkingPathPoint::FallIntoWater(Ref<PathWalker> walker, Ref<SceneObject> exit) {
    FreeRandom random;
    auto& object = walker->Object();
    object.SetParent(exit);
    AudioManager::Instance().PlaySfx("LiveEvents/WalkingPath/walking_path_loser_jump");
    float size = object.LocalScale().x;
    Tween::LocalJump(object, {}, 60, 1, 0.4f);
    Tween::LocalRotate(object, {0, 0, static_cast<float>(random.NextDouble() * 10 - 5)}, 0.6f);

    auto growing = Tween::Sequence();
    growing.Append(Tween::Scale(object, size * 1.2f, 0.3f));
    growing.Append(Tween::Scale(object, size, 0.3f));
    co_await Seconds(0.5);

    SceneObject::FromTemplate("UI/Popup/HomeScreen/WalkingPath/PathSplash", exit);
    co_await Seconds(0.1);

    auto group = walker->Object().GetOrAdd<CanvasGroup>();
    TweenExtensions::DoGroupFade(group, 0.3f, 1.3f).Ease(Ease::Linear);
    co_await Tween::LocalMoveY(walker->Object(), -25, 2);
    TweenExtensions::DoGroupFade(group, 0, 6);
}
