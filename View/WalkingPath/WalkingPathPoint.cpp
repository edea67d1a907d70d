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

WalkingPathPoint::Slot WalkingPathPoint::FindSlot(int index) const {
    constexpr float Width = 76, MoreInFront = 56;  // extra distance to the player in front, who is larger
    if (index == 0)
        return {{0, 14, 0}, 1.08f};
    auto countIn = [this](int row) { return std::max(1, rows[std::min(static_cast<size_t>(row), rows.size() - 1)]); };
    int place = index - 1, row = 0;
    for (; place >= countIn(row); ++row)
        place -= countIn(row);
    float x = (static_cast<float>(place) - static_cast<float>(countIn(row) - 1) / 2) * Width;
    if (row == 0)
        x += x > 0 ? MoreInFront : -MoreInFront;
    float unevenness = static_cast<float>(index * 3 % 4) * 2 - 3;
    return {{x, 38 + static_cast<float>(row) * rowHeight + unevenness, 0}, std::max(0.7f, 0.86f - 0.05f * static_cast<float>(row))};
}

void WalkingPathPoint::Initialize(const std::vector<const User*>& users) {
    people->DestroyChildren();
    _players.clear();
    Ref<SceneObject> me;
    int slot = static_cast<int>(std::count_if(users.begin(), users.end(), [](auto* user) { return !user->IsMe(); }));
    for (auto* user : users) {
        auto place = FindSlot(user->IsMe() ? 0 : slot--);
        auto walker = SceneObject::FromTemplate("UI/Popup/HomeScreen/WalkingPath/PathWalker", people)->Get<PathWalker>();
        walker->SetUser(*user);
        walker->Object().SetLocalPosition(place.place);
        walker->Object().SetLocalScale(place.scale);
        _players.push_back(walker);
        if (user->IsMe())
            me = walker->Object();
    }
    if (me)
        me->MoveToFront();
}

void WalkingPathPoint::ShowPlayers() { TweenExtensions::DoGroupFade(people->Get<CanvasGroup>(), 1, 1); }

// ---- Next stop

Routine WalkingPathPoint::AnimateWinners(Ref<WalkingPathPoint> next, int losers) {
    next->Object().MoveToFront();  // so that no player jumps behind the old stop
    auto firstWinner = _players.begin() + std::min(losers, static_cast<int>(_players.size()));
    Players jumpers(firstWinner, _players.end());
    _players.erase(firstWinner, _players.end());
    RunningRoutine last;
    for (size_t i = 0; i < jumpers.size(); ++i) {
        bool isLast = i + 1 == jumpers.size();
        jumpers[i]->Object().SetParent(next->people);
        last = StartRoutine(JumpTo(jumpers[i], next->FindSlot(static_cast<int>(jumpers.size() - 1 - i)),
                                   isLast ? 0 : 0.8f + 0.02f * static_cast<float>(i)));
    }
    next->_players = std::move(jumpers);
    co_await Until([last] { return !last.IsRunning(); });
}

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
        StartRoutine(FallIn(_players[i], exitPoints[i]));
    co_await Seconds(_players.empty() ? 0 : 0.4);
}

Routine WalkingPathPoint::FallIn(Ref<PathWalker> walker, Ref<SceneObject> exit) {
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
