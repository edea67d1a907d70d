#pragma once

#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Features/HiddenGarden/HiddenGardenTable.h"
#include "View/MiniGames/MiniGamePopup.h"

class HiddenGardenBed;
class HiddenGardenCellRenderer;
class HiddenGardenPotRenderer;

// A card that the player has to find, with the number of tiles above it.
class HiddenGardenGoalRenderer : public Component {
public:
    Ref<SceneObject> cardHolder, cellSizeHolder;
    Ref<Label> lblCellSize;

    void Initialize(const HiddenGardenCard& card);
};

// Earth and leaves that jump up where a tile was opened. Destroys itself afterwards.
class HiddenGardenFlyoutController : public Component {
public:
    std::vector<Ref<AtlasImage>> flyouts;

private:
    void OnStarted() override;
};

// The game Hidden Garden: the current bed, the cards to find in it, and a pot with the gifts for each bed.
class HiddenGardenPopup : public MiniGamePopup {
public:
    Ref<SceneObject> tableHolder, potsHolder, selectedPot, spade;
    Ref<CustomGridLayoutGroup> goalHolder;
    Ref<SceneObject> lblCompletedAllTheStages;
    TemplateRef bedMould, goalRendererMould, potRendererMould, flyoutMould;

    static Ref<HiddenGardenPopup> Show();
    Ref<HiddenGardenCellRenderer> GetRenderer(CellId id) const;

private:
    void OnStart() override;
    MiniGameModel& Game() const override;
    bool IsCompleted() const override;
    void ShowCurrency() override;

    void InitializeTable();
    void InitializeGoals(bool animate);
    void SelectPot(size_t stage, bool animate);
    void OnCellOpen(HiddenGardenCellRenderer& cell);
    void ShowFlyout(Vector3 position, float scale);
    Routine FlyCard(HiddenGardenCard card, bool isLast);
    Routine CollectGoals(size_t stage);
    Routine ChangeTable();

    Ref<HiddenGardenBed> _bed;
    std::vector<Ref<HiddenGardenGoalRenderer>> _goals;
    std::vector<Ref<HiddenGardenPotRenderer>> _pots;
    RunningRoutine _flight;
};
