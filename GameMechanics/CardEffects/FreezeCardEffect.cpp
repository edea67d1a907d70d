#include "GameMechanics/CardEffects/FreezeCardEffect.h"

#include "GameMechanics/Cards/Card.h"

bool FreezeCardEffect::CanPlayOnCard(Card& card) { return MyCard->CanPlayOnOtherCard(card, false); }
