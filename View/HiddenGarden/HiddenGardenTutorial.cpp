// The tutorial of the Hidden Garden, shown when the event appears for the first time.

#include "Features/HiddenGarden/HiddenGardenModel.h"
#include "Utility/Random/Random.h"
#include "View/HiddenGarden/HiddenGardenBed.h"
#include "View/HiddenGarden/HiddenGardenPopup.h"
#include "View/Home/HomeOrder.h"
#include "View/Tutorials/GameTutorial.h"

static HiddenGardenModel& Model() { return HiddenGardenModel::Instance(); }

// Returns a closed tile with a card below it, so that the player doesn't waste the first glove, the currency of the game.
static std::optional<CellId> FindTileWithCard() {
    FreeRandom random;
    std::vector<CellId> tiles;
    auto& table = *Model().State()->CurrentTable;
    for (auto& card : table.Cards) {
        if (card.Revealed)
            continue;
        for (auto id : card.GetCells()) {
            auto* cell = table.FindCell(id);
            if (cell && !cell->Open)
                tiles.push_back(id);
        }
    }

    if (tiles.empty())
        return std::nullopt;
    return random.Pick(tiles);
}

// Points at a tile until the player opens it. Returns whether the tutorial is complete. It isn't if the player closes the popup before.
static Answer<bool> LetPlayerOpenTile(Ref<Popup> popup) {
    auto garden = popup->Object().Find<HiddenGardenPopup>();
    if (!garden)
        co_return false;

    co_await GameTutorial::Pause(0.5f);
    if (!garden)
        co_return false;

    auto id = FindTileWithCard();
    auto tile = id ? garden->GetRenderer(*id) : Ref<HiddenGardenCellRenderer>();
    if (!tile)
        co_return true;  // there is no card left to find, so nothing has to be explained

    auto isOpen = [tile] { return !tile || tile->IsOpen(); };
    co_return co_await GameTutorial::Hint(popup, {.Target = tile->Object(), .BlocksOtherTouches = true}, isOpen);
}

static Routine ShowHiddenGarden(Ref<HomeScreenController> home, LevelOutcome) {
    auto canStart = [] { return Model().IsActive() && !Model().IsFullyCompleted(); };
    auto prepare = [] { Model().RigForTutorial(); };
    co_await GameTutorial::Show(home, {.Step = TutorialStep::HiddenGardenIntroduction,
                                       .Icon = "HiddenGarden",
                                       .CanStart = canStart,
                                       .Prepare = prepare,
                                       .Explain = LetPlayerOpenTile});
}
HOME_STEP(Tutorials, ShowHiddenGarden)
