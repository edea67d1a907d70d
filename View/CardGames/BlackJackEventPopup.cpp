#include "View/CardGames/BlackJackEventPopup.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Utility/Text/StringExtensions.h"
#include "View/CardGames/CardGameLeaderboardPopup.h"
#include "View/Common/Toast.h"
#include "View/Level/Cards/RegularCardViewRenderer.h"
#include "View/MiniGames/MiniGameMilestoneBar.h"

#include <algorithm>

COMPONENT(BlackJackEventPopup, MiniGamePopup, cardsHolder, emptyPlace, sumLabel, lblCashOutPrize, failHolder, blackJackHolder, lblFail,
          lblBlackJack, btnDeal, btnCashOut, OnDealClicked, OnCashOutClicked, OnLeaderboardsClick)

static BlackJackModel& Model() { return BlackJackModel::Instance(); }
static int32_t PointsForSum(int32_t sum) { return Model().State()->GetPointsBySum(sum); }

Ref<BlackJackEventPopup> BlackJackEventPopup::Show() {
    return FromTemplate<BlackJackEventPopup>("UI/Popup/HomeScreen/BlackJackEvent/BlackJackEventPopup");
}

MiniGameModel& BlackJackEventPopup::Game() const { return Model(); }

// Opens the game Twenty-One. The cards that the player has already dealt are still on the table.
void BlackJackEventPopup::OnStart() {
    MiniGamePopup::OnStart();
    Object().Get<MiniGameMilestoneBar>()->Initialize(Model());
    auto& state = *Model().State();
    for (auto& rank : state.Table)
        AddCard(rank)->TurnFaceUpInstant();
    ArrangeCards(/*duration=*/0);
    emptyPlace->SetActive(_cards.empty());
    ShowSum(state.CurrentSum());
    ShowPrize(PointsForSum(state.CurrentSum()));
}

// Shows the sum of the cards and the highest sum that is allowed, such as "17 of 21".
void BlackJackEventPopup::ShowSum(int32_t sum) {
    sumLabel->SetText(StringExtensions::SwapPlaceholders(Words::Translate("BlackJack/sum_label"),
                                                         {std::to_string(sum), std::to_string(Model().State()->settings->targetPoints)}));
}

// Shows how many points the player would get for the cards now.
void BlackJackEventPopup::ShowPrize(int32_t points) { lblCashOutPrize->SetText(std::to_string(points)); }

// ---- Cards

Ref<RegularCardViewRenderer> BlackJackEventPopup::AddCard(const CardRankInfo& rank) {
    auto card = RegularCardViewRenderer::Make(cardsHolder);
    card->ShowRank(rank);
    _cards.push_back(card);
    return card;
}

// Lays up to three cards side by side. More cards overlap, but each still shows its rank. If that takes too
// much room, the cards get smaller, too.
void BlackJackEventPopup::ArrangeCards(float duration) {
    constexpr float FullScale = 2;
    constexpr float CardWidth = 266, RankWidth = 124, Gap = 6;  // at FullScale
    if (_cards.empty())
        return;

    float availableWidth = cardsHolder->Size().x;
    float steps = static_cast<float>(_cards.size() - 1);
    float step = steps > 0 ? std::clamp((availableWidth - CardWidth) / steps, RankWidth, CardWidth + Gap) : 0;
    float scale = std::min(1.0f, availableWidth / (CardWidth + steps * step));

    float x = -steps * step * scale / 2;
    for (auto& card : _cards) {
        auto& object = card->Object();
        if (duration > 0) {
            Tween::LocalMoveX(object, x, duration);
            Tween::Scale(object, FullScale * scale, duration);
        } else {
            object.SetLocalPosition({x, 0, 0});
            object.SetLocalScale(FullScale * scale);
        }
        x += step * scale;
    }
}

// Lets the card fly in a curve from the upper right corner of the screen to its place.
Routine BlackJackEventPopup::FlyIn(Ref<RegularCardViewRenderer> card) {
    constexpr float Duration = 0.5f;
    auto screen = World::Get().ScreenSize();
    card->Object().SetLocalPosition({screen.x, screen.y / 2, 0});
    card->Object().SetLocalScale(2);
    card->Object().SetLocalDegrees({0, 0, -90});

    ArrangeCards(Duration);  // also moves the new card to its column, and gives it the right size
    Tween::LocalRotate(card->Object(), {}, Duration);
    co_await Tween::LocalMoveY(card->Object(), 0, Duration).Ease(Ease::OutQuad);
}

// The round is over: the cards fly away to the left.
Routine BlackJackEventPopup::ClearTable() {
    auto screen = World::Get().ScreenSize();
    for (auto& card : _cards) {
        Tween::LocalMove(card->Object(), {-screen.x, screen.y / 4, 0}, 0.3f);
        Tween::ShakeRotation(card->Object(), {0, 0, 10}, 0.3f, {});
    }
    co_await Seconds(0.3);

    for (auto& card : _cards)
        card->Object().Destroy();
    _cards.clear();
    emptyPlace->SetActive(true);
    ShowSum(0);
    ShowPrize(PointsForSum(0));
}

