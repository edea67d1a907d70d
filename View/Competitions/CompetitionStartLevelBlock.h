#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Model/Competitions/MatchedCompetition.h"

// Rises from below the start popup: who takes part in a competition, or how to join it.
class CompetitionStartLevelBlock : public Component {
public:
    Ref<Label> timeLabel;
    Ref<Spool> usersLists;
    Ref<SceneObject> mainJoinHolder, loadingCircle;
    Ref<AtlasImage> eventBg;

    // At most one. What the player has joined goes before what could be joined.
    static void ShowIn(const Ref<SceneObject>& holder);

protected:
    virtual MatchedCompetition& Event() const = 0;
    virtual std::vector<std::any> Rows() const;  // players, unless somebody says otherwise; they point into the record
    virtual void AnimateInvitation() = 0;

private:
    void Initialize();
    void UpdateTime();
    Routine StartFlyIn();
    void OnStartClicked();
    Routine Join();

    std::shared_ptr<const CompetitionRecord> _record;  // that is shown
    RunningRoutine _joining;
};
