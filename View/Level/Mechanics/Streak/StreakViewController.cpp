#include "View/Level/Mechanics/Streak/StreakViewController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Mechanics/Streak/StreakAction.h"
#include "Services/Haptics/VibrationManager.h"
#include "Utility/Words.h"
#include "View/Level/LevelSkin.h"
#include "View/Level/LevelViewController.h"
#include "View/Tooltips/TooltipMessagePopup.h"

COMPONENT(LevelStreakCardRenderer, Component, emptyImage, cardImage)
COMPONENT(StreakViewController, LevelPart, background, rewardPad, streakList, reward, slot, IsNextCard, OnClick)

// Shows a card in this slot of the streak bar, or empties the slot if cardSprite is empty.
void LevelStreakCardRenderer::Show(std::string_view cardSprite) {
    bool isFilled = !cardSprite.empty();
    if (isFilled)
        cardImage->SetSprite(cardSprite);

    bool wasFilled = _hadColor;
    if (isFilled == wasFilled)
        return;
    _hadColor = isFilled;

    Tween::KillAll(*cardImage);
    cardImage->SetAlpha(0);
    if (isFilled)
        TweenExtensions::DOSafeFade(cardImage, 1, 0.4f);
}

StreakController& StreakViewController::Streak() const {
    auto& engine = _levelViewController->SolitaireEngine();
    return IsNextCard ? engine.Rule<NextCardStreakController>() : engine.Rule<StreakController>();
}

Vector3 StreakViewController::CurrentRewardPosition() const { return reward->Object().Position(); }

Ref<StreakViewController> StreakViewController::Of(LevelViewController& level, const StreakController& streak) {
    for (auto& bar : level.Object().FindAllInSubtree<StreakViewController>(/*withInactive=*/true))
        if (bar->_levelViewController && &bar->Streak() == &streak)
            return bar;
    return {};
}

// There are two streak bars. The first one fills when the player plays cards in a row, the second one (IsNextCard) when the player draws
// cards in a row. Both are only unlocked in later levels.
void StreakViewController::Initialize(LevelViewController& level) {
    _levelViewController = level;
    auto& config = level.LevelConfig();
    auto& skin = LevelSkin::Of(config);
    background->SetSprite(skin.Sprite("streak_background"));
    rewardPad->SetSprite(skin.Sprite("streak_reward_bg"));
    for (auto& preview : streakList->Children())
        preview->Destroy();

    bool isSecondBar = IsNextCard;
    if (!Streak().IsEnabled()) {
        // In levels without a wildcard, Tansy stands where the second bar would be (LevelCharacterAnimationController).
        Object().SetActive(!isSecondBar || config.LevelWallet.WildcardEnabled);
        reward->picture->SetSprite("streak_reward_locked");
        reward->multiplierHolder->SetActive(false);
        return;
    }

    // Mom's Gift, a bonus for wins in a row, can fill the first slot from the start.
    bool hasGiftSlot = !isSecondBar && config.HasMomGift() && config.MomsGiftLevelStarter->HasReward(MomsGiftRewardType::LessStreak);
    if (hasGiftSlot)
        _momsGiftSlot = CreateSlot();
}

// Shows the filled slots and the reward of the streak. A full bar stays as it is until its whole reward has left (_unfinishedRewards),
// although the next streak has already begun.
void StreakViewController::UpdateView() {
    for (size_t i = _unfinishedRewards.size(); i-- > 0;)  // backwards, because the loop removes entries
        if (_unfinishedRewards[i]->IsUndone)
            _unfinishedRewards.erase(_unfinishedRewards.begin() + i);

    // Mom's Gift, a bonus for wins in a row, can fill the first slot. During the opening of the level, its card first flies to this slot.
    if (_levelViewController->AnimationIntroFinished)
        FillGiftSlot();
    if (!Streak().IsEnabled() || !_unfinishedRewards.empty())
        return;

    ShowSlots(Streak().CurrentSnapshot);
    ShowReward();
    reward->UpdateMultiplier(Streak().CalculateCurrentMultiplier());
}

static const char* GetSlotSprite(CardColor color) {
    switch (color) {
    case CardColor::Red: return "streak_card_red";
    case CardColor::Black: return "streak_card_black";
    default: return "streak_card_moms_gift";
    }
}

