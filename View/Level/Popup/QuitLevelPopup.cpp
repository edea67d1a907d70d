#include "View/Level/Popup/QuitLevelPopup.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Model/Wallet/WalletModel.h"
#include "Services/Audio/AudioManager.h"
#include "View/Common/ShopUtil.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Popup/QuitLevelPopupMessageHolder.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"

COMPONENT(QuitLevelPopup, Popup, popupSkinController, holders, btnPlayOn, playOnButtonCoinsIcon, playOnButtonExtraMovesIcon,
          playOnPriceText, slidesIn, quitHolderDelay, quitHolderMainDuration, quitHolderYOffset, quitHolderPopDuration, OnQuitClicked,
          OnBtnCloseClicked, OnPlayOnClicked)

Ref<QuitLevelPopup> QuitLevelPopup::Show(LevelViewController& levelViewController, QuitReason quitReason) {
    auto path = quitReason == QuitReason::RegularEndGame ? "UI/Popup/Level/NoMoreMovesPopup" : "UI/Popup/Level/QuitLevelPopup";
    auto popup = FromTemplate<QuitLevelPopup>(path);
    popup->_levelViewController = levelViewController;
    popup->_quitReason = quitReason;
    popup->Initialize();
    return popup;
}

void QuitLevelPopup::Initialize() {
    auto& level = _levelViewController->LevelConfig();
    popupSkinController->UpdateAll(level.LevelJourneySettings.UserDifficulty, level.LevelLiveEvents.IsSolitaireLeague);
    for (auto& holder : holders)
        holder->Object().SetActive(false);
    if (btnPlayOn)
        UpdatePlayOnButton();
}

void QuitLevelPopup::OnStart() {
    ForwardToNext();
    if (slidesIn)
        SlideIn();
}

void QuitLevelPopup::UpdatePlayOnButton() {
    bool isPaid = WalletModel::Instance().Wallet().ExtraMoves.Amount <= 0;
    int64_t price = isPaid ? _levelViewController->SolitaireEngine().StockController.ExtraMovesPrice() : 1;
    playOnPriceText->SetText(ShopUtil::GetCoinAmountLabel(price));
    playOnButtonCoinsIcon->SetActive(isPaid);
    playOnButtonExtraMovesIcon->SetActive(!isPaid);
}

void QuitLevelPopup::SlideIn() {
    auto place = mainHolder->LocalPosition();
    mainHolder->SetLocalPosition(place + Vector3{0, World::Get().ScreenSize().y, 0});
    auto way = Tween::Sequence();
    way.Append(Tween::LocalMove(mainHolder, place + Vector3{0, quitHolderYOffset, 0}, quitHolderMainDuration).Delay(quitHolderDelay));
    way.Append(Tween::LocalMove(mainHolder, place, quitHolderPopDuration));
}

bool QuitLevelPopup::ForwardToNext() {
    int count = static_cast<int>(holders.size());
    while (++_index < count)
        if (holders[_index]->ShouldShow(*_levelViewController, _quitReason)) {
            for (auto& holder : holders)
                holder->Object().SetActive(false);
            holders[_index]->Object().SetActive(true);
            holders[_index]->Show(*_levelViewController);
            return true;
        }
    return false;
}

// A level is settled once. Whoever has cleared the table has won, also while the last card flies.
void QuitLevelPopup::GiveUp() {
    auto level = _levelViewController;
    if (level->IsSettled() || level->SolitaireEngine().GetEndResult().LevelCurrentState != LevelCurrentState::Continue)
        return Close();
    level->QuitLevel(_quitReason);
    PopupManager::Instance().RemoveAllPopups();
    AudioManager::Instance().StopMusic();
    AudioManager::Instance().PlaySfx("Level/lose_jingle");
    StartLevelPopup::Show(level, {});
}

void QuitLevelPopup::OnQuitClicked() {
    if (!ForwardToNext())
        GiveUp();
}

// With an empty deck nothing else is left to do.
void QuitLevelPopup::OnBtnCloseClicked() {
    if (_quitReason == QuitReason::RegularEndGame)
        OnQuitClicked();
    else
        Close();
}

void QuitLevelPopup::OnPlayOnClicked() {
    auto stock = _levelViewController->stockViewController;
    if (stock->CanPayMoves())
        Close();
    stock->OnClickBuyMoves(BuyMovesButton::PlayOn);
}
