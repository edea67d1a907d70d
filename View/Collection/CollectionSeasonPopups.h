#pragma once

#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

// Announces the beginning or the end of an album, with its picture and name. Only its button closes it.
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
