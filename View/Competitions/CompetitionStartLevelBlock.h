#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Model/Competitions/MatchedCompetition.h"

// A panel that rises from below the start popup. Shows the players of a competition, or how to join it.
class CompetitionStartLevelBlock : public Component {
public:
    Ref<Label> timeLabel;
    Ref<Spool> usersLists;
    Ref<SceneObject> mainJoinHolder, loadingCircle;
    Ref<AtlasImage> eventBg;

    // Shows at most one panel. A competition that the player has joined comes before one that the player could join.
    static void ShowIn(const Ref<SceneObject>& holder);

protected:
    virtual MatchedCompetition& Event() const = 0;
    virtual std::vector<std::any> Rows() const;  // pointers into the record; by default one for each player
    virtual void AnimateInvitation() = 0;

private:
    void Initialize();
    void UpdateTime();
    Routine StartFlyIn();
    void OnStartClicked();
    Routine Join();

    std::shared_ptr<const CompetitionRecord> _record;  // the record that the panel shows
    RunningRoutine _joining;
};
