#include "GameMechanics/Mechanics/Airplane/AirplaneEffectAction.h"

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Airplane/AirplaneCardEffect.h"
#include "GameMechanics/Mechanics/Airplane/RunwayCardEffect.h"

AirplaneEffectAction::AirplaneEffectAction(const AirplaneLevelController& level, ::AirplaneCardEffect& airplane)
    : AirplaneCardEffect(airplane),
      OriginalCard(airplane.MyCard),
      _level(level),
      _seedBefore(airplane.Seed) {}

bool AirplaneEffectAction::CanLandOn(const Card& runway) {
    return runway.IsInPlay() && runway.IsOpen() && !runway.Marked && !runway.GetEffect(CardEffectType::Airplane) &&
           runway.CanBeUsedByAirPlane();
}

// Counts the runways of the plane's colour. If the plane has to fly on, also chooses a random free one of them.
AirplaneEffectAction::AirplaneEffectTarget AirplaneEffectAction::FindNewCard() {
    AirplaneEffectTarget target;
    List<Card*, 8> freeRunways;
    bool wantsToFly = AirplaneCardEffect.ShouldChangeCard();
    int runwaysInPlay = 0;
    for (auto* runway : _level.Runways()) {
        auto& card = *runway->MyCard;
        if (!card.IsInPlay())
            continue;
        ++runwaysInPlay;
        if (!runway->Accepts(AirplaneCardEffect.Color()))
            continue;
        ++target.NumOfColoredRunways;
        if (wantsToFly && CanLandOn(card))
            freeRunways.push_back(&card);
    }

    // If there are at least as many planes as runways, no plane could ever move again. Return no runways, so that this plane leaves
    // the level.
    if (runwaysInPlay <= _level.TotalActivePlanes())
        return {};
    if (freeRunways.empty())
        return target;

    // Each plane has its own random numbers. An undo restores _seedBefore, so that the same move lets the plane fly to the same runway.
    CardRandomnessProvider random(_seedBefore);
    target.NewCard = *random.GetRandom(freeRunways);
    AirplaneCardEffect.Seed = random.Seed();  // for the next flight
    return target;
}

// After a move, a plane flies on if its waiting time is over and a runway of its colour is free. Otherwise it leaves the level if there are
// too few runways: with three red ones, the red planes 1 and 2 stay, and plane 3 leaves. Otherwise it waits.
void AirplaneEffectAction::ExecuteLogic(SolitaireEngine&) {
    _waitCounter = AirplaneCardEffect.Counter();
    if (!AirplaneCardEffect.IsActive())
        return;

    auto target = FindNewCard();  // no NewCard if the plane has to wait, and no runways if the level has too few for all its planes
    bool mayFlyOn = !Parent || !Parent->Parent;  // only after a move of the player: after a follow-up move, a plane can only leave
    // One runway of each colour must stay free for the next flight. ColorSeqId is the plane's number among those of its colour, from 1. A
    // plane without an OriginalCard found no free runway when the level began. It stays in the air until there is one.
    bool hasToLeave = OriginalCard && AirplaneCardEffect.ColorSeqId >= target.NumOfColoredRunways;

    if (mayFlyOn && target.NewCard) {
        NewCard = target.NewCard;
        RemoveFromOldCard();
        AirplaneCardEffect.RestartWait();
        AirplaneCardEffect.ChangeOwner(*NewCard);
        NewCard->AddEffect(&AirplaneCardEffect);
    } else if (hasToLeave) {
        Leave();
    } else if (mayFlyOn) {
        AirplaneCardEffect.DecrementCounter();  // stays at 0 until a runway is free
    }
}

void AirplaneEffectAction::RemoveFromOldCard() {
    if (OriginalCard)
        _placeOnCard = OriginalCard->RemoveEffect(CardEffectType::Airplane);
}

// The plane leaves the level. If it was the last one of all colours that its runway accepts, the runway disappears, too.
void AirplaneEffectAction::Leave() {
    HasLeft = true;
    RemoveFromOldCard();
    AirplaneCardEffect.Deactivate();
    AirplaneCardEffect.MyCard = nullptr;

    auto* runway = RunwayCardEffect::Find(*OriginalCard);
    _hasDeactivatedRunway = runway && !runway->IsDeactivated && !runway->HasTargetAirplanes();
    if (_hasDeactivatedRunway)
        runway->Deactivate();
}

BaseUndoAction* AirplaneEffectAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<AirplaneEffectUndoAction>(*this); }

// The parent move may have created the card from which the plane came. Then the plane must return to the card before the undo of the
// parent removes this card.
bool AirplaneEffectUndoAction::ExecuteUndoBeforeParent() const { return Step.OriginalCard && Step.OriginalCard->Replaces; }

// Puts the plane back onto its old runway. If it had left the level and its runway had disappeared with it, also brings back this runway. A
// plane that found no free runway at the start of the level returns into the air.
void AirplaneEffectUndoAction::ExecuteLogic(SolitaireEngine&) {
    auto& airplane = Step.AirplaneCardEffect;
    airplane.Seed = Step._seedBefore;
    airplane.ResetCounter(Step._waitCounter);
    if (!Step.NewCard && !Step.HasLeft)  // the plane has only waited
        return;

    if (Step.NewCard)
        Step.NewCard->RemoveEffect(CardEffectType::Airplane);
    if (Step._hasDeactivatedRunway)
        RunwayCardEffect::Find(*Step.OriginalCard)->Reactivate();

    airplane.IsDeactivated = false;
    airplane.MyCard = Step.OriginalCard;
    if (Step.OriginalCard)
        Step.OriginalCard->AddEffect(&airplane, Step._placeOnCard);
}
