#pragma once

#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

// Announces the beginning or the end of an album, with the album's picture and name. The popup can only be closed with its button.
class CollectionSeasonPopup : public Popup {
public:
    Ref<Label> lblTitle, lblDescription;
    Ref<AtlasImage> imgStart;
    std::string descriptionTerm;

protected:
    void OnStart() override;
};

class NewCollectionStartPopup : public CollectionSeasonPopup {
public:
    Ref<Label> lblTime, lblStart;

    static Ref<NewCollectionStartPopup> Show();

private:
    void OnStart() override;
    void ShowTime();
    void OnStartClicked();
};

class CollectionEndedPopup : public CollectionSeasonPopup {
public:
    static Ref<CollectionEndedPopup> Show();

private:
    void OnStartClicked();
};
