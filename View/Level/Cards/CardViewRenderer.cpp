#include "View/Level/Cards/CardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "Settings/AnimationSettings.h"
#include "View/Level/Cards/CardAnimations.h"
#include "View/Level/Effects/EffectViewFactory.h"
#include "View/Level/LevelViewController.h"

#include <cmath>

COMPONENT(CardViewRenderer, TableViewRenderer, rootHolderTransform, dissolveEffect)

// ---- Taps

void CardViewRenderer::OnClick(const Touch&) {
    if (Data && !Data->Interactable)
        return;
    VibrationManager::Vibrate();
    if (ViewController)
        ViewController->OnCardClicked(*this);
}

// ---- Effects

template <class Call>
void CardViewRenderer::ForEachEffect(Call call) {
    for (auto& [type, view] : std::map(MyEffects))  // copied, because a view may add or remove others
        if (view)
            Guard("the view of an effect", [&] { call(*view); });
}

// Creates the views of everything on the card that changes how it behaves, for example ice. Replaces the views that it has.
void CardViewRenderer::PopulateEffects() {
    auto oldEffects = std::exchange(MyEffects, {});
    for (auto& [type, view] : oldEffects)
        if (view)
            view->Object().Destroy();

    if (!Data)
        return;
    for (auto* effect : Data->GetEffects())
        AddEffect(*effect);
}

// Shows something on the card that changes how it behaves, for example ice. Creates a view for it.
void CardViewRenderer::AddEffect(BaseCardEffect& effect) {
    if (!effect.HasVisual())
        return;
    if (GetEffectView(effect.EffectType())) {
        LogError(Compose("Already has effect ", NameOf(effect.EffectType())));
        return;
    }

    // If the effect can't be drawn, the card can still be played.
    Ref<BaseCardEffectView> view;
    bool isDrawn = Guard(Compose("the view of ", NameOf(effect.EffectType())), [&] {
        view = EffectViewFactory::Create(effect, Object());
        view->Attach(effect, *this);
    });
    if (isDrawn)
        MyEffects[effect.EffectType()] = view;
    else if (view)
        view->Object().Destroy();
}

// Adds an effect whose view already exists, for example a plane that has landed on this card. `reattach` connects the view with this card;
// leave it out if that has already been done.
void CardViewRenderer::AddEffect(Ref<BaseCardEffectView> view, bool reattach) {
    auto type = view->CardEffect->EffectType();
    if (GetEffectView(type)) {
        LogError(Compose("Already has effect ", NameOf(type)));
        return;
    }
    MyEffects[type] = view;
    if (reattach)
        view->Reattach(*this);
}

// Removes the view of an effect. Some views first play an animation.
void CardViewRenderer::FinishEffect(CardEffectType type) {
    if (MyEffects.empty()) {
        LogError("There are no effects");
        return;
    }
    auto view = GetEffectView(type);
    MyEffects.erase(type);
    if (view)
        view->OnRemove();
}

void CardViewRenderer::RemoveEffectSilentlyEqual(const BaseCardEffectView& view) {
    std::erase_if(MyEffects, [&](auto& entry) { return entry.second == &view; });
}

Ref<BaseCardEffectView> CardViewRenderer::GetEffectView(CardEffectType type) const {
    auto found = MyEffects.find(type);
    return found == MyEffects.end() ? Ref<BaseCardEffectView>() : found->second;
}

// The card lies face up, so effects such as ice become visible on it. But not while a move animates the card (shouldIgnore).
void CardViewRenderer::ShowEffectsOnFaceUp(bool shouldIgnore) {
    if (!shouldIgnore)
        ForEachEffect([](auto& view) { view.OnFaceUp(); });
}

void CardViewRenderer::ShowEffectsOnFaceDown(bool shouldIgnore) {
    if (!shouldIgnore)
        ForEachEffect([](auto& view) { view.OnFaceDown(); });
}

void CardViewRenderer::UpdateView() {
    ForEachEffect([](auto& view) { view.UpdateView(); });
}

void CardViewRenderer::OnBeforeStartViewAction(BaseUserAction& action) {
    if (!Data->IgnoreViewUpdates)
        ForEachEffect([&](auto& view) { view.OnBeforeStartViewAction(action); });
}

void CardViewRenderer::OnAfterEndViewAction(BaseUserAction& action) {
    if (!Data->IgnoreViewUpdates)
        ForEachEffect([&](auto& view) { view.OnAfterEndViewAction(action); });
}

// Hides a card that has left the level, in case the move that removed it hasn't hidden it.
void CardViewRenderer::OnFinishViewAction(BaseUserAction&) {
    auto& engine = ViewController->SolitaireEngine();
    bool isInLevel = Data->InTable() || engine.WastePileController.IsInWaste(*Data) || engine.StockController.GetCardIndex(*Data) >= 0;
    if (!isInLevel && !Tween::ExistsFor(Object()) && !ViewController->IsShownByMove(*Data))
        Object().SetActive(false);
}

