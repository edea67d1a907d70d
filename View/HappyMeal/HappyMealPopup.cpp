#include "View/HappyMeal/HappyMealPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/Text/StringExtensions.h"
#include "View/Collection/CollectionPuzzlePieceRewardsPopup.h"
#include "View/Common/Toast.h"
#include "View/Debug/DebugPopup.h"
#include "View/HappyMeal/HappyMealDeck.h"
#include "View/HappyMeal/HappyMealPotController.h"
#include "View/HappyMeal/HappyMealShelf.h"
#include "View/Home/HomeOrder.h"
#include "View/Home/HomeScreenController.h"
#include "View/MiniGames/MiniGameIcon.h"
#include "View/MiniGames/MiniGameMilestonesInfoPopup.h"
#include "View/Rewards/RewardViewUtility.h"
#include "View/Rewards/RewardsPopup.h"
#include "View/Tooltips/BonusEvent.h"
#include "View/Tooltips/RewardContainerTooltip.h"

COMPONENT(HappyMealPopup, MiniGamePopup, milestoneSlider, lblProgress, lblStage, potController, deckContainer, shelvesController,
          rewardHolder, bookPage, milestonePos, mainRewardIcon, imgFullCompeleted, lblCongrats, lblFullDesc, lblTapToContinue,
          imgClickBlocker, OnMainRewardClicked, OnProgressBarClicked)

static HappyMealModel& Model() { return HappyMealModel::Instance(); }

Ref<HappyMealPopup> HappyMealPopup::Show() { return FromTemplate<HappyMealPopup>("UI/Popup/HomeScreen/HappyMeal/HappyMealPopup"); }

MiniGameModel& HappyMealPopup::Game() const { return Model(); }
bool HappyMealPopup::IsCompleted() const { return Model().IsFullyCompleted(); }

// Shows the game as the player has left it: the shelves with the jars of earlier tries, the jars on the tray, and the current page of the
// recipe book.
void HappyMealPopup::OnStart() {
    MiniGamePopup::OnStart();
    auto& state = *Model().State();
    deckContainer->OnClickEvent.Subscribe(*this, &HappyMealPopup::OnJarClicked);
    deckContainer->Init(state.Stage.Deck, /*animate=*/false);
    shelvesController->Init(state.Stage);
    potController->SetSkin(state.StageIndex);
    ShowProgress(state.GetMilestoneProgress());
    ShowPage();
}

// Fills the progress bar up to `value`, from 0 to 1, and shows how many pages of the recipe book are complete.
void HappyMealPopup::ShowProgress(float value) {
    auto& state = *Model().State();
    milestoneSlider->SetValue(value);
    lblProgress->SetText(Compose(state.StageIndex, "/", state.settings->stage.size()));
}

// Shows the number of the page, and the gift that the player gets for it.
void HappyMealPopup::ShowPage() {
    auto& state = *Model().State();
    lblStage->SetText(StringExtensions::SwapPlaceholders(Words::Translate("HappyMeal/page_index"), {std::to_string(state.StageIndex + 1)}));
    rewardHolder->DestroyChildren();
    if (auto reward = RewardRenderer::Make(state.Stage.Reward, rewardHolder)) {
        reward->Object().SetSize(rewardHolder->Size());
        reward->ShowSingleUnit = false;
        reward->Refresh();
    }
}

// ---- Choosing a jar

// Puts the jar on the shelf. This costs a rainbow jar, the currency of the game. If the player has none, only shakes the jar.
void HappyMealPopup::OnJarClicked(HappyMealDeckJarRenderer& deckJar) {
    if (deckJar.Jar.Used || _move.IsRunning())
        return;
    if (Game().Currency() > 0) {
        _move = StartRoutine(PickJar(deckJar));
        return;
    }

    Toast::ShowTerm("HappyMeal/not_enough_jars");
    AudioManager::Instance().PlaySfx("happy_meal_pick_jar");
    bool isMoving = Tween::ExistsFor(deckJar.imgJar->Object());
    if (!isMoving)
        Tween::ShakePosition(deckJar.imgJar->Object(), {4, 4, 0}, 0.4f, {});
}

