#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Scene/CanvasGroup.h"
#include "View/Areas/AreaTaskButton.h"
#include "View/Areas/AreaTaskChoicesController.h"
#include "View/Areas/AreaView.h"

// Build mode, in which the player buys pieces of furniture for the room. Each piece that can be built has a price over it; a tap buys the
// piece and plays its animation. Taps are disabled during a purchase, its animation and the celebration of a finished room. The model saves
// each purchase before the animation, so nothing is lost if the game ends meanwhile.
class AreaBuildModeController : public Component {
public:
    Ref<CanvasGroup> taps;
    std::vector<Ref<AreaPrepareRevealAnimation>> revealAnimations;
    Ref<AreaTaskChoicesController> choiceController;
    TemplateRef areaTaskCompleteButtonMould, flyVfx;
    Ref<SceneObject> buttonHolder, btnFullyComplete, imgChest;
    Ref<Label> lblTitle, lblStars, lblProgress, lblFullComplete;
    Ref<Slider> progressSlider;
    Event<> OnClaimedTaskAnimFinished{"piece built"}, OnAreaFinished{"room finished"};

    void Open(Ref<AreaView> areaView);
    void Close();

private:
    void InitButtons();
    void RemoveButtons();
    void UpdateProgress(bool animateSlider);
    void HideBars();
    void ShowBars();
    bool RequireStars(int64_t price);

    void OnAreaClicked(int taskId);
    void OnBtnFullyComplete();
    void OnChestClicked();

    Routine RunWithTapsDisabled(Routine flow);
    Routine AreaSequence(int taskId);
    Routine FullAreaSequence();
    Routine ShowProgress(Ref<SceneObject> from);
    Routine FinishAreaSequence(std::vector<Reward> rewards);

    Ref<AreaView> _areaView;
    std::vector<Ref<AreaTaskCompleteButton>> _areaButtons;
};
