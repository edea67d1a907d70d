#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/Template.h"
#include "GameMechanics/Mechanics/IceArea/IceAreaElement.h"
#include "View/Level/TableViewRenderer.h"

#include <vector>

// View of a sheet of ice over several cards, with a crack for each broken layer.
class IceAreaViewRenderer final : public ElementViewRenderer<IceAreaElement> {
public:
    std::vector<Ref<AtlasImage>> cracks;  // in the order in which they appear
    TemplateRef vfxDestroy;  // flying splinters

    void Initialize() override;
    void UpdateView() override;
    void PrepareForOpening() override;
    void FlyIn(float delay) override;
    void OnShownBoosterInfo() override { Object().SetActive(false); }  // so that the player sees the cards to choose from
    void OnHideBoosterInfo() override { Object().SetActive(true); }

    void BreakLayer();  // shows the loss of a layer that the rules have already removed

private:
    void Show(int layers);
    void ShowCracks(int crackCount, bool isAnimated);
    void Shatter();

    std::optional<int> _shownLayers;  // 0: the sheet has disappeared; empty: nothing was shown yet
};
