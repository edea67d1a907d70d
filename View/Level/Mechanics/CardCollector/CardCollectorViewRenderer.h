#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "View/Level/Cards/CardViewRenderer.h"

class CardCollector;

// A denim pocket on a card: its sign says what it wants, a plate how much of that it has had, and the cards that look out of
// it what it will release.
class CardCollectorViewRenderer : public CardViewRenderer {
public:
    Ref<SceneObject> counterHolder;    // pops in when the level has opened
    Ref<Label> spawnCountLabel;        // its parent is the tag
    Ref<Label> hitCountLabel;
    Ref<AtlasImage> hitConditionImage;
    Ref<Label> flyoutLabel;
    Ref<SceneObject> cardGroupHolder;  // the cards that look out; released ones start here
    Ref<CanvasGroup> hitHolder;        // what fades when they come out

    void Initialize() override;
    void UpdateView() override;
    void PrepareForOpening() override;
    void OnFinishedOpening() override;

    void UpdateLabels();
    void UpdateSpawnLabel(int spawnAmount);  // with the last card the tag goes
    void OnHit();
    void OnHide();  // it is about to release its cards
    void OnShow();  // it has all of them again

private:
    const CardCollector& Collector() const;
    void UpdateCardsHolders();
    void UpdateConditionImage();
    Routine HitAnimationFlow();

    Vector3 _flyoutLabelLocalPosition;
    RunningRoutine _hitAnimation;
};
