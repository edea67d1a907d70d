#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/TableElements/AreaTableElement.h"
#include "View/Level/TableViewRenderer.h"

// A large tool that comes in from the side, does its work over an element, and leaves again.
class AreaToolView : public Component {
public:
    float wayBack = 0.8f;  // seconds

    void StartAnimation(const TableViewRenderer& element);

protected:
    virtual bool LooksToTheRight() const = 0;  // as it is drawn
    virtual Routine Work() = 0;

private:
    Routine AnimateFlow(Vector3 start, Vector3 end);
};

// What lies below its cards, with the moves that are left on its corner, and its tool for when there are none.
class AreaViewRenderer : public ElementViewRenderer<AreaTableElement> {
public:
    Ref<SceneObject> myPanelRect;
    Ref<Label> counterLabel;
    TemplateRef tool;

    void Initialize() override;
    void UpdateView() override;
    std::optional<Rect> SeenRect() const override;
    void PrepareForOpening() override;
    void FlyIn(float delay) override;

    void StartTool() { _tool->StartAnimation(*this); }

private:
    std::optional<bool> _isShown;
    Ref<AreaToolView> _tool;
};