void CardViewRenderer::OnShownBoosterInfo() {
    ForEachEffect([](auto& view) { view.OnShownBooster(); });
}
void CardViewRenderer::OnHideBoosterInfo() {
    ForEachEffect([](auto& view) { view.OnHideBooster(); });
}
void CardViewRenderer::OnPropellerAttached() {
    ForEachEffect([](auto& view) { view.OnPropellerAttached(); });
}

// ---- Looks

// Returns the part of the table that the card takes up. The table is scaled so that all these parts fit on the screen.
std::optional<Rect> CardViewRenderer::VisibleRect() const {
    if (Data->GetEffect(CardEffectType::DirectionalScrollHiddenEffect) || Data->GetEffect(CardEffectType::LuggageTrack))
        return std::nullopt;  // the view of the carrier, for example a belt, includes the places of its cards

    auto centre = Data->GetPosition().Flat();
    auto halfSize = CardUtil::RegularCardSize * 0.5f;
    Rect rect{centre - halfSize, centre + halfSize};
    for (auto& [type, view] : MyEffects) {
        if (!view)
            continue;
        if (view->HidesCard())
            return std::nullopt;
        view->ExpandBounds(rect);
    }
    return rect;
}

// Returns whether the card may lie face up: no other card covers it, and no effect on it keeps it face down.
bool CardViewRenderer::CanReveal() const {
    if (!TableViewRenderer::CanReveal() || !Data->IsOpen() || !Data->InTable() ||
        ViewController->levelTableViewController->KeepsCardsFaceDown)
        return false;

    for (auto& [type, view] : MyEffects)
        if (view && !view->CanRevealCard())
            return false;
    return true;
}

void CardViewRenderer::UpdateAlpha(float alpha) {
    for (auto& graphic : Object().FindAllInSubtree<Graphic>(/*withInactive=*/true))
        graphic->SetAlpha(alpha);
}

void CardViewRenderer::DoAlphaAnimation(float endValue, float duration, float initialValue, float delay) {
    TweenExtensions::DoFullAlpha(Object(), endValue, duration, initialValue, Ease::Linear, delay);
}

// Turns a card over: first the visible side turns away, then the other side turns into view.
Tween CardViewRenderer::TurnCard(float duration, float delay, Ref<SceneObject> hidingPart, Ref<SceneObject> showingPart,
                                 Callback<> callback) {
    // The card is tilted, and turns by 70 degrees only: at 90 degrees it would be invisible for a moment. It turns fastest where it looks
    // narrowest.
    constexpr Vector3 Narrowest{0, 70, -15};
    auto switchParts = [hidingPart, showingPart, Narrowest] {
        if (hidingPart)
            hidingPart->SetActive(false);
        showingPart->SetLocalDegrees(Narrowest);
        showingPart->SetActive(true);
    };

    auto turn = Tween::Sequence().On(*showingPart);
    if (delay > 0)
        turn.AppendInterval(delay);
    turn.Append(Tween::LocalRotate(hidingPart, Narrowest, duration).Ease(Ease::InQuad));
    if (duration > 0)
        AudioManager::Instance().PlaySfx("Level/reveal_card");
    turn.AppendCallback({*showingPart, switchParts});
    turn.Append(Tween::LocalRotate(showingPart, {}, duration));
    turn.OnComplete(std::move(callback));
    return turn;
}

void CardViewRenderer::OnMissedPlay() {
    if (!Data->IgnoreViewUpdates)
        ShakeCard(0.4f, 10, 95);
}

std::string CardViewRenderer::ShakeId() const { return Data ? Compose("ShakeCardId_", Data->Id) : "ShakeCardId_"; }

void CardViewRenderer::Refuse() {
    if (Data->InTable() && Data->IsOpen())
        ShakeCard(0.4f, 10, 95);
}

// Does nothing during a flight, because the card would keep the size and the rotation of that moment.
void CardViewRenderer::ShakeCard(float duration, int vibrato, float randomness) {
    if (Tween::ExistsFor(Object()))
        return;
    Tween::ShakeScale(Object(), {0, 0.15f, 0}, duration, {.swings = vibrato, .randomness = randomness, .fades = false}).Id(ShakeId());
    Tween::ShakeRotation(Object(), {0, 0, 10}, duration, {.swings = vibrato, .randomness = randomness});
    AudioManager::Instance().PlaySfx("Level/card_shake");
}

void CardViewRenderer::StopShaking() {
    if (!IsShaking())
        return;
    Tween::KillAll(ShakeId());
    Object().SetLocalScale(1);
    Object().SetRotation(Quaternion::Of(Data->GetSettings().rotation));
}

