#include "View/Family/FamilyPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/Family/FamilyModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Utility/Words.h"
#include "View/Rewards/RewardsPopup.h"
#include "View/Tooltips/RewardContainerTooltip.h"
#include "View/Tooltips/TooltipMessagePopup.h"

#include <algorithm>

COMPONENT(FamilyUnlockScreen, Component, lockMessageHolder, btnUnlock, framePhoto, OnBtnUnlockClicked)
COMPONENT(FamilyCharactersScreen, Component, contentHolder, stickyNoteCurrency, chestImage, characterRenderer, questProgressSlider,
          progressLabel, OnChestClicked, OnStickyNoteClicked)
COMPONENT(FamilyPopup, Popup, contentHolder, header, unlockScreen, charactersScreen)

static FamilyModel& Family() { return FamilyModel::Instance(); }
static int StickyNotes() { return WalletModel::Instance().Wallet().QuestWallet.StickyNotes; }

// ---- FamilyUnlockScreen

// Shows the button that unlocks the family, or which level the player has to reach first.
void FamilyUnlockScreen::OnCreated() {
    bool canUnlock = Family().HasReachedUnlockedLevel();
    btnUnlock->Object().SetActive(canUnlock);
    lockMessageHolder->Object().SetActive(!canUnlock);
    int requiredLevel = FamilySettings::Instance().UnlockLevel + 1;  // where the player is after winning the level UnlockLevel
    lockMessageHolder->SetParameter("level", Compose(requiredLevel));
}

void FamilyUnlockScreen::OnBtnUnlockClicked() {
    btnUnlock->interactable = false;
    Family().UnlockFamily();
}

Routine FamilyUnlockScreen::UnlockFlow() {
    TweenExtensions::DoFill(framePhoto, 0, 0.4f);
    Tween::Scale(btnUnlock->Object(), 0, 0.35f);
    co_await Seconds(0.41);
}

// ---- FamilyCharactersScreen

// Creates a card for each member of the family.
void FamilyCharactersScreen::OnCreated() {
    contentHolder->DestroyChildren();
    for (auto id : Family().Characters()) {
        auto card = SceneObject::FromTemplate(characterRenderer, contentHolder)->Get<FamilyCharacterRenderer>();
        card->SetData(id);
        card->OnStartClaim.Subscribe(*this, &FamilyCharactersScreen::OnStartClaim);
        _cards.push_back(card);
    }
    UpdateProgressBar();
}

// Some quests bring sticky notes. Shows how many of them the player has and needs for the next chest, the milestone.
void FamilyCharactersScreen::UpdateProgressBar() {
    auto* milestone = Family().CurrentMilestoneSettings();
    questProgressSlider->Object().SetActive(milestone != nullptr);
    chestImage->SetActive(milestone != nullptr);
    if (!milestone)
        return;

    questProgressSlider->SetValue(static_cast<float>(StickyNotes()) / static_cast<float>(milestone->Target));
    progressLabel->SetText(Compose(StickyNotes(), "/", milestone->Target));
}

void FamilyCharactersScreen::PrepareForUnlockFlow() {
    for (auto& card : _cards)
        card->Object().SetLocalScale(0);
}

Routine FamilyCharactersScreen::UnlockFlow() {
    for (auto& card : std::vector(_cards)) {
        TweenExtensions::DOFullScale(card->Object(), Vector3::All(1.02f), 0.3f, 0.1f);
        co_await Seconds(0.2);
    }
}

void FamilyCharactersScreen::OnStartClaim(FamilyCharacterRenderer& card) {
    if (!_animating.IsRunning())
        _animating = StartRoutine(Claim(card));
}

// Gives the player the treat, the reward for a completed quest. It flies to the counter of sticky notes. If it consists of sticky notes,
// the progress bar grows, and perhaps opens a chest.
Routine FamilyCharactersScreen::Claim(Ref<FamilyCharacterRenderer> card) {
    int previousNotes = StickyNotes();
    card->StartAnimating();
    bool isClaimed = Family().ClaimQuest(card->CharacterId());
    if (!isClaimed) {
        card->StopAnimating();
        co_return;
    }

    if (auto treat = card->DetachTreat()) {
        if (auto treatWithAmount = treat->Object().Find<XAmountReward>())
            treatWithAmount->HideAmount();
        auto flyingTreat = Ref(treat->Object());
        flyingTreat->SetParent(Object());
        Tween::Scale(flyingTreat, 0.7f, 0.8f);
        co_await Tween::Jump(flyingTreat, stickyNoteCurrency->Position(), 60, 1, 0.8f);
        TweenExtensions::DOFullScale(stickyNoteCurrency, Vector3::All(1.2f), 0.2f, 0.1f);
        flyingTreat->Destroy();
    }
    card->StopAnimating();

    if (auto* milestone = Family().CurrentMilestoneSettings()) {
        int target = milestone->Target;
        int currentNotes = std::min(target, StickyNotes());  // more notes count for the next chest
        auto showNotes = [this, target](int notes) { progressLabel->SetText(Compose(notes, "/", target)); };
        TweenExtensions::AnimateProgress(*this, previousNotes, currentNotes, 0.4f, {*this, showNotes});
        float progress = static_cast<float>(currentNotes) / static_cast<float>(target);
        co_await TweenExtensions::DoSlide(questProgressSlider, progress, 0.4f);
    }

    co_await OpenChests();
}

// Opens all chests that the player has earned, including those that weren't shown because the popup was closed too early.
Routine FamilyCharactersScreen::OpenChests() {
    while (Family().CanClaimMilestone()) {
        auto rewards = Family().ClaimMilestone();
        Ref<RewardsPopup> popup = RewardsPopup::Show(rewards, nullptr, {.term = "FamilyQuests/quest_milestone_reward", .animate = false});
        co_await Until([popup] { return !popup; });
        co_await Until([this] { return PopupManager::Instance().TopPopup() == Object().FindInAncestors<FamilyPopup>(); });
        UpdateProgressBar();
    }
}

void FamilyCharactersScreen::OnChestClicked() {
    RewardContainerTooltip::ShowDefaultTooltip(Family().GetCurrentRewards(), *chestImage, TooltipPosition::Bottom);
}

void FamilyCharactersScreen::OnStickyNoteClicked() {
    TooltipMessagePopup::Show(*stickyNoteCurrency, TooltipPosition::Bottom, Words::Translate("FamilyQuests/sticky_note_tooltip"));
}

// ---- FamilyPopup

void FamilyPopup::OnStart() {
    bool isUnlocked = Family().IsUnlocked();
    header->SetActive(isUnlocked);
    SceneObject::FromTemplate(isUnlocked ? charactersScreen : unlockScreen, contentHolder);
    Family().OnFamilyUnlocked.Subscribe(*this, [this] { StartRoutine(ShowUnlockedFamily()); });
}

// The player has just unlocked the family. Its photo disappears, and the cards of its members pop up one after the other.
Routine FamilyPopup::ShowUnlockedFamily() {
    auto shownUnlockScreens = contentHolder->FindAllInSubtree<FamilyUnlockScreen>();
    if (!shownUnlockScreens.empty())
        co_await shownUnlockScreens.front()->UnlockFlow();

    contentHolder->DestroyChildren();
    header->SetActive(true);
    auto screen = SceneObject::FromTemplate(charactersScreen, contentHolder)->Get<FamilyCharactersScreen>();
    screen->PrepareForUnlockFlow();  // hides the cards
    co_await NextFrame();            // until the layout has placed them
    co_await screen->UnlockFlow();
}
