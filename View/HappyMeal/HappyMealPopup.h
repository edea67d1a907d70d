#pragma once

#include "Engine/Lists/Slider.h"
#include "Features/HappyMeal/HappyMealModel.h"
#include "View/MiniGames/MiniGamePopup.h"

class HappyMealDeckContainer;
class HappyMealDeckJarRenderer;
class HappyMealPotController;
class HappyMealShelvesController;

// The game Secret Recipe, in which the player looks for the right order of jars. The player puts jars from the deck (a tray) on a shelf.
// When all jars of a shelf are in the right place, they go into the pot.
class HappyMealPopup : public MiniGamePopup {
public:
    Ref<Slider> milestoneSlider;
    Ref<Label> lblProgress, lblStage;
    Ref<HappyMealPotController> potController;
    Ref<HappyMealDeckContainer> deckContainer;
    Ref<HappyMealShelvesController> shelvesController;
    Ref<SceneObject> rewardHolder;  // shows the gift on the page of the recipe book
    Ref<SceneObject> bookPage;      // the page that turns over
    Ref<SceneObject> milestonePos;  // where a gift stops on its way to the book
    Ref<SceneObject> mainRewardIcon;
    Ref<RawImage> imgFullCompeleted;
    Ref<SceneObject> lblCongrats, lblFullDesc, lblTapToContinue, imgClickBlocker;

    static Ref<HappyMealPopup> Show();

private:
    void OnStart() override;
    MiniGameModel& Game() const override;
    bool IsCompleted() const override;

    void ShowPage();
    void ShowProgress(float value);
    void OnJarClicked(HappyMealDeckJarRenderer& deckJar);
    Routine PickJar(Ref<HappyMealDeckJarRenderer> deckJar);
    Routine ReturnSameOrder(HappyMealChoices choices);
    Routine MoveToNextStage(HappyMealActionResult result);
    Routine FlyGiftToBook(Reward reward);
    Routine TurnPage();
    Routine FinishBook(Rewards rewards);
    void OnMainRewardClicked();
    void OnProgressBarClicked();

    RunningRoutine _move;
};
