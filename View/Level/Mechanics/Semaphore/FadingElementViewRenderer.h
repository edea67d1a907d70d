#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "View/Level/LevelViewController.h"

// Base class for the view of an element that lies above all cards. The view appears when the cards have been dealt, and fades out when the
// element leaves the table.
template <class Element>
class FadingElementViewRenderer : public ElementViewRenderer<Element> {
public:
    Ref<CanvasGroup> canvasGroup;

    void UpdateView() override { Show(this->Data->InTable(), _isShown ? 0.4f : 0); }
    void PrepareForOpening() override {
        this->SetOwner(this->ViewController->levelTableViewController->AddLayer(NameOf(this->Data->Type())));
        this->Object().SetParent(this->Owner());
        TableViewRenderer::PrepareForOpening();
        Show(false, 0);
    }
    void OnFinishedOpening() override { UpdateView(); }

private:
    void Show(bool isShown, float duration) {
        if (_isShown == isShown)
            return;
        _isShown = isShown;

        float alpha = isShown ? 1 : 0;
        Tween::KillAll(*canvasGroup);
        if (duration > 0)
            TweenExtensions::DoGroupFade(canvasGroup, alpha, duration);
        else
            canvasGroup->alpha = alpha;
    }

    std::optional<bool> _isShown;  // the state that the view shows, or that a running animation leads to
};
