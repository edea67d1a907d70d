#include "View/Collection/MainScreen/CollectionScreenController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Collection/CollectionModel.h"
#include "Model/User/UserModel.h"
#include "Services/Browser/Browser.h"

COMPONENT(CollectionScreenController, NavigationScreenView, contentHolder, mainContent, lockedContent, downloadResourcesContent,
          comingContent)
COMPONENT(CollectionScreenLockedContent, Component, unlockLevelParams)
COMPONENT(CollectionScreenDownloadResourcesContent, Component, OnBtnUpdate)

void CollectionScreenController::OnStarted() {
    auto& album = CollectionModel::Instance();
    album.OnNewCollectionStarted.Subscribe(*this, &CollectionScreenController::SetProperContent);
    album.OnCollectionFinished.Subscribe(*this, &CollectionScreenController::SetProperContent);
    SetProperContent();
}

void CollectionScreenController::SetProperContent() {
    contentHolder->DestroyChildren();
    SceneObject::FromTemplate(FindContent(), contentHolder);
}

// Returns what the page of the album shows: the album once the player has started it, otherwise the reason why there is none yet.
const TemplateRef& CollectionScreenController::FindContent() const {
    auto& album = CollectionModel::Instance();
    bool isStarted = album.CanBeUsedInRewards();  // from then on, gifts contain pieces for the album
    if (isStarted)
        return mainContent;
    if (!album.IsAvailable())
        return comingContent;
    if (!album.IsUnlocked())
        return lockedContent;

    // The player hasn't started the album yet. The page says that it is coming, until a popup offers it. If this version of the game lacks
    // the pictures of the album, the page asks the player to update the game.
    return album.HasResourcesDownloaded() ? comingContent : downloadResourcesContent;
}

void CollectionScreenLockedContent::OnStarted() {
    unlockLevelParams->SetParameter("level", std::to_string(CollectionModel::Instance().UnlockLevel()));
}

void CollectionScreenDownloadResourcesContent::OnBtnUpdate() {
    Browser::Open(UserModel::Instance().DynamicSettings.platformSettings.storeLink);
}
