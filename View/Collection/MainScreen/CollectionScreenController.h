#pragma once

#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "View/Home/NavigationScreenView.h"

// The page of the album: its pictures, or why there are none now.
class CollectionScreenController : public NavigationScreenView {
public:
    Ref<SceneObject> contentHolder;
    TemplateRef mainContent, lockedContent, downloadResourcesContent, comingContent;

private:
    void OnStarted() override;
    void SetProperContent();
    const TemplateRef& FindContent() const;
};

// From which level on there is an album.
class CollectionScreenLockedContent : public Component {
public:
    Ref<Label> unlockLevelParams;

private:
    void OnStarted() override;
};

// The server's album has pictures that only a newer game has.
class CollectionScreenDownloadResourcesContent : public Component {
private:
    void OnBtnUpdate();
};
