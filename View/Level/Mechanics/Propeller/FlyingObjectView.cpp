#include "View/Level/Mechanics/Propeller/FlyingObjectView.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/UserActions/BaseCardAction.h"
#include "Utility/Random/Random.h"
#include "View/Level/LevelViewController.h"

COMPONENT(FlyingObjectView, Component, sfxName, appearSfxName)

static const char* GetTemplatePath(PropellerSkin skin) {
    switch (skin) {
    case PropellerSkin::Balloon: return "Cards/FlyingObjects/BalloonView";
    case PropellerSkin::SuperCopter: return "Cards/FlyingObjects/SuperZeppelinView";
    default: return "Cards/FlyingObjects/ZeppelinView";
    }
}

Ref<FlyingObjectView> FlyingObjectView::Create(PropellerSkin skin, Ref<SceneObject> holder) {
    return SceneObject::FromTemplate(GetTemplatePath(skin), holder)->Get<FlyingObjectView>();
}

void FlyingObjectView::Init(float startScale) {
    Object().SetLocalScale(startScale);
    Tween::Scale(Object(), 1, 0.2f);
}

bool FlyingObjectView::IsTargetLeft(Vector3 target) const {
    auto position = Object().Position();
    return target.x < position.x && target.y != position.y;
}

// Flies to the card, even if the card moves during the flight.
Tween FlyingObjectView::DoDynamicMove(Ref<CardViewRenderer> card, float duration) {
    UpdateRotation(GetTargetPosition(*card));
    if (!appearSfxName.empty())
        AudioManager::Instance().PlaySfx(appearSfxName);

    auto start = Object().Position();
    auto target = GetTargetPosition(*card);
    auto move = [this, card, start, target](float progress) mutable {
        if (card)
            target = GetTargetPosition(*card);
        Object().SetPosition(start + (target - start) * std::clamp(progress, 0.0f, 1.0f));
    };
    return Tween::Run(duration, {*this, move}).Ease(MoveEase()).On(*this);
}

// Stays with the card that the copter carries, and plays the sound of the copter again and again.
void FlyingObjectView::OnUpdate() {
    if (_cardToFollow)
        Object().SetPosition(GetTargetPosition(*_cardToFollow));

    if (!_flyingSound)
        _flyingSound = AudioManager::Instance().LoadSfx(sfxName);
    if (!_flyingSound)
        return;
    _secondsUntilSound -= Time::Delta();
    if (_secondsUntilSound > 0)
        return;
    AudioManager::Instance().PlaySfxClip(_flyingSound);
    _secondsUntilSound = _flyingSound->Length();
}

// Lets go of the card and leaves the screen at the top, on a random side.
void FlyingObjectView::FlyCopterOutside() {
    StopListening();
    FollowTarget({});
    Tween::KillAll(*this);

    constexpr float Distance = 1500;
    bool leavesToTheLeft = FreeRandom().NextDouble() < 0.5;
    auto centre = Object().Parent()->Position();
    Vector3 end = centre + Vector3{leavesToTheLeft ? -Distance : Distance, Distance};
    UpdateRotation(end);
    Tween::Jump(Object(), end, 50, 1, 0.7f).Ease(Ease::InQuad).OnComplete({*this, [this] { Object().Destroy(); }});
}

// ---- Choosing a better card

void FlyingObjectView::Watch(PropellerAction& move, LevelViewController& level) {
    _move = &move;
    _level = level;
    level.AddListener(Ref<ILevelListener>(this, GetLife()));
}

void FlyingObjectView::StopListening() {
    if (_level)
        _level->RemoveListener(*this);
    _level = {};
}

// The player has played a card during the flight. Another card may be the best one now, so the copter chooses again.
void FlyingObjectView::OnBeforeStartViewAction(BaseUserAction& action) {
    if (!_level || !action.AsCardAction())
        return;
    bool isOtherCard = _move->ChooseAgain(_level->SolitaireEngine());
    if (isOtherCard)
        _hasNewTarget = true;
}
