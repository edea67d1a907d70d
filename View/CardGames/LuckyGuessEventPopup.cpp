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
    LayCards();
}

// ---- Row of cards

Ref<RegularCardViewRenderer> LuckyGuessEventPopup::AddCard(size_t slot) {
    auto card = RegularCardViewRenderer::Make(slots[slot]);
    card->Object().SetLocalScale(ScaleAt(slot));
    return card;
}

void LuckyGuessEventPopup::LayCards() {
    auto& state = *LuckyGuessEventModel::Instance().State();
    _cards.resize(slots.size());
    for (size_t slot = state.PrevTopCard ? Previous : Top; slot < slots.size(); ++slot)
        _cards[slot] = AddCard(slot);
    for (size_t slot : {Previous, Top})
        if (auto& card = _cards[slot]) {
            card->ShowRank(slot == Top ? state.TopCard : *state.PrevTopCard);
            card->TurnFaceUpInstant();
        }
}

// Moves each card one slot to the left, and adds a card on the right. The card that has left the row stays in
// the first slot, because tablets show an edge of it.
Routine LuckyGuessEventPopup::MoveCards() {
    if (auto gone = _cards.front())
        gone->Object().Destroy();
    _cards.erase(_cards.begin());
    _cards.push_back(AddCard(slots.size() - 1));
    for (size_t slot = 0; slot + 1 < slots.size(); ++slot)
        if (auto& card = _cards[slot]) {
            card->Object().SetParent(slots[slot]);
            Tween::LocalMove(card->Object(), {}, 0.5f).Delay(0.15f);
            Tween::Scale(card->Object(), ScaleAt(slot), 0.4f).Delay(0.15f);
        }
    co_await Seconds(0.65);
}

// ---- Guessing

void LuckyGuessEventPopup::Guess(LuckyGuessTake take) {
    if (_guess.IsRunning())
        return;
    if (Game().Currency() > 0)
        _guess = StartRoutine(Play(take));
    else
        Toast::ShowTerm("LuckyGuess/need_more_energy_toast");
}

Routine LuckyGuessEventPopup::Play(LuckyGuessTake take) {
    auto& game = LuckyGuessEventModel::Instance();
    int needed = game.GetNextMilestonePoints();
    auto guess = game.Simulate(take);
    unseenGifts.Add(guess.milestoneRewards);
    auto card = _cards[Next];
    card->ShowRank(game.State()->TopCard);
    card->TurnFaceUp(0.25f, 0);
    ShowPaid();
    co_await Seconds(0.2);

    auto burst = SceneObject::FromTemplate("Vfx/CardGuessed", card->Object());
    burst->SetSiblingIndex(0);
    AudioManager::Instance().PlaySfx(guess.result ? "lucky_guess_success" : "lucky_guess_fail");
    auto mark = guess.result ? checkIcon : failIcon;
    mark->SetActive(true);
    mark->SetLocalScale(0);
    co_await Tween::Scale(mark, 1, 0.3f);
    co_await TweenExtensions::DOFullScale(mark, Vector3::All(1.1f), 0.2f, 0.1f);
    co_await Seconds(0.35);

    if (guess.reachedMilestone()) {
        co_await ShowPoint(needed, needed);
        co_await Object().Get<MiniGameMilestoneBar>()->OpenGift(guess.milestoneRewards, game.GetCurrentRewardIndex());
    } else if (guess.result) {
        StartRoutine(ShowPoint(game.GetCurrentPoints(), needed));
    }

    auto hide = TweenExtensions::DoFullScale(mark, Vector3::All(1.1f), {}, 0.1f, 0.2f);
    hide.OnComplete({*mark, [mark] {
                         mark->SetActive(false);
                         AudioManager::Instance().PlaySfx("lucky_guess_swipe");
                     }});
    co_await MoveCards();
}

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
