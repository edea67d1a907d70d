#pragma once

#include "Model/BaseModel.h"
#include "Model/LiveEvents/SavedEvent.h"

// Returns the number of won levels that unlocks an event. Overload this for settings that have no `unlockLevel`.
template <class Settings>
int32_t UnlockLevelOf(const Settings& settings) {
    return settings.unlockLevel;
}

// A base class for the models of events that are neither competitions (Competition) nor games with a currency (MiniGameModel). It knows
// whether the event is active. `SavedState` is the event's record in the player's document, as SavedEvent describes it:
//
//     class PiggyBankModel final : public BaseModel<PiggyBankModel, EventModel<PiggyBankState>> { … };
//
// If an event has a condition of its own, its model overrides HasEvent, IsUnlocked or IsActive, and also calls the function of this class.
template <class SavedState>
class EventModel : public Model, public SavedEvent {
public:
    std::optional<SavedState>& State() const { return Data<std::optional<SavedState>>(); }

    virtual bool HasEvent() const { return HasData() && State() && State()->settings && IdOf(*State()) > 0; }
    int32_t UnlockLevel() const { return UnlockLevelOf(*State()->settings); }
    virtual bool IsUnlocked() const { return HasEvent() && LastLevelWon() >= UnlockLevel(); }
    bool IsFinished() const { return !HasData() || !State() || GameTime::UtcNowTimestamp() >= EndOf(*State()); }  // the time is over
    virtual bool IsActive() const { return IsUnlocked() && !IsFinished(); }

    bool ShouldSync(LiveEventSyncReason reason) const override { return NeedsSync(State(), reason, IsUnlocked(), IsActive()); }

protected:
    ~EventModel() = default;
};
