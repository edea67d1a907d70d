#pragma once

#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

// An album begins or ends: its picture, its name, one button. There is no other way out.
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
