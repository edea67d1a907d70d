#include "GameMechanics/Mechanics/Generator/GeneratorAction.h"

#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "GameMechanics/CardEffects/EffectGiver.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Generator/GeneratorCardEffect.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/CoverCardAction.h"

#include <algorithm>

// Returns whether this move lowers the count of the generator: only moves of the player do, and only while the generator's card is open and
// nothing covers it.
bool GeneratorAction::IsCounting() const {
    auto& card = *Generator.MyCard;
    bool isMoveOfPlayer = Parent && !Parent->IsChildAction();
    if (!card.InTable() || !card.IsOpen() || !isMoveOfPlayer || card.BlockGeneratorCounter())
        return false;
    auto* play = dynamic_cast<PlayRegularCardAction*>(Parent);
    return !play || play->Success();
}

// There are two kinds of generators. One runs this after each move, counts the moves of the player, and throws ice onto other cards when
// its count is 0. The other one (JellyMakerCardEffect) runs this only when its own card is played, and throws jelly at once.
void GeneratorAction::ExecuteLogic(SolitaireEngine& engine) {
    bool throwsJelly = Generator.TriggerOnPlay();
    if (!throwsJelly) {
        if (!IsCounting())
            return;
        Generator.OnPlay(*this);  // lowers the count
    }
    _updated = true;  // from now on, there is something to undo

    _triggered = throwsJelly || Generator.ShouldTrigger();
    if (!_triggered)
        return;

    Generator.Deactivate();  // it throws only once
    auto targets = FindTargetCards(engine);
    // Jelly goes to random cards, ice always to the first ones. Keep this: a shuffle uses random numbers, on which saved seeds depend.
    if (throwsJelly)
        engine.RandomnessProvider.Shuffle(targets);
    auto count = std::min(targets.size(), static_cast<size_t>(Generator.SettingsInfo().MaxTargets));
    for (size_t i = 0; i < count; ++i)  // the constructor of AcquiredEffect puts the ice or jelly onto the card
        AcquiredEffects.push_back(AcquiredEffect(*targets[i], Generator.FactorySettings));
}

// Returns the card from which this move has removed an effect of the given type, for example ice, or null if it has done something else.
static Card* FindFreedCard(BaseUserAction* move, CardEffectType type) {
    auto* removal = dynamic_cast<CoverCardAction*>(move);  // a CoverCardAction removes one layer of an effect that covers a card
    return removal && removal->SourceEffect.EffectType() == type ? &removal->BaseCard : nullptr;
}

// Returns the cards that can get the effect. Leaves out a card from which the player has just removed the same effect, and marked cards,
// which another move is about to take.
List<Card*, 16> GeneratorAction::FindTargetCards(SolitaireEngine& engine) const {
    auto* freedCard = FindFreedCard(Parent, Generator.FactorySettings.EffectType);

    List<Card*, 16> targets;
    for (auto* card : engine.TableController.GetTableCards()) {
        if (card == Generator.MyCard || card == freedCard)
            continue;
        if (card->CardType() != CardType::Regular || card->Marked || (Generator.TargetOnlyOpenCards() && !card->IsOpen()))
            continue;
        if (!HasHinderingEffect(*card, EffectGiver::Generator))
            targets.push_back(card);
    }
    return targets;
}

bool GeneratorAction::IsAnimating(const TableElement& element) const { return _triggered && !IsUndone && &element == Generator.MyCard; }

BaseUndoAction* GeneratorAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<GeneratorUndoAction>(*this); }

void GeneratorUndoAction::ExecuteLogic(SolitaireEngine&) {
    Step.Generator.OnUndo(*this);
    for (size_t i = Step.AcquiredEffects.size(); i-- > 0;)
        Step.AcquiredEffects[i].Undo();
    Step.Generator.Reactivate();
}
