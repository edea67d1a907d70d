#include "GameMechanics/UserActions/CoverCardAction.h"

#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "GameMechanics/UserActions/StockAction.h"

// Returns whether a tap removes a layer, for example of ice, from the card. The top card of the waste pile must fit.
bool CoverCardAction::CanPlay(SolitaireEngine&) const {
    if (!WastedCard)
        return false;
    if (Forced)
        return true;

    // Ignore blocking effects here: the cover that this move removes may be one of them.
    struct BlockingEffectsIgnored {
        explicit BlockingEffectsIgnored(Card& card) : card(card) { card.IgnoreBlockingEffect = true; }
        ~BlockingEffectsIgnored() { card.IgnoreBlockingEffect = false; }
        Card& card;
    } whileInScope(BaseCard);
    return BaseCard.CanPlay() && SourceEffect.CanPlayOnCard(*WastedCard) && !BaseCard.IsHidden();
}

bool CoverCardAction::IsAnimating(const TableElement& element) const {
    return &element == &BaseCard || &element == SourceEffect.SharedCover();
}

// Removes a layer, for example of ice, and uses up the top card of the waste pile.
void CoverCardAction::ExecuteLogic(SolitaireEngine& engine) {
    if (!BaseCard.InTable() || !BaseCard.IsOpen() || !CanPlay(engine))
        return;

    _hasRemovedLayer = true;
    SourceEffect.OnPlay();
    if (SourceEffect.ShouldDeactivateOnPlay())
        SourceEffect.Deactivate();
    engine.WastePileController.RemoveCardFromWaste(*WastedCard);
}

void CoverCardAction::OnExecutedLogic(SolitaireEngine& engine) {
    if (_hasRemovedLayer)
        BaseCardAction::OnExecutedLogic(engine);
}

void CoverCardAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_hasRemovedLayer)
        return;
    BaseCardAction::FindAutoCompletedActions(engine);
    StockAction::AddIfWasteIsEmpty(engine, *this);
}

BaseUndoAction* CoverCardAction::GetUndoAction(SolitaireEngine& engine) {
    return &engine.Make<UndoCardCoverAction>(SourceEffect, BaseCard, *WastedCard);
}

bool UndoCardCoverAction::IsAnimating(const TableElement& element) const {
    return &element == &OriginalCard || &element == SourceEffect.SharedCover();
}

void UndoCardCoverAction::ExecuteLogic(SolitaireEngine& engine) {
    engine.WastePileController.AddCardToWaste(WastedCard);
    SourceEffect.OnUndo();
    SourceEffect.Reactivate();
}
