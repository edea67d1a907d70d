#include "GameMechanics/Mechanics/Boosters/Booster.h"

#include "GameMechanics/Mechanics/Boosters/BroomDeckCardAction.h"
#include "GameMechanics/Mechanics/Boosters/TransformJokerAction.h"
#include "GameMechanics/Mechanics/Boosters/TrashCanAction.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Utility/Log.h"

#include <algorithm>

namespace {
template <class Action>
BoosterAction& Make(SolitaireEngine& engine, Card& target) {
    return engine.Make<Action>(target);
}

constexpr Booster Boosters[] = {
    {RewardType::TrashCan, &Make<TrashCanAction>, "deck_card_54", "Boosters/booster_trash_can_description", false},
    {RewardType::HappyJoker, &Make<TransformJokerAction>, "deck_card_55", "Boosters/booster_joker_description", true},
    {RewardType::Broom, &Make<BroomDeckCardAction>, "deck_card_56", "Boosters/booster_broom_description", true},
};
}  // namespace

std::span<const Booster> Booster::All() { return Boosters; }

const Booster& Booster::Get(RewardType type) {
    for (auto& booster : Boosters)
        if (booster.Type == type)
            return booster;
    throw std::runtime_error(Compose(type, " is no booster"));
}

bool Booster::CanBeUsedOn(const Card& card) const {
    if (!card.IsInPlay() || !card.IsOpen())
        return false;
    bool hasColor = const_cast<Card&>(card).AsFilterable();
    return (hasColor || !NeedsCardWithColor) && card.CanBeUsedByBooster(Type);
}

bool Booster::IsPlayable(SolitaireEngine& engine) const {
    auto cards = engine.TableController.GetTableCards();
    return std::any_of(cards.begin(), cards.end(), [&](auto* card) { return CanBeUsedOn(*card); });
}