// ---- Dealing a card

// Deals a card if the player has a chip left. Players get chips in won levels.
void BlackJackEventPopup::OnDealClicked() {
    if (_move.IsRunning())
        return;

    if (Game().Currency() > 0)
        _move = StartRoutine(Deal());
    else
        Toast::ShowTerm("BlackJack/need_more_energy_toast");
}

// Deals a card and shows it. If the sum is too high now, the player loses all cards. If it is exactly the highest allowed sum, the cards
// are exchanged for points at once. Otherwise, the player decides how to go on.
Routine BlackJackEventPopup::Deal() {
    int32_t previousPrize = PointsForSum(Model().State()->CurrentSum());
    auto result = Model().Deal();
    AddUnseenGifts(result);

    auto& deal = result.result;
    auto card = AddCard(*deal.Card);
    co_await FlyIn(card);
    emptyPlace->SetActive(false);
    card->TurnFaceUp(0.25f, 0);
    ShowSpentCurrency();
    co_await Seconds(0.45);
    SceneObject::FromTemplate("Vfx/CardGuessed", card->Object())->SetSiblingIndex(0);
    ShowSum(deal.Sum);

    int32_t prize = PointsForSum(deal.Sum);
    switch (deal.Status) {
    case BlackJackDealStatus::Continue:
        co_await TweenExtensions::AnimateProgress(*this, previousPrize, prize, 0.3f, {*this, &BlackJackEventPopup::ShowPrize});
        ShowPrize(prize);
        break;
    case BlackJackDealStatus::Lost:
        co_await ShowRibbon(failHolder, lblFail);
        co_await ClearTable();
        break;
    case BlackJackDealStatus::BlackJack:
        ShowPrize(prize);
        co_await ShowRibbon(blackJackHolder, lblBlackJack);
        co_await CashOut(result);
        break;
    }
}

// Returns while the ribbon is still fading out.
Routine BlackJackEventPopup::ShowRibbon(Ref<CanvasGroup> ribbon, Ref<Label> words) {
    ribbon->Object().SetActive(true);
    ribbon->alpha = 1;
    words->Object().SetLocalScale(0.8f);
    co_await Tween::Scale(words->Object(), 1, 0.5f);
    co_await Seconds(0.5);
    TweenExtensions::DoGroupFade(ribbon, 0, 0.25f).OnComplete({*ribbon, [ribbon] { ribbon->Object().SetActive(false); }});
}

// ---- Cashing out

// Exchanges the cards for points, which bring gifts.
void BlackJackEventPopup::OnCashOutClicked() {
    if (_move.IsRunning())
        return;
    if (Model().State()->Table.empty()) {
        Toast::ShowTerm("BlackJack/can_not_cashout_tooltip");
        return;
    }
    auto result = Model().CashOut();
    AddUnseenGifts(result);
    _move = StartRoutine(CashOut(result));
}

// If the player closes the popup before the animation has shown these gifts, another popup shows them.
void BlackJackEventPopup::AddUnseenGifts(const BlackJackSimulationResult& result) {
    for (auto& milestone : result.milestoneRewards)
        unseenGifts.Add(milestone.MilestoneRewards);
}

// Animates points that the model has already counted. Fills the bar once for each gift that was reached, and opens the gift.
Routine BlackJackEventPopup::CashOut(BlackJackSimulationResult result) {
    constexpr float FillTime = 0.4f;
    auto bar = Object().Get<MiniGameMilestoneBar>();
    int32_t currentPoints = Model().GetCurrentPoints();
    int32_t neededPoints = Model().GetNextMilestonePoints();
    auto milestoneCount = static_cast<int32_t>(Model().GetMilestonesList().size());

    co_await bar->FlyPoint(sumLabel->Object(), /*jumpHeight=*/10, /*duration=*/1);
    for (auto& milestone : result.milestoneRewards) {
        co_await bar->Fill(milestone.TotalMilestonePoints, milestone.TotalMilestonePoints, FillTime);
        int32_t nextMilestone = (milestone.MilestoneIndex + 1) % milestoneCount;  // after the last gift, the first one follows again
        co_await bar->OpenGift(milestone.MilestoneRewards, nextMilestone);
    }
    co_await bar->Fill(currentPoints, neededPoints, FillTime);
    co_await ClearTable();
}

void BlackJackEventPopup::OnLeaderboardsClick() {
    if (!_move.IsRunning())
        CardGameLeaderboardPopup::Show("UI/Popup/HomeScreen/BlackJackEvent/BlackJackLeaderboardsPopup", Model());
}
