#pragma once

#include "Engine/Lists/PagedScroll.h"
#include "View/Collection/MainScreen/CollectionCardViewRenderer.h"
#include "View/Popup/Popup.h"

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

    std::vector<int32_t> _setIds;
};

// A page of it, on felt in the colour of the picture's rarity.
class CollectionPopupOneCardPreview : public Component {
public:
    Ref<CollectionCardViewRenderer> cardView;
    Ref<AtlasImage> imgColor;

    void UpdateView(const CollectionSet& collectionSet);
};
