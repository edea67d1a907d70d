#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/Template.h"
#include "GameMechanics/Mechanics/IceArea/IceAreaElement.h"
#include "View/Level/TableViewRenderer.h"

#include <vector>

// A sheet of ice over its cards, with a crack for each broken layer.
class IceAreaViewRenderer final : public ElementViewRenderer<IceAreaElement> {
public:
    std::vector<Ref<AtlasImage>> cracks;  // in the order in which they appear
    TemplateRef vfxDestroy;               // splinters

    void Initialize() override;
    void UpdateView() override;
    void PrepareForOpening() override;
    void FlyIn(float delay) override;
    void OnShownBoosterInfo() override { Object().SetActive(false); }  // one sees what one picks
    void OnHideBoosterInfo() override { Object().SetActive(true); }

    void BreakLayer();  // one that the rules have taken off already

private:
    void Show(int layers);
    void Shatter();

    std::optional<int> _layers;  // none is left when it has gone
};
