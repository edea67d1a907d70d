#include "View/Level/Mechanics/Propeller/FlyingObjectView.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/UserActions/BaseCardAction.h"
#include "Utility/Random/Random.h"
#include "View/Level/LevelViewController.h"

COMPONENT(FlyingObjectView, Component, sfxName, appearSfxName)

Ref<FlyingObjectView> FlyingObjectView::Create(PropellerSkin skin, Ref<SceneObject> holder) {
    auto* name = skin == PropellerSkin::Balloon       ? "Cards/FlyingObjects/BalloonView"
                 : skin == PropellerSkin::SuperCopter ? "Cards/FlyingObjects/SuperZeppelinView"
                                                      : "Cards/FlyingObjects/ZeppelinView";
    return SceneObject::FromTemplate(name, holder)->Get<FlyingObjectView>();
}

void FlyingObjectView::Init(float startScale) {
    Object().SetLocalScale(startScale);
    Tween::Scale(Object(), 1, 0.2f);
}

bool FlyingObjectView::LiesLeft(Vector3 target) const {
    auto place = Object().Position();
    return target.x < place.x && target.y != place.y;
}

// Flies to the card, even if the card moves during the flight.
Tween FlyingObjectView::DoDynamicMove(Ref<CardViewRenderer> card, float duration) {
    UpdateRotation(GetTargetPosition(*card));
    if (!appearSfxName.empty())
        AudioManager::Instance().PlaySfx(appearSfxName);
    auto from = Object().Position(), last = GetTargetPosition(*card);
    return Tween::Run(duration, {*this,
                                 [this, card, from, last](float progress) mutable {
                                     if (card)
                                         last = GetTargetPosition(*card);
                                     Object().SetPosition(from + (last - from) * std::clamp(progress, 0.0f, 1.0f));
                                 }})
        .Ease(MoveEase())
        .On(*this);
}

void FlyingObjectView::OnUpdate() {
    if (_cardToFollow)
        Object().SetPosition(GetTargetPosition(*_cardToFollow));
    if (!_flyingSound && !(_flyingSound = AudioManager::Instance().LoadSfx(sfxName)))
        return;
    _nextSound -= Time::Delta();
    if (_nextSound > 0)
        return;
    AudioManager::Instance().PlaySfxClip(_flyingSound);
    _nextSound = _flyingSound->Length();
}

void FlyingObjectView::FlyCopterOutside() {
    StopWatching();
    FollowTarget({});
    Tween::KillAll(*this);
    constexpr float Away = 1500;
    auto centre = Object().Parent()->Position();
    Vector3 end = centre + Vector3{FreeRandom().NextDouble() < 0.5 ? -Away : Away, Away};
    UpdateRotation(end);
    Tween::Jump(Object(), end, 50, 1, 0.7f).Ease(Ease::InQuad).OnComplete({*this, [this] { Object().Destroy(); }});
}

// ---- Choosing a better card

void FlyingObjectView::Watch(PropellerAction& move, LevelViewController& level) {
    _move = &move;
    _level = level;
    level.AddListener(Ref<ILevelListener>(this, GetLife()));
}

void FlyingObjectView::StopWatching() {
    if (_level)
        _level->RemoveListener(*this);
    _level = {};
}

void FlyingObjectView::OnBeforeStartViewAction(BaseUserAction& action) {
    if (_level && action.AsCardAction() && _move->ChooseAgain(_level->SolitaireEngine()))
        _hasNewTarget = true;
}
