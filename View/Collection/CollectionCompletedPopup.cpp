#include "View/Collection/CollectionCompletedPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/Collection/CollectionModel.h"
#include "Features/Collection/CollectionResourceManagement.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "Settings/CollectionVisualSettings.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Words.h"
#include "View/Collection/AlbumGiftFlight.h"
#include "View/Collection/CollectionRewardsViewListener.h"
#include "View/Rewards/RewardIdleAnimView.h"

#include <algorithm>

COMPONENT(CollectionCompletedPopup, Popup, cardTemplate, confettiVfx, preRewardVfx, radialLayout, cardHolder, tapToClaim, lblTitle,
          uniqueTransformHolder, tempRewardsHolder, OnTap)

Ref<CollectionCompletedPopup> CollectionCompletedPopup::Show(HeldGifts held) {
    auto popup = FromTemplate<CollectionCompletedPopup>("UI/Popup/Collection/CollectionCompletedPopup");
    popup->_held = std::move(held);
    return popup;
}

void CollectionCompletedPopup::OnStart() {
    tapToClaim->SetLocalScale(0);
    lblTitle->SetText(StringExtensions::SwapPlaceholders(Words::Translate("Collection/album_completed"),
                                                         {CollectionModel::Instance().GetLocalizedThemeName()}));
    lblTitle->SetAlpha(0);
    StartRoutine(Celebrate());
}

// Lets the player close the popup even if an animation fails.
Routine CollectionCompletedPopup::Celebrate() {
    co_await Guard("a full album", GatherPictures());
    co_await Guard("the gifts of an album", ShowGifts());
    VibrationManager::Vibrate();
    co_await TweenExtensions::DOFullScale(tapToClaim, Vector3::All(1.1f), 0.2f, 0.1f);
    _canBeClosed = true;
}

// The player has completed all pictures of the album: they fly into a circle, which then turns and shrinks until they disappear.
Routine CollectionCompletedPopup::GatherPictures() {
    co_await Seconds(0.1);
    lblTitle->SetAlpha(1);
    lblTitle->PlayAnimation();
    AudioManager::Instance().PlaySfx("Collection/album_completed");
    co_await Seconds(0.35);
    SceneObject::FromTemplate(confettiVfx, cardHolder);
    co_await Seconds(0.1);

    auto* album = CollectionModel::Instance().State();
    auto sets = album ? album->Sets : std::vector<CollectionSet>();
    for (size_t i = 0; i < sets.size(); ++i)
        SceneObject::Create("Place", radialLayout->Object())->SetSize({});
    co_await NextFrame();

    Tween lastMove;
    for (size_t i = 0; i < sets.size(); ++i) {
        lastMove = FlyPictureTo(radialLayout->Object().Child(static_cast<int>(i)), sets[i]);
        VibrationManager::Vibrate();
        co_await Seconds(0.08);
    }
    co_await lastMove;
    co_await Seconds(0.1);

    VibrationManager::Vibrate();
    TweenExtensions::DoStartAngle(radialLayout, 360, 4);
    co_await TweenExtensions::DoDistance(radialLayout, 0, 1);
    VibrationManager::Vibrate();
    co_await Tween::Scale(radialLayout->Object(), 0, 0.2f);
}

// Lets a picture of the album fly from the middle of the circle to its place.
Tween CollectionCompletedPopup::FlyPictureTo(Ref<SceneObject> place, const CollectionSet& set) {
    auto picture = SceneObject::FromTemplate(cardTemplate, place);
    auto sprite = CollectionResourceManagement::GetSetSprite(set.Id, CollectionModel::Instance().SkinName());
    picture->FindDescendant("Picture")->Get<AtlasImage>()->SetSprite(sprite);
    picture->FindDescendant("FrameImage")->Get<AtlasImage>()->SetSprite(CollectionVisualSettings::GetPuzzleFrame(set.Rarity));

    picture->SetPosition(cardHolder->Position());
    picture->SetLocalScale(0);
    TweenExtensions::DoFullScale(picture, Vector3::All(0.5f), Vector3::All(0.42f), 0.2f, 0.1f);
    return Tween::LocalMove(picture, {}, 0.4f);
}

// Shows the pictures again, smaller and around the gifts.
void CollectionCompletedPopup::SpreadPictures() {
    Tween::Scale(radialLayout->Object(), 0.7f, 0.5f);
    TweenExtensions::DoDistance(radialLayout, 600, 0.5f);
}

// The badge gets the large place in the middle; without a badge, the first gift does.
Routine CollectionCompletedPopup::ShowGifts() {
    SpreadPictures();
    SceneObject::FromTemplate(preRewardVfx, cardHolder);
    AudioManager::Instance().PlaySfx("mastery_reward_shown");

    _rewardRenderers = RewardRenderer::MakeAll(CollectionModel::Instance().GetClaimedAlbumRewards(), cardHolder);
    auto isBadge = [](auto& gift) { return gift->Reward.RewardType == RewardType::UserBadge; };
    auto largeGift = std::find_if(_rewardRenderers.begin(), _rewardRenderers.end(), isBadge);
    if (largeGift == _rewardRenderers.end())
        largeGift = _rewardRenderers.begin();

    size_t place = 0;
    Tween lastMove;
    for (auto& gift : _rewardRenderers) {
        bool isLarge = gift == *largeGift;
        auto target = isLarge ? uniqueTransformHolder : tempRewardsHolder.at(place);
        if (!isLarge)
            place = std::min(place + 1, tempRewardsHolder.size() - 1);

        float scale = isLarge ? 2 : 1.1f;
        gift->Object().SetLocalScale(0);
        TweenExtensions::DoFullScale(gift->Object(), Vector3::All(scale + 0.1f), Vector3::All(scale), 0.3f, 0.05f);
        auto onArrival = [gift] {
            VibrationManager::Vibrate();
            RewardIdleAnimView::Attach(gift);
        };
        lastMove = Tween::Move(gift->Object(), target->Position(), 0.4f).OnComplete({*this, onArrival});
    }
    co_await lastMove;
}

void CollectionCompletedPopup::OnTap() {
    if (!_canBeClosed)
        return;

    FlyAlbumGiftsHome(_rewardRenderers, std::move(_held));
    Close();
}

void CollectionCompletedPopup::OnClose() {
    if (auto home = CollectionRewardsViewListener::Instance)
        home->OfferNewAlbum();
}
