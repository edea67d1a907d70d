#pragma once

#include "Features/Areas/AreasData.h"
#include "Model/BaseModel.h"
#include "Utility/Event.h"

struct FinishedTaskOutput {
    std::vector<Reward> Rewards;  // for the finished room, if this was its last piece
};

// Lets the player furnish rooms piece by piece, for the stars of won levels. In code, a room is an area and a piece is a task. The stars
// in the wallet and the spent ones are always as many as the won levels, so the wallet may fall below 0 when prices change.
class AreasModel : public BaseModel<AreasModel> {
public:
    Event<> ModelUpdated;
    Event<> ArenaUnlocked;  // a new room begins
    int NumOfClaimedTaskThisSession = 0;

    static const AreaSettings& Settings() { return AreaSettings::Instance(); }
    ::CurrentAreaData& CurrentAreaData() const { return Data<AreasData>().CurrentAreaData; }
    bool IsFullyCompleted() const;  // all rooms are finished
    bool HasNextArea() const;       // the next room can be started now

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void SaveState() override;

    // Builds a piece. Ignores one that can't be built now. Call `ShowNewTasks` in the same frame, so that both are in the same save:
    // otherwise the gifts for a finished room could get lost.
    void ClaimTask(const OneAreaTaskSettings& task, int choiceId);
    void AutoCompleteFully();  // builds all missing pieces at once
    FinishedTaskOutput ShowNewTasks();

    std::vector<Reward> GetCurrentAreaRewards() const;
    void StartNextArea(::CurrentAreaData& current);  // doesn't save
    void StartOver();
    void FurnishAfter(int wonLevels);  // furnishes the rooms again from the beginning, with the stars of so many levels
    // Changes the variant of a built piece, in this room or a finished one. Returns null if there is no such piece.
    const OneAreaCompletedTask* UpdateTaskChoice(int64_t areaId, int taskId, int choiceId, std::string_view source);

    int GetNumberOfClaimableTasks() const;
    bool HasTasksForClaim() const { return GetNumberOfClaimableTasks() > 0; }
    // The pieces that can be built now and whose prices are shown. None right after the player has spent the very first star.
    std::vector<const OneAreaTaskSettings*> GetTasksWithPrices() const;
    bool CanFullyComplete() const;
    bool CanFurnish() const { return HasNextArea() || HasTasksForClaim(); }  // whether there is anything to do in the rooms
    std::vector<const OneAreaTaskSettings*> GetAllUncompletedTaskSettings(bool sortInCompletionOrder) const;
    static int64_t GetTasksSumStars(const std::vector<const OneAreaTaskSettings*>& tasks);
    int64_t GetUncompletedTasksSumStars() const { return GetTasksSumStars(GetAllUncompletedTaskSettings(false)); }
    // The pieces that can be built because this one has been built.
    static std::vector<const OneAreaTaskSettings*> GetNewTasks(const ::CurrentAreaData& current, int lastClaimedTaskId);
    AreaCompletionPreset* GetPresetForArea(int64_t areaId) const;
    // The built pieces of this room or a finished one, with their variants. Null for a later room.
    std::vector<OneAreaCompletedTask>* GetCompletedTasks(int64_t areaId) const;

private:
    bool AutoCompletePreviousRooms();
    std::vector<Reward> ClaimRewards();

    std::vector<Reward> _extraRewards;  // from the server, for each finished room
    bool _hasJustFinished = false;      // the room was just finished, but its gifts haven't been given yet
};
