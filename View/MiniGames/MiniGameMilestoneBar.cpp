#include "View/MiniGames/MiniGameMilestoneBar.h"

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Model/LiveEvents/IMiniGame.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"
#include "View/MiniGames/MiniGameMilestonesInfoPopup.h"
#include "View/MiniGames/MiniGamePopup.h"
#include "View/Rewards/RewardsPopup.h"
#include "View/Tooltips/RewardContainerTooltip.h"

#include <cmath>

COMPONENT(MiniGameMilestoneBar, Component, milestoneSlider, progressLabel, milestoneIcon, milestoneGift, flyoutImage, roundsUp, rewardsTerm,
          tooltipTerm, OnGiftClicked, OnProgressClicked)

void MiniGameMilestoneBar::Initialize(const IMiniGame& game) {
    _game = &game;
    ShowGift(game.GetCurrentRewardIndex());
    ShowPoints(game.GetCurrentPoints(), game.GetNextMilestonePoints());
}

void MiniGameMilestoneBar::ShowGift(int milestone) { milestoneGift->SetSprite(_game->GetMilestoneChestImage(milestone)); }

// Shows the points that the player has, and how many are needed for the next gift.
void MiniGameMilestoneBar::ShowPoints(int points, int needed) {
    milestoneSlider->SetValue(static_cast<float>(points) / static_cast<float>(needed));
    progressLabel->SetText(Compose(points, "/", needed));
}

// Returns a picture that can fly above everything else in the popup, with the size of one object and the position of another.
Ref<SceneObject> MiniGameMilestoneBar::MakeCopy(std::string_view sprite, const SceneObject& sizeSource, const SceneObject& positionSource) {
    auto copy = SceneObject::FromTemplate("UI/Reward/FlyingPoint", Object());
    copy->Get<AtlasImage>()->SetSprite(sprite);
    copy->SetSize(sizeSource.Size());
    copy->SetPosition(positionSource.Position());
    return copy;
}

// Lets a point that the player has got fly to the bar.
Routine MiniGameMilestoneBar::FlyPoint(Ref<SceneObject> from, float jumpHeight, float duration) {
    auto point = MakeCopy(milestoneIcon->Get<AtlasImage>()->spriteName, *milestoneIcon, *from);
    Finally destroyPoint([point] {
        if (point)
            point->Destroy();
    });

    co_await Tween::Jump(point, milestoneIcon->Position(), jumpHeight, 1, duration);
}

// Lets the bar grow slowly to its new points, while its number counts up and a sound ticks.
Routine MiniGameMilestoneBar::Fill(int points, int needed, float duration) {
    constexpr double SecondsBetweenTicks = 0.1;
    auto showPoints = [this, needed] {
        float shownPoints = milestoneSlider->Value() * static_cast<float>(needed);
        float wholePoints = roundsUp ? std::ceil(shownPoints) : std::floor(shownPoints);
        progressLabel->SetText(Compose(static_cast<int>(wholePoints), "/", needed));
    };

    auto slide = TweenExtensions::DoSlide(milestoneSlider, static_cast<float>(points) / static_cast<float>(needed), duration);
    slide.OnUpdate({*this, showPoints});
    while (slide.IsPlaying()) {
        AudioManager::Instance().PlaySfx("lucky_guess_progress_fill");
        co_await Seconds(SecondsBetweenTicks);
    }
    ShowPoints(points, needed);
}

// The bar is full: its gift jumps into the middle of the screen, and a popup shows what was in it. Meanwhile the bar becomes empty and gets
// the next gift.
Routine MiniGameMilestoneBar::OpenGift(Rewards rewards, int nextMilestone) {
    auto popup = Object().Get<MiniGamePopup>();
    auto isOnTop = [popup] { return PopupManager::Instance().TopPopup() == popup; };
    co_await Until(isOnTop);  // the player may be looking at another popup
    auto popupContents = popup->mainHolder->GetOrAdd<CanvasGroup>();
    AudioManager::Instance().PlaySfx("lucky_guess_milestone");

    auto& darkBackground = flyoutImage;
    float backgroundAlpha = darkBackground->Alpha();
    darkBackground->Object().SetActive(true);
    darkBackground->SetAlpha(0);
    TweenExtensions::DOSafeFade(darkBackground, backgroundAlpha, 0.3f);

    auto& gift = milestoneGift->Object();
    auto flyingGift = MakeCopy(milestoneGift->spriteName, /*sizeSource=*/gift, /*positionSource=*/gift);
    milestoneGift->Object().SetActive(false);
    Tween::Scale(flyingGift, 5, 0.35f);
    co_await Tween::LocalJump(flyingGift, {}, 60, 1, 0.6f);
    flyingGift->Destroy();

    auto rewardsPopup = RewardsPopup::Show(rewards, {}, {.term = rewardsTerm, .animate = false, .flyToPlayButton = false});
    rewardsPopup->fadeBackground = false;  // dark at once, because it replaces darkBackground
    popup->unseenGifts.MarkSeen(rewards.size());  // otherwise, they would be shown again when the game is closed

    // Behind the popup with the gifts, hide the game and show the next gift.
    popupContents->SetVisible(false);
    darkBackground->Object().SetActive(false);
    darkBackground->SetAlpha(backgroundAlpha);
    ShowGift(nextMilestone);
    milestoneGift->Object().SetActive(true);
    ShowPoints(0, _game->GetMilestonesList()[static_cast<size_t>(nextMilestone)].points);

    co_await Until(isOnTop);  // album pieces in the gift open another popup
    popupContents->SetVisible(true);
}

// Shows what is in the next gift, and how many points the player still needs for it.
void MiniGameMilestoneBar::OnGiftClicked() {
    int missingPoints = _game->GetNextMilestonePoints() - _game->GetCurrentPoints();
    auto title = StringExtensions::SwapPlaceholders(Words::Translate(tooltipTerm), {std::to_string(missingPoints)});
    RewardContainerTooltip::ShowDefaultTooltip(_game->GetCurrentMilestone().rewards, milestoneGift->Object(), TooltipPosition::Bottom,
                                               title);
}

void MiniGameMilestoneBar::OnProgressClicked() {
    VibrationManager::Vibrate();
    MiniGameMilestonesInfoPopup::Show(*_game);
}
