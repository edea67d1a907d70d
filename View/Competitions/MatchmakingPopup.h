#pragma once

#include "Model/Competitions/MatchedCompetition.h"
#include "View/Popup/Popup.h"

// Shown while others are looked for. Closes by itself when there are some, or when it has taken too long.
class MatchmakingPopup : public Popup {
protected:
    void OnStart() override;

    virtual MatchedCompetition& Event() const = 0;
    virtual Routine ShowSearch() = 0;                   // what moves all the while
    virtual Routine ShowOthers() { co_return; }  // before it closes

private:
    bool HasFoundOthers() const;
    Routine Search();
};
