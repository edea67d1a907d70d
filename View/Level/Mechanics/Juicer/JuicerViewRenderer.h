#pragma once

#include "Engine/Images/AtlasImage.h"
#include "View/Level/CollectingViewRenderer.h"

// View of a juicer: a jar with a fruit on its cap. The juice in the jar rises with every fruit that arrives.
class JuicerViewRenderer final : public CollectingViewRenderer {
public:
    Ref<AtlasImage> glassImage, capImage;

    void Initialize() override;
    void OnFill() override;
    Ref<SceneObject> Entry() const override { return glassImage->Object(); }

protected:
    void ShowAmount(int amount, float duration) override;
};
