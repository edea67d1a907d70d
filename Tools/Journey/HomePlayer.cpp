#include "HomePlayer.h"

#include "Model/Competitions/TeamCompetition.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Guilds/GuildInfo.h"
#include "Utility/Log.h"

#include <stdexcept>

// Where players take part with it; otherwise 0.
static int64_t TeamOf(const Competition& event) {
    return dynamic_cast<const TeamCompetition*>(&event) && TeamCompetition::HasTeam() ? User::Own->GetProperGuild()->id : 0;
}

bool HomePlayer::IsKnown(const Competition& event, const Run& run) { return event.Record() && event.Record()->ScoreId() == run.id; }

void HomePlayer::VisitAll() {
    _device.Settle();
    AskForEnds();
    constexpr int Rounds = 2;  // after a prize the next event may come with the server's answer
    for (int round = 0; round < Rounds; ++round) {
        for (auto& visit : Visit::All())
            while (NoteEnds(), visit.value(*this))
                ++_steps[visit.name];
        _device.Settle();
    }
    RememberJoined();
}

bool HomePlayer::Pays(int64_t amount, RewardType currency) {
    if (currency == RewardType::Stars)
        return WalletModel::Instance().Stars() >= amount;
    return currency != RewardType::Coins || amount == 0 || CanSpare(amount);
}

void HomePlayer::RememberJoined() {
    for (auto& entry : ILiveEvent::All())
        if (auto* event = dynamic_cast<Competition*>(&entry.value.instance()); event && event->IsJoined() && !event->IsFinished())
            _joined[event] = {event->Record()->ScoreId(), event->EndTimestamp(), TeamOf(*event)};
}

// Before the prize is taken: then the next one may take its place at once.
void HomePlayer::NoteEnds() {
    std::erase_if(_joined, [](auto& joined) { return IsKnown(*joined.first, joined.second) && joined.first->IsFinished(); });
}

// Whoever took part hears how it has ended, however late. Who has left the team has left what was won with it.
void HomePlayer::AskForEnds() {
    NoteEnds();
    std::erase_if(_joined, [](auto& joined) { return joined.second.team != TeamOf(*joined.first); });
    bool hasStruck = _device.BadLuck && _device.BadLuck->HasStruck();
    for (auto& [event, run] : _joined)
        if (!IsKnown(*event, run) && !hasStruck && _device.Now() > run.end)
            throw std::runtime_error(Compose("nobody says how event ", run.id, " has ended"));
}
