#include "GameMechanics/Cards/Card.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "Utility/Log.h"

#include <algorithm>

// ---- Effects

BaseCardEffect* Card::GetEffect(CardEffectType type) const {
    for (auto* effect : _effects)
        if (effect->EffectType() == type)
            return effect;
    return nullptr;
}

bool Card::HasActiveEffect(CardEffectType type) const {
    auto* effect = GetEffect(type);
    return effect && effect->IsActive();
}

// Returns true if an effect, for example a closed box, keeps the player from playing this card.
bool Card::HasBlockingEffects() const {
    if (IgnoreBlockingEffect)
        return false;
    for (auto* effect : _effects)
        if (effect->CheckForBlockingAction && effect->IsBlockingCardAction())
            return true;
    return false;
}

// Returns true if an effect replaces what a tap on this card does. For example, a tap on a frozen card removes ice and doesn't play the
// card.
bool Card::HasOverridenEffects() const {
    for (auto* effect : _effects)
        if (effect->OverrideBaseAction())
            return true;
    return false;
}

bool Card::IsHidden() const {
    return std::any_of(_effects.begin(), _effects.end(), [](auto* effect) { return effect->IsHiding(); });
}

// Adds an effect, for example ice, and registers the events that it handles, because the engine skips all others.
void Card::AddEffect(BaseCardEffect* effect, size_t index) {
    if (!effect)
        return;
    if (GetEffect(effect->EffectType())) {
        Controller.ReportError(Compose("Already Contains effect ", NameOf(effect->EffectType())));
        return;
    }

    _effects.insert(_effects.begin() + std::min(index, _effects.size()), effect);
    _effectHooks.Add(effect->OwnHooks());
    Controller.TableController.AddHooks(effect->OwnHooks());
}

// Removes the effect of this type. Returns the index that it had, so that an undo can add the effect at the same place. If there is no such
// effect, returns the number of effects.
size_t Card::RemoveEffect(CardEffectType type) {
    size_t index = 0;
    while (index < _effects.size() && _effects[index]->EffectType() != type)
        ++index;
    if (index < _effects.size())
        _effects.erase(_effects.begin() + index);

    _effectHooks = {};
    for (auto* effect : _effects)
        _effectHooks.Add(effect->OwnHooks());
    return index;
}

// Moves the effects to the card that replaces this one, for example a joker. Leaves effects that the other card can't have. Also leaves the
// RandomEffect, which does nothing, but marks a card as one that was chosen at random when the level began.
void Card::MoveEffects(Card& successor) {
    if (!HasActiveEffects())
        return;
    for (auto* effect : List(_effects)) {  // a copy, because the loop removes effects
        bool isMarkOfRandomCard = effect->EffectType() == CardEffectType::RandomEffect;
        if (isMarkOfRandomCard || !effect->IsApplicableOnCard(successor))
            continue;
        RemoveEffect(effect->EffectType());
        successor.AddEffect(effect);
        effect->ChangeOwner(successor);
    }
}

void Card::RestoreEffects(const List<BaseCardEffect*, 2>& before) {
    _effects.clear();
    _effectHooks = {};
    for (auto* effect : before)
        AddEffect(effect);
}

// Undoes MoveEffects(): takes the effects back from the card that had replaced this one.
void Card::RestoreEffects(Card& successor, const List<BaseCardEffect*, 2>& before) {
    for (auto* effect : before)
        if (effect->MyCard == &successor) {
            successor.RemoveEffect(effect->EffectType());
            effect->ChangeOwner(*this);
        }
    RestoreEffects(before);
}

bool Card::HasActiveEffects() const {
    return std::any_of(_effects.begin(), _effects.end(), [](auto* effect) { return effect->IsActive(); });
}

bool Card::BlockGeneratorCounter() const {
    return std::any_of(_effects.begin(), _effects.end(), [](auto* effect) { return effect->BlockGeneratorCounter(); });
}

int Card::CountEffectForGoal(CardEffectType type) const {
    auto* effect = GetEffect(type);
    return effect ? effect->GoalCount() : 0;
}

// ---- What can take the card

