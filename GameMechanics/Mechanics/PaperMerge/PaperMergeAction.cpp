#include "GameMechanics/Mechanics/PaperMerge/PaperMergeAction.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/SolitaireEngine.h"

Card* PaperMergeAction::FindTargetCard(SolitaireEngine& engine, const Card& baseCard) {
    for (auto* card : engine.TableController.GetTableCards())
        if (card != &baseCard && card->IsOpen() && card->HasActiveEffect(CardEffectType::PaperMerge))
            return card;
    return nullptr;
}

// The card with the other half may be hidden. Otherwise a tall level could get stuck: its lowest card would wait for a half above the
// screen, but the table only scrolls down to that half once the lowest card has gone.
bool PaperMergeAction::CanPlay(SolitaireEngine& engine) const {
    return BaseCard.IsInPlay() && BaseCard.IsOpen() && !BaseCard.IsHidden() && FindTargetCard(engine, BaseCard);
}

void PaperMergeAction::ExecuteLogic(SolitaireEngine& engine) {
    if (!CanPlay(engine))
        return;
    TargetCard = FindTargetCard(engine, BaseCard);
    for (auto* card : {&BaseCard, TargetCard})
        card->GetEffect(CardEffectType::PaperMerge)->Deactivate();
}

// Adds the box after all elements and effects were notified of this move, so that the box doesn't count it.
void PaperMergeAction::OnExecutedLogic(SolitaireEngine& engine) {
    if (!TargetCard)
        return;
    BaseCardAction::OnExecutedLogic(engine);

    auto boxSettings = CardEffectSettings::CreateDefaultSettings(CardEffectType::Box);
    boxSettings.BoxEffectSettings = BaseCard.GetEffect(CardEffectType::PaperMerge)->MySettings.BoxEffectSettings;
    Crate.emplace(BaseCard, boxSettings);
}

void PaperMergeAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (TargetCard)
        BaseCardAction::FindAutoCompletedActions(engine);
}

bool PaperMergeAction::IsAnimating(const TableElement& element) const { return TargetCard && !IsUndone && &element == &BaseCard; }

BaseUndoAction* PaperMergeAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<PaperMergeUndoAction>(*this); }

void PaperMergeUndoAction::ExecuteLogic(SolitaireEngine&) {
    if (Step.Crate)
        Step.Crate->Undo();
    for (auto* card : {&Step.BaseCard, Step.TargetCard})
        card->GetEffect(CardEffectType::PaperMerge)->Reactivate();
}
