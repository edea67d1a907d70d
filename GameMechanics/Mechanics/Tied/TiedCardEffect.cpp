#include "GameMechanics/Mechanics/Tied/TiedCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"

#include <algorithm>

CARD_EFFECT(Tied, TiedCardEffect)

namespace {
// Searches backwards from the last condition.
TiedCondition* FindMatchingCondition(const IFilterable& card, List<TiedCondition, 2>& conditions) {
    for (size_t i = conditions.size(); i-- > 0;)
        if (conditions[i].IsActive && card.IsMatching(conditions[i].CardFilter))
            return &conditions[i];
    return nullptr;
}
}  // namespace

TiedCardEffect::TiedCardEffect(CardEffectSettings& settings, Card& card) : BaseCardEffect(settings, card) {
    for (auto& filter : settings.CardFiltersList.CardFilters) {
        auto& conditions = TopConditions.size() < 2 ? TopConditions : BottomConditions;
        conditions.push_back({filter});
    }
}

bool TiedCardEffect::HasActiveConditions(const List<TiedCondition, 2>& conditions) {
    return std::any_of(conditions.begin(), conditions.end(), [](auto& condition) { return condition.IsActive; });
}

bool TiedCardEffect::IsActive() const { return BaseCardEffect::IsActive() && MyCard->InTable() && MyCard->IsOpen(); }

std::string TiedCardEffect::Describe() const {
    std::string text = "seals ";
    for (auto* conditions : {&TopConditions, &BottomConditions})
        for (auto& condition : *conditions)
            text += condition.IsActive ? '1' : '0';
    return text;
}

int TiedCardEffect::GoalCount() const { return MyCard->InTable() ? static_cast<int>(TopConditions.size() + BottomConditions.size()) : 0; }

// Ignores forced moves: OnCardForcedRemovedFromTable() handles them, whether they are follow-up moves or not.
void TiedCardEffect::OnUserAction(BaseUserAction& action) {
    if (!action.Forced)
        UpdateState(action);
}

// Seals hold ropes across this card. If the played card matches a seal, the seal breaks. Looks at the upper seals first.
void TiedCardEffect::UpdateState(BaseUserAction& action) {
    auto* play = dynamic_cast<PlayRegularCardAction*>(&action);
    auto* playedCard = play ? play->BaseCard.AsFilterable() : nullptr;
    if (!playedCard || !IsActive())
        return;

    auto* condition = FindMatchingCondition(*playedCard, TopConditions);
    if (!condition)
        condition = FindMatchingCondition(*playedCard, BottomConditions);
    if (!condition)
        return;
    condition->IsActive = false;
    _broken.SaveOldValue(action, condition);  // saves which seal has broken, so that an undo can make it whole again
}

void TiedCardEffect::OnUndoAction(BaseUndoAction& undo) {
    if (auto broken = _broken.Restore(undo))
        (*broken)->IsActive = true;
}

std::string TiedCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput&, const CardSettingsInfo&) {
    return settings.CardFiltersList.CardFilters.empty() ? "Filters not set for tied card!" : "";
}
