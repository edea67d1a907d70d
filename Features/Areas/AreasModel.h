#pragma once

#include "Features/Areas/AreasData.h"
#include "Model/BaseModel.h"
#include "Utility/Event.h"

struct FinishedTaskOutput {
    std::vector<Reward> Rewards;  // for the room, when this was its last piece
};

// Rooms are furnished piece by piece, for the stars that won levels bring. Stars may fall below 0 when prices change: what the
// player holds and has spent is always as much as levels were won.
class AreasModel : public BaseModel<AreasModel> {
public:
    Event<> ModelUpdated;
    Event<> ArenaUnlocked;  // a new room begins
    int NumOfClaimedTaskThisSession = 0;

    static const AreaSettings& Settings() { return AreaSettings::Instance(); }
    ::CurrentAreaData& CurrentAreaData() const { return Data<AreasData>().CurrentAreaData; }
    bool IsFullyCompleted() const;  // the last room, too
    bool HasNextArea() const;       // which can be unlocked now

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void SaveState() override;

    // Builds a piece that can be built now; all else is ignored. `ShowNewTasks` belongs into the same frame, and so into the
    // same save: nobody asks for lost gifts later.
    void ClaimTask(const OneAreaTaskSettings& task, int choiceId);
    void AutoCompleteFully();  // all that is missing, at once
    FinishedTaskOutput ShowNewTasks();

    std::vector<Reward> GetCurrentAreaRewards() const;
    void StartNextArea(::CurrentAreaData& current);  // doesn't save
    void StartOver();
    void FurnishAfter(int wonLevels);  // everything anew, in turn and as far as the stars of so many go
    // Another variant of what stands, in this room or a finished one.
    const OneAreaCompletedTask* UpdateTaskChoice(int64_t areaId, int taskId, int choiceId, std::string_view source);

    int GetNumberOfClaimableTasks() const;
    bool HasTasksForClaim() const { return GetNumberOfClaimableTasks() > 0; }
    // What can be built now, as long as its prices are shown: not to somebody who has just spent the very first star.
    std::vector<const OneAreaTaskSettings*> GetTasksWithPrices() const;
    bool CanFullyComplete() const;
    bool CanFurnish() const { return HasNextArea() || HasTasksForClaim(); }  // anything at all
    std::vector<const OneAreaTaskSettings*> GetAllUncompletedTaskSettings(bool sortInCompletionOrder) const;
    static int64_t GetTasksSumStars(const std::vector<const OneAreaTaskSettings*>& tasks);
    int64_t GetUncompletedTasksSumStars() const { return GetTasksSumStars(GetAllUncompletedTaskSettings(false)); }
    // What this piece has opened.
    static std::vector<const OneAreaTaskSettings*> GetNewTasks(const ::CurrentAreaData& current, int lastClaimedTaskId);
    AreaCompletionPreset* GetPresetForArea(int64_t areaId) const;
    // What stands in this room or a finished one, with its variants; none for a later one.
    std::vector<OneAreaCompletedTask>* GetCompletedTasks(int64_t areaId) const;

private:
    bool AutoCompletePreviousRooms();
    std::vector<Reward> ClaimRewards();

    std::vector<Reward> _extraRewards;  // the server's, for every room
    bool _hasJustFinished = false;      // and the gifts haven't been given yet
};
