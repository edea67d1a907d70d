#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

enum class RewardType : int32_t;

// A rule that lies on one card and changes how it behaves: blocks it, replaces what a tap does, counts moves, restores
// itself when a move is taken back. A card has at most one of each type.
class BaseCardEffect {
public:
    // The record is the run's own: an effect that draws a filter writes it there.
    BaseCardEffect(CardEffectSettings& settings, Card& card) : MySettings(settings), MyCard(&card) {}
    explicit BaseCardEffect(CardEffectSettings& settings) : MySettings(settings), MyCard(nullptr) {}  // waits for a card
    BaseCardEffect(const BaseCardEffect&) = delete;
    virtual ~BaseCardEffect() = default;

    CardEffectSettings& MySettings;
    Card* MyCard;
    bool IsDeactivated = false;
    bool CheckForBlockingAction = true;  // false: left out when the card is asked whether it is blocked

    CardEffectType EffectType() const { return MySettings.EffectType; }

    // Its state in words, as TableElement::Describe; whether it is switched off is said already.
    virtual std::string Describe() const = 0;

    // ---- what a tap does. Of several effects that replace it the lowest priority wins, then the older one.
    virtual bool OverrideBaseAction() const { return false; }
    virtual int OverrideActionPriority() const { return 0; }
    virtual BaseUserAction* CreateOverrideBaseAction() { return nullptr; }
    virtual bool CanPlayOnCard(Card& card) { return true; }  // while it replaces the action

    // ---- who may take the card
    virtual bool IsBlockingCardAction() const { return false; }  // the player can't
    virtual bool IsHiding() const { return false; }  // nobody can reach the card, nor what covers it
    // A copter may, though the effect is active. There is no default: it would hide what was forgotten.
    virtual bool CanBeDeactivatedByPropeller() const = 0;
    virtual int GetPropellerWeight() const;  // how much it likes the card for this effect
    virtual bool CanBeUsedByAirplane() const { return !IsBlockingCardAction(); }
    virtual bool CanBeUsedByBooster(RewardType booster) const { return CanBeUsedByAirplane(); }
    virtual bool CanBeUsedByPowerUp(RewardType powerUp) const { return CanBeUsedByAirplane(); }

    // ---- state
    virtual bool IsActive() const;
    virtual int GoalCount() const;
    virtual bool HasVisual() const { return true; }
    virtual bool BlockGeneratorCounter() const { return false; }         // a maker on the card stands still
    virtual bool IsApplicableOnCard(Card& card) const { return true; }  // moves along when that card takes the place of its own
    virtual void OnInitialized() {}
    virtual void ChangeOwner(Card& newOwner) { MyCard = &newOwner; }
    virtual void Reactivate() { IsDeactivated = false; }
    virtual void Deactivate() { IsDeactivated = true; }

    // ---- what happens (see Hooks). While its card ignores effects it doesn't hear of moves.
    virtual void PrepareForUserAction(BaseUserAction& action) {}
    virtual void OnUserAction(BaseUserAction& action) {}
    virtual void OnUndoAction(BaseUndoAction& undo) {}
    virtual void AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {}
    virtual void OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) {}
    virtual void OnBuyWildcard(BuyWildcardAction& action) {}  // while it is active
    virtual LevelCurrentState CheckWinningCondition() { return LevelCurrentState::Continue; }

    const Hooks& OwnHooks() const { return _hooks; }
    template <class T>
    void FindHooks() {
        using Base = BaseCardEffect;
        _hooks.Find(Hook::PrepareForUserAction, &T::PrepareForUserAction, &Base::PrepareForUserAction);
        _hooks.Find(Hook::OnUserAction, &T::OnUserAction, &Base::OnUserAction);
        _hooks.Find(Hook::OnUndoAction, &T::OnUndoAction, &Base::OnUndoAction);
        _hooks.Find(Hook::AddAutoActions, &T::AddAutoActions, &Base::AddAutoActions);
        _hooks.Find(Hook::OnCardForcedRemovedFromTable, &T::OnCardForcedRemovedFromTable, &Base::OnCardForcedRemovedFromTable);
        _hooks.Find(Hook::OnBuyWildcard, &T::OnBuyWildcard, &Base::OnBuyWildcard);
        _hooks.Find(Hook::CheckWinningCondition, &T::CheckWinningCondition, &Base::CheckWinningCondition);
    }

private:
    Hooks _hooks;
};
