#include "View/Collection/CollectionCardView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Collection/PuzzleCollectionState.h"
#include "Settings/CollectionVisualSettings.h"

COMPONENT(CollectionCardView, Component, pieceTemplate, piecesHolder, imgFrame)

void CollectionCardView::OnCreated() {
    for (size_t i = 0; i < CollectionVisualSettings::Instance().pieces.size(); ++i)
        pieces.push_back(SceneObject::FromTemplate(pieceTemplate, piecesHolder)->Get<CollectionPuzzlePieceView>());
}

// Shows a picture of the album, but only the pieces of it that the player has found.
void CollectionCardView::Initialize(const CollectionSet& collectionSet) {
    imgFrame->SetSprite(CollectionVisualSettings::GetPuzzleFrame(collectionSet.Rarity));
    for (size_t i = 0; i < pieces.size(); ++i) {
        bool isFound = i < collectionSet.Pieces.size() && collectionSet.Pieces[i].Found;
        if (isFound)
            pieces[i]->UpdateView(collectionSet.Pieces[i].Id, collectionSet.Id);
        pieces[i]->maskHolder->SetActive(isFound);
    }
}
