#include "View/Level/Popup/LevelEndedPopup.h"

#include "Engine/Scene/SceneSprites.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Model/Level/LevelModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/VideoAds/VideoAdsModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Services/Audio/AudioManager.h"
#include "Settings/Economy/MomsGiftSettings.h"
#include "View/Common/ShopUtil.h"
#include "View/Level/LevelSkin.h"
#include "View/Level/LevelStarter.h"
#include "View/Level/LevelViewController.h"
#include "View/VideoAds/VideoOffer.h"

COMPONENT(LevelEndedPopup, Popup, titleParam, popupSkinController, wonLabelMask, wonHolder, imgStar, startVfx, earnedHolder,
          currencyWonImage, bonusCoinsHolder, bonusCoinsLabel, endGameDescriptionHolder, journeyWonHolder, momsGiftHolder, momsGiftBelt,
          btnCanvasGroup, momsGiftStartLevelController, btnContinue, extraCoinVideoAdController, OnClick, OnExtraCoinsAdClicked)

Ref<LevelEndedPopup> LevelEndedPopup::Show(LevelViewController& levelViewController, bool won) {
    PopupManager::Instance().RemoveAllPopups();
    auto popup = FromTemplate<LevelEndedPopup>("UI/Popup/LevelEndedPopup");
    popup->fadeBackground = !won;  // after a win, the win animation has already dimmed the screen
    popup->ShowInternal(levelViewController.LevelConfig(), won, levelViewController.SolitaireEngine().CoinsEarned);
    return popup;
}

// Usually shows the star for a won level. Three cases look different: the last level of the journey, levels after it, which are only for
// fun, and levels of a league. After a lost level, only the automatic player opens this popup; players see StartLevelPopup instead.
void LevelEndedPopup::ShowInternal(const LevelConfig& level, bool won, int64_t collectedCoins) {
    auto& progression = level.LevelProgressionStats;
    bool isLeague = level.LevelLiveEvents.IsSolitaireLeague;
    bool wasJourneyCompleted = progression.IsEndGame;  // before this level
    bool isForFun = won && wasJourneyCompleted && !isLeague;
    titleParam->SetParameter("level", std::to_string(progression.UserJourneyLevel));
    if (isForFun)
        titleParam->SetTerm("start_level_end_game_title");  // the same title as in the popup before the level
    endGameDescriptionHolder->SetActive(isForFun);
    earnedHolder->SetActive(!isForFun);
    popupSkinController->UpdateAll(level.LevelJourneySettings.UserDifficulty, isLeague);

    bool hasCompletedJourney = won && !wasJourneyCompleted && ProgressionModel::Instance().IsEndGame();
    if (hasCompletedJourney)
        CelebrateJourney();
    if (isLeague)
        ShowLeague(level.LevelLiveEvents.SolitaireLeagueRound);
    bool hasBonusCoins = won && level.LevelJourneySettings.UserDifficulty == LevelDifficulty::Bonus;
    bonusCoinsHolder->SetActive(hasBonusCoins);
    if (hasBonusCoins)
        CountUpBonusCoins(collectedCoins);

    AudioManager::Instance().StopMusic();  // stop, don't pause: paused music would continue after a video in this popup
    PrepareReveal();
    StartRoutine(Reveal());

    // A video brings more points for the event Favorite Color (CardsMastery). Despite the names, it brings no coins.
    auto& finishedLevel = LevelModel::Instance().LevelFinishedArgs;
    int32_t eventPoints = finishedLevel ? finishedLevel->CardsTreasuryPoints : 0;
    extraCoinVideoAdController->Initialize(VideoAdsModel::Instance().VideoAdsDynSettings.cardMasteryMultiplier, eventPoints,
                                           VideoAdsPlacement::ExtraLevelCoins);

    bool hasGift = level.MomsGiftLevelStarter && level.MomsGiftLevelStarter->Enabled && MomsGiftSettings::Instance().MaxStreak() > 0;
    momsGiftHolder->SetActive(hasGift);
    if (hasGift)
        AnimateMomsGift(level, won);
}

// After the last level of the journey, tells the player what comes next, instead of showing a star.
void LevelEndedPopup::CelebrateJourney() {
    earnedHolder->SetActive(false);
    journeyWonHolder->SetActive(true);
    SceneObject::FromTemplate("Vfx/JourneyWon", Object());
    AudioManager::Instance().PlaySfx("Collection/album_completed");
}

