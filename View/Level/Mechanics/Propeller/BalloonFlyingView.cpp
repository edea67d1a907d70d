#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Mechanics/Propeller/FlyingObjectView.h"

#include <cmath>
#include <numbers>

// A copter that looks like a balloon and hovers above its card. Before it arrives, it lets down two ropes, which hold the card on the way.
class BalloonFlyingView final : public FlyingObjectView {
public:
    Ref<SceneObject> topLeft, topRight;

private:
    static constexpr float Height = 80;

    void OnCreated() override { ShowRopes(0); }
    Vector3 GetTargetPosition(const CardViewRenderer& card) const override {
        auto rect = card.Object().Rect();
        return card.Object().ToWorld({rect.Centre().x, rect.max.y}) + Vector3{0, Height};
    }
    Ease MoveEase() const override { return Ease::OutQuad; }
    void UpdateRotation(Vector3 target) override { Tilt(IsTargetLeft(target) ? -5 : 5); }

    Tween DoDynamicMove(Ref<CardViewRenderer> card, float duration) override {
        _carriedCard = card;
        ShowRopes(0);
        auto setLength = [this](float length) { _ropeLength = length; };
        Tween::Run(0.25f, {*this, setLength}).Delay(0.55f).On(*topLeft);
        return FlyingObjectView::DoDynamicMove(card, duration);
    }
    void FollowTarget(Ref<CardViewRenderer> card) override {
        FlyingObjectView::FollowTarget(card);
        Tween::KillAll(*topLeft);
        _carriedCard = card;
        ShowRopes(card ? 1.0f : 0.0f);
    }

    void OnLateUpdate() override { ShowRopes(_ropeLength); }

    void ShowRopes(float length) {
        _ropeLength = _carriedCard ? length : 0;
        Stretch(*topLeft, 0.1f);
        Stretch(*topRight, 0.9f);
    }
    // Draws a rope from the basket towards a point near an upper corner of the card. _ropeLength is the part of this distance that the rope
    // covers, from 0 to 1. cardX: 0 is the left edge of the card, 1 the right one.
    void Stretch(SceneObject& rope, float cardX) {
        if (!_carriedCard || _ropeLength <= 0) {
            rope.SetLocalScale(0);
            return;
        }

        auto card = _carriedCard->Object().Rect();
        auto end = _carriedCard->Object().ToWorld({card.min.x + card.Size().x * cardX, card.min.y + card.Size().y * 0.8f});
        auto fromEnd = rope.Position() - end;
        rope.SetRotation(Quaternion::Of({0, 0, std::atan2(fromEnd.y, fromEnd.x) * 180 / std::numbers::pi_v<float> - 90}));
        float unscaledLength = rope.Size().y * rope.Parent()->WorldScale().y;
        rope.SetLocalScale(_ropeLength * fromEnd.Length() / std::max(1.0f, unscaledLength));
    }

    Ref<CardViewRenderer> _carriedCard;
    float _ropeLength = 0;
};
COMPONENT(BalloonFlyingView, FlyingObjectView, topLeft, topRight)
