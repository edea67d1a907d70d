#pragma once

#include "Features/Areas/AreasData.h"
#include "Model/BaseModel.h"
#include "Utility/Event.h"

struct FinishedTaskOutput {
    std::vector<Reward> Rewards;  // the gifts for a finished room; empty if pieces are still missing
};

// Lets the player furnish rooms piece by piece, for the stars of won levels. In code, a room is an area and a piece is a task. The stars
// in the wallet plus the spent stars always equal the number of won levels. So the wallet may fall below 0 when prices change.
class AreasModel : public BaseModel<AreasModel> {
public:
    Event<> ModelUpdated;
    Event<> ArenaUnlocked;  // a new room begins
    int NumOfClaimedTaskThisSession = 0;

    static const AreaSettings& Settings() { return AreaSettings::Instance(); }
    ::CurrentAreaData& CurrentAreaData() const { return Data<AreasData>().CurrentAreaData; }
    bool IsFullyCompleted() const;  // all rooms are finished
    bool CanStartNextArea() const;  // the next room can be started now

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void SaveState() override;

    // Builds a piece, or does nothing if the piece can't be built now. Call `ShowNewTasks` in the same frame, so that the last piece
    // of a room and the gifts for the room are in the same save. Otherwise the gifts could get lost.
    void ClaimTask(const OneAreaTaskSettings& task, int choiceId);
    void AutoCompleteFully();  // builds all missing pieces at once
    FinishedTaskOutput ShowNewTasks();

    std::vector<Reward> GetCurrentAreaRewards() const;
    void StartNextArea(::CurrentAreaData& current);  // doesn't save
    void StartOver();
    void FurnishForWonLevels(int wonLevels);  // empties all rooms, and furnishes them again with one star for each won level
    // Changes the variant of a built piece in the current room or a finished one. Returns null if there is no such piece.
    const OneAreaCompletedTask* UpdateTaskChoice(int64_t areaId, int taskId, int choiceId, std::string_view source);

    int GetNumberOfClaimableTasks() const;
    bool HasTasksForClaim() const { return GetNumberOfClaimableTasks() > 0; }
    // Returns the pieces that can be built now, to show their prices. Returns none right after the player has spent the first star.
    std::vector<const OneAreaTaskSettings*> GetTasksWithPrices() const;
    bool CanFullyComplete() const;
    bool CanFurnish() const { return CanStartNextArea() || HasTasksForClaim(); }  // whether there is anything to do in the rooms
    std::vector<const OneAreaTaskSettings*> GetAllUncompletedTaskSettings(bool sortInCompletionOrder) const;
    static int64_t GetTasksSumStars(const std::vector<const OneAreaTaskSettings*>& tasks);
    int64_t GetUncompletedTasksSumStars() const { return GetTasksSumStars(GetAllUncompletedTaskSettings(false)); }
    // Returns the pieces that can be built now because `lastClaimedTaskId` was built.
    static std::vector<const OneAreaTaskSettings*> GetNewTasks(const ::CurrentAreaData& current, int lastClaimedTaskId);
    AreaCompletionPreset* GetPresetForArea(int64_t areaId) const;
    // Returns the built pieces of the current room or a finished one, with their variants. Returns null for a later room.
    std::vector<OneAreaCompletedTask>* GetCompletedTasks(int64_t areaId) const;

private:
    bool AutoCompletePreviousRooms();
    std::vector<Reward> ClaimRewards();

    std::vector<Reward> _extraRewards;  // gifts that the server adds for each finished room
    bool _hasJustFinished = false;      // the room was just finished, but its gifts haven't been given yet
};
