#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCard.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCardAction.h"
#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

std::optional<::CardType> PowerUpDeckCard::TypeOf(RewardType powerUp) {
    switch (powerUp) {
    case RewardType::BalloonPowerUp: return ::CardType::BalloonPowerUp;
    case RewardType::MagnetPowerUp: return ::CardType::MagnetPowerUp;
    case RewardType::ZeppelinPowerUp: return ::CardType::ZeppelinPowerUp;
    default: return std::nullopt;
    }
}

bool PowerUpDeckCard::CanBeUsedOn(const Card& card) const {
    return card.IsInPlay() && card.IsOpen() && card.CanBeUsedByPowerUp(GetMyMappingBaseRewardType());
}

bool PowerUpDeckCard::IsPlayable() const {
    auto cards = Controller.TableController.GetTableCards();
    return std::any_of(cards.begin(), cards.end(), [&](auto* card) { return CanBeUsedOn(*card); });
}

BaseUserAction* PowerUpDeckCard::CreateActionOn(Card& tapped) { return IsPlayable() ? &CreateActionFor(tapped) : nullptr; }

bool PowerUpDeckCard::IsImpactingStreakOnPlay() const { return Controller.LevelConfig().LevelStreakSettings.PowerUpsImpactStreaksOnPlay; }
bool PowerUpDeckCard::ShouldResetStreakOnStock() const { return Controller.LevelConfig().LevelStreakSettings.PowerUpsImpactStreaksOnStock; }
