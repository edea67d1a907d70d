#pragma once

#include "Engine/Templates/Template.h"
#include "View/Collection/CollectionPuzzlePieceView.h"

struct CollectionSet;

// An album picture in its frame, as far as the player has found its pieces: UI/Common/PuzzlePicture.
class CollectionCardView : public Component {
public:
    std::vector<Ref<CollectionPuzzlePieceView>> pieces;  // in their order
    TemplateRef pieceTemplate;
    Ref<SceneObject> piecesHolder;
    Ref<AtlasImage> imgFrame;

    void Initialize(const CollectionSet& collectionSet);  // as often as it changes

private:
    void OnCreated() override;
};
