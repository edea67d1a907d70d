#include "GameMechanics/Mechanics/Boosters/BroomDeckCardAction.h"
#include "GameMechanics/Mechanics/Boosters/TransformJokerAction.h"
#include "GameMechanics/Mechanics/Boosters/TrashCanAction.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Boosters/BroomViewRenderer.h"
#include "View/Level/Mechanics/Boosters/TrashCanAnimationViewRenderer.h"
#include "View/Level/Mechanics/Semaphore/SemaphoreViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
// Shakes the card that the player has tapped, because the booster can't be used on it.
void Refuse(BoosterAction& move, LevelViewController& level) {
    if (auto view = level.GetCardViewRenderer(move.TargetCard.Id))
        view->Refuse();
}

// The object that shows a booster. The destructor removes it from the screen, however the move ends.
class Tool {
public:
    Tool(std::string_view name, LevelViewController& level)
        : _object(SceneObject::FromTemplate(Compose("Cards/Renderer/", name), level.popHolder)) {}
    Tool(const Tool&) = delete;
    ~Tool() {
        if (_object)
            _object->Destroy();
    }
    SceneObject* operator->() const { return &*_object; }
    operator Ref<SceneObject>() const { return _object; }

private:
    Ref<SceneObject> _object;
};
}  // namespace

// The Tidy Bin, a booster that removes one card: a bin comes up from below and swallows the card.
static Routine ShowTrashCan(TrashCanAction& move, LevelViewController& level) {
    if (!move.IsApplied()) {
        Refuse(move, level);
        co_return;
    }

    auto targetCard = level.GetCardViewRenderer(move.TargetCard.Id);
    targetCard->DisableEventTrigger();
    targetCard->StopShaking();
    Tool tool("TrashCanAnimationViewRenderer", level);
    auto bin = tool->Get<TrashCanAnimationViewRenderer>();
    float height = level.popHolder->Size().y;
    co_await bin->FlyIn(height);

    // The bin takes the target card and all cards that ropes tie to it. The move has executed a play for each of them.
    std::vector<PlayRegularCardAction*> plays;
    std::vector<Ref<CardViewRenderer>> cards;
    for (auto* executed : move.Executed) {
        auto* play = dynamic_cast<PlayRegularCardAction*>(executed);
        bool isTakenByBin = play && play->ForceAction == &move;
        if (!isTakenByBin)
            continue;
        plays.push_back(play);
        cards.push_back(level.GetCardViewRenderer(play->BaseCard.Id));
    }

    // The views of the cards must not be destroyed with the bin, because an undo needs them.
    Finally takeCardsOut([cards, holder = level.popHolder] {
        for (auto& card : cards) {
            if (!card || !holder)
                continue;
            card->Object().SetParent(holder);
            card->Object().SetActive(false);
        }
    });
    for (size_t i = 0; i < cards.size(); ++i) {
        co_await SemaphoreViewRenderer::Catch(*plays[i], cards[i], level);  // a semaphore, a row of balls of yarn, may catch the card first
        if (cards[i])
            co_await bin->Swallow(cards[i]);
    }
    co_await bin->FlyOut(height);
}
MOVE_VIEW(TrashCanAction, ShowTrashCan)

// The broom is a booster that removes several cards. Other moves show how the cards leave; this one only shows the broom.
static Routine ShowBroom(BroomDeckCardAction& move, LevelViewController& level) {
    if (!move.IsApplied()) {
        Refuse(move, level);
        co_return;
    }

    Tool tool("BroomViewRenderer", level);
    auto card = level.GetCardViewRenderer(move.TargetCard.Id);
    float height = level.popHolder->ToLocal(card->Object().Position()).y;
    co_await tool->Get<BroomViewRenderer>()->Sweep(level.popHolder->Size().x, height);
}
MOVE_VIEW(BroomDeckCardAction, ShowBroom)

// The Happy Joker, a booster that turns a card into a joker. Its figure flies in from the side of the screen that is nearer to the card,
// shakes itself while the new card appears, and leaves on the other side.
static Routine ShowTransformation(TransformJokerAction& move, LevelViewController& level) {
    if (!move.IsApplied()) {
        Refuse(move, level);
        co_return;
    }

    auto& audio = AudioManager::Instance();
    auto oldCard = level.GetCardViewRenderer(move.TargetCard.Id);
    oldCard->DisableEventTrigger();
    auto joker = level.levelTableViewController->ShowCard(*move.TransformCard, move);
    joker->DisableEventTrigger();
    joker->UpdateAlpha(0);
    oldCard->Object().SetSiblingIndex(joker->Object().SiblingIndex());  // directly below the joker, which fades in above it

    Tool tool("TransformJokerAnimationViewRenderer", level);
    auto cardPosition = level.popHolder->ToLocal(oldCard->Object().Position());
    float side = move.TargetCard.GetPosition().x > 0 ? 1.0f : -1.0f;
    float outsideX = side * (level.popHolder->Size().x / 2 + tool->Size().x);
    tool->SetLocalPosition({outsideX, cardPosition.y});
    audio.PlaySfx("Level/booster_move_in");
    co_await Tween::LocalMove(tool, cardPosition, 0.6f);

    audio.PlaySfx("Level/transform_joker");
    if (joker)
        joker->DoAlphaAnimation(/*endValue=*/1, /*duration=*/1, /*initialValue=*/0, /*delay=*/0);
    for (float angle : {-15, 15, -10, 0})
        co_await Tween::LocalRotate(tool, {0, 0, angle}, 0.1f);
    if (oldCard)
        oldCard->Object().SetActive(false);
    if (joker)
        joker->EnableEventTrigger();

    audio.PlaySfx("Level/booster_move_out");
    co_await Tween::LocalMove(tool, {-outsideX, cardPosition.y}, 0.6f);
}
MOVE_VIEW(TransformJokerAction, ShowTransformation)

// Removes the joker and shows the old card again.
static Routine ShowTransformationReturn(TransformCardUndoAction& move, LevelViewController& level) {
    AudioManager::Instance().PlaySfx("Level/on_undo_played");
    auto& step = static_cast<TransformJokerAction&>(move.OwnerAction);
    auto& table = *level.levelTableViewController;
    table.RemoveCard(*step.TransformCard);
    auto& cardsBelow = step.BlockingIds;
    table.TurnCardsFaceDown(cardsBelow);

    auto card = table.GetCardViewRendererById(step.TargetCard.Id);
    card->Object().SetActive(true);
    card->PopulateEffects();  // the card may have got an effect while the joker was in its place
    card->EnableEventTrigger();  // ShowTransformation() had disabled taps on it
    table.UpdateSiblingIndexesOnReturn();
    table.OnCardSpawned(*card, move);  // as for a new card, so that a belt below it carries it
    co_return;
}
MOVE_VIEW(TransformCardUndoAction, ShowTransformationReturn)
