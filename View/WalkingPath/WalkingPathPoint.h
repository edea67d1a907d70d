#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Scene/SceneObject.h"
#include "Records/User/User.h"

class UserProfileComponent;

// A player on the pond, on a little stand.
class PathWalker : public Component {
public:
    Ref<UserProfileComponent> user;
    Ref<SceneObject> stand, myStand;  // one of them

    void SetUser(const User& who);
};

// Water and shores, as high as what they lie in.
class WalkingPathPond : public Component {
private:
    void OnLayout() override { Object().SetLocalScale(Object().Parent()->Size().y / Object().Size().y); }
};

// Where somebody falls into the water.
class WalkingPathExitPointVfx : public Component {
public:
    Ref<SceneObject> waterSplash, waterRipple;

private:
    void OnStarted() override { StartRoutine(Splash()); }
    Routine Splash();
};

// A group that stands together: on a stop of the path, or while it gathers. The player stands in front.
class WalkingPathPoint : public Component {
public:
    using Players = std::vector<Ref<PathWalker>>;

    Ref<SceneObject> people;
    std::vector<Ref<SceneObject>> exitPoints;
    std::vector<int> rows = {2, 4, 3};  // players in each, behind the first one; the last row counts for all that follow
    float rowHeight = 52;

    // Those who are named first fall first.
    void Initialize(const std::vector<const User*>& users);
    const Players& GetPlayers() const { return _players; }
    float GetScale(int slot) const { return FindSlot(slot).scale; }  // 0: in front
    void HidePlayers() { people->Get<CanvasGroup>()->alpha = 0; }
    void ShowPlayers();  // in a second

    // All but the first few jump to the next stop, the one in front before the others. Both end when the last one has landed.
    Routine AnimateWinners(Ref<WalkingPathPoint> next, int losers);
    Routine AnimateLosers();  // whoever is still here

private:
    struct Slot {
        Vector3 place;
        float scale;
    };
    Slot FindSlot(int index) const;
    Routine JumpTo(Ref<PathWalker> walker, Slot slot, float delay);
    Routine FallIn(Ref<PathWalker> walker, Ref<SceneObject> exit);

    Players _players;  // from back to front
};
