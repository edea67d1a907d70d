#pragma once

#include "View/Collection/CollectionPuzzlePieceView.h"

struct CollectionPiece;

// A piece that comes out of a pack. It flies to its place face down, then turns over.
class PuzzlePieceRewardViewRenderer : public Component {
public:
    Ref<SceneObject> vfxHolder;
    Ref<AtlasImage> vfxReveal;
    Ref<CollectionPuzzlePieceView> puzzlePieceView;
    Ref<SceneObject> frontHolder, backHolder;
    Ref<AtlasImage> backFrame, backOutline;
    Ref<SceneObject> imgNew;

    void SetPiece(const CollectionPiece& piece);  // piece: as Reward::Assign() has returned it
    // Flies from its current place to the middle of its parent, then turns over.
    Routine StartFlyingAnimation(float mainScale);

private:
    Routine Reveal();

    std::string _revealVfx;
};