namespace {
template <class Condition>
bool AllEffects(const List<BaseCardEffect*, 2>& effects, Condition condition) {
    return std::all_of(effects.begin(), effects.end(), condition);
}
}  // namespace

bool Card::CanBeUsedByPropeller() const {
    return !HasActiveEffects() || AllEffects(_effects, [](auto* effect) { return effect->CanBeDeactivatedByPropeller(); });
}
bool Card::CanBeUsedByAirPlane() const {
    return AllEffects(_effects, [](auto* effect) { return effect->CanBeUsedByAirplane(); });
}
bool Card::CanBeUsedByBooster(RewardType booster) const {
    return !HasActiveEffects() || AllEffects(_effects, [&](auto* effect) { return effect->CanBeUsedByBooster(booster); });
}
bool Card::CanBeUsedByPowerUp(RewardType powerUp) const {
    return !HasActiveEffects() || AllEffects(_effects, [&](auto* effect) { return effect->CanBeUsedByPowerUp(powerUp); });
}

// Returns how much a copter prefers this card. A copter takes the card with the highest weight from the table, to help the player. `trace`
// collects the reasons for developers.
int Card::GetPropellerWeight(const List<Card*, 16>& openCards, Card* topPileCard, std::string* trace) const {
    int sum = 0;
    auto addWeight = [&](std::string_view reason, int weight) {
        sum += weight;
        if (trace)
            *trace += Compose("[", reason, ", ", weight, "]");
    };

    addWeight(Compose("Card_", NameOf(CardType())), Controller.Context.PropellerHelper.GetWeight(CardType()));
    for (auto* effect : _effects)
        addWeight(NameOf(effect->EffectType()), effect->GetPropellerWeight());
    addWeight("Card Depth", CardUtil::GetBlockedDepth(Controller, *this));
    addWeight("Card Blocking", CardUtil::GetNumberOfOnlyBlockingElements(Controller, *this));

    auto& thisCard = const_cast<Card&>(*this);  // CanPlayOnOtherCard() isn't const, but changes nothing
    addWeight("Streak Potential", CardUtil::CalculateStreakPotentialPropellerWeight(openCards, topPileCard, thisCard));
    return sum;
}

// ---- Playing

// Returns whether this card fits baseCard. For example, a 5 fits a 4 or a 6. But if checkOverrideEffects is true and an effect replaces
// what a tap on this card does, the effect decides: jelly on a card needs a card of a certain colour.
bool Card::CanPlayOnOtherCard(Card& baseCard, bool checkOverrideEffects) {
    if (HasBlockingEffects())
        return false;
    if (checkOverrideEffects)
        for (auto* effect : _effects)
            if (effect->OverrideBaseAction())
                return effect->CanPlayOnCard(baseCard);
    return CanPlayOnOtherCardImplementation(baseCard, checkOverrideEffects);
}

// Returns the move for a tap on this card. Usually it plays the card. But an effect can replace this move: a tap on a frozen card only
// removes ice. If there are several such effects, the one with the lowest priority number is used.
BaseUserAction* Card::CreateAction() {
    BaseCardEffect* overridingEffect = nullptr;
    for (auto* effect : _effects) {
        if (!effect->OverrideBaseAction())
            continue;
        if (!overridingEffect || effect->OverrideActionPriority() < overridingEffect->OverrideActionPriority())
            overridingEffect = effect;
    }
    return overridingEffect ? overridingEffect->CreateOverrideBaseAction() : CreateDefaultAction();
}

BaseUserAction* Card::CreateDefaultAction() { return &Controller.Make<PlayRegularCardAction>(*this); }

RotatedRect Card::CreateRotatedRect() const {
    return RotatedRect::Around(SettingsInfo.position, CardUtil::RegularCardSize, SettingsInfo.RotationInRadians());
}

std::string Card::Describe() const {
    auto text = DescribeKind();
    for (auto* effect : _effects) {
        if (effect->EffectType() == CardEffectType::Hint)  // a hint isn't part of the rules
            continue;
        text += Compose(" ", NameOf(effect->EffectType()), effect->IsDeactivated ? " off " : " on ", effect->Describe());
    }
    return text;
}
