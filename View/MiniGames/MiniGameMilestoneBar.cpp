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

void MiniGameMilestoneBar::ShowPoints(int points, int needed) {
    milestoneSlider->SetValue(static_cast<float>(points) / static_cast<float>(needed));
    progressLabel->SetText(Compose(points, "/", needed));
}

// Returns a picture that can fly above everything else in the popup, with the size of `of` and the place of `at`.
Ref<SceneObject> MiniGameMilestoneBar::MakeCopy(std::string_view sprite, const SceneObject& of, const SceneObject& at) {
    auto copy = SceneObject::FromTemplate("UI/Reward/FlyingPoint", Object());
    copy->Get<AtlasImage>()->SetSprite(sprite);
    copy->SetSize(of.Size());
    copy->SetPosition(at.Position());
    return copy;
}

Routine MiniGameMilestoneBar::FlyPoint(Ref<SceneObject> from, float power, float duration) {
    auto point = MakeCopy(milestoneIcon->Get<AtlasImage>()->spriteName, *milestoneIcon, *from);
    Finally gone([point] {
        if (point)
            point->Destroy();
    });
    co_await Tween::Jump(point, milestoneIcon->Position(), power, 1, duration);
}

Routine MiniGameMilestoneBar::Fill(int points, int needed, float duration) {
    constexpr double FromTickToTick = 0.1;
    auto slide = TweenExtensions::DoSlide(milestoneSlider, static_cast<float>(points) / static_cast<float>(needed), duration);
    slide.OnUpdate({*this, [this, needed] {
                        float shown = milestoneSlider->Value() * static_cast<float>(needed);
                        progressLabel->SetText(Compose(static_cast<int>(roundsUp ? std::ceil(shown) : std::floor(shown)), "/", needed));
                    }});
    while (slide.IsPlaying()) {
        AudioManager::Instance().PlaySfx("lucky_guess_progress_fill");
        co_await Seconds(FromTickToTick);
    }
    ShowPoints(points, needed);
}

Routine MiniGameMilestoneBar::OpenGift(Rewards rewards, int nextMilestone) {
    auto popup = Object().Get<MiniGamePopup>();
    auto isOnTop = [popup] { return PopupManager::Instance().TopPopup() == popup; };
    co_await Until(isOnTop);  // the player may be looking at another popup
    auto sheet = popup->mainHolder->GetOrAdd<CanvasGroup>();
    AudioManager::Instance().PlaySfx("lucky_guess_milestone");

    float dimmed = flyoutImage->Alpha();
    flyoutImage->Object().SetActive(true);
    flyoutImage->SetAlpha(0);
    TweenExtensions::DOSafeFade(flyoutImage, dimmed, 0.3f);
    auto gift = MakeCopy(milestoneGift->spriteName, milestoneGift->Object(), milestoneGift->Object());
    milestoneGift->Object().SetActive(false);
    Tween::Scale(gift, 5, 0.35f);
    co_await Tween::LocalJump(gift, {}, 60, 1, 0.6f);
    gift->Destroy();

    auto shown = RewardsPopup::Show(rewards, {}, {.term = rewardsTerm, .animate = false, .flyToPlayButton = false});
    shown->fadeBackground = false;
    popup->unseenGifts.MarkSeen(rewards.size());
    sheet->SetSeen(false);
    flyoutImage->Object().SetActive(false);
    flyoutImage->SetAlpha(dimmed);
    ShowGift(nextMilestone);
    milestoneGift->Object().SetActive(true);
    ShowPoints(0, _game->GetMilestonesList()[static_cast<size_t>(nextMilestone)].points);
    co_await Until(isOnTop);  // album pieces in the gift open another popup
    sheet->SetSeen(true);
}

void MiniGameMilestoneBar::OnGiftClicked() {
    int missing = _game->GetNextMilestonePoints() - _game->GetCurrentPoints();
    RewardContainerTooltip::ShowDefaultTooltip(
        _game->GetCurrentMilestone().rewards, milestoneGift->Object(), TooltipPosition::Bottom,
        StringExtensions::SwapPlaceholders(Words::Translate(tooltipTerm), {std::to_string(missing)}));
}

void MiniGameMilestoneBar::OnProgressClicked() {
    VibrationManager::Vibrate();
    MiniGameMilestonesInfoPopup::Show(*_game);
}
