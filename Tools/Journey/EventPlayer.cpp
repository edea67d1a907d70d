#include "EventPlayer.h"

#include "Model/Competitions/TeamCompetition.h"
#include "Records/Guilds/GuildInfo.h"
#include "Utility/Log.h"

#include <stdexcept>

// Where players take part with it; otherwise 0.
static int64_t TeamOf(const Competition& event) {
    return dynamic_cast<const TeamCompetition*>(&event) && TeamCompetition::HasTeam() ? User::Own->GetProperGuild()->id : 0;
}

void EventPlayer::VisitAll() {
    _device.Settle();
    HearEnds();
    constexpr int Rounds = 2;  // after a prize the next event may come with the server's answer
    for (int round = 0; round < Rounds; ++round) {
        for (auto& visit : EventVisit::All())
            while (visit.value(*this)) {
            }
        _device.Settle();
    }
    RememberJoined();
}

void EventPlayer::RememberJoined() {
    for (auto& entry : ILiveEvent::All())
        if (auto* event = dynamic_cast<Competition*>(&entry.value.instance()); event && event->IsJoined() && !event->IsFinished())
            _joined[event] = {event->Record()->ScoreId(), event->EndTimestamp(), TeamOf(*event)};
}

// Whoever took part hears how it has ended, however late. Who has left the team has left what was won with it.
void EventPlayer::HearEnds() {
    bool hasStruck = _device.BadLuck && _device.BadLuck->HasStruck();
    std::erase_if(_joined, [&](auto& joined) {
        auto& [event, run] = joined;
        bool isHeard = event->Record() && event->Record()->ScoreId() == run.id;
        bool hasLeft = run.team != TeamOf(*event);
        if (!isHeard && !hasLeft && !hasStruck && _device.Now() > run.end)
            throw std::runtime_error(Compose("nobody says how event ", run.id, " has ended"));
        return (isHeard && event->IsFinished()) || hasLeft;
    });
}