// ---- Movement

// Also resets the inner holder, which may still be squashed by a flight that was cut short, or tilted by the mallet of a cutting board.
void CardViewRenderer::StopMoving() {
    StopShaking();
    Tween::KillAll(Object());
    if (!rootHolderTransform)
        return;

    Tween::KillAll(*rootHolderTransform);
    rootHolderTransform->SetLocalScale(1);
    rootHolderTransform->SetLocalRotation({});
}

// When the level opens, the card flies to its place on the table. If no other card covers it, it turns face up there.
void CardViewRenderer::FlyIn(float delay) {
    auto& animations = AnimationSettings::Instance();
    Vector3 position = Data->GetSettings().position;
    Vector3 rotation = Data->GetSettings().rotation;
    float duration = (position - Object().LocalPosition()).Length() / animations.flyInSpeed;
    auto onArrived = [this] {
        EnableEventTrigger();
        ForEachEffect([](auto& view) { view.OnEndFlyIn(); });
        if (CanReveal())
            TurnFaceUp(0.25f, 0);
    };

    DisableEventTrigger();
    ForEachEffect([&](auto& view) { view.OnStartFlyIn(duration, delay); });
    CardAnimations::AnimateShadow(*this, duration).Delay(delay);
    Tween::LocalMove(Object(), position, duration).Delay(delay).Ease(animations.flyInEase).OnComplete({*this, onArrived});
    Tween::Rotate(Object(), rotation, 0.8f * duration).Delay(delay);
}

// Lets the card jump to another place, or fly there in a straight line without hasJumpPower. isLocalJump: the target is a position in the
// new parent instead of one on the screen.
Tween CardViewRenderer::JumpCard(Ref<SceneObject> newParent, Vector3 targetPosition, Vector3 targetRotation, bool isLocalJump,
                                 bool hasJumpPower, float speed) {
    auto& animations = AnimationSettings::Instance();
    StopMoving();
    if (newParent)
        Object().SetParent(newParent);

    auto start = isLocalJump ? Object().LocalPosition() : Object().Position();
    float landingTime = (targetPosition - start).Length() / (speed > 0 ? speed : animations.landingJumpSpeed);
    float power = hasJumpPower ? animations.cardJumpPower : 0;
    float jumpTime = hasJumpPower ? animations.jumpDuration : 0;
    if (!hasJumpPower)
        landingTime += animations.jumpDuration / 2;
    landingTime = std::max(landingTime, animations.minLandingDuration);

    auto jump = Tween::Sequence().On(Object());
    jump.Append(isLocalJump ? TweenExtensions::DoProperLocalJump(Object(), targetPosition, power, 1, jumpTime, landingTime)
                            : Tween::Jump(Object(), targetPosition, power, 1, landingTime));
    jump.Ease(animations.jumpEase);
    jump.Join(Tween::Scale(Object(), 1, landingTime));
    jump.Join(CardAnimations::AnimateShadow(*this, landingTime));

    auto worldTarget = isLocalJump ? Object().Parent()->ToWorld(targetPosition) : targetPosition;
    RotateCard(worldTarget, targetRotation, (jumpTime + landingTime) * 0.8f);
    return jump;
}

// Rotates the card in the direction of its flight, by at least half a turn and at most one and a half.
void CardViewRenderer::RotateCard(Vector3 targetPosition, Vector3 targetRotation, float duration) {
    float fullTurn = Object().Position().x < targetPosition.x ? -360.0f : 360.0f;
    float currentAngle = std::fmod(Object().Rotation().Degrees().z + 360, 360.0f);
    float angleToTurn = targetRotation.z + fullTurn - currentAngle;
    if (std::abs(angleToTurn) < 180)
        angleToTurn += fullTurn;
    else if (std::abs(angleToTurn) > 540)
        angleToTurn -= fullTurn;
    Tween::Rotate(Object(), {0, 0, angleToTurn}, duration, RotateMode::AddWorld).Ease(Ease::Linear);
}

void CardViewRenderer::UpdatePileSiblingIndex() {
    if (ViewController)
        Object().SetSiblingIndex(ViewController->SolitaireEngine().WastePileController.IndexOf(*Data));
}

void CardViewRenderer::AssignLayoutElement() { Object().GetOrAdd<::LayoutElement>()->preferredWidth = Object().Size().x; }

void CardViewRenderer::ShowTurningToWildCardVfx(float duration) {
    if (!dissolveEffect)
        return;
    auto cover = Ref<SceneObject>(dissolveEffect->Object());
    cover->SetActive(true);
    dissolveEffect->AnimateDissolve(duration).OnKill({*cover, [cover] { cover->SetActive(false); }});
}
