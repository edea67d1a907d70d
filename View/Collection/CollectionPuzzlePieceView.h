#pragma once

#include "Engine/Effects/CutoutEffect.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/SceneObject.h"

// A piece of an album picture, cut out of it. Its object is the piece's cell.
class CollectionPuzzlePieceView : public Component {
public:
    Ref<SceneObject> maskHolder;  // what moves and grows
    Ref<CutoutEffect> maskControl;
    Ref<AtlasImage> sourceImg, imgOutline;

    void UpdateView(int id, int setId);  // of the album that there is

    // The bare shape of a piece, for its back.
    static void ShowShape(int id, AtlasImage& shape, AtlasImage& outline);
};
