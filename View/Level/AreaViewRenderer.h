#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/TableElements/AreaTableElement.h"
#include "View/Level/TableViewRenderer.h"

// The animation of a large tool, for example a hammer: it flies in from the side, does its work over an element, and flies out again.
class AreaToolView : public Component {
public:
    float wayBack = 0.8f;  // how long the tool takes to fly out, in seconds

    void StartAnimation(const TableViewRenderer& element);

protected:
    virtual bool FacesRight() const = 0;  // whether the tool's sprite faces right
    virtual Routine Work() = 0;

private:
    Routine AnimateFlow(Vector3 start, Vector3 end);
};

// View of an element that lies below a group of cards (AreaTableElement). Shows in a corner how many moves are left until the element acts.
// The view of that action calls StartTool() to show the tool.
class AreaViewRenderer : public ElementViewRenderer<AreaTableElement> {
public:
    Ref<SceneObject> myPanelRect;
    Ref<Label> counterLabel;
    TemplateRef tool;

    void Initialize() override;
    void UpdateView() override;
    std::optional<Rect> VisibleRect() const override;
    void PrepareForOpening() override;
    void FlyIn(float delay) override;

    void StartTool() { _tool->StartAnimation(*this); }

private:
    std::optional<bool> _isShown;
    Ref<AreaToolView> _tool;
};
