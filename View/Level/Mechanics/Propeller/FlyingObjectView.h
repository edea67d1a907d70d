#pragma once

#include "Engine/Tweens/Tween.h"
#include "GameMechanics/Mechanics/Propeller/PropellerAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Cards/CardViewRenderer.h"
#include "View/Level/LevelPart.h"

// Base class for the view of a copter in the air. The copter flies to a card, stays with the card until it lies in its new place, and then
// leaves the screen at the top. During the flight it can look for a better card after each move, see Watch().
class FlyingObjectView : public Component, public ILevelListener {
public:
    std::string sfxName = "Level/copter_flying", appearSfxName;

    static Ref<FlyingObjectView> Create(PropellerSkin skin, Ref<SceneObject> holder);

    virtual void Init(float startScale);
    virtual Tween DoDynamicMove(Ref<CardViewRenderer> card, float duration);
    virtual void FollowTarget(Ref<CardViewRenderer> card) { _cardToFollow = card; }
    void FlyCopterOutside();

    // From now on the copter chooses its card again whenever a card is played.
    void Watch(PropellerAction& move, LevelViewController& level);
    void StopListening();
    bool HasNewTarget() const { return _hasNewTarget; }
    void ClearNewTarget() { _hasNewTarget = false; }

protected:
    void OnUpdate() override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    virtual Vector3 GetTargetPosition(const CardViewRenderer& card) const { return card.Object().Position(); }
    virtual Ease MoveEase() const { return Ease::Linear; }
    virtual void UpdateRotation(Vector3 target) = 0;
    void Tilt(float degrees) { Tween::LocalRotate(Object(), {0, 0, degrees}, 0.2f); }
    bool IsTargetLeft(Vector3 target) const;

    Ref<CardViewRenderer> _cardToFollow;

private:
    PropellerAction* _move = nullptr;
    Ref<LevelViewController> _level;
    bool _hasNewTarget = false;
    std::shared_ptr<Sound::Clip> _flyingSound;
    float _secondsUntilSound = 0;
};
