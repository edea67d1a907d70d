#include "View/CardGames/LuckyGuessEventPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/CardGames/LuckyGuessEventModel.h"
#include "Services/Audio/AudioManager.h"
#include "View/CardGames/CardGameLeaderboardPopup.h"
#include "View/Common/Toast.h"
#include "View/Level/Cards/RegularCardViewRenderer.h"
#include "View/MiniGames/MiniGameMilestoneBar.h"

COMPONENT(LuckyGuessEventPopup, MiniGamePopup, slots, checkIcon, failIcon, OnClickHigher, OnClickLower, OnLeaderboardsClick)

namespace {
constexpr size_t Previous = 1, Top = 2, Next = 3;  // indices of `slots`
constexpr float CardScale = 1.75f, NextCardScale = 2;

float ScaleAt(size_t slot) { return slot == Next ? NextCardScale : CardScale; }
}  // namespace

Ref<LuckyGuessEventPopup> LuckyGuessEventPopup::Show() {
    return FromTemplate<LuckyGuessEventPopup>("UI/Popup/HomeScreen/LuckyGuessEvent/LuckyGuessEventPopup");
}

MiniGameModel& LuckyGuessEventPopup::Game() const { return LuckyGuessEventModel::Instance(); }

void LuckyGuessEventPopup::OnStart() {
    MiniGamePopup::OnStart();
    Object().Get<MiniGameMilestoneBar>()->Initialize(LuckyGuessEventModel::Instance());
    CreateCards();
}

// ---- Row of cards

Ref<RegularCardViewRenderer> LuckyGuessEventPopup::AddCard(size_t slot) {
    auto card = RegularCardViewRenderer::Make(slots[slot]);
    card->Object().SetLocalScale(ScaleAt(slot));
    return card;
}

// Lays out the row of cards: the previous card and the current one are open, the next one and the deck are face down.
void LuckyGuessEventPopup::CreateCards() {
    auto& state = *LuckyGuessEventModel::Instance().State();
    _cards.resize(slots.size());
    size_t firstCard = state.PrevTopCard ? Previous : Top;
    for (size_t slot = firstCard; slot < slots.size(); ++slot)
        _cards[slot] = AddCard(slot);

    if (state.PrevTopCard) {
        _cards[Previous]->ShowRank(*state.PrevTopCard);
        _cards[Previous]->TurnFaceUpInstant();
    }
    _cards[Top]->ShowRank(state.TopCard);
    _cards[Top]->TurnFaceUpInstant();
}

// Moves each card one slot to the left, and adds a card on the right. The card that has left the row stays in
// the first slot, because tablets show an edge of it.
Routine LuckyGuessEventPopup::MoveCards() {
    if (auto removedCard = _cards.front())
        removedCard->Object().Destroy();
    _cards.erase(_cards.begin());
    _cards.push_back(AddCard(slots.size() - 1));

    for (size_t slot = 0; slot + 1 < slots.size(); ++slot) {
        auto& card = _cards[slot];
        if (!card)
            continue;
        card->Object().SetParent(slots[slot]);
        Tween::LocalMove(card->Object(), {}, 0.5f).Delay(0.15f);
        Tween::Scale(card->Object(), ScaleAt(slot), 0.4f).Delay(0.15f);
    }
    co_await Seconds(0.65);
}

// ---- Guessing

// The player guesses whether the next card is higher or lower. This costs a clover, which players get in won levels.
void LuckyGuessEventPopup::Guess(LuckyGuessTake take) {
    if (_guess.IsRunning())
        return;

    if (Game().Currency() > 0)
        _guess = StartRoutine(PlayRound(take));
    else
        Toast::ShowTerm("LuckyGuess/need_more_energy_toast");
}

// Turns the next card and shows whether the guess was right. A right guess brings a point, and enough points bring a gift.
Routine LuckyGuessEventPopup::PlayRound(LuckyGuessTake take) {
    auto& game = LuckyGuessEventModel::Instance();
    int neededPoints = game.GetNextMilestonePoints();  // for the current gift; Simulate() may go on to the next one
    auto guess = game.Simulate(take);  // plays the round and saves it; the rest only shows what has happened
    bool isCorrect = guess.result;
    unseenGifts.Add(guess.milestoneRewards);  // shown when the popup closes, unless OpenGift() has already shown them

    auto card = _cards[Next];
    card->ShowRank(game.State()->TopCard);
    card->TurnFaceUp(0.25f, 0);
    ShowSpentCurrency();
    co_await Seconds(0.2);

    auto burst = SceneObject::FromTemplate("Vfx/CardGuessed", card->Object());
    burst->SetSiblingIndex(0);
    AudioManager::Instance().PlaySfx(isCorrect ? "lucky_guess_success" : "lucky_guess_fail");
    auto resultIcon = isCorrect ? checkIcon : failIcon;
    resultIcon->SetActive(true);
    resultIcon->SetLocalScale(0);
    co_await Tween::Scale(resultIcon, 1, 0.3f);
    co_await TweenExtensions::DOFullScale(resultIcon, Vector3::All(1.1f), 0.2f, 0.1f);  // grows, and returns to its size
    co_await Seconds(0.35);

    if (guess.reachedMilestone()) {
        co_await ShowPoint(neededPoints, neededPoints);
        co_await Object().Get<MiniGameMilestoneBar>()->OpenGift(guess.milestoneRewards, game.GetCurrentRewardIndex());
    } else if (isCorrect) {
        StartRoutine(ShowPoint(game.GetCurrentPoints(), neededPoints));
    }

    auto hideIcon = [resultIcon] {
        resultIcon->SetActive(false);
        AudioManager::Instance().PlaySfx("lucky_guess_swipe");
    };
    // The icon grows, and then shrinks to nothing.
    TweenExtensions::DoFullScale(resultIcon, Vector3::All(1.1f), {}, 0.1f, 0.2f).OnComplete({*resultIcon, hideIcon});
    co_await MoveCards();
}

// Lets the won point fly from the card into the bar above, and fills the bar.
Routine LuckyGuessEventPopup::ShowPoint(int points, int needed) {
    auto bar = Object().Get<MiniGameMilestoneBar>();
    co_await bar->FlyPoint(_cards[Next]->Object(), 120, 0.6f);
    AudioManager::Instance().PlaySfx("lucky_guess_currency_jump");
    co_await bar->Fill(points, needed, 0.3f);
}

void LuckyGuessEventPopup::OnLeaderboardsClick() {
    if (!_guess.IsRunning())
        CardGameLeaderboardPopup::Show("UI/Popup/HomeScreen/LuckyGuessEvent/LuckyGuessLeaderboardsPopup", LuckyGuessEventModel::Instance());
}
