#include "View/Areas/AreaTaskChoicesController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

#include <algorithm>

COMPONENT(AreaTaskChoiceRenderer, Component, lblChoiceId, choiceColorImg, imgOverlay, myLayout, OnClick)
COMPONENT(AreaTaskChoicesController, Component, revealAnimation, choiceRenderer, contentHolder, btnClose, Close, OnConfirmClicked)

static bool IsLight(const Colour& colour) { return 0.3f * colour.r + 0.59f * colour.g + 0.11f * colour.b > 0.7f; }

// A button for one variant, in the colour of the variant and with its number.
void AreaTaskChoiceRenderer::Init(const OneAreaTaskChoiceSettings& choice) {
    _choiceId = choice.ChoiceId;
    lblChoiceId->SetText(Compose(_choiceId + 1));

    choiceColorImg->colour = choice.Color;
    if (IsLight(choice.Color)) {  // the usual light number would be hard to read on a light colour
        lblChoiceId->colour = Colour::Of("#2B2142");
        lblChoiceId->backing.a = 0;  // removes the dark edge, which only a light number needs
    }

    _normalSize = myLayout->preferredWidth;  // ShowSelected() makes the button larger
}

void AreaTaskChoiceRenderer::ShowSelected(bool isSelected) {
    imgOverlay->SetSprite(isSelected ? "choice_select" : "choiceStroke");
    Tween::KillAll(*myLayout);

    float size = isSelected ? 1.1f * _normalSize : _normalSize;
    float duration = isSelected ? 0.2f : 0.1f;
    TweenExtensions::DOPreferredWidth(myLayout, size, duration);
    TweenExtensions::DoSafePreferredHeight(myLayout, size, duration);
}

// Shows a row of buttons below the room, one for each variant of a piece. If they would cover the piece, the room moves up.
void AreaTaskChoicesController::Init(Ref<AreaPropAnimationBase> piece, const OneAreaTaskSettings& task, int selectedChoiceId,
                                     bool hasClose) {
    contentHolder->DestroyChildren();
    _choiceRenderers.clear();

    _piece = piece;
    _selectedChoiceId = OneAreaTaskSettings::NoChoice;
    _confirmedChoiceId = OneAreaTaskSettings::NoChoice;

    for (auto& choice : task.ChoiceSettings) {
        auto renderer = SceneObject::FromTemplate(choiceRenderer, contentHolder)->Get<AreaTaskChoiceRenderer>();
        _choiceRenderers.push_back(renderer);
        renderer->Init(choice);
        renderer->OnChoiceClicked.Subscribe(*this, &AreaTaskChoicesController::Select);
    }
    btnClose->SetActive(hasClose);

    _isOpen = true;
    Object().SetActive(true);
    revealAnimation->DoInstantHide();
    revealAnimation->ReturnAnimation();

    float coveredHeight = std::max(0.0f, Object().Size().y - PieceHeight());
    LiftRoom(coveredHeight, revealAnimation->animationDuration);
    Select(selectedChoiceId);
}

// Returns how high the piece stands above the lower edge of the screen. Init() lifts the room if the variant buttons would cover the piece.
float AreaTaskChoicesController::PieceHeight() const {
    auto& screen = *Object().Parent();
    float lowerEdgeOfPiece = _piece->Object().WorldRect().min.y;
    return screen.ToLocal({0, lowerEdgeOfPiece, 0}).y - screen.Rect().min.y;
}

// Moves the room up by this height, or back to its place if the height is 0.
void AreaTaskChoicesController::LiftRoom(float height, float duration) {
    auto room = _piece->Object().Parent();
    Tween::KillAll(*room);
    Tween::AnchoredMove(room, {0, std::min(height, Object().Size().y)}, duration);
}

// Shows the variant in the room, but doesn't save it yet.
void AreaTaskChoicesController::Select(int choiceId) {
    if (!_isOpen || choiceId == _selectedChoiceId)
        return;

    _selectedChoiceId = choiceId;
    _piece->ShowPreview(choiceId);
    for (auto& renderer : _choiceRenderers)
        renderer->ShowSelected(renderer->ChoiceId() == choiceId);
}

void AreaTaskChoicesController::OnConfirmClicked() {
    if (!_isOpen)
        return;
    _confirmedChoiceId = _selectedChoiceId;
    Close();
}

// Moves the room back faster than the variants slide away, so that no gap appears below the room.
void AreaTaskChoicesController::Close() {
    if (!_isOpen)
        return;

    _isOpen = false;
    if (_piece)
        LiftRoom(0, 0.55f * revealAnimation->animationDuration);
    revealAnimation->HideAnimation();
}

void AreaTaskChoicesController::OnUpdate() {
    bool hasSlidAway = !_isOpen && !Tween::ExistsFor(Object());
    if (hasSlidAway)
        Object().SetActive(false);
}
