#pragma once

#include "View/Level/AreaViewRenderer.h"

// The spoon that shakes spice onto a mat (MagicArea).
class MagicAreaSpoonViewRenderer final : public AreaToolView {
public:
    Ref<SceneObject> spoon;  // its bowl is above the middle of the mat
    Ref<AtlasImage> spice;

protected:
    bool FacesRight() const override { return true; }
    Routine Work() override;
};
