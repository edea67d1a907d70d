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
    void UpdateRotation(Vector3 target) override { Tilt(LiesLeft(target) ? -5 : 5); }

    Tween DoDynamicMove(Ref<CardViewRenderer> card, float duration) override {
        _tied = card;
        ShowRopes(0);
        Tween::Run(0.25f, {*this, [this](float length) { _length = length; }}).Delay(0.55f).On(*topLeft);
        return FlyingObjectView::DoDynamicMove(card, duration);
    }
    void FollowTarget(Ref<CardViewRenderer> card) override {
        FlyingObjectView::FollowTarget(card);
        Tween::KillAll(*topLeft);
        _tied = card;
        ShowRopes(card ? 1.0f : 0.0f);
    }

    void OnLateUpdate() override { ShowRopes(_length); }

    void ShowRopes(float length) {
        _length = _tied ? length : 0;
        Stretch(*topLeft, 0.1f);
        Stretch(*topRight, 0.9f);
    }
    // Draws a rope from the basket to a point near an upper corner of the card.
    void Stretch(SceneObject& rope, float across) {
        if (!_tied || _length <= 0)
            return rope.SetLocalScale(0);
        auto rect = _tied->Object().Rect();
        auto end = _tied->Object().ToWorld({rect.min.x + rect.Size().x * across, rect.min.y + rect.Size().y * 0.8f});
        auto way = rope.Position() - end;
        rope.SetRotation(Quaternion::Of({0, 0, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> - 90}));
        float unit = rope.Size().y * rope.Parent()->WorldScale().y;
        rope.SetLocalScale(_length * way.Length() / std::max(1.0f, unit));
    }

    Ref<CardViewRenderer> _tied;
    float _length = 0;
};
COMPONENT(BalloonFlyingView, FlyingObjectView, topLeft, topRight)
