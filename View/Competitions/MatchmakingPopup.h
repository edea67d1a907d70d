#pragma once

#include "Model/Competitions/MatchedCompetition.h"
#include "View/Popup/Popup.h"

// Shown while the server searches for opponents. Closes by itself when opponents were found, or when the search has taken too long.
class MatchmakingPopup : public Popup {
protected:
    void OnStart() override;

    virtual MatchedCompetition& Event() const = 0;
    virtual Routine ShowSearch() = 0;                   // the animation during the search
    virtual Routine ShowOpponents() { co_return; }  // shows the opponents before the popup closes

private:
    bool HasFoundOpponents() const;
    Routine Search();
};
