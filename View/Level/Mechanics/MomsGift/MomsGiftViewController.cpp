#include "View/Level/Mechanics/MomsGift/MomsGiftViewController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Mechanics/MomsGift/MomsGiftLevelController.h"
#include "GameMechanics/Mechanics/Streak/StreakController.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/Log.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Streak/StreakViewController.h"
#include "View/Level/TableInfoController.h"

COMPONENT(MomsGiftLevelRewardView, Component, myImage, amountLabel)
COMPONENT(MomsGiftViewController, LevelPart, rewardHolder, background, title, titleMask, flights, reward)

void MomsGiftViewController::Initialize(LevelViewController& level) { _levelViewController = level; }

// Mom's Gift is a bonus for wins in a row. Before the first card is drawn, its rewards appear in the middle of the dimmed level. Then each
// flies to its place. Returns when all have arrived.
Routine MomsGiftViewController::ShowRewards() {
    auto& config = _levelViewController->LevelConfig();
    if (!config.HasMomGift())
        co_return;

    Object().SetActive(true);
    flights->overrideSorting = true;
    flights->sortingOrder = TableInfoController::SortingOrderAboveDimming;
    Finally hide([self = Ref<MomsGiftViewController>(*this)] {
        if (!self)
            return;
        self->Object().SetActive(false);
        if (self->flights)
            self->flights->overrideSorting = false;
    });
    std::vector<std::pair<MomsGiftReward, Ref<MomsGiftLevelRewardView>>> gifts;
    for (auto& gift : config.MomsGiftLevelStarter->Rewards)
        gifts.emplace_back(gift, Unwrap(gift));

    background->SetAlpha(0);
    TweenExtensions::DOSafeFade(background, 0.5f, 0.4f);
    titleMask->padding.right = titleMask->Object().Size().x;
    TweenExtensions::DoPadding(titleMask, {}, 0.8f).Delay(0.4f);
    co_await Seconds(0.3);
    AudioManager::Instance().PlaySfx("Level/moms_intro");
    co_await Seconds(0.7);

    _flyingGiftCount = static_cast<int>(gifts.size());
    for (auto& [gift, view] : gifts)
        StartRoutine(SendGift(gift, view));
    TweenExtensions::DOSafeFade(background, 0, 0.4f).Delay(1);
    title->Fade(0, 0.4f, 1);
    co_await Until([this] { return _flyingGiftCount == 0; });
}

static std::string_view GetSprite(MomsGiftRewardType type, bool isSuperCopter) {
    switch (type) {
    case MomsGiftRewardType::ExtraCard: return StreakRewardRenderer::SpriteOf(StreakRewardType::ExtraCard, isSuperCopter);
    case MomsGiftRewardType::ExtraPropeller: return StreakRewardRenderer::SpriteOf(StreakRewardType::Propeller, isSuperCopter);
    default: return "moms_gift_less_streak";
    }
}

// Shows one reward with its amount.
Ref<MomsGiftLevelRewardView> MomsGiftViewController::Unwrap(const MomsGiftReward& gift) {
    bool isSuperCopter = _levelViewController->LevelConfig().LevelLiveEvents.EnabledSuperCopter;
    auto view = SceneObject::FromTemplate(reward, rewardHolder)->Get<MomsGiftLevelRewardView>();
    view->myImage->SetSprite(GetSprite(gift.RewardType, isSuperCopter));
    view->amountLabel->SetText(Compose("+", gift.Amount));
    TweenExtensions::DOFullScale(view->Object(), {1.2f, 1.2f, 1}, 0.3f, 0.3f);
    return view;
}

// Lets one reward fly to the place where the player will get it.
Routine MomsGiftViewController::SendGift(MomsGiftReward gift, Ref<MomsGiftLevelRewardView> view) {
    Finally countArrival([this] { --_flyingGiftCount; });
    TweenExtensions::DOSafeFade(view->amountLabel, 0, 0.4f);
    switch (gift.RewardType) {
    case MomsGiftRewardType::ExtraCard: co_await SendCards(view); break;
    case MomsGiftRewardType::ExtraPropeller: co_await SendCopter(view); break;
    case MomsGiftRewardType::LessStreak: co_await SendStreakCard(view); break;
    }
}

// The extra cards fly into the stock one after the other, while their picture fades out.
Routine MomsGiftViewController::SendCards(Ref<MomsGiftLevelRewardView> view) {
    co_await Seconds(0.35);
    TweenExtensions::DOSafeFade(view->myImage, 0, 0.4f);

    auto& level = *_levelViewController;
    Tween lastFlight;
    for (auto* card : level.SolitaireEngine().Rule<MomsGiftLevelController>().StartExtraCards()) {
        lastFlight = level.stockViewController->AddNewCardToStock(*card, view->myImage->Object().Position());
        co_await Seconds(0.15);
    }
    co_await lastFlight;
}

// The copter leaves the screen at the top. It comes back when the streak bar is full for the first time.
Routine MomsGiftViewController::SendCopter(Ref<MomsGiftLevelRewardView> view) {
    co_await Seconds(0.6);
    auto copter = Ref<SceneObject>(view->myImage->Object());
    auto screen = Object().WorldRect();
    AudioManager::Instance().PlaySfx("Level/copter_flying");
    Tween::Scale(copter, 0.55f, 0.4f);
    co_await Tween::Jump(copter, {screen.max.x + 200, screen.max.y + 200}, 20, 1, 1.2f).Ease(Ease::InQuad);
}

// The streak bar fills when the player plays cards in a row. This reward flies there and fills its first slot.
Routine MomsGiftViewController::SendStreakCard(Ref<MomsGiftLevelRewardView> view) {
    auto& level = *_levelViewController;
    auto streakBar = StreakViewController::Of(level, level.SolitaireEngine().Rule<StreakController>());
    auto slot = streakBar ? streakBar->MomsGiftSlot() : Ref<LevelStreakCardRenderer>();
    if (!slot)
        co_return;  // this level has no streak bar

    auto card = Ref<SceneObject>(view->myImage->Object());
    Tween::Scale(card, 0.2f, 1);
    co_await Tween::Jump(card, slot->Object().Position(), 40, 1, 1);
    card->SetActive(false);
    streakBar->FillGiftSlot();
}
