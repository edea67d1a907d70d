#pragma once

#include "View/Collection/CollectionPuzzlePieceView.h"

struct CollectionPiece;

// A piece that comes out of a pack: its back flies to its place, then it turns over.
class PuzzlePieceRewardViewRenderer : public Component {
public:
    Ref<SceneObject> vfxHolder;
    Ref<AtlasImage> vfxReveal;
    Ref<CollectionPuzzlePieceView> puzzlePieceView;
    Ref<SceneObject> frontHolder, backHolder;
    Ref<AtlasImage> backFrame, backOutline;
    Ref<SceneObject> imgNew;

    void SetPiece(const CollectionPiece& piece);  // as it was drawn
    // From wherever it is into the middle of its parent.
    Routine StartFlyingAnimation(float mainScale);

private:
    Routine Reveal();

    std::string _burst;
};
