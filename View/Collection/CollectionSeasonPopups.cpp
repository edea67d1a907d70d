#include "View/Collection/CollectionSeasonPopups.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Features/Collection/CollectionModel.h"
#include "Features/Collection/CollectionResourceManagement.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Words.h"
#include "View/LiveEvents/EventTime.h"

COMPONENT(CollectionSeasonPopup, Popup, lblTitle, lblDescription, imgStart, descriptionTerm)
COMPONENT(NewCollectionStartPopup, CollectionSeasonPopup, lblTime, lblStart, OnStartClicked)
COMPONENT(CollectionEndedPopup, CollectionSeasonPopup, OnStartClicked)

static CollectionModel& Album() { return CollectionModel::Instance(); }

void CollectionSeasonPopup::OnStart() {
    imgStart->SetSprite(CollectionResourceManagement::GetUnlockSprite(Album().SkinName()));
    auto name = Album().GetLocalizedThemeName();
    lblTitle->SetText(name);
    lblDescription->SetText(StringExtensions::SwapPlaceholders(Words::Translate(descriptionTerm), {name}));
}

Ref<NewCollectionStartPopup> NewCollectionStartPopup::Show() {
    return FromTemplate<NewCollectionStartPopup>("UI/Popup/Collection/CollectionStartNewPopup");
}

// Invites the player to start a new album, or the same one again after completing it.
void NewCollectionStartPopup::OnStart() {
    auto* album = Album().State();
    bool isRestart = album && album->IsStarted;  // the player begins the same album again, with empty pictures
    if (isRestart) {
        descriptionTerm = "Collection/restart_popup_desc";
        lblStart->SetTerm("Collection/restart_popup_btn");
    }

    CollectionSeasonPopup::OnStart();
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &NewCollectionStartPopup::ShowTime);
    ShowTime();
}

void NewCollectionStartPopup::ShowTime() {
    if (auto* album = Album().State())
        lblTime->SetText(GetEventTimeLabel(album->Settings.endTimestamp));
}

void NewCollectionStartPopup::OnStartClicked() {
    Close();
    Album().StartNewCollection();
}

Ref<CollectionEndedPopup> CollectionEndedPopup::Show() {
    return FromTemplate<CollectionEndedPopup>("UI/Popup/Collection/CollectionEndPopup");
}

void CollectionEndedPopup::OnStartClicked() {
    Close();
    Album().FinishCollection();
}
