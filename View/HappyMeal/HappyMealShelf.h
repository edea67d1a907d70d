#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Layout/RowLayout.h"
#include "Engine/Lists/ScrollRect.h"
#include "Engine/Templates/Template.h"
#include "Features/HappyMeal/HappyMealState.h"

// A place on a shelf. It is empty, or contains a jar that wasn't checked yet, the right jar, or the pieces of a wrong jar.
class HappyMealCellRenderer : public Component {
public:
    Ref<AtlasImage> imgHit, imgMiss, imgJar, imgBreakAnim, imgJarHitGlow;
    Ref<SceneObject> place, jarHolder;

    static std::string GetJarSprite(HappyMealJar jar) { return "jar_base_" + std::to_string(jar.Id); }

    void Init(const HappyMealChoice& choice);
    void SetPickedJar(HappyMealJar jar);
    bool CanAnimate() const;                                            // false if the right jar already stood here in an earlier try
    float AnimateComplete(const HappyMealChoice& choice, float delay);    // returns the number of seconds until the end of the animation

private:
    void AnimateHit(float delay);
    Routine StartMissFlow(float delay);
};

// A shelf with the jars of one try.
class HappyMealShelfContainer : public Component {
public:
    TemplateRef cell;
    Ref<RowLayout> row;
    std::vector<Ref<HappyMealCellRenderer>> cells;  // from the left

    void Init(const HappyMealChoices& choices, size_t numOfCells);
};

// All shelves of a page of the recipe book, one below the other, on a wall that scrolls with them. The player fills the last shelf.
class HappyMealShelvesController : public Component {
public:
    Ref<ScrollRect> shelvesScrollView;
    Ref<SceneObject> wall;
    TemplateRef shelf;

    void Init(const HappyMealCurrentStage& stage);
    Routine AddCurrentShelf();
    Routine TurnPage();  // scrolls the old shelves away upwards, and the first shelf of the new page in
    Routine EnsureScrollPosition();

    // Returns the slot with this index, from the left, on the shelf that the player fills.
    Ref<HappyMealCellRenderer> FindNextSlot(size_t index) const { return _shelves.back()->cells.at(index); }
    Ref<HappyMealCellRenderer> FindSlotOf(HappyMealJar jar, const HappyMealChoices& choices) const;
    Routine AnimateCompleteSequence(HappyMealChoices choices);
    Routine AnimateSuccessSequence(Ref<SceneObject> popHolder, Ref<SceneObject> targetPos);

private:
    void OnStarted() override;
    void AddShelf(const HappyMealChoices& choices, size_t numOfCells);
    void PositionShelf(size_t index, float top);
    void MoveWall();
    Routine ScrollTo(float offset);

    std::vector<Ref<HappyMealShelfContainer>> _shelves;
    float _wallShift = 0;  // how far earlier pages have moved the wall
};
