#pragma once

#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "View/Home/NavigationScreenView.h"

// The page of the album. Shows its pictures, or the reason why there is no album at the moment.
class CollectionScreenController : public NavigationScreenView {
public:
    Ref<SceneObject> contentHolder;
    TemplateRef mainContent, lockedContent, downloadResourcesContent, comingContent;

private:
    void OnStarted() override;
    void SetProperContent();
    const TemplateRef& FindContent() const;
};

// Tells from which level on the player has an album.
class CollectionScreenLockedContent : public Component {
public:
    Ref<Label> unlockLevelParams;

private:
    void OnStarted() override;
};

// Shown if the server's album has pictures that only a newer version of the game contains. Has a button that opens the app store.
class CollectionScreenDownloadResourcesContent : public Component {
private:
    void OnBtnUpdate();
};
