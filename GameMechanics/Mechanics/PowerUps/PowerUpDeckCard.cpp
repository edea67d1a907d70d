#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCard.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCardAction.h"

#include <algorithm>

std::optional<::CardType> PowerUpDeckCard::TypeOf(RewardType powerUp) {
    auto type = powerUp == RewardType::BalloonPowerUp    ? ::CardType::BalloonPowerUp
                : powerUp == RewardType::MagnetPowerUp   ? ::CardType::MagnetPowerUp
                : powerUp == RewardType::ZeppelinPowerUp ? ::CardType::ZeppelinPowerUp
                                                         : static_cast<::CardType>(0);
    return CardFactory::HasKind(type) ? std::optional(type) : std::nullopt;
}

bool PowerUpDeckCard::CanTake(const Card& card) const {
    return card.IsInPlay() && card.IsOpen() && card.CanBeUsedByPowerUp(GetMyMappingBaseRewardType());
}

bool PowerUpDeckCard::IsPlayable() const {
    auto cards = Controller.TableController.GetTableCards();
    return std::any_of(cards.begin(), cards.end(), [&](auto* card) { return CanTake(*card); });
}

BaseUserAction* PowerUpDeckCard::CreateActionOn(Card& tapped) { return IsPlayable() ? &TakeCard(tapped) : nullptr; }

bool PowerUpDeckCard::IsImpactingStreakOnPlay() const { return Controller.LevelConfig().LevelStreakSettings.PowerUpsImpactStreaksOnPlay; }
bool PowerUpDeckCard::ShouldResetStreakOnStock() const { return Controller.LevelConfig().LevelStreakSettings.PowerUpsImpactStreaksOnStock; }
