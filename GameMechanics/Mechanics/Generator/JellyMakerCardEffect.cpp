#include "GameMechanics/Mechanics/Generator/JellyMakerCardEffect.h"

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/SolitaireEngine.h"

void JellyMakerCardEffect::OnInitialized() {
    if (FactorySettings.isRandomColor)
        FactorySettings.CardFiltersList.CardFilters = {
            MyCard->Controller.RandomnessProvider.GetRandomFilter(RandomCardFilterType::RandomColor)};
}
