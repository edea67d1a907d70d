#pragma once

#include "View/Level/LevelPart.h"
#include "View/Level/Mechanics/Airplane/AirplaneCardEffectView.h"

class AirplaneCardEffect;

// The layer in which the planes of a level fly from card to card.
class AirplaneLevelEffectView final : public LevelPart {
public:
    void Initialize(LevelViewController& level) override;

    // Lets a plane fly from one card to another. The plane may still stand on the first card, or be flying already. If `from` is null, the
    // plane comes from outside the screen; if `to` is null, it leaves the screen.
    void Send(AirplaneCardEffect& airplane, const Card* from, const Card* to, bool isTakenBack);

private:
    Ref<CardViewRenderer> FindCardView(const Card* card) const;  // empty if `card` is null
    Ref<AirplaneCardEffectView> FindFlyingPlane(const AirplaneCardEffect& airplane) const;
    Ref<AirplaneCardEffectView> DetachPlane(CardViewRenderer& card, const AirplaneCardEffect& airplane);
    Ref<AirplaneCardEffectView> DetachOrCreatePlane(CardViewRenderer& card, AirplaneCardEffect& airplane);

    Ref<LevelViewController> _level;
    Ref<SceneObject> _sky;
};
