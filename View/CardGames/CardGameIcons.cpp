#include "View/CardGames/CardGameIcons.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Features/CardGames/BlackJackModel.h"
#include "Features/CardGames/LuckyGuessEventModel.h"
#include "View/CardGames/BlackJackEventPopup.h"
#include "View/CardGames/LuckyGuessEventPopup.h"
#include "View/Home/HomeOrder.h"
#include "View/Home/HomeScreenController.h"
#include "View/Tooltips/BonusEvent.h"

COMPONENT(LuckyGuessBtnController, MiniGameIcon)
COMPONENT(LuckyGuessOfferBtnController, EventOfferButton)
COMPONENT(BlackJackBtnController, MiniGameIcon, chipIcon)
COMPONENT(BlackJackOfferBtnController, EventOfferButton)

MiniGameModel& LuckyGuessBtnController::Game() const { return LuckyGuessEventModel::Instance(); }
void LuckyGuessBtnController::OpenGame() { LuckyGuessEventPopup::Show(); }
const ShopOffer* LuckyGuessOfferBtnController::FindOffer() const { return LuckyGuessEventModel::Instance().FindOffer(); }

MiniGameModel& BlackJackBtnController::Game() const { return BlackJackModel::Instance(); }
void BlackJackBtnController::OpenGame() { BlackJackEventPopup::Show(); }
const ShopOffer* BlackJackOfferBtnController::FindOffer() const { return BlackJackModel::Instance().FindOffer(); }

void BlackJackBtnController::OnStarted() {
    auto hops = Tween::Sequence().On(*chipIcon);
    hops.AppendInterval(3);
    hops.Append(Tween::LocalMoveY(chipIcon, 30, 1));
    hops.Append(Tween::LocalMoveY(chipIcon, 0, 0.3f));
    hops.Loop(-1);
}

static constexpr auto ShowLuckyGuessClovers = &MiniGameIcon::ShowEarnedCurrency<LuckyGuessBtnController>;
HOME_STEP(Earnings, ShowLuckyGuessClovers)
BONUS_EVENT(LuckyGuess, "event_icon_lucky_guess", BonusEvent::OnlyBonus, [] { return LuckyGuessEventModel::Instance().IsActive(); })
static constexpr auto ShowBlackJackChips = &MiniGameIcon::ShowEarnedCurrency<BlackJackBtnController>;
HOME_STEP(Earnings, ShowBlackJackChips)
BONUS_EVENT(BlackJack, "event_icon_black_jack", BonusEvent::OnlyBonus, [] { return BlackJackModel::Instance().IsActive(); })
