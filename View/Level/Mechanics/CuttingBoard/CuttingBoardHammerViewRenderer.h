#pragma once

#include "View/Level/AreaViewRenderer.h"

// The mallet that strikes a cutting board and makes its cards jump.
class CuttingBoardHammerViewRenderer final : public AreaToolView {
public:
    Ref<AtlasImage> hammerImage;

protected:
    bool FacesRight() const override { return false; }
    Routine Work() override;
};
