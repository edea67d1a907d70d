#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Scene/SceneObject.h"
#include "Records/User/User.h"

class UserProfileComponent;

// A player in the event Across the Pond, who stands on a little stand.
class PathWalker : public Component {
public:
    Ref<UserProfileComponent> user;
    Ref<SceneObject> stand, myStand;  // myStand is for the player of this device, stand for all others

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

// Shows a group of players at a stop of the path, or while the game searches for players. The player of this device stands in front.
class WalkingPathPoint : public Component {
public:
    using Players = std::vector<Ref<PathWalker>>;

    Ref<SceneObject> people;
    std::vector<Ref<SceneObject>> exitPoints;
    std::vector<int> rows = {2, 4, 3};  // players in each row behind the one in front; the last number counts for all further rows
    float rowHeight = 52;

    // The players who will fall into the water must come first in the list.
    void Initialize(const std::vector<const User*>& users);
    const Players& GetPlayers() const { return _players; }
    float GetScale(int slot) const { return FindSlot(slot).scale; }  // slot 0 is in front
    void HidePlayers() { people->Get<CanvasGroup>()->alpha = 0; }
    void ShowPlayers();  // fades them in within a second

    // All players except the first `losers` jump to the next stop. The one in front jumps first. The routine ends when that player has
    // landed; the others jump a moment later.
    Routine AnimateWinners(Ref<WalkingPathPoint> next, int losers);
    Routine AnimateLosers();  // the players who are still here fall into the water; ends when they have reached it

private:
    struct Slot {
        Vector3 place;
        float scale;
    };
    Slot FindSlot(int index) const;
    Routine JumpTo(Ref<PathWalker> walker, Slot slot, float delay);
    Routine FallIntoWater(Ref<PathWalker> walker, Ref<SceneObject> exit);

    Players _players;  // from back to front
};
