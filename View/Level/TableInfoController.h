#pragma once

#include "Engine/Scene/Canvas.h"
#include "Engine/Text/Label.h"
#include "View/Level/LevelPart.h"

// Dims the level while the player chooses a card, for example for a booster, and explains what to do. Everything that must stay bright,
// such as the table, has its own canvas in visibleCanvases, which is drawn above the dimming. A tap on the dimmed part cancels.
class TableInfoController : public LevelPart {
public:
    static constexpr int SortingOrderAboveDimming = 151;

    Ref<Label> title, description;
    std::vector<Ref<Canvas>> visibleCanvases;

    bool Shown() const { return _shown; }
    void Hide();
    virtual void OnBackgroundClicked() { Hide(); }

    void Initialize(LevelViewController& level) override;
    void OnLevelSettled() override { Hide(); }

protected:
    void Show(std::string_view titleText, std::string_view descriptionText);
    virtual void OnHidden() {}
    Ref<TableInfoController> FindOther() const;  // another TableInfoController that is shown; empty if there is none

    Ref<LevelViewController> _levelViewController;

private:
    bool _shown = false;
};
