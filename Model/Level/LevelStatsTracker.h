#pragma once

#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/FunctionRef.h"

class BaseUserAction;
class SolitaireEngine;
enum class LevelPayment : int32_t;
enum class RewardType : int32_t;
struct LevelEndResultState;

// Tells analytics how the level in play began, went on and ended: what its rules have counted, and what the models know. An
// event that fails is reported and stops nothing.
class LevelStatsTracker {
public:
    void OnLevelStarted(const SolitaireEngine& level);
    void OnLevelFinished(const SolitaireEngine& level, const LevelEndResultState& result);

    void LogCurrency(const SolitaireEngine& level, RewardType type, int32_t amount, LevelPayment payment);
    void TrackMissingCards(const SolitaireEngine& level, int32_t count);
    // Which moves were made, and which taps were none, as far as the server wants to know.
    void OnMoveFinished(const SolitaireEngine& level, BaseUserAction& move);
    void ReportBadLevel(const SolitaireEngine& level);

    // Who leaves the app may never come back: how the level stands then is told once.
    void OnPause(const SolitaireEngine& level, int openPopups);
    void OnResume() { _sentSnapshot = false; }
    void OnQuit(const SolitaireEngine& level, int openPopups);

private:
    bool Send(std::string_view event, const SolitaireEngine& level, FunctionRef<void(AnalyticsParams&)> add);
    bool TrackLevelSnapshot(const SolitaireEngine& level, int openPopups, bool rageQuit);

    int64_t _started = 0;
    std::string _myGuid;
    bool _finished = false, _sentSnapshot = false;
};
