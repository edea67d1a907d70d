#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Features/CardGames/BlackJackModel.h"
#include "View/MiniGames/MiniGamePopup.h"

class RegularCardViewRenderer;

// The game Twenty-One. The player deals card after card, until the player exchanges the sum of the cards for points, or the sum gets too
// high.
class BlackJackEventPopup : public MiniGamePopup {
public:
    Ref<SceneObject> cardsHolder, emptyPlace;  // emptyPlace marks the place of the first card
    Ref<Label> sumLabel, lblCashOutPrize;
    Ref<CanvasGroup> failHolder, blackJackHolder;  // ribbons over the table
    Ref<Label> lblFail, lblBlackJack;
    Ref<SceneObject> btnDeal, btnCashOut;

    static Ref<BlackJackEventPopup> Show();

private:
    void OnStart() override;
    MiniGameModel& Game() const override;

    Ref<RegularCardViewRenderer> AddCard(const CardRankInfo& rank);
    void ArrangeCards(float duration);
    Routine FlyIn(Ref<RegularCardViewRenderer> card);
    Routine ClearTable();
    void ShowSum(int32_t sum);
    void ShowPrize(int32_t points);

    void OnDealClicked();
    void OnCashOutClicked();
    void OnLeaderboardsClick();
    Routine Deal();
    void AddUnseenGifts(const BlackJackSimulationResult& result);
    Routine CashOut(BlackJackSimulationResult result);
    Routine ShowRibbon(Ref<CanvasGroup> ribbon, Ref<Label> words);

    std::vector<Ref<RegularCardViewRenderer>> _cards;  // in the order of the deal
    RunningRoutine _move;
};