// Adds slots if the current streak needs more of them, and hides slots that it doesn't need. Fills one for each card of the streak.
void StreakViewController::ShowSlots(const StreakSnapshot& snapshot) {
    auto slotCount = static_cast<size_t>(Streak().SlotCount(snapshot));
    bool isFirstCall = _slots.empty();
    while (_slots.size() < slotCount) {
        auto newSlot = CreateSlot();
        _slots.push_back(newSlot);
        if (isFirstCall)
            continue;
        newSlot->Object().SetLocalScale(0);
        Tween::Scale(newSlot->Object(), 1, 0.25f);
    }

    for (size_t i = 0; i < _slots.size(); ++i) {
        _slots[i]->Object().SetActive(i < slotCount);
        const char* sprite = "";
        bool isFilled = i < snapshot.Colors.size();
        bool countsDrawnCards = IsNextCard;  // the other bar counts played cards, and shows their colours
        if (isFilled)
            sprite = countsDrawnCards ? "next_card_streak" : GetSlotSprite(snapshot.Colors[i]);
        _slots[i]->Show(sprite);
    }
}

Ref<LevelStreakCardRenderer> StreakViewController::CreateSlot() {
    auto view = SceneObject::FromTemplate(slot, streakList)->Get<LevelStreakCardRenderer>();
    view->emptyImage->SetSprite(LevelSkin::Of(_levelViewController->LevelConfig()).Sprite("streak_card_empty"));
    return view;
}

// Shows a card in the slot that Mom's Gift has filled, if there is such a slot.
void StreakViewController::FillGiftSlot() {
    if (_momsGiftSlot)
        _momsGiftSlot->Show("streak_card_moms_gift");
}

// Only the second bar (IsNextCard) shows in advance which card a random reward will bring.
void StreakViewController::ShowPicture(StreakRewardType type, const CardSettingsInfo* surprise) {
    bool isSuperCopter = _levelViewController->LevelConfig().LevelLiveEvents.EnabledSuperCopter;
    reward->UpdateView(type, isSuperCopter, IsNextCard ? surprise : nullptr);
}

// Shows the reward that the player gets for filling the bar. A new reward pops up.
void StreakViewController::ShowReward() {
    auto& streak = Streak();
    auto* cardOfRandomReward = streak.GetNextRandom();  // only looks at it: the order of these cards is fixed
    ShowPicture(streak.Reward().RewardType, cardOfRandomReward);

    bool isNewReward = streak.CurrentSnapshot.RewardIndex != _shownReward;
    _shownReward = streak.CurrentSnapshot.RewardIndex;
    if (!isNewReward || !_levelViewController->AnimationIntroFinished)
        return;
    reward->Object().SetLocalScale(0);
    TweenExtensions::DoFullScale(reward->Object(), {1.15f, 1.15f, 1}, {1, 1, 1}, 0.2f, 0.1f);
}

// The player has filled the bar. Shows it full, until OnAfterEndViewAction() is called because the reward has left.
void StreakViewController::OnBeforeStartViewAction(BaseUserAction& action) {
    auto* fullStreak = dynamic_cast<StreakAction*>(&action);
    if (!fullStreak || &fullStreak->Streak != &Streak() || fullStreak->IsUndone)
        return;

    // Usually UpdateView() has already shown the picture of this reward. But it does nothing while the previous reward is still leaving.
    if (!_unfinishedRewards.empty()) {
        auto& cards = fullStreak->Reward->Cards;
        ShowPicture(fullStreak->Reward->type, cards.empty() ? nullptr : &cards[0]->SettingsInfo);
    }
    _unfinishedRewards.push_back(fullStreak);
    ShowSlots(fullStreak->GetFullSnapshot());  // all slots are filled, although the next streak has already begun
    auto& multiplierOfThisReward = fullStreak->OldMultiplier;
    reward->UpdateMultiplier(multiplierOfThisReward);
}

void StreakViewController::OnAfterEndViewAction(BaseUserAction& action) {
    auto* fullStreak = dynamic_cast<StreakAction*>(&action);
    if (!fullStreak)
        return;
    bool wasInThisBar = _unfinishedRewards.Remove(fullStreak);
    if (wasInThisBar)
        UpdateView();
}

void StreakViewController::OnClick() {
    VibrationManager::Vibrate();
    auto* term = IsNextCard ? "Tutorials/next_streak_tooltip_info" : "Tutorials/main_streak_tooltip_info";
    if (!Streak().IsEnabled())
        term = "Tutorials/locked_streak_tooltip_info";
    TooltipMessagePopup::Show(reward->Object(), TooltipPosition::Bottom, Words::Translate(term));
}
