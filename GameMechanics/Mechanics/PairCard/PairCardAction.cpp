#include "GameMechanics/Mechanics/PairCard/PairCardAction.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Mechanics/Scroll/ScrollLevelEffect.h"
#include "GameMechanics/SolitaireEngine.h"

bool PairCardAction::CanPlay(SolitaireEngine& engine) const { return BaseCard.IsOpen() && BaseCard.InTable() && FindTargetCard(engine); }

Card* PairCardAction::FindTargetCard(SolitaireEngine& engine) const {
    for (auto* card : engine.TableController.GetTableCards()) {
        bool isOtherHalfOfPair =
            card->CardType() == CardType::PairCard && card->SettingsInfo.PairCardType != BaseCard.SettingsInfo.PairCardType;
        if (isOtherHalfOfPair && card->IsOpen() && BaseCard.CanPlayOnOtherCard(*card, true))
            return card;
    }
    return nullptr;
}

// The player has tapped a cactus or a watering can. It leaves the table together with the other half of the pair, the target card. A larger
// cactus takes the place of the target card, unless the cactus is complete now.
void PairCardAction::ExecuteLogic(SolitaireEngine& engine) {
    _canPlay = CanPlay(engine);
    if (!_canPlay)
        return;

    TargetCard = FindTargetCard(engine);
    // Collect the elements to notify before the cards leave. A Dough without cards doesn't count as on the table, but if these two are its
    // only cards, it must also be notified of the larger cactus.
    ElementsBeforeMove = engine.TableController.GetTableElements();

    auto& tappedCard = static_cast<PairCard&>(BaseCard);
    auto& targetCard = static_cast<PairCard&>(*TargetCard);
    bool isTargetCactus = targetCard.PairCardType() == PairCardType::Cactus;
    CactusCard = isTargetCactus ? &targetCard : &tappedCard;
    WaterPot = isTargetCactus ? &tappedCard : &targetCard;

    engine.OnCardDeSpawned(*CactusCard, *this, ElementsBeforeMove);
    engine.OnCardDeSpawned(*WaterPot, *this, ElementsBeforeMove);
    // Remember which elements lay below the two cards.
    BaseCardBlocked = engine.RemoveElementFromTable(BaseCard);
    TargetCardBlocked = engine.RemoveElementFromTable(*TargetCard);
    // An animation first moves one card onto the other, so both must stay visible until then.
    BaseCard.IgnoreViewUpdates = true;
    TargetCard->IgnoreViewUpdates = true;
    if (!PairCard::IsCactusCompleted(CactusCard->Level + 1))
        GrowCactus(engine);
}

// The player has watered a cactus, so it grows: puts a larger one in the place of the target card, which has already left the table. The
// new cactus takes over the effects of this card, and covers the same elements below.
void PairCardAction::GrowCactus(SolitaireEngine& engine) {
    auto settings = CardSettingsInfo::CreateDefaultSettings(CardType::PairCard);
    settings.PairCardType = PairCardType::Cactus;
    settings.Parameter = CactusCard->Level + 1;
    settings.position = TargetCard->SettingsInfo.position;
    settings.rotation = TargetCard->SettingsInfo.rotation;
    auto& cactus = static_cast<PairCard&>(engine.CreateCard(settings));
    NewCactusCard = &cactus;
    cactus.CardIndex = TargetCard->CardIndex;
    cactus.Replaces = TargetCard;

    OldEffects = TargetCard->GetEffects();
    TargetCard->MoveEffects(cactus);

    engine.TableController.AddElement(cactus);  // makes it known to the table, but it covers nothing yet
    engine.ReturnElementToTable(cactus, TargetCardBlocked);  // the cactus now covers what the target card had covered
    engine.OnCardSpawned(cactus, *this, ElementsBeforeMove);
}

// Watering a cactus doesn't count as a move of the player, so elements that react to moves add no follow-up moves. Only what reacts to
// cards that leave the table can add some: the two cards, the cards below them, the belts of factories, and the scrolling of a tall table.
void PairCardAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_canPlay)
        return;
    for (auto* card : {&BaseCard, TargetCard})
        engine.AddAutoActions(*card, *this, AutoCompleteActions);

    if (auto* scroll = LevelEffectController::Find<ScrollLevelEffect>(engine))
        scroll->AddAutoCompleteActions(*this, AutoCompleteActions);
    for (auto* element : ElementsBeforeMove)
        if (element->Type() == TableElementType::Factory)
            engine.AddAutoActions(*element, *this, AutoCompleteActions);

    for (auto* action : AutoCompleteActions)
        action->Parent = this;
    // What the two cards had covered may act by itself now. AddActionsOfUncovered() sets the parent of these moves itself.
    AddActionsOfUncovered(engine, BaseCardBlocked);
    AddActionsOfUncovered(engine, TargetCardBlocked);
}

BaseUndoAction* PairCardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<UndoPairCardAction>(*this); }

void PairCardAction::OnViewEnded(SolitaireEngine&) {
    BaseCard.IgnoreViewUpdates = false;
    if (TargetCard)
        TargetCard->IgnoreViewUpdates = false;
}

// Puts both cards back. If a larger cactus had replaced them, it returns the effects that it had taken over from the target card. Notifies
// the same elements as the move did, because some of them may be off the table until the cards are back.
void UndoPairCardAction::ExecuteLogic(SolitaireEngine& engine) {
    if (auto* cactus = Step.NewCactusCard) {
        engine.RemoveElementFromTable(*cactus);
        engine.OnCardDeSpawned(*cactus, *this, Step.ElementsBeforeMove);
        Step.TargetCard->RestoreEffects(*cactus, Step.OldEffects);
    }
    // BaseCardBlocked and TargetCardBlocked have the ids of the elements that the two cards had covered.
    engine.ReturnElementToTable(Step.BaseCard, Step.BaseCardBlocked);
    engine.ReturnElementToTable(*Step.TargetCard, Step.TargetCardBlocked);
    engine.OnCardSpawned(Step.BaseCard, *this, Step.ElementsBeforeMove);
    engine.OnCardSpawned(*Step.TargetCard, *this, Step.ElementsBeforeMove);
}
