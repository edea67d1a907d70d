#include "Features/Family/FamilyData.h"

#include "Model/UserData.h"
#include "Utility/Log.h"
#include "Utility/Random/Random.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"
#include "Utility/Words.h"

#include <algorithm>

template <class T>
static const T& PickRandom(const std::vector<T>& list) {
    FreeRandom random;
    return random.Pick(list);
}

bool QuestData::InReroll() const { return GameTime::UtcNowTimestamp() < RerollTimestamp; }

// Begins the break before the member's next quest. During the break, ExpirationTimestamp is its start and RerollTimestamp its end.
void QuestData::StartReroll() {
    auto* settings = FamilySettings::Instance().GetQuestSettings(QuestType);
    auto hours = settings ? settings->RerollDuration : QuestSettings().RerollDuration;
    ExpirationTimestamp = GameTime::UtcNowTimestamp();
    RerollTimestamp = ExpirationTimestamp + TimeUtil::ToMillisFromMin(60 * hours);
}

std::string QuestData::LocalizedTitle() const {
    auto title = Words::Translate(Compose("FamilyQuests/quest_", static_cast<int>(QuestType)));
    return StringExtensions::SwapPlaceholders(title, {Compose(Target)});
}

// ---- Family members

bool FamilyCharacterData::HasReachedUnlockLevel() const { return UserData::Current->UserJourneyLevel() >= Settings()->UnlockLevel; }

// Gives the member a new quest if the last one or the break after it is over. Also repairs a quest without a treat for the player.
bool FamilyCharacterData::CheckQuests() {
    if (!IsUnlocked)
        return false;

    bool isChanged = UpdateQuest();
    if (!QuestData->Reward.IsValid()) {
        QuestData->Reward = PickRandom(Settings()->PossibleQuestRewards);
        isChanged = true;
    }
    return isChanged;
}

// A member has a quest for the player until ExpirationTimestamp. Then comes a break until RerollTimestamp, and then the next quest. Begins
// whatever is due now, and returns whether anything has changed.
bool FamilyCharacterData::UpdateQuest() {
    // A quest that the settings no longer contain is replaced, unless the player hasn't collected the treat for it yet.
    bool isKnown = QuestData && FamilySettings::Instance().GetQuestSettings(QuestData->QuestType);
    bool hasTreat = QuestData && QuestData->IsCompleted() && QuestData->RerollTimestamp == 0;
    if (!isKnown && !hasTreat) {
        StartNewQuest();
        return true;
    }

    auto& quest = *QuestData;
    int64_t now = GameTime::UtcNowTimestamp();
    if (quest.InReroll()) {
        // During a break, ExpirationTimestamp is its start. If that is in the future, the clock was ahead, and the break would last too
        // long. So begin it again now.
        bool hasStartInFuture = now < quest.ExpirationTimestamp;
        if (hasStartInFuture)
            quest.StartReroll();
        return hasStartInFuture;
    }
    if (now <= quest.ExpirationTimestamp)
        return false;

    // Before the break, RerollTimestamp is 0.
    bool hasHadBreak = quest.RerollTimestamp >= quest.ExpirationTimestamp;
    if (hasHadBreak) {  // and it is over, because InReroll() was false
        StartNewQuest();
        return true;
    }

    // The quest's time is up.
    if (!quest.IsCompleted()) {
        quest.StartReroll();
        return true;
    }
    // Don't expire a completed quest by the device's clock, which may be wrong. Wait for the server's time.
    if (!GameTime::IsServerTimeInitialized())
        return false;
    StartNewQuest();  // the player hasn't collected the treat in time
    return true;
}

// Draws the next quest for this member, and the treat that the player gets for it.
void FamilyCharacterData::StartNewQuest() {
    auto possibleTypes = Settings()->PossibleQuests;
    if (possibleTypes.size() > 1 && QuestData) {  // the next quest is of another type than the last one
        auto lastType = std::find(possibleTypes.begin(), possibleTypes.end(), QuestData->QuestType);
        if (lastType != possibleTypes.end())
            possibleTypes.erase(lastType);
    }

    auto type = PickRandom(possibleTypes);
    auto& parameters = PickRandom(FamilySettings::Instance().GetQuestSettings(type)->Parameters);
    QuestData = {.QuestType = type,
                 .Target = parameters.Amount,
                 .ExpirationTimestamp = GameTime::UtcNowTimestamp() + TimeUtil::ToMillisFromMin(60 * parameters.DurationInHr),
                 .Reward = PickRandom(Settings()->PossibleQuestRewards)};
}

// ---- Sticky notes

bool FamilyData::HasMilestone() const {
    return QuestMilestone && QuestMilestone->Initialized && QuestMilestone->Target > 0 &&
           FamilySettings::Instance().GetQuestMilestoneRewards(QuestMilestone->RewardId);
}

// For some quests, the player gets sticky notes, and a milestone gives a chest for a number of them. Draws the next milestone. It depends
// on how many family members can have quests.
void FamilyData::StartNewMilestone() {
    auto availableCharacters = std::count_if(Characters.begin(), Characters.end(), [](auto& character) {
        return character.Settings() && (character.IsUnlocked || character.HasReachedUnlockLevel());
    });

    auto& allMilestones = FamilySettings::Instance().QuestMilestones;
    auto milestones = std::find_if(allMilestones.begin(), allMilestones.end(),
                                   [&](auto& entry) { return entry.UnlockCharacters == availableCharacters; });
    if (milestones == allMilestones.end())
        return;

    QuestMilestone = {.Initialized = true,
                      .Target = PickRandom(milestones->PossibleTargets),
                      .RewardId = PickRandom(milestones->PossibleRewardsList).Id,
                      .StartTimestamp = GameTime::UtcNowTimestamp()};
}
