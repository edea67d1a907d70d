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

void LevelStreakCardRenderer::Show(std::string_view sprite) {
    bool hasColor = !sprite.empty();
    if (hasColor)
        cardImage->SetSprite(sprite);
    if (std::exchange(_hadColor, hasColor) == hasColor)
        return;
    Tween::KillAll(*cardImage);
    cardImage->SetAlpha(0);
    if (hasColor)
        TweenExtensions::DOSafeFade(cardImage, 1, 0.4f);
}

StreakController& StreakViewController::Streak() const {
    auto& engine = _levelViewController->SolitaireEngine();
    return IsNextCard ? engine.Rule<NextCardStreakController>() : engine.Rule<StreakController>();
}

Vector3 StreakViewController::CurrentRewardPosition() const { return reward->Object().Position(); }

Ref<StreakViewController> StreakViewController::Of(LevelViewController& level, const StreakController& streak) {
    for (auto& bar : level.Object().FindAllInSubtree<StreakViewController>(true))
        if (bar->_levelViewController && &bar->Streak() == &streak)
            return bar;
    return {};
}

void StreakViewController::Initialize(LevelViewController& level) {
    _levelViewController = level;
    auto& skin = LevelSkin::Of(level.LevelConfig());
    background->SetSprite(skin.Sprite("streak_background"));
    rewardPad->SetSprite(skin.Sprite("streak_reward_bg"));
    for (auto& preview : streakList->Children())
        preview->Destroy();
    if (Streak().IsEnabled()) {
        if (!IsNextCard && level.LevelConfig().HasMomGift() &&
            level.LevelConfig().MomsGiftLevelStarter->HasReward(MomsGiftRewardType::LessStreak))
            _momsGiftSlot = CreateSlot();
        return;
    }
    Object().SetActive(!IsNextCard);  // the second bar comes in later levels; until then, a character stands in its place
    reward->picture->SetSprite("streak_reward_locked");
    reward->multiplierHolder->SetActive(false);
}

void StreakViewController::UpdateView() {
    for (size_t i = _paying.size(); i-- > 0;)
        if (_paying[i]->IsTakenBack)
            _paying.erase(_paying.begin() + i);
    if (_levelViewController->AnimationIntroFinished)
        FillGiftSlot();
    if (!Streak().IsEnabled() || !_paying.empty())
        return;
    ShowSlots(Streak().CurrentSnapshot);
    ShowReward();
    reward->UpdateMultiplier(Streak().CalculateCurrentMultiplier());
}

void StreakViewController::ShowSlots(const StreakSnapshot& snapshot) {
    auto count = static_cast<size_t>(Streak().SlotCount(snapshot));
    bool isFirst = _slots.empty();
    while (_slots.size() < count) {
        _slots.push_back(CreateSlot());
        if (isFirst)
            continue;
        _slots.back()->Object().SetLocalScale(0);
        Tween::Scale(_slots.back()->Object(), 1, 0.25f);
    }
    for (size_t i = 0; i < _slots.size(); ++i) {
        _slots[i]->Object().SetActive(i < count);
        auto color = i < snapshot.Colors.size() ? std::optional(snapshot.Colors[i]) : std::nullopt;
        _slots[i]->Show(!color                       ? ""
                        : IsNextCard                 ? "next_card_streak"
                        : *color == CardColor::Red   ? "streak_card_red"
                        : *color == CardColor::Black ? "streak_card_black"
                                                     : "streak_card_moms_gift");
    }
}

Ref<LevelStreakCardRenderer> StreakViewController::CreateSlot() {
    auto view = SceneObject::FromTemplate(slot, streakList)->Get<LevelStreakCardRenderer>();
    view->emptyImage->SetSprite(LevelSkin::Of(_levelViewController->LevelConfig()).Sprite("streak_card_empty"));
    return view;
}

void StreakViewController::FillGiftSlot() {
    if (_momsGiftSlot)
        _momsGiftSlot->Show("streak_card_moms_gift");
}

// Only the second bar (IsNextCard) shows in advance which card a random reward will bring.
void StreakViewController::ShowPicture(StreakRewardType type, const CardSettingsInfo* surprise) {
    reward->UpdateView(type, _levelViewController->LevelConfig().LevelLiveEvents.EnabledSuperCopter, IsNextCard ? surprise : nullptr);
}

void StreakViewController::ShowReward() {
    auto& streak = Streak();
    ShowPicture(streak.Reward().RewardType, streak.GetNextRandom());
    bool isNew = std::exchange(_shownReward, streak.CurrentSnapshot.RewardIndex) != streak.CurrentSnapshot.RewardIndex;
    if (!isNew || !_levelViewController->AnimationIntroFinished)
        return;
    reward->Object().SetLocalScale(0);
    TweenExtensions::DoFullScale(reward->Object(), {1.15f, 1.15f, 1}, {1, 1, 1}, 0.2f, 0.1f);
}

void StreakViewController::OnBeforeStartViewAction(BaseUserAction& action) {
    auto* full = dynamic_cast<StreakAction*>(&action);
    if (!full || &full->Streak != &Streak() || full->IsTakenBack)
        return;
    if (!_paying.empty())  // the picture of the previous reward may have faded out
        ShowPicture(full->Reward->type, full->Reward->Cards.empty() ? nullptr : &full->Reward->Cards[0]->SettingsInfo);
    _paying.push_back(full);
    ShowSlots(full->Full());
    reward->UpdateMultiplier(full->OldMultiplier);
}

void StreakViewController::OnAfterEndViewAction(BaseUserAction& action) {
    if (auto* full = dynamic_cast<StreakAction*>(&action); full && _paying.Remove(full))
        UpdateView();
}

void StreakViewController::OnClick() {
    VibrationManager::Vibrate();
    auto* term = !Streak().IsEnabled() ? "Tutorials/locked_streak_tooltip_info"
                 : IsNextCard          ? "Tutorials/next_streak_tooltip_info"
                                       : "Tutorials/main_streak_tooltip_info";
    TooltipMessagePopup::Show(reward->Object(), TooltipPosition::Bottom, Words::Translate(term));
}
