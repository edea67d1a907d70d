#pragma once

#include "View/Areas/AreaTaskButton.h"
#include "View/Areas/AreaTaskChoicesController.h"
#include "View/Areas/AreaView.h"

// The button with a brush over a built piece. A tap lets the player choose another variant of the piece.
class AreaEditTaskButton : public AreaTaskButton {
    Vector3 GetButtonPosition(const AreaPropAnimationBase& piece) const override { return piece.GetMyEditButtonPosition(); }
};

// Edit mode, in which the player chooses other variants of built pieces, free of charge. Its object is active only in edit mode and
// contains everything that edit mode shows. The home screen and AreaCompletedPopup each have their own controller.
class AreaEditModeController : public Component {
public:
    Ref<AreaTaskChoicesController> choiceController;
    std::vector<Ref<AreaPrepareRevealAnimation>> revealAnimations;  // bars that slide away while the player chooses a variant
    TemplateRef editTaskButtonMould;
    Ref<SceneObject> buttonHolder;
    Event<> OnEditModeClosed{"edit mode closed"};

    void Init(Ref<AreaView> areaView, int64_t areaId, std::string source);
    bool IsInEditMode() const { return Object().IsActive(); }
    void ShowTasks();
    void OnExitClicked();

private:
    void InitButtons();
    void RemoveButtons();
    int SavedChoice(int taskId) const;
    Routine OnEditClicked(int taskId);

    Ref<AreaView> _areaView;
    int64_t _areaId = 0;
    std::string _source;  // where edit mode was opened, for analytics
    std::vector<Ref<AreaEditTaskButton>> _areaButtons;
};
