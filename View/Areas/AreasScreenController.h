#pragma once

#include "Engine/Effects/ColourEffect.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "Engine/Lists/Slider.h"
#include "View/Home/NavigationScreenView.h"

struct OneAreaSettings;

// A row in the list of rooms, for a finished, current or locked room. Its data is the room's id, or 0 for the Garden League.
class OneAreaRenderer : public SpoolRenderer {
public:
    Ref<AtlasImage> background, areaImage, titleBannerBg;
    Ref<Label> areaName, progressValue;
    Ref<Slider> slider;
    Ref<SceneObject> lockImage, completedHolder;
    Ref<ColourEffect> areaImageEffect;

private:
    void OnDataChanged() override;
    void UpdateAreaView(const OneAreaSettings& area);
    void UpdateSolitaireLeagueView();
    void OnBtnViewClicked();
};

// A row for a piece of the current room that can be built now. Its data is the task's id.
class OneAreaTaskRenderer : public SpoolRenderer {
public:
    Ref<Label> taskName, potionsCost;
    Ref<AtlasImage> icon;

private:
    void OnDataChanged() override;
    void OnCompleteButtonClicked();
};

class AreasList : public Spool {
public:
    TemplateRef taskTemplate;

private:
    std::string GetRendererForItem(const std::any& item, int index) override;
};

// The page that lists all rooms, the last one on top.
class AreasScreenController : public NavigationScreenView {
public:
    Ref<AreasList> areasList;

private:
    void OnStarted() override;
    void ShowAreas();
    Routine FocusOnCurrentRoom();
};
