#pragma once

#include "Engine/Lists/PagedScroll.h"
#include "View/Collection/MainScreen/CollectionCardViewRenderer.h"
#include "View/Popup/Popup.h"

// A large picture of the album, on a background in the colour of its rarity.
class CollectionPopupOneCardPreview : public Component {
public:
    Ref<CollectionCardViewRenderer> cardView;
    Ref<AtlasImage> imgColor;

    void UpdateView(const CollectionSet& collectionSet);
    int32_t SetId() const { return *cardView->DataAs<int32_t>(); }
};

// Shows the album's pictures in full size, one on each page. A picture that was shown no longer counts as new.
class CollectionCardPopup : public Popup {
public:
    Ref<PagedScroll> horizontalScrollSnap;
    TemplateRef previewTemplate;
    Ref<Label> lblProgress;

    static Ref<CollectionCardPopup> Show(int32_t setId);

private:
    void Initialize(int32_t setId);
    void OnBtnLeftArrowClicked() { horizontalScrollSnap->GoTo(horizontalScrollSnap->Page() - 1); }
    void OnBtnRightArrowClicked() { horizontalScrollSnap->GoTo(horizontalScrollSnap->Page() + 1); }
    void OnScrollChanged();

    std::vector<Ref<CollectionPopupOneCardPreview>> _renderers;  // one for each picture, in the album's order
    size_t _shown = 0;
};
