#pragma once

#include "View/Areas/AreaTaskButton.h"
#include "View/Areas/AreaTaskChoicesController.h"
#include "View/Areas/AreaView.h"

// A brush over a piece that stands.
class AreaEditTaskButton : public AreaTaskButton {
    Vector3 GetButtonPosition(const AreaPropAnimationBase& piece) const override { return piece.GetMyEditButtonPosition(); }
};

// The player gives what stands another look, for nothing. It is switched on as long as this lasts, and has all that is seen of
// it below it. Home and the popup of a finished room have one each, with a room of their own.
class AreaEditModeController : public Component {
public:
    Ref<AreaTaskChoicesController> choiceController;
    std::vector<Ref<AreaPrepareRevealAnimation>> revealAnimations;  // what makes room for the variants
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
    std::string _source;  // where this was opened, for analytics
    std::vector<Ref<AreaEditTaskButton>> _areaButtons;
};
