#include "View/Family/FamilyCharacterRenderer.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/Family/FamilyModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"
#include "View/Common/RapidTapFilter.h"
#include "View/Shop/ShopPopup.h"
#include "View/Tooltips/TooltipMessagePopup.h"

COMPONENT(FamilyCharacterRenderer, Component, characterName, lockDescription, questTitle, stateLabel, timerLabel, btnBuyPriceLabel,
          characterImage, progressFill, lockedHolder, mainLock, unlockHolder, rewardHolder, speedUpHolder, timerHolder, lockReroll,
          btnUnlock, btnClaim, btnBuy, timerProgressBar, hasButtons, OnBtnUnlockClicked, OnBtnClaimClicked, OnBtnBuyClicked,
          OnAvatarClicked)

static FamilyModel& Family() { return FamilyModel::Instance(); }

void FamilyCharacterRenderer::OnCreated() {
    if (hasButtons)
        KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &FamilyCharacterRenderer::UpdateStateLabel);
}

void FamilyCharacterRenderer::SetData(FamilyCharacterId characterId) {
    _characterId = characterId;
    _questEnd = 0;
    characterName->SetText(Family().Find(characterId)->Settings()->Name());
    UpdateStateLabel();
}

void FamilyCharacterRenderer::StopAnimating() {
    _isAnimating = false;
    UpdateStateLabel();
}

// Updates the whole card. A member of the family is locked, has a quest for the player, or rests until the next quest. For a quest, the
// card also shows the treat, the reward that the player gets for it.
void FamilyCharacterRenderer::UpdateStateLabel() {
    auto* character = _isAnimating ? nullptr : Family().Find(_characterId);
    if (!character)
        return;

    bool isUnlocked = character->IsUnlocked;
    lockedHolder->SetActive(!isUnlocked);
    unlockHolder->SetActive(isUnlocked);
    characterName->Object().SetActive(isUnlocked);
    characterImage->SetSprite(isUnlocked ? "family_" + FamilyCharacterSettings::KeyOf(_characterId) : "family_avatar_locked");
    if (!isUnlocked) {
        ShowLocked();
        return;
    }

    bool isResting = Family().CurrentState(_characterId) == QuestState::Reroll;
    bool canClaim = character->CanClaim();
    lockReroll->SetActive(isResting);
    rewardHolder->SetActive(!isResting);
    timerHolder->SetActive(!isResting && !canClaim);
    btnClaim->Object().SetActive(hasButtons && canClaim);
    btnBuy->Object().SetActive(hasButtons && isResting);
    progressFill->SetSprite(canClaim ? "progress_fill_green_320" : "progress_fill_320");
    if (isResting) {
        ShowTimeToNextQuest();
        return;
    }

    // Updates come every second. Create the treat only for a new quest, or if the last treat has flown to the player.
    bool isNewQuest = _questEnd != character->QuestData->ExpirationTimestamp;
    if (isNewQuest || !_treat)
        ShowTreat();
    ShowQuest();
}

// Shows from which level on the player can unlock this member of the family, or the button for it.
void FamilyCharacterRenderer::ShowLocked() {
    auto& character = *Family().Find(_characterId);
    mainLock->Get<AtlasImage>()->SetSprite(character.CanUnlock() ? "lock_open" : "lock");
    btnUnlock->Object().SetActive(character.CanUnlock());
    lockDescription->Object().SetActive(!character.CanUnlock());

    lockDescription->SetTerm("Family/locked_character");
    lockDescription->SetParameter("name", character.Settings()->Name());
    // UnlockLevel is the last level that has to be won. The text names the next one, because the player is there then.
    lockDescription->SetParameter("level", Compose(character.Settings()->UnlockLevel + 1));
}

// Shows the reward of the current quest.
void FamilyCharacterRenderer::ShowTreat() {
    auto& quest = *Family().Find(_characterId)->QuestData;
    _questEnd = quest.ExpirationTimestamp;

    rewardHolder->DestroyChildren();
    _treat = RewardRenderer::Make(quest.Reward, rewardHolder);
    if (_treat)
        _treat->Object().SetSize(rewardHolder->Size());
}

void FamilyCharacterRenderer::ShowQuest() {
    auto& quest = *Family().Find(_characterId)->QuestData;
    questTitle->SetText(quest.LocalizedTitle());
    timerLabel->SetText(TimeUtil::GetRemainingTimeFormattedString(quest.ExpirationTimestamp));
    stateLabel->SetText(Compose(quest.Progress, "/", quest.Target));
    timerProgressBar->min = 0;
    timerProgressBar->SetValue(static_cast<float>(quest.Progress) / static_cast<float>(quest.Target));
}

