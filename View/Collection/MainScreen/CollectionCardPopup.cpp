#include "View/Collection/MainScreen/CollectionCardPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Collection/CollectionModel.h"
#include "Settings/CollectionVisualSettings.h"
#include "Utility/Log.h"

COMPONENT(CollectionCardPopup, Popup, horizontalScrollSnap, previewTemplate, lblProgress, OnBtnLeftArrowClicked, OnBtnRightArrowClicked,
          OnScrollChanged)
COMPONENT(CollectionPopupOneCardPreview, Component, cardView, imgColor)

Ref<CollectionCardPopup> CollectionCardPopup::Show(int32_t setId) {
    auto popup = FromTemplate<CollectionCardPopup>("UI/Popup/Collection/CollectionCardPopup");
    popup->Initialize(setId);
    return popup;
}

// Adds a page for each picture of the album, and opens the one that the player has tapped.
void CollectionCardPopup::Initialize(int32_t setId) {
    auto* album = CollectionModel::Instance().State();
    if (!album)
        return;

    for (auto& set : album->Sets) {
        if (set.Id == setId)
            _shown = _renderers.size();
        auto preview = SceneObject::FromTemplate(previewTemplate, horizontalScrollSnap->content)->Get<CollectionPopupOneCardPreview>();
        preview->UpdateView(set);
        _renderers.push_back(preview);
    }

    horizontalScrollSnap->GoTo(static_cast<int>(_shown), /*atOnce=*/true);
    OnScrollChanged();
}

// The player has turned to another picture. Its pieces count as seen now, so the mark for new ones disappears when the player turns on.
void CollectionCardPopup::OnScrollChanged() {
    auto& previousPicture = _renderers[_shown];
    _shown = static_cast<size_t>(horizontalScrollSnap->TargetPage());
    auto& picture = _renderers[_shown];
    lblProgress->SetText(Compose(_shown + 1, " / ", _renderers.size()));

    auto& model = CollectionModel::Instance();
    auto* album = model.State();
    auto* set = album ? album->GetSetById(picture->SetId()) : nullptr;
    if (set)
        model.MarkSetAsSeen(*set);
    if (previousPicture != picture)
        previousPicture->cardView->SetData(previousPicture->SetId());  // removes the mark for new pieces
}

void CollectionPopupOneCardPreview::UpdateView(const CollectionSet& collectionSet) {
    cardView->SetData(collectionSet.Id);
    constexpr Colour White;
    auto rarityColour = CollectionVisualSettings::Instance().GetPuzzleBoxColor(collectionSet.Rarity);
    imgColor->colour = ColourGradient{rarityColour, White}.At(0.5f);  // pale, so that the dark text on it is readable
}
