#pragma once

#include "Engine/Templates/Template.h"
#include "View/Collection/CollectionPuzzlePieceView.h"

struct CollectionSet;

// An album picture in its frame, with the pieces that the player has found. Its template is UI/Common/PuzzlePicture.
class CollectionCardView : public Component {
public:
    std::vector<Ref<CollectionPuzzlePieceView>> pieces;  // in the order of CollectionSet::Pieces
    TemplateRef pieceTemplate;
    Ref<SceneObject> piecesHolder;
    Ref<AtlasImage> imgFrame;

    void Initialize(const CollectionSet& collectionSet);  // call it again after each change

private:
    void OnCreated() override;
};
