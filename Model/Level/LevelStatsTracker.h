#pragma once

#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/FunctionRef.h"

class BaseUserAction;
class SolitaireEngine;
enum class LevelPayment : int32_t;
enum class RewardType : int32_t;
struct LevelEndResultState;

// Sends analytics events about the current level: its start, its moves and its end. The events contain what the rules of the level have
// counted and what the models know. If an event can't be sent, the error is reported and the game continues.
class LevelStatsTracker {
public:
    void OnLevelStarted(const SolitaireEngine& level);
    void OnLevelFinished(const SolitaireEngine& level, const LevelEndResultState& result);

    void LogCurrency(const SolitaireEngine& level, RewardType type, int32_t amount, LevelPayment payment);
    void TrackMissingCards(const SolitaireEngine& level, int32_t count);
    // Logs moves, and taps on cards that don't fit. The server's settings switch each of the two on or off.
    void OnMoveFinished(const SolitaireEngine& level, BaseUserAction& move);
    void ReportBadLevel(const SolitaireEngine& level);

    // Log the state of the level when the player leaves the app, because the player may never come back. OnQuit doesn't
    // repeat what OnPause has logged.
    void OnPause(const SolitaireEngine& level, int openPopups);
    void OnResume() { _sentSnapshot = false; }
    void OnQuit(const SolitaireEngine& level, int openPopups);

private:
    bool Send(std::string_view event, const SolitaireEngine& level, FunctionRef<void(AnalyticsParams&)> addParameters);
    bool TrackLevelSnapshot(const SolitaireEngine& level, int openPopups, bool rageQuit);

    int64_t _started = 0;
    std::string _myGuid;
    bool _finished = false, _sentSnapshot = false;
};