// Lets a jar fly from the tray to the next free slot of the shelf. When the shelf is full, checks which jars are in the right slot. Then
// either all are right and the page is complete, or the player tries again on a new shelf. If the player has tried the same order before,
// it doesn't count, and the jars come back.
Routine HappyMealPopup::PickJar(Ref<HappyMealDeckJarRenderer> deckJar) {
    co_await shelvesController->EnsureScrollPosition();
    auto flyingJar = deckJar->MakeCopy(Object());
    Finally destroyFlyingJar([flyingJar] {
        if (flyingJar)
            flyingJar->Destroy();
    });

    auto result = Model().PickJar(deckJar->Jar.Jar);
    if (result.NewStage) {
        unseenGifts.Add({result.Reward});
        unseenGifts.Add(result.MainRewards);
    }

    deckJar->Init({.Jar = deckJar->Jar.Jar, .Used = true});
    ShowSpentCurrency();
    AudioManager::Instance().PlaySfx("happy_meal_pick_jar");
    if (result.NewStage)
        potController->StartSmoke();
    auto slot = shelvesController->FindNextSlot(result.JarIndex);  // the slot where the model has put the jar
    co_await Tween::Jump(flyingJar, slot->imgJar->Object().Position(), 60, 1, 0.4f);
    slot->SetPickedJar(result.UserChoice.Jar);
    flyingJar->Destroy();

    bool isShelfFull = result.AllJarUsed;
    if (!isShelfFull)
        co_return;

    auto& checkedShelf = result.PrevChoices;
    bool hasTriedBefore = result.SameOrder;
    if (hasTriedBefore) {
        co_await ReturnSameOrder(checkedShelf);
        co_return;
    }

    co_await shelvesController->AnimateCompleteSequence(checkedShelf);
    if (result.NewStage) {
        co_await MoveToNextStage(result);
        co_return;
    }

    co_await shelvesController->AddCurrentShelf();
    deckContainer->Init(Model().State()->Stage.Deck, /*animate=*/true);
}

// The player has tried this order of jars before. The jars fly back to the tray, and the player gets back what they have cost. Jars whose
// right slot was already known stay on the shelf.
Routine HappyMealPopup::ReturnSameOrder(HappyMealChoices choices) {
    Toast::ShowTerm("HappyMeal/same_order_toast", 1, ToastPlace::Middle);

    float delay = 0;
    for (auto& choice : choices.Choices) {
        auto deckJar = deckContainer->FindJar(choice.Jar);
        bool isInRightSlot = choice.Hit;
        if (!deckJar || isInRightSlot)
            continue;

        auto slot = shelvesController->FindSlotOf(choice.Jar, choices);
        deckJar->StartRoutine(deckJar->ReturnFrom(slot, delay));
        delay += 0.1f;
    }
    co_await Seconds(std::max(1.0f, delay + 0.6f));

    deckContainer->Init(Model().State()->Stage.Deck, /*animate=*/false);
    ShowCurrency();
}

// ---- Completing a page

// The page is complete: its jars fly into the pot, which cooks the gift for this page. Then the next page begins, or the whole book is
// complete.
Routine HappyMealPopup::MoveToNextStage(HappyMealActionResult result) {
    potController->OpenLid();
    co_await Seconds(0.4);
    AudioManager::Instance().PlaySfx("happy_meal_boiling_soup");
    co_await shelvesController->AnimateSuccessSequence(Object(), potController->potInput);
    co_await Seconds(0.2);

    co_await FlyGiftToBook(result.Reward);
    unseenGifts.MarkSeen();
    auto packs = Reward::FindOpenedPacks({result.Reward});
    if (!packs.empty()) {
        auto popup = CollectionPuzzlePieceRewardsPopup::Show(packs);
        co_await Until([popup] { return !popup; });
    }

    if (Model().State()->FullyCompleted)
        co_await FinishBook(result.MainRewards);
    else
        co_await TurnPage();
}

// Lets the gift fly out of the pot to its picture in the book. There it rises and fades, as all gifts that the player gets, and its picture
// disappears.
Routine HappyMealPopup::FlyGiftToBook(Reward reward) {
    auto giftInBook = rewardHolder->ChildCount() > 0 ? rewardHolder->Child(0)->Get<RewardRenderer>() : Ref<RewardRenderer>();
    if (!giftInBook)  // there is no picture for this kind of gift, so nothing can fly
        co_return;

    auto flyingGift = RewardRenderer::Make(reward, milestonePos);
    flyingGift->Object().SetSize(rewardHolder->Size());
    flyingGift->ShowSingleUnit = false;  // no "x1"
    flyingGift->Refresh();
    flyingGift->Object().SetLocalScale(0.1f);
    flyingGift->Object().SetPosition(potController->potInput->Position());

    Tween::Scale(flyingGift->Object(), 1.5f, 0.4f);
    co_await TweenExtensions::DoProperJump(flyingGift->Object(), milestonePos->Position(), 60, /*hops=*/1, /*jumpDuration=*/0.4f,
                                           /*landingDuration=*/0.4f);
    potController->CloseLid();
    potController->StopSmoke();
    co_await Seconds(0.4);

    Tween::Scale(flyingGift->Object(), 1, 0.5f);
    co_await Tween::Jump(flyingGift->Object(), giftInBook->Object().Position(), 60, 1, 0.5f);
    flyingGift->Object().Destroy();
    SceneObject::FromTemplate("Vfx/CardGuessed", rewardHolder)->SetSiblingIndex(0);
    RewardViewUtility::ShowFlyingReward(*giftInBook, Object(), 0.5f, 0.1f);
    giftInBook->Object().SetActive(false);
    co_await Seconds(0.7);
}

