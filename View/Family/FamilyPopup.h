#pragma once

#include "Engine/Templates/Template.h"
#include "View/Family/FamilyCharacterRenderer.h"
#include "View/Popup/Popup.h"

// Before the family comes in: their photo, and the level that it takes or the button that opens the door.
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

// Everybody, and the chest that sticky notes open.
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
    RunningRoutine _animating;  // treat or chest: one at a time
};

// The family at the door, or in the house.
class FamilyPopup : public Popup {
public:
    Ref<SceneObject> contentHolder, header;
    TemplateRef unlockScreen, charactersScreen;

    static Ref<FamilyPopup> Show() { return FromTemplate<FamilyPopup>("UI/Popup/HomeScreen/FamilyPopup"); }

private:
    void OnStart() override;
    Routine LetIn();
};
