#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Scene/SceneObject.h"
#include "Records/User/User.h"

class UserProfileComponent;

// A player on the pond, standing on a little stand.
class PathWalker : public Component {
public:
    Ref<UserProfileComponent> user;
    Ref<SceneObject> stand, myStand;  // only one of them is active

    void SetUser(const User& who);
};

// The picture of the pond, scaled to the height of its parent.
class WalkingPathPond : public Component {
private:
    void OnLayout() override { Object().SetLocalScale(Object().Parent()->Size().y / Object().Size().y); }
};

// The splash where a player falls into the water.
class WalkingPathExitPointVfx : public Component {
public:
    Ref<SceneObject> waterSplash, waterRipple;

private:
    void OnStarted() override { StartRoutine(Splash()); }
    Routine Splash();
};

// A group of players on a stop of the path, or during the search for players. The player stands in front.
class WalkingPathPoint : public Component {
public:
    using Players = std::vector<Ref<PathWalker>>;

    Ref<SceneObject> people;
    std::vector<Ref<SceneObject>> exitPoints;
    std::vector<int> rows = {2, 4, 3};  // players in each row behind the one in front; the last number counts for all further rows
    float rowHeight = 52;

    // The first users of the list are the first to fall.
    void Initialize(const std::vector<const User*>& users);
    const Players& GetPlayers() const { return _players; }
    float GetScale(int slot) const { return FindSlot(slot).scale; }  // slot 0 is in front
    void HidePlayers() { people->Get<CanvasGroup>()->alpha = 0; }
    void ShowPlayers();  // fades them in within a second

    // All except the first `losers` jump to the next stop, the one in front before the others. Both routines end
    // when the last player has landed.
    Routine AnimateWinners(Ref<WalkingPathPoint> next, int losers);
    Routine AnimateLosers();  // the players who are still here fall into the water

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
