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
static const T& PickOne(const std::vector<T>& list) {
    FreeRandom random;
    return random.Pick(list);
}

bool QuestData::InReroll() const { return GameTime::UtcNowTimestamp() < RerollTimestamp; }

void QuestData::StartReroll() {
    auto* settings = FamilySettings::Instance().GetQuestSettings(QuestType);
    ExpirationTimestamp = GameTime::UtcNowTimestamp();
    RerollTimestamp = ExpirationTimestamp + TimeUtil::ToMillisFromMin(60 * (settings ? settings->RerollDuration : 0));
}

std::string QuestData::LocalizedTitle() const {
    return StringExtensions::SwapPlaceholders(Words::Translate(Compose("FamilyQuests/quest_", static_cast<int>(QuestType))),
                                              {Compose(Target)});
}

// ---- Family members

bool FamilyCharacterData::HasReachedUnlockLevel() const { return UserData::Current->UserJourneyLevel() >= Settings()->UnlockLevel; }

bool FamilyCharacterData::CheckQuests() {
    if (!IsUnlocked)
        return false;
    bool isChanged = TakeNextQuest();
    if (QuestData->Reward.IsValid())
        return isChanged;
    QuestData->Reward = PickOne(Settings()->PossibleQuestRewards);
    return true;
}

bool FamilyCharacterData::TakeNextQuest() {
    if (!QuestData || !FamilySettings::Instance().GetQuestSettings(QuestData->QuestType)) {
        StartNewQuest();
        return true;
    }
    auto& quest = *QuestData;
    int64_t now = GameTime::UtcNowTimestamp();
    if (quest.InReroll()) {
        bool beganAhead = now < quest.ExpirationTimestamp;  // the break began while the clock was ahead, and would last too long
        if (beganAhead)
            quest.StartReroll();
        return beganAhead;
    }
    if (now <= quest.ExpirationTimestamp)
        return false;
    bool isOpen = quest.RerollTimestamp < quest.ExpirationTimestamp;
    // Don't expire a completed quest by the device's clock, which may be wrong. Wait for the server's time.
    if (isOpen && quest.IsCompleted() && !GameTime::IsServerTimeInitialized())
        return false;
    if (isOpen && !quest.IsCompleted())
        quest.StartReroll();
    else
        StartNewQuest();
    return true;
}

void FamilyCharacterData::StartNewQuest() {
    auto candidates = Settings()->PossibleQuests;
    if (candidates.size() > 1 && QuestData)
        if (auto last = std::find(candidates.begin(), candidates.end(), QuestData->QuestType); last != candidates.end())
            candidates.erase(last);
    auto type = PickOne(candidates);
    auto& size = PickOne(FamilySettings::Instance().GetQuestSettings(type)->Parameters);
    QuestData = {.QuestType = type,
                 .Target = size.Amount,
                 .ExpirationTimestamp = GameTime::UtcNowTimestamp() + TimeUtil::ToMillisFromMin(60 * size.DurationInHr),
                 .Reward = PickOne(Settings()->PossibleQuestRewards)};
}

// ---- Sticky notes

bool FamilyData::HasMilestone() const {
    return QuestMilestone && QuestMilestone->Initialized && QuestMilestone->Target > 0 &&
           FamilySettings::Instance().GetQuestMilestoneRewards(QuestMilestone->RewardId);
}

void FamilyData::StartNewMilestone() {
    auto count = std::count_if(Characters.begin(), Characters.end(), [](auto& character) {
        return character.Settings() && (character.IsUnlocked || character.HasReachedUnlockLevel());
    });
    for (auto& milestones : FamilySettings::Instance().QuestMilestones)
        if (milestones.UnlockCharacters == count) {
            QuestMilestone = {.Initialized = true,
                              .Target = PickOne(milestones.PossibleTargets),
                              .RewardId = PickOne(milestones.PossibleRewardsList).Id,
                              .StartTimestamp = GameTime::UtcNowTimestamp()};
            return;
        }
}
