#include "View/CardGames/CardGameIcons.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/CardGames/LuckyGuessEventModel.h"
#include "View/CardGames/LuckyGuessEventPopup.h"
#include "View/Home/HomeButton.h"
#include "View/Home/HomeScreenController.h"

COMPONENT(LuckyGuessBtnController, MiniGameIcon)
COMPONENT(LuckyGuessOfferBtnController, EventOfferButton)

MiniGameModel& LuckyGuessBtnController::Game() const { return LuckyGuessEventModel::Instance(); }
void LuckyGuessBtnController::OpenGame() { LuckyGuessEventPopup::Show(); }
const ShopOffer* LuckyGuessOfferBtnController::FindOffer() const { return LuckyGuessEventModel::Instance().FindOffer(); }

template <class Icon>
static Routine ShowEarned(Ref<HomeScreenController> home, HomeNews news) {
    for (auto& icon : home->leftColumn->FindAllBelow<Icon>())
        MiniGameIcon::ShowEarned(icon, news);
    co_return;
}

HOME_BUTTON(LuckyGuess, Left, 8)
HOME_BUTTON(LuckyGuessOffer, Right, 7)
HOME_STEP(LuckyGuess, ShowEarned<LuckyGuessBtnController>)
