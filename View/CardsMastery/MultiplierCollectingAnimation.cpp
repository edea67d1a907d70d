#include "View/CardsMastery/MultiplierCollectingAnimation.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/CardsMastery/CardMastery.h"
#include "Utility/Log.h"

COMPONENT(MultiplierCollectingAnimation, Component, backgroundImage, amountLabel)

void MultiplierCollectingAnimation::SetImage(CardColor colour) { backgroundImage->SetSprite(GetCardMasteryTargetCard(colour)); }

void MultiplierCollectingAnimation::SetData(int32_t points) { amountLabel->SetText(Compose("+", points)); }
