#pragma once

#include "View/Level/LevelPart.h"
#include "View/Level/Mechanics/Airplane/AirplaneCardEffectView.h"

class AirplaneCardEffect;

// The sky of a level with planes: the layer in which they fly from card to card.
class AirplaneLevelEffectView final : public LevelPart {
public:
    void Initialize(LevelViewController& level) override;

    // The plane may still stand on the card that it leaves, fly already, or come from outside.
    void Send(AirplaneCardEffect& airplane, const Card* from, const Card* to, bool isTakenBack);

private:
    Ref<AirplaneCardEffectView> FindInTheSky(const AirplaneCardEffect& airplane) const;
    Ref<AirplaneCardEffectView> TakeFrom(CardViewRenderer& card, const AirplaneCardEffect& airplane);
    Ref<AirplaneCardEffectView> TakeOrMake(CardViewRenderer& card, AirplaneCardEffect& airplane);

    Ref<LevelViewController> _level;
    Ref<SceneObject> _sky;
};
