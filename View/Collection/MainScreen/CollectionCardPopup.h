#pragma once

#include "Engine/Lists/PagedScroll.h"
#include "View/Collection/MainScreen/CollectionCardViewRenderer.h"
#include "View/Popup/Popup.h"

// A picture as large as it gets, on felt in the colour of its rarity.
class CollectionPopupOneCardPreview : public Component {
public:
    Ref<CollectionCardViewRenderer> cardView;
    Ref<AtlasImage> imgColor;

    void UpdateView(const CollectionSet& collectionSet);
    int32_t SetId() const { return *cardView->DataAs<int32_t>(); }
};

// The album's pictures, one at a time and large. What was looked at is no longer new.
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

    std::vector<Ref<CollectionPopupOneCardPreview>> _renderers;  // of all pictures, in their order
    size_t _shown = 0;
};
