#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Layout/RowLayout.h"
#include "Engine/Lists/ScrollRect.h"
#include "Engine/Templates/Template.h"
#include "Features/HappyMeal/HappyMealState.h"

// A place on a shelf: empty, with a jar, with the right jar, or with what is left of a wrong one.
class HappyMealCellRenderer : public Component {
public:
    Ref<AtlasImage> imgHit, imgMiss, imgJar, imgBreakAnim, imgJarHitGlow;
    Ref<SceneObject> place, jarHolder;

    static std::string GetJarSprite(HappyMealJar jar) { return "jar_base_" + std::to_string(jar.Id); }

    void Init(const HappyMealChoice& choice);
    void SetPickedJar(HappyMealJar jar);
    bool CanAnimate() const;                                            // it hasn't been right before
    float AnimateComplete(const HappyMealChoice& choice, float delay);    // answers when that is over

private:
    void AnimateHit(float delay);
    Routine StartMissFlow(float delay);
};

// One try.
class HappyMealShelfContainer : public Component {
public:
    TemplateRef cell;
    Ref<RowLayout> row;
    std::vector<Ref<HappyMealCellRenderer>> cells;  // from the left

    void Init(const HappyMealChoices& choices, size_t numOfCells);
};

// The tries of a page below each other, on a wall that moves with them. The last one is being filled.
class HappyMealShelvesController : public Component {
public:
    Ref<ScrollRect> shelvesScrollView;
    Ref<SceneObject> wall;
    TemplateRef shelf;

    void Init(const HappyMealCurrentStage& stage);
    Routine AddCurrentShelf();
    Routine TurnPage();  // the old shelves leave upwards, the first one of the new page comes
    Routine EnsureScrollPosition();

    Ref<HappyMealCellRenderer> FindNextSlot(size_t index) const { return _shelves.back()->cells.at(index); }
    Ref<HappyMealCellRenderer> FindSlotOf(HappyMealJar jar, const HappyMealChoices& choices) const;
    Routine AnimateCompleteSequence(HappyMealChoices choices);
    Routine AnimateSuccessSequence(Ref<SceneObject> popHolder, Ref<SceneObject> targetPos);

private:
    void OnStarted() override;
    void AddShelf(const HappyMealChoices& choices, size_t numOfCells);
    void Place(size_t index, float top);
    void MoveWall();
    Routine ScrollTo(float offset);

    std::vector<Ref<HappyMealShelfContainer>> _shelves;
    float _wallShift = 0;  // by pages that are gone
};
