#pragma once

#include "Engine/Text/Label.h"
#include "Features/WalkingPath/WalkingPathState.h"
#include "View/Popup/Popup.h"

class LevelViewController;
class WalkingPathPoint;

// Shows the event Across the Pond: the player and others cross a pond, one stop for each won level. After a level, shows who jumps to the
// next stop and who falls into the water. After the last stop, opens the popup with the prize.
class WalkingPathPopup : public Popup {
public:
    Ref<WalkingPathPoint> startingPoint;
    std::vector<Ref<WalkingPathPoint>> points;  // the stops after startingPoint
    Ref<Label> lblDescription, lblTimer, lblStage, lblPlayers;
    Ref<SceneObject> timerHolder, statsHolder, tapToContinue;

    // Returns an empty Ref if there is no run.
    static Ref<WalkingPathPopup> Show();
    // When this popup closes, StartLevelPopup opens: for the level `givenUp`, or for the next level if that is empty.
    static Ref<WalkingPathPopup> ShowBeforeLevel(Ref<LevelViewController> givenUp);

private:
    void OnStart() override;
    void OnClose() override;
    void ShowGroup();
    void ShowLastRound();
    Routine PlayLastRound(int losers);
    Routine AnimatePlayersChange(int from);
    void ShowTapToContinue();
    void ShowStage(int stage);
    void ShowPlayerCount(int count);
    void OnSecondPassed();
    Ref<WalkingPathPoint> GetPointByIndex(int index) const;
    void OnTap();
    void OnBtnInfoClicked();

    WalkingPathState _run;  // a copy, because the next run may begin at any time
    Ref<LevelViewController> _givenUpLevel;
    bool _leadsToLevel = false, _canCloseOnTap = false;
};
