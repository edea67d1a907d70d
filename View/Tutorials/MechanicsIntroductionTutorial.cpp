#include "View/Tutorials/MechanicsIntroductionTutorial.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Progression/ProgressionModel.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Hint/HintCardEffectView.h"
#include "View/Tutorials/IntroductionCharacterComponent.h"
#include "View/Tutorials/TutorialHighlight.h"

COMPONENT(MechanicsIntroductionTutorial, LevelPart, settingsButton, coinsHolder, seat)

void MechanicsIntroductionTutorial::Initialize(LevelViewController& level) {
    _levelViewController = level;
    if (ProgressionModel::Instance().CurrentUserJourneyLevel() != 1)
        return;
    _tutorial.emplace(TutorialStep::MechanicsIntroduction);
    if (!*_tutorial) {
        _tutorial.reset();
        return;
    }

    level.levelTableViewController->KeepsCardsFaceDown = true;
    settingsButton->SetActive(false);
    coinsHolder->SetActive(false);
    seat->SetActive(false);
}

Routine MechanicsIntroductionTutorial::Greet() {
    if (!_tutorial)
        co_return;
    Finally startLevel([this] {  // lets the player play the level even if the greeting fails
        seat->SetActive(true);
        _levelViewController->levelTableViewController->KeepsCardsFaceDown = false;
    });

    auto greeting = IntroductionCharacterComponent::Make("UI/Tutorial/IntroductionTutorialFirst", _levelViewController->Object());
    co_await greeting->Speak("Tutorials/tansy_introduction");
    co_await greeting->WaitForTap();
    greeting->Hide();

    seat->SetActive(true);
    _levelViewController->levelTableViewController->KeepsCardsFaceDown = false;
    co_await _levelViewController->levelTableViewController->RevealOpenCards();

    _tansy = IntroductionCharacterComponent::Make("UI/Tutorial/IntroductionTutorialSecond", _levelViewController->Object());
    StartRoutine(Guide());
}

// Points at cards that fit until the player has played ten of them. Draws from the stock don't count.
Routine MechanicsIntroductionTutorial::Guide() {
    constexpr int CardsToPlay = 10;
    co_await _tansy->Speak("Tutorials/mechanics_introduction_message");
    co_await Until([this] { return _levelViewController->AnimationIntroFinished; });

    auto& engine = _levelViewController->SolitaireEngine();
    int playedCards = 0;
    while (playedCards < CardsToPlay) {
        co_await Until([this] { return _levelViewController->ActiveActions().empty(); });
        auto* top = engine.WastePileController.GetTopItem();
        auto* fitting = top ? FindCard(*top) : nullptr;
        if (!fitting)
            break;

        auto cardsBefore = engine.TableController.GetTableCards().size();
        co_await ShowCard(*top);
        bool hasPlayedCard = engine.TableController.GetTableCards().size() < cardsBefore;
        if (hasPlayedCard) {
            ++playedCards;
            StopSpeaking();  // the card flies to where the speech bubble is
        }
        if (playedCards == CardsToPlay)
            _tutorial->End();
        co_await Seconds(0.3);
    }
    Leave();
}

Card* MechanicsIntroductionTutorial::FindCard(Card& top) const {
    for (auto* card : _levelViewController->SolitaireEngine().TableController.GetTableCards())
        if (card->IsOpen() && top.CanPlayOnOtherCard(*card, /*checkOverrideEffects=*/true))
            return card;
    return nullptr;
}

// Highlights the top card of the waste and a card that fits it, until the player has played or drawn a card.
Routine MechanicsIntroductionTutorial::ShowCard(Card& top) {
    auto& level = *_levelViewController;
    auto* fitting = FindCard(top);
    auto view = level.GetCardViewRenderer(fitting->Id);
    for (auto* card : {&top, fitting})
        if (auto shown = level.GetCardViewRenderer(card->Id))
            HintCardEffectView::AddOrReactivateHint(*card, *shown);
    Finally removeHints([this, &top, fitting] {
        if (_levelViewController)
            for (auto* card : {&top, fitting})
                HintCardEffectView::DeactivateHint(*card, *_levelViewController);
    });

    auto& waste = level.SolitaireEngine().WastePileController;
    co_await TutorialHighlight::Show({.Target = view->Object()}, [&waste, oldTop = &top] { return waste.GetTopItem() != oldTop; });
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
