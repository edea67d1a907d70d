#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

class Card;

// A rule that lies on one card and changes how it behaves: blocks it, replaces what a tap does, counts moves, restores
// itself when a move is taken back. A card has at most one of each type.
class BaseCardEffect {
public:
    BaseCardEffect(const CardEffectSettings& settings, Card& card) : MySettings(settings), MyCard(&card) {}
    BaseCardEffect(const BaseCardEffect&) = delete;
    virtual ~BaseCardEffect() = default;

    const CardEffectSettings& MySettings;
    Card* MyCard;
    bool IsDeactivated = false;
    bool CheckForBlockingAction = true;  // false: left out when the card is asked whether it is blocked

    CardEffectType EffectType() const { return MySettings.EffectType; }

    // ---- what a tap does. Of several effects that replace it the lowest priority wins, then the older one.
    virtual bool OverrideBaseAction() const { return false; }
    virtual int OverrideActionPriority() const { return 0; }
    virtual BaseUserAction* CreateOverrideBaseAction() { return nullptr; }
    virtual bool CanPlayOnCard(Card& card) { return true; }  // while it replaces the action

    // ---- state
    virtual bool IsActive() const;
    virtual bool IsBlockingCardAction() const { return false; }
    virtual int GoalCount() const;
    virtual bool HasVisual() const { return true; }
    virtual void OnInitialized() {}
    virtual void ChangeOwner(Card& newOwner) { MyCard = &newOwner; }
    virtual void Reactivate() { IsDeactivated = false; }
    virtual void Deactivate() { IsDeactivated = true; }

    // ---- hooks, as those of a table element. An effect that uses one says so.
    virtual bool Reacts() const { return false; }
    virtual void PrepareForUserAction(BaseUserAction& action) {}
    virtual void OnUserAction(BaseUserAction& action) {}
    virtual void OnUndoAction(BaseUndoAction& undo) {}
    virtual void AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {}
    virtual void OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) {}
    virtual LevelCurrentState CheckWinningCondition() { return LevelCurrentState::Continue; }
};
