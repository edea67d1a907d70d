#pragma once

#include "Engine/Scene/SceneObject.h"

class BaseUserAction;
class Card;
class LevelViewController;

// Interface for objects that want to know what happens on the level screen. All its parts are listeners; other objects, for example
// something that flies, can join for a while with LevelViewController::AddListener(). If a listener throws, the others are still called.
class ILevelListener {
public:
    virtual void OnMissingCards(const List<int32_t>& cardIds) {}  // cards that the player could have played instead of drawing
    virtual void OnBeforeStartViewAction(BaseUserAction& action) {}
    virtual void OnAfterEndViewAction(BaseUserAction& action) {}
    virtual void OnBoughtCard(Card& card) {}  // it is in the stock now
    virtual void OnLevelSettled() {}  // won, lost or left: cancel what the player was about to do

protected:
    ~ILevelListener() = default;
};

// A part of the level screen other than the cards: a bar, a counter, a button. Put it into the scene of the level; the level screen finds
// it there. Other code finds it by its class: level.FindPart<UndoViewController>().
class LevelPart : public Component, public ILevelListener {
public:
    virtual void Initialize(LevelViewController& level) = 0;  // called when the engine has dealt the level
    virtual void AnimateStartFlow() {}  // plays its entrance while the level opens
    virtual void UpdateView() {}  // shows the current state; called after Initialize(), and before and after each move
    // Returns the picture of a tool that the player owns and that can still help; otherwise empty.
    virtual Ref<SceneObject> FindUsableTool() const { return {}; }

protected:
    // Something that appears where the player was tapping ignores taps for this long, because they were meant for what was there before.
    static constexpr double SecondsForHastyTaps = 0.8;
};