// Shows a bar that fills during the break between two quests. Its minimum lies below 0, so that a little of the bar can be seen from the
// beginning.
void FamilyCharacterRenderer::ShowTimeToNextQuest() {
    auto& quest = *Family().Find(_characterId)->QuestData;
    questTitle->SetTerm("FamilyQuests/next_quest");
    stateLabel->SetText(TimeUtil::GetRemainingTimeFormattedString(quest.RerollTimestamp));
    btnBuyPriceLabel->SetText(Compose(Family().CalculateBuyPrice(_characterId)));

    int64_t breakStart = quest.ExpirationTimestamp;
    int64_t breakEnd = quest.RerollTimestamp;
    auto breakDuration = static_cast<float>(breakEnd - breakStart);
    auto remainingTime = static_cast<float>(breakEnd - GameTime::UtcNowTimestamp());
    timerProgressBar->min = -0.25f;
    timerProgressBar->SetValue(breakDuration > 0 ? 1 - remainingTime / breakDuration : 1);
}

// ---- Buttons

void FamilyCharacterRenderer::OnBtnUnlockClicked() {
    if (_isAnimating)
        return;

    StartAnimating();
    Family().UnlockCharacter(_characterId);
    StartRoutine(AnimateUnlocking());
}

// The lock shrinks away, and the name and the first quest of the new member pop up.
Routine FamilyCharacterRenderer::AnimateUnlocking() {
    Tween::Scale(btnUnlock->Object(), 0, 0.4f);
    co_await Tween::Scale(mainLock, 0, 0.4f);
    StopAnimating();  // also updates the card, which now shows the name, and the quest in unlockHolder

    for (auto object : {unlockHolder, Ref<SceneObject>(characterName->Object())}) {
        object->SetLocalScale(0);
        TweenExtensions::DOFullScale(object, Vector3::All(1.05f), 0.2f, 0.1f);
    }
}

void FamilyCharacterRenderer::OnBtnClaimClicked() {
    if (!_isAnimating)
        OnStartClaim.Raise(*this);
}

// While a member of the family rests, the player can pay coins to get the next quest at once. Checks again whether the member still rests,
// because the next quest may have begun since the last update, and then the player must not pay.
void FamilyCharacterRenderer::OnBtnBuyClicked() {
    if (_isAnimating)
        return;
    bool isResting = Family().CurrentState(_characterId) == QuestState::Reroll;
    if (!isResting) {
        UpdateStateLabel();
        return;
    }
    bool isRapidTap = !RapidTapFilter::Accepts(*btnBuyPriceLabel->Object().Parent());
    if (isRapidTap)
        return;

    auto price = Family().CalculateBuyPrice(_characterId);
    if (WalletModel::Instance().Coins() < price) {
        ShopPopup::Show(PaymentReason::FamilyTreat);
        return;
    }

    StartAnimating();
    auto restEnd = Family().Find(_characterId)->QuestData->RerollTimestamp;
    Family().BuyTreat(_characterId, price);  // pays for the next quest, whose reward is called a treat
    StartRoutine(SpeedUp(restEnd));
}

// The player has paid for the next quest. The remaining time until this quest runs down to zero within a second. `restEnd` is when the
// quest would have come without paying.
Routine FamilyCharacterRenderer::SpeedUp(int64_t restEnd) {
    auto now = GameTime::UtcNowTimestamp();
    auto showRemainingTime = [this, now, restEnd](float part) {
        auto remainingTime = static_cast<double>(restEnd - now) * (1 - part);
        auto timeSpan = TimeSpan::Milliseconds(static_cast<int64_t>(remainingTime));
        stateLabel->SetText(TimeUtil::GetRemainingTimeFormattedStringMaxHours(timeSpan));
    };
    TweenExtensions::DoSlide(timerProgressBar, 1, 1).Ease(Ease::Linear);
    co_await Tween::Run(1, {*this, showRemainingTime}).Ease(Ease::Linear);
    StopAnimating();
}

// Explains a locked member of the family: it can be unlocked now, or the player has to win more levels first.
void FamilyCharacterRenderer::OnAvatarClicked() {
    auto& character = *Family().Find(_characterId);
    if (character.IsUnlocked || !hasButtons)  // the card on the home screen has no buttons, and only shows the state
        return;

    std::string text;
    if (character.CanUnlock()) {
        text = StringExtensions::SwapPlaceholders(Words::Translate("Family/unlock_available_tooltip"), {character.Settings()->Name()});
    } else {
        int missingLevels = character.Settings()->UnlockLevel - ProgressionModel::Instance().WonLevels();
        text = StringExtensions::SwapPlaceholders(Words::Translate("Family/unlock_not_available_tooltip"), {Compose(missingLevels)});
    }
    TooltipMessagePopup::Show(characterImage->Object(), TooltipPosition::Bottom, text);
}
