#include "View/Collection/CollectionSetCompletedPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "Settings/CollectionVisualSettings.h"
#include "Utility/Random/Random.h"
#include "View/Collection/AlbumGiftFlight.h"

COMPONENT(CollectionSetCompletedPopup, Popup, cardView, progressSlider, imgCheck, particleHolder, parentRewardHolder, rewardHolder,
          lblClaim, title, celebrateVfx, OnBackgroundClicked)

Ref<CollectionSetCompletedPopup> CollectionSetCompletedPopup::Show(const CollectionSet& collectionSet, HeldGifts held) {
    auto popup = FromTemplate<CollectionSetCompletedPopup>("UI/Popup/Collection/CollectionSetCompletedPopup");
    popup->_collectionSet = collectionSet;
    popup->_held = std::move(held);
    popup->cardView->Initialize(collectionSet);
    return popup;
}

// Hides everything that appears during the celebration, and starts it.
void CollectionSetCompletedPopup::OnStart() {
    for (auto& piece : cardView->pieces)
        piece->maskHolder->SetLocalScale(0);
    for (auto hiddenObject : {Ref<SceneObject>(progressSlider->Object()), imgCheck, parentRewardHolder, lblClaim})
        hiddenObject->SetLocalScale(0);
    cardView->imgFrame->SetAlpha(0);
    progressSlider->SetValue(0);
    title->SetAlpha(0);
    StartRoutine(Celebrate());
}

// Lets the player close the popup even if an animation fails.
Routine CollectionSetCompletedPopup::Celebrate() {
    co_await Guard("a full picture", AssemblePicture());
    co_await Guard("the gift of a picture", ShowGift());
    co_await TweenExtensions::DOFullScale(lblClaim, Vector3::All(1.1f), 0.2f, 0.1f);
    _canClose = true;
}

// The player has found all pieces of a picture: they appear a little apart from each other, then move together.
Routine CollectionSetCompletedPopup::AssemblePicture() {
    auto& audio = AudioManager::Instance();
    co_await Seconds(0.1);
    audio.PlaySfx("Collection/piece_show");
    VibrationManager::Vibrate();
    title->SetAlpha(1);
    title->PlayAnimation();
    co_await Seconds(0.5);

    audio.PlaySfx("Collection/set_completed");
    VibrationManager::Vibrate();

    constexpr Vector3 Spread{0.55f, 0.3f, 0};  // how much farther apart the pieces begin, in x and y
    FreeRandom random;
    auto middle = cardView->piecesHolder->ToLocal(cardView->piecesHolder->WorldRect().Centre());
    float delay = 0;
    for (auto& piece : cardView->pieces) {
        auto& movingPart = *piece->maskHolder;
        auto endPosition = movingPart.LocalPosition();
        auto distanceToMiddle = piece->Object().LocalPosition() - middle;
        movingPart.SetLocalPosition(endPosition + Vector3{distanceToMiddle.x * Spread.x, distanceToMiddle.y * Spread.y, 0});
        TweenExtensions::DOFullScale(movingPart, Vector3::All(1.1f), 0.2f, 0.1f, delay);
        Tween::LocalMove(movingPart, endPosition, 0.6f).Delay(1 + 0.1f * static_cast<float>(random.NextDouble()));
        delay += 0.05f;
    }
    co_await Seconds(1.7);

    VibrationManager::Vibrate();
    TweenExtensions::DOSafeFade(cardView->imgFrame, 1, 0.2f);
    SceneObject::FromTemplate(celebrateVfx, particleHolder);
    SceneObject::FromTemplate(CollectionVisualSettings::Instance().GetRarityVfx(_collectionSet.Rarity), particleHolder);
    co_await Tween::Scale(progressSlider->Object(), 1, 0.1f);
    co_await TweenExtensions::DoSlide(progressSlider, 1, 0.5f);
    co_await Tween::Scale(progressSlider->Object(), 0, 0.1f);
    co_await TweenExtensions::DOFullScale(imgCheck, Vector3::All(1.1f), 0.4f, 0.1f);
}

// Shows the gift for the completed picture.
Routine CollectionSetCompletedPopup::ShowGift() {
    co_await TweenExtensions::DOFullScale(parentRewardHolder, Vector3::All(1.1f), 0.2f, 0.1f);
    VibrationManager::Vibrate();

    _rewardRenderer = RewardRenderer::Make(_collectionSet.Reward, rewardHolder);
    _rewardRenderer->ShowSingleUnit = false;
    _rewardRenderer->Refresh();
    _rewardRenderer->Object().SetSize(rewardHolder->Size());

    _rewardRenderer->Object().SetLocalScale(0);
    co_await TweenExtensions::DOFullScale(_rewardRenderer->Object(), Vector3::All(1.15f), 0.2f, 0.1f);
}

// Closes the popup, but not before the gift is shown.
void CollectionSetCompletedPopup::OnBackgroundClicked() {
    AudioManager::Instance().PlaySfx("default_button");
    VibrationManager::Vibrate();
    if (!_canClose)
        return;

    FlyAlbumGiftsHome({_rewardRenderer}, std::move(_held));
    Close();
}
