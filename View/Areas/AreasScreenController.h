#pragma once

#include "Engine/Effects/ColourEffect.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "Engine/Lists/Slider.h"
#include "View/Home/NavigationScreenView.h"

struct OneAreaSettings;

// A room in the list: finished, the current one, or later. Its data is the room's id; 0 is the league's card.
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

// A piece of the current room that can be built now. Its data is the task's id.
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

// The page with all rooms, the last one on top.
class AreasScreenController : public NavigationScreenView {
public:
    Ref<AreasList> areasList;

private:
    void OnStarted() override;
    void ShowAreas();
    Routine FocusOnCurrentRoom();
};
