#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/Template.h"
#include "Features/HappyMeal/HappyMealState.h"
#include "Utility/Event.h"

class HappyMealCellRenderer;

// A jar of the deck, which is drawn as a tray. While the jar stands on the shelf, there is a gap in the deck.
class HappyMealDeckJarRenderer : public Component {
public:
    Ref<AtlasImage> imgJar;
    HappyMealDeckJar Jar;

    void Init(const HappyMealDeckJar& deckJar);
    void SlideIn(float delay);
    Ref<SceneObject> MakeCopy(Ref<SceneObject> holder) const;  // the copy flies to the shelf or back
    Routine ReturnFrom(Ref<HappyMealCellRenderer> cell, float delay);

private:
    void OnClick();
};

// The deck, drawn as a tray. Contains the jars that aren't in the right place yet.
class HappyMealDeckContainer : public Component {
public:
    Ref<SceneObject> jarHolder;
    TemplateRef jarRenderer;
    Event<HappyMealDeckJarRenderer&> OnClickEvent{"jar clicked"};

    void Init(const std::vector<HappyMealDeckJar>& deck, bool animate);
    Ref<HappyMealDeckJarRenderer> FindJar(HappyMealJar jar) const;

private:
    std::vector<Ref<HappyMealDeckJarRenderer>> _jarRenderers;
};