// The levels of the league are counted in rounds, and bring points instead of stars.
void LevelEndedPopup::ShowLeague(int round) {
    titleParam->SetTerm("SolitaireLeague/solitaire_league_start_popup_title");
    titleParam->SetParameter("level", std::to_string(round));
    currencyWonImage->SetSprite("solitaire_league_points");
}

// In a bonus level, the goal has counted the coins that the player collected from the table. The win has added more: a bonus, and coins for
// the cards left in the stock. Counts up from the number that the player knows to the number that will fly to the counter at home.
void LevelEndedPopup::CountUpBonusCoins(int64_t collectedCoins) {
    auto& finishedLevel = LevelModel::Instance().LevelFinishedArgs;
    int64_t allCoins = finishedLevel ? finishedLevel->EarnedCoins() : collectedCoins;

    auto showCoins = [this](int coins) { bonusCoinsLabel->SetText(ShopUtil::GetCoinAmountLabel(coins)); };
    showCoins(static_cast<int>(collectedCoins));
    TweenExtensions::AnimateProgress(*this, static_cast<int>(collectedCoins), static_cast<int>(allCoins), 0.8f, {*this, showCoins})
        .Ease(Ease::OutQuad)
        .Delay(0.6f);
}

void LevelEndedPopup::PrepareReveal() {
    btnContinue->interactable = false;
    btnCanvasGroup->alpha = 0;
    imgStar->SetLocalScale(2);
    imgStar->SetLocalDegrees({0, 0, 45});
    startVfx->SetActive(false);
    wonLabelMask->padding.right = wonLabelMask->Object().Size().x;
}

// The title appears from left to right and the star lands. Then the player can continue.
Routine LevelEndedPopup::Reveal() {
    TweenExtensions::DoPadding(wonLabelMask, {}, 1);

    auto starLanding = Tween::Sequence();
    starLanding.Append(Tween::Scale(imgStar, 0.95f, 0.3f).Ease(Ease::OutSine));
    starLanding.Append(Tween::Scale(imgStar, 1, 0.1f).Ease(Ease::InSine));
    Tween::LocalRotate(imgStar, {}, 0.3f);

    TweenExtensions::DoGroupFade(btnCanvasGroup, 1, 0.2f).Delay(0.1f);
    co_await Seconds(0.3);
    startVfx->SetActive(true);
    co_await Seconds(0.1);
    btnContinue->interactable = true;

    // Load the home screen's sprites while the player still looks at this popup.
    co_await SceneSprites::Preload("MainScene");
}

// Mom's Gift is a bonus for wins in a row. Its bar slides in from below, and gets one step longer after a win. A lost level empties it.
void LevelEndedPopup::AnimateMomsGift(const LevelConfig& level, bool won) {
    auto& skin = LevelSkin::Of(level);
    momsGiftBelt->SetSprite(skin.Sprite("streak_background"));
    momsGiftStartLevelController->btnInfo->SetActive(false);

    auto position = momsGiftHolder->LocalPosition();
    momsGiftHolder->SetLocalPosition(position - Vector3{0, World::Get().ScreenSize().y, 0});
    Tween::LocalMove(momsGiftHolder, position, 0.8f).Delay(0.3f);

    if (!won) {
        momsGiftStartLevelController->UpdateValue(0, MomsGiftSettings::Instance().MaxStreak());
        return;
    }

    auto& gift = *level.MomsGiftLevelStarter;
    momsGiftStartLevelController->UpdateValue(gift.CurrentValue, gift.MaxValue);
    int newValue = gift.CurrentValue + 1;
    int maxValue = gift.MaxValue;
    if (newValue > maxValue)
        return;

    float newProgress = static_cast<float>(newValue) / static_cast<float>(maxValue);
    auto showNewValue = [this, newValue, maxValue] { momsGiftStartLevelController->UpdateValue(newValue, maxValue); };
    momsGiftStartLevelController->progressSlider->DoValue(newProgress, 0.4f).Delay(0.8f).OnComplete({*this, showNewValue});
}

void LevelEndedPopup::OnClick() {
    if (!_watching.IsRunning())
        LevelStarter::GoHome();
}

void LevelEndedPopup::OnExtraCoinsAdClicked() {
    if (!_watching.IsRunning() && !World::Get().IsLoadingScene())
        _watching = StartRoutine(WatchVideoForPoints());
}

Routine LevelEndedPopup::WatchVideoForPoints() {
    bool isWatched = co_await VideoOffer::EarnReward(VideoAdsPlacement::ExtraLevelCoins, RewardSource::ExtraLevelCoins);
    if (!isWatched)
        co_return;
    extraCoinVideoAdController->AddMasteryPoints();
    LevelStarter::GoHome();
}
