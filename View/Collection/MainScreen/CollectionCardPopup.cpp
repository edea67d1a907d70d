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

void CollectionCardPopup::Initialize(int32_t setId) {
    auto* album = CollectionModel::Instance().State();
    if (!album)
        return;
    int page = 0;
    for (auto& set : album->Sets) {
        if (set.Id == setId)
            page = static_cast<int>(_setIds.size());
        _setIds.push_back(set.Id);
        SceneObject::FromTemplate(previewTemplate, horizontalScrollSnap->content)->Get<CollectionPopupOneCardPreview>()->UpdateView(set);
    }
    horizontalScrollSnap->GoTo(page, true);
    OnScrollChanged();
}

void CollectionCardPopup::OnScrollChanged() {
    auto page = static_cast<size_t>(horizontalScrollSnap->ComingPage());
    lblProgress->SetText(Compose(page + 1, " / ", _setIds.size()));
    auto& model = CollectionModel::Instance();
    if (auto* album = model.State(); album && page < _setIds.size())
        if (auto* set = album->GetSetById(_setIds[page]))
            model.MarkSetAsSeen(*set);
}

void CollectionPopupOneCardPreview::UpdateView(const CollectionSet& collectionSet) {
    cardView->SetData(collectionSet.Id);
    constexpr Colour White;
    auto dyed = CollectionVisualSettings::Instance().GetPuzzleBoxColor(collectionSet.Rarity);
    imgColor->colour = ColourGradient{dyed, White}.At(0.5f);  // pale enough for the dark letters on it
}
