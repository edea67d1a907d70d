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
    for (auto& set : album->Sets) {
        if (set.Id == setId)
            _shown = _renderers.size();
        auto preview = SceneObject::FromTemplate(previewTemplate, horizontalScrollSnap->content);
        _renderers.push_back(preview->Get<CollectionPopupOneCardPreview>());
        _renderers.back()->UpdateView(set);
    }
    horizontalScrollSnap->GoTo(static_cast<int>(_shown), true);
    OnScrollChanged();
}

void CollectionCardPopup::OnScrollChanged() {
    auto& left = _renderers[std::exchange(_shown, static_cast<size_t>(horizontalScrollSnap->ComingPage()))];
    lblProgress->SetText(Compose(_shown + 1, " / ", _renderers.size()));
    auto& model = CollectionModel::Instance();
    auto* album = model.State();
    if (auto* set = album ? album->GetSetById(_renderers[_shown]->SetId()) : nullptr)
        model.MarkSetAsSeen(*set);
    if (left != _renderers[_shown])
        left->cardView->SetData(left->SetId());  // removes the mark for new pieces
}

void CollectionPopupOneCardPreview::UpdateView(const CollectionSet& collectionSet) {
    cardView->SetData(collectionSet.Id);
    constexpr Colour White;
    auto dyed = CollectionVisualSettings::Instance().GetPuzzleBoxColor(collectionSet.Rarity);
    imgColor->colour = ColourGradient{dyed, White}.At(0.5f);  // pale, so that the dark text on it is readable
}
