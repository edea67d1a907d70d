#include "View/Collection/MainScreen/PuzzleCollectionTutorialPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Collection/CollectionModel.h"

COMPONENT(PuzzleCollectionTutorialPopup, LiveEventTutorialPopup, title)

void PuzzleCollectionTutorialPopup::Show() { LiveEventTutorialPopup::Show("UI/Popup/LiveEvents/PuzzleCollectionTutorial", {}); }

void PuzzleCollectionTutorialPopup::OnStart() {
    title->SetText(CollectionModel::Instance().GetLocalizedThemeName());
    LiveEventTutorialPopup::OnStart();
}
