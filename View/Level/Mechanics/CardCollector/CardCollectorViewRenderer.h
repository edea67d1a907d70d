#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "View/Level/Cards/CardViewRenderer.h"

class CardCollector;

// View of a card collector, drawn as a pocket. A sign shows which cards it takes, a plate how many it has got. The cards that look out of
// the pocket are those that the collector will release.
class CardCollectorViewRenderer : public CardViewRenderer {
public:
    Ref<SceneObject> counterHolder;  // appears when the level has opened
    Ref<Label> spawnCountLabel;  // on a tag, which is the label's parent
    Ref<Label> hitCountLabel;
    Ref<AtlasImage> hitConditionImage;
    Ref<Label> flyoutLabel;
    Ref<SceneObject> cardGroupHolder;  // the cards that look out of the pocket; released cards start here
    Ref<CanvasGroup> hitHolder;  // fades out when the cards are released

    void Initialize() override;
    void UpdateView() override;
    void PrepareForOpening() override;
    void OnFinishedOpening() override;

    void UpdateLabels();
    void UpdateSpawnLabel(int spawnAmount);  // hides the tag if the amount is 0
    void OnHit();
    void OnHide();  // the collector is about to release its cards
    void OnShow();  // an undo has returned all its cards

private:
    const CardCollector& Collector() const;
    void UpdateCardsHolders();
    void UpdateConditionImage();
    Routine HitAnimationFlow();

    Vector3 _flyoutLabelLocalPosition;
    RunningRoutine _hitAnimation;
};
