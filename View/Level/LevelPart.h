#pragma once

#include "Engine/Scene/SceneObject.h"

class BaseUserAction;
class Card;
class LevelViewController;

// Interface for objects that are notified of what happens on the level screen. All LevelParts are listeners. Other objects, for example a
// copter in flight, can join for a while with LevelViewController::AddListener(). If a listener throws, the others are still called.
class ILevelListener {
public:
    virtual void OnMissingCards(const List<int32_t>& cardIds) {}  // the player has drawn a card, but could have played these
    virtual void OnBeforeStartViewAction(BaseUserAction& action) {}
    virtual void OnAfterEndViewAction(BaseUserAction& action) {}
    virtual void OnBoughtCard(Card& card) {}  // the card is in the stock now
    virtual void OnLevelSettled() {}  // the level is won, lost or left: cancel what the player was about to do

protected:
    ~ILevelListener() = default;
};

// A part of the level screen other than the cards: a bar, a counter, a button. Put it into the scene of the level; the level screen finds
// it there. Other code finds it by its class: level.FindPart<UndoViewController>().
class LevelPart : public Component, public ILevelListener {
public:
    virtual void Initialize(LevelViewController& level) = 0;  // called when the engine has dealt the level
    virtual void AnimateStartFlow() {}  // plays the part's entrance while the level opens
    virtual void UpdateView() {}  // shows the current state; called after Initialize(), and before and after each move
    // Returns the picture of a tool that the player owns and that can still help, for example a booster. Otherwise returns an empty Ref.
    virtual Ref<SceneObject> FindUsableTool() const { return {}; }

protected:
    // A part that appears where the player was tapping ignores taps for this long, because they were meant for what was there before.
    static constexpr double SecondsIgnoringTaps = 0.8;
};