// Turns the page of the recipe book, and shows a new pot, an empty shelf and a new tray. The page is seen from the side in the middle of
// the animation, and only then its contents change.
Routine HappyMealPopup::TurnPage() {
    auto& state = *Model().State();
    potController->StartRoutine(potController->StartChangeAnimation(state.StageIndex));

    AudioManager::Instance().PlaySfx("happy_meal_book_pages");
    bookPage->SetActive(true);
    bookPage->SetLocalScale(1);
    co_await Tween::Scale(bookPage, Vector3{0, 1, 1}, 0.3f).Ease(Ease::InSine);
    ShowPage();
    TweenExtensions::DOFullScale(rewardHolder, Vector3::All(1.1f), 0.2f, 0.1f);
    co_await Tween::Scale(bookPage, Vector3{-1, 1, 1}, 0.3f).Ease(Ease::OutSine);
    bookPage->SetActive(false);

    ShowProgress(milestoneSlider->Value());  // updates the number of pages at once; the bar follows slowly
    TweenExtensions::DoSlide(milestoneSlider, state.GetMilestoneProgress(), 0.5f);

    co_await shelvesController->TurnPage();
    deckContainer->Init(Model().State()->Stage.Deck, /*animate=*/true);
}

// Congratulates the player on completing all pages, and shows the main reward. Then a tap closes the popup.
Routine HappyMealPopup::FinishBook(Rewards rewards) {
    ShowProgress(milestoneSlider->Value());  // updates the number of pages at once; the bar follows slowly
    TweenExtensions::DoSlide(milestoneSlider, 1, 0.5f);

    float backgroundAlpha = imgFullCompeleted->Alpha();
    imgFullCompeleted->SetAlpha(0);
    imgFullCompeleted->Object().SetActive(true);
    TweenExtensions::DOSafeFade(imgFullCompeleted, backgroundAlpha, 0.4f);

    lblCongrats->SetLocalScale(0);
    lblFullDesc->SetLocalScale(0);
    lblTapToContinue->SetLocalScale(0);
    Tween::Scale(lblCongrats, 1, 0.4f);
    Tween::Scale(lblFullDesc, 1, 0.4f).Delay(0.2f);
    co_await shelvesController->TurnPage();  // the last shelves scroll away

    AudioManager::Instance().PlaySfx("happy_meal_chest_open");
    mainRewardIcon->SetParent(imgFullCompeleted->Object());
    SceneObject::FromTemplate("Vfx/Collection/Confetti", imgFullCompeleted->Object())->SetPosition(mainRewardIcon->Position());
    co_await Tween::ShakePosition(mainRewardIcon, {8, 8, 0}, 1.5f, {});

    unseenGifts.MarkSeen(rewards.size());
    auto popup = RewardsPopup::Show(rewards, {}, {.term = "HappyMeal/main_rewards_complete", .animate = false});
    co_await Until([popup] { return !popup; });

    auto& closeArea = imgClickBlocker;  // an invisible button that covers the screen and closes the popup
    closeArea->SetActive(true);
    co_await Tween::Scale(lblTapToContinue, 1, 0.4f);
}

// ---- Tooltips

void HappyMealPopup::OnMainRewardClicked() {
    RewardContainerTooltip::ShowDefaultTooltip(Model().State()->settings->mainRewards, *mainRewardIcon, TooltipPosition::Top,
                                               Words::Translate("HappyMeal/main_reward_tooltip"));
}

void HappyMealPopup::OnProgressBarClicked() { MiniGameMilestonesInfoPopup::ShowHappyMeal(Model()); }

// ---- Home screen

// The icon of the Secret Recipe on the home screen. Its pot looks as in the game.
class HappyMealBtnController : public MiniGameIcon {
public:
    Ref<HappyMealPotController> potController;

private:
    MiniGameModel& Game() const override { return Model(); }
    void OpenGame() override { HappyMealPopup::Show(); }
    void Refresh() override {
        MiniGameIcon::Refresh();
        if (Model().IsActive())
            potController->SetSkin(Model().State()->StageIndex);
    }
};
COMPONENT(HappyMealBtnController, MiniGameIcon, potController)

static constexpr auto ShowHappyMealJars = &MiniGameIcon::ShowEarnedCurrency<HappyMealBtnController>;
HOME_STEP(Earnings, ShowHappyMealJars)
BONUS_EVENT(HappyMeal, "jar_currency", BonusEvent::BonusAndDifficulty, [] { return Model().CanEarnJars(); })
DEBUG_COMMAND("Reset Happy Meal", [] {
    Model().ResetState();
    DebugPopup::Relogin();
})
