#pragma once

#include "Engine/Scene/Canvas.h"
#include "Engine/Text/Label.h"
#include "View/Level/LevelPart.h"

// Dims the level while the player picks a card for something, and says what it does. Whatever must stay bright, such as the
// table, has a canvas of its own that is lifted above the dark. A tap on the dark puts the thing away.
class TableInfoController : public LevelPart {
public:
    static constexpr int AboveTheDark = 151;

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
    Ref<TableInfoController> FindOther() const;  // that is shown

    Ref<LevelViewController> _levelViewController;

private:
    bool _shown = false;
};
