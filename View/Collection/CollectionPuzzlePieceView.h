#pragma once

#include "Engine/Effects/CutoutEffect.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/SceneObject.h"

// A piece of an album picture: the picture, cut to the shape of the piece. Its object is a cell in the grid of pieces; the knobs of the
// piece are outside the cell.
class CollectionPuzzlePieceView : public Component {
public:
    Ref<SceneObject> maskHolder;  // the part that animations move and scale
    Ref<CutoutEffect> maskControl;
    Ref<AtlasImage> sourceImg, imgOutline;

    void UpdateView(int id, int setId);  // ids in the current album

    // Shows only the shape of a piece, for its back.
    static void ShowShape(int id, AtlasImage& shape, AtlasImage& outline);
};
