#pragma once

#include "Engine/Templates/Template.h"
#include "View/Family/FamilyCharacterRenderer.h"
#include "View/Popup/Popup.h"

// Shown until the family is unlocked: a photo of the family, with the required level, or with the button that unlocks the family.
class FamilyUnlockScreen : public Component {
public:
    Ref<Label> lockMessageHolder;
    Ref<ButtonAl> btnUnlock;
    Ref<AtlasImage> framePhoto;

    Routine UnlockFlow();

private:
    void OnCreated() override;
    void OnBtnUnlockClicked();
};

// Shows the members of the family, and the chest that the player gets for a number of sticky notes, the rewards for quests.
class FamilyCharactersScreen : public Component {
public:
    Ref<SceneObject> contentHolder, stickyNoteCurrency, chestImage;
    TemplateRef characterRenderer;
    Ref<Slider> questProgressSlider;
    Ref<Label> progressLabel;

    void PrepareForUnlockFlow();
    Routine UnlockFlow();

private:
    void OnCreated() override;
    void OnStarted() override { StartRoutine(OpenChests()); }
    void UpdateProgressBar();
    void OnStartClaim(FamilyCharacterRenderer& card);
    Routine Claim(Ref<FamilyCharacterRenderer> card);
    Routine OpenChests();
    void OnChestClicked();
    void OnStickyNoteClicked();

    std::vector<Ref<FamilyCharacterRenderer>> _cards;
    RunningRoutine _animating;  // collecting a treat or opening a chest: only one at a time
};

// Shows FamilyUnlockScreen, and FamilyCharactersScreen once the family is unlocked.
class FamilyPopup : public Popup {
public:
    Ref<SceneObject> contentHolder, header;
    TemplateRef unlockScreen, charactersScreen;

    static Ref<FamilyPopup> Show() { return FromTemplate<FamilyPopup>("UI/Popup/HomeScreen/FamilyPopup"); }

private:
    void OnStart() override;
    Routine ShowUnlockedFamily();
};
