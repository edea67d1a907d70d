#pragma once

#include "Engine/Layout/LayoutElement.h"
#include "Engine/Templates/Template.h"
#include "Settings/Areas/AreaSettings.h"
#include "View/Areas/AreaPrepareRevealAnimation.h"
#include "View/Areas/AreaPropAnimationBase.h"
#include "View/Common/ButtonAl.h"

// The button for one variant of a piece, in the colour of that variant.
class AreaTaskChoiceRenderer : public Component {
public:
    Ref<Label> lblChoiceId;
    Ref<AtlasImage> choiceColorImg, imgOverlay;
    Ref<LayoutElement> myLayout;
    Event<int> OnChoiceClicked{"variant"};

    void Init(const OneAreaTaskChoiceSettings& choice);
    int ChoiceId() const { return _choiceId; }
    void ShowSelected(bool isSelected);

private:
    void OnClick() { OnChoiceClicked.Raise(_choiceId); }

    int _choiceId = 0;
    float _normalSize = 0;
};

// Lets the player choose a variant of a piece. A tap on a variant shows it in the room. The caller waits until the choice is closed, and
// then reads ConfirmedChoiceId():
//
//     picker->Init(piece, task, task.ChoiceSettings.front().ChoiceId, false);
//     co_await Until([picker] { return !picker->IsOpen(); });
//
class AreaTaskChoicesController : public Component {
public:
    Ref<AreaPrepareRevealAnimation> revealAnimation;
    TemplateRef choiceRenderer;
    Ref<SceneObject> contentHolder, btnClose;

    void Init(Ref<AreaPropAnimationBase> piece, const OneAreaTaskSettings& task, int selectedChoiceId, bool hasClose);
    bool IsOpen() const { return _isOpen; }
    int ConfirmedChoiceId() const { return _confirmedChoiceId; }  // NoChoice if the player has closed the choice without confirming
    void Close();

private:
    void OnUpdate() override;
    void Select(int choiceId);
    void OnConfirmClicked();
    float PieceHeight() const;
    void LiftRoom(float height, float duration);

    std::vector<Ref<AreaTaskChoiceRenderer>> _choiceRenderers;
    Ref<AreaPropAnimationBase> _piece;
    int _selectedChoiceId = OneAreaTaskSettings::NoChoice, _confirmedChoiceId = OneAreaTaskSettings::NoChoice;
    bool _isOpen = false;
};
