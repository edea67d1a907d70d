#pragma once

#include "Model/Competitions/MatchedCompetition.h"
#include "View/Competitions/CompetitionInvitation.h"

// An invitation whose button searches for opponents.
class MatchedInvitation : public CompetitionInvitation {
protected:
    template <class T>
    static Ref<T> Open(std::string_view path, MatchedCompetition& event, From from) {
        return CompetitionInvitation::Open<T>(path, event, from);
    }

    void OnStart() override;
    void Play() override;

private:
    MatchedCompetition& Event() const { return static_cast<MatchedCompetition&>(CompetitionInvitation::Event()); }
};
