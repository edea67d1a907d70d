#include "View/Tutorials/MechanicsIntroductionTutorial.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Progression/ProgressionModel.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Hint/HintCardEffectView.h"
#include "View/Tutorials/IntroductionCharacterComponent.h"
#include "View/Tutorials/TutorialHighlight.h"

COMPONENT(MechanicsIntroductionTutorial, LevelPart, settingsButton, coinsHolder, seat)

// In the first level, lets the cards lie face down until Tansy, the guide, has greeted the player. Hides what would distract from her.
void MechanicsIntroductionTutorial::Initialize(LevelViewController& level) {
    _levelViewController = level;
    if (ProgressionModel::Instance().CurrentUserJourneyLevel() != 1)
        return;

    _tutorial.emplace(TutorialStep::MechanicsIntroduction);
    bool isNewToPlayer = static_cast<bool>(*_tutorial);
    if (!isNewToPlayer) {
        _tutorial.reset();
        return;
    }

    level.levelTableViewController->KeepsCardsFaceDown = true;
    settingsButton->SetActive(false);
    coinsHolder->SetActive(false);
    seat->SetVisible(false);  // the picture of Tansy at the table; SetActive(false) would end its animation for the whole level
}

// In the first level, Tansy, the guide, comes close and greets the player. After a tap she goes to her place at the table, the cards are
// turned over, and she explains the rule of the game.
Routine MechanicsIntroductionTutorial::Greet() {
    if (!_tutorial)
        co_return;

    Finally startLevel([this] {  // lets the player play the level even if the greeting fails
        seat->SetVisible(true);
        _levelViewController->levelTableViewController->KeepsCardsFaceDown = false;
    });

    auto greeting = IntroductionCharacterComponent::Make("UI/Tutorial/IntroductionTutorialFirst", _levelViewController->Object());
    co_await greeting->Speak("Tutorials/tansy_introduction");
    co_await greeting->WaitForTap();
    greeting->Hide();

    seat->SetVisible(true);  // the picture of Tansy at the table
    _levelViewController->levelTableViewController->KeepsCardsFaceDown = false;
    co_await _levelViewController->levelTableViewController->RevealOpenCards();

    _tansy = IntroductionCharacterComponent::Make("UI/Tutorial/IntroductionTutorialSecond", _levelViewController->Object());
    StartRoutine(Guide());
}

// Explains the rule of the game, and then points at cards that fit until the player has played ten of them. Draws from the stock don't
// count.
Routine MechanicsIntroductionTutorial::Guide() {
    constexpr int CardsToPlay = 10;
    co_await _tansy->Speak("Tutorials/mechanics_introduction_message");
    co_await Until([this] { return _levelViewController->AnimationIntroFinished; });

    auto& engine = _levelViewController->SolitaireEngine();
    int playedCards = 0;
    while (playedCards < CardsToPlay) {
        co_await Until([this] { return _levelViewController->ActiveActions().empty(); });
        auto* wasteCard = engine.WastePileController.GetTopItem();
        auto* fitting = wasteCard ? FindFittingCard(*wasteCard) : nullptr;
        if (!fitting)
            break;

        auto cardsBefore = engine.TableController.GetTableCards().size();
        co_await PointAtFittingCard(*wasteCard, *fitting);
        bool hasPlayedCard = engine.TableController.GetTableCards().size() < cardsBefore;
        if (hasPlayedCard) {
            ++playedCards;
            StopSpeaking();  // the card flies to where the speech bubble is
        }
        if (playedCards == CardsToPlay)
            _tutorial->MarkAsSeen();
        co_await Seconds(0.3);
    }
    Leave();
}

// Returns a card of the table that fits the waste's top card, or null.
Card* MechanicsIntroductionTutorial::FindFittingCard(Card& wasteCard) const {
    for (auto* card : _levelViewController->SolitaireEngine().TableController.GetTableCards())
        if (card->IsOpen() && wasteCard.CanPlayOnOtherCard(*card, /*checkOverrideEffects=*/true))
            return card;
    return nullptr;
}

// Lets the top card of the waste and a card that fits it glow, and points at the latter until the player has played or drawn a card.
Routine MechanicsIntroductionTutorial::PointAtFittingCard(Card& wasteCard, Card& fitting) {
    auto& level = *_levelViewController;
    auto view = level.GetCardViewRenderer(fitting.Id);
    for (auto* card : {&wasteCard, &fitting})
        if (auto shown = level.GetCardViewRenderer(card->Id))
            HintCardEffectView::AddOrReactivateHint(*card, *shown);
    Finally removeHints([this, &wasteCard, &fitting] {
        if (_levelViewController)
            for (auto* card : {&wasteCard, &fitting})
                HintCardEffectView::DeactivateHint(*card, *_levelViewController);
    });

    auto& waste = level.SolitaireEngine().WastePileController;
    co_await TutorialHighlight::Show({.Target = view->Object()}, [&waste, oldTop = &wasteCard] { return waste.GetTopItem() != oldTop; });
}

void MechanicsIntroductionTutorial::StopSpeaking() {
    if (_tansy)
        _tansy->Hide();
    _tansy = {};
}

void MechanicsIntroductionTutorial::Leave() {
    StopSpeaking();
    settingsButton->SetActive(true);
    coinsHolder->SetActive(true);
    _tutorial.reset();
}

void MechanicsIntroductionTutorial::OnLevelSettled() {
    if (!_tutorial)
        return;
    StopRoutines();
    Leave();
}
