#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

enum class RewardType : int32_t;

// An effect on one card that changes how the card behaves: it can block the card, replace what a tap does, or count moves. It restores its
// own state when a move is undone. A card has at most one effect of each type.
class BaseCardEffect {
public:
    // The settings must belong to this run, because some effects write into them, for example a condition that they choose at random.
    BaseCardEffect(CardEffectSettings& settings, Card& card) : MySettings(settings), MyCard(&card) {}
    explicit BaseCardEffect(CardEffectSettings& settings) : MySettings(settings), MyCard(nullptr) {}  // has no card yet
    BaseCardEffect(const BaseCardEffect&) = delete;
    virtual ~BaseCardEffect() = default;

    CardEffectSettings& MySettings;
    Card* MyCard;
    bool IsDeactivated = false;
    bool CheckForBlockingAction = true;  // false: Card::HasBlockingEffects() ignores this effect

    CardEffectType EffectType() const { return MySettings.EffectType; }

    // Returns the effect's state as text, as TableElement::Describe() does. Leave out IsDeactivated, which the card adds.
    virtual std::string Describe() const = 0;

    // ---- Taps on the card
    // If several effects replace what a tap does, the effect with the lowest OverrideActionPriority() is used. If these are equal, the
    // effect that was added first is used.
    virtual bool OverrideBaseAction() const { return false; }
    virtual int OverrideActionPriority() const { return 0; }
    virtual BaseUserAction* CreateOverrideBaseAction() { return nullptr; }
    virtual bool CanPlayOnCard(Card& card) { return true; }  // only called while OverrideBaseAction() is true

    // ---- What can take the card
    virtual bool IsBlockingCardAction() const { return false; }  // the player can't play the card
    virtual bool IsHiding() const { return false; }  // the player can reach neither the card nor a cover on it
    // Returns whether a copter may take the card although the effect is active. Pure virtual on purpose, so that every new
    // effect has to decide it.
    virtual bool CanBeDeactivatedByPropeller() const = 0;
    virtual int GetPropellerWeight() const;  // added to the card's weight when a copter chooses a card
    virtual bool CanBeUsedByAirplane() const { return !IsBlockingCardAction(); }
    virtual bool CanBeUsedByBooster(RewardType booster) const { return CanBeUsedByAirplane(); }
    virtual bool CanBeUsedByPowerUp(RewardType powerUp) const { return CanBeUsedByAirplane(); }

    // ---- State
    virtual bool IsActive() const;
    virtual int GoalCount() const;
    virtual bool HasVisual() const { return true; }
    virtual bool BlockGeneratorCounter() const { return false; }  // true: a GeneratorCardEffect on the same card doesn't count moves
    // Returns whether the effect moves to this card if the card replaces the one that has the effect.
    virtual bool IsApplicableOnCard(Card& card) const { return true; }
    virtual void OnInitialized() {}
    virtual void ChangeOwner(Card& newOwner) { MyCard = &newOwner; }
    virtual void Reactivate() { IsDeactivated = false; }
    virtual void Deactivate() { IsDeactivated = true; }

    // ---- Events (see Hooks)
    // OnUserAction() isn't called while the card has IgnoreEffectUpdate.
    virtual void PrepareForUserAction(BaseUserAction& action) {}
    virtual void OnUserAction(BaseUserAction& action) {}
    virtual void OnUndoAction(BaseUndoAction& undo) {}
    virtual void AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {}
    virtual void OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) {}
    virtual void OnBuyWildcard(BuyWildcardAction& action) {}  // only called while the effect is active
    virtual LevelCurrentState CheckWinningCondition() { return LevelCurrentState::Continue; }

    const Hooks& OwnHooks() const { return _hooks; }
    template <class T>
    void FindHooks() {
        using Base = BaseCardEffect;
        _hooks.AddIfOverridden(Hook::PrepareForUserAction, &T::PrepareForUserAction, &Base::PrepareForUserAction);
        _hooks.AddIfOverridden(Hook::OnUserAction, &T::OnUserAction, &Base::OnUserAction);
        _hooks.AddIfOverridden(Hook::OnUndoAction, &T::OnUndoAction, &Base::OnUndoAction);
        _hooks.AddIfOverridden(Hook::AddAutoActions, &T::AddAutoActions, &Base::AddAutoActions);
        _hooks.AddIfOverridden(Hook::OnCardForcedRemovedFromTable, &T::OnCardForcedRemovedFromTable, &Base::OnCardForcedRemovedFromTable);
        _hooks.AddIfOverridden(Hook::OnBuyWildcard, &T::OnBuyWildcard, &Base::OnBuyWildcard);
        _hooks.AddIfOverridden(Hook::CheckWinningCondition, &T::CheckWinningCondition, &Base::CheckWinningCondition);
    }

private:
    Hooks _hooks;
};
