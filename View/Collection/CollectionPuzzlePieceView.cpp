#include "View/Collection/CollectionPuzzlePieceView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Collection/CollectionModel.h"
#include "Features/Collection/CollectionResourceManagement.h"
#include "Settings/CollectionVisualSettings.h"

COMPONENT(CollectionPuzzlePieceView, Component, maskHolder, maskControl, sourceImg, imgOutline)

static void Place(SceneObject& part, const PuzzlePieceVisualInfo& piece) {
    part.SetSize(piece.size);
    part.SetAnchoredPosition(piece.position);
}

// Shows one piece of an album picture: the whole picture, of which a mask shows only the part that belongs to this piece.
void CollectionPuzzlePieceView::UpdateView(int id, int setId) {
    auto& piece = CollectionVisualSettings::Instance().GetPieceVisualInfo(id);
    maskControl->spriteName = CollectionVisualSettings::GetPieceMaskSpriteName(id);
    imgOutline->SetSprite(CollectionVisualSettings::GetPieceOutlineSpriteName(id));
    sourceImg->SetSprite(CollectionResourceManagement::GetSetSprite(setId, CollectionModel::Instance().SkinName()));
    Place(maskControl->Object(), piece);
    Place(imgOutline->Object(), piece);

    // Move the picture so that the middle of this piece is in the middle of the mask. The settings measure maskOffset from the upper left
    // corner of the picture, with y downwards. On the screen, y points upwards, so only x changes its sign.
    auto middle = piece.maskOffset + piece.size * 0.5f - sourceImg->Object().Size() * 0.5f;
    sourceImg->Object().SetAnchoredPosition({-middle.x, middle.y});
}

void CollectionPuzzlePieceView::ShowShape(int id, AtlasImage& shape, AtlasImage& outline) {
    auto& piece = CollectionVisualSettings::Instance().GetPieceVisualInfo(id);
    shape.SetSprite(CollectionVisualSettings::GetPieceMaskSpriteName(id));
    outline.SetSprite(CollectionVisualSettings::GetPieceOutlineSpriteName(id));
    Place(shape.Object(), piece);
    Place(outline.Object(), piece);
}
