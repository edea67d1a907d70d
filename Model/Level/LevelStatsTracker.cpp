#include "Model/Level/LevelStatsTracker.h"

#include "GameMechanics/Mechanics/CardsMastery/CardsMasteryLevelController.h"
#include "GameMechanics/Mechanics/Juicer/JuiceIngredientCardEffect.h"
#include "GameMechanics/Mechanics/LuggageTrack/LuggageTrack.h"
#include "GameMechanics/Mechanics/MailBox/MailBoxIngredientCardEffect.h"
#include "GameMechanics/Mechanics/PowerUps/BalloonPowerUpDeckCard.h"
#include "GameMechanics/Mechanics/PowerUps/MagnetPowerUpCard.h"
#include "GameMechanics/Mechanics/SliderBox/SliderBox.h"
#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Mechanics/Streak/StreakAction.h"
#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/StepAction.h"
#include "GameMechanics/UserActions/StockAction.h"
#include "Model/User/UserModel.h"
#include "Model/VideoAds/MultiPlacementRewardedAd.h"
#include "Model/Wallet/CurrencyAnalyticsUtil.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Settings/Economy/EconomySettings.h"
#include "Utility/ClassName.h"
#include "Utility/Guard.h"
#include "Utility/Hash.h"
#include "Utility/Log.h"
#include "Utility/MathUtil.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"

#include <algorithm>
#include <cstdio>

// The programs that evaluate these analytics events expect a fixed form for each parameter: "true", "True" or a JSON value for booleans,
// mostly texts for numbers.
namespace {
const char* LowerCaseBool(bool value) { return value ? "true" : "false"; }
const char* CapitalizedBool(bool value) { return value ? "True" : "False"; }

// Returns a random id, in the usual form of a GUID. All events of one run of a level contain the same id.
std::string NewGuid() {
    std::array<uint8_t, 16> bytes;
    FreeRandom random;
    for (auto& byte : bytes)
        byte = static_cast<uint8_t>(random.Next() >> 56);

    auto text = ToHex(bytes);
    for (size_t position : {8, 13, 18, 23})
        text.insert(position, "-");
    return text;
}

std::string FormatTime(DateTime time) {
    char text[40];
    std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02d", time.Year(), time.Month(), time.Day(), time.Hour(), time.Minute(),
                  time.Second());
    return text;
}

int32_t MomsGiftLevelOf(const LevelConfig& config) { return config.MomsGiftLevelStarter ? config.MomsGiftLevelStarter->CurrentValue : 0; }

bool HasPowerUp(const LevelConfig& config, RewardType type) {
    auto& powerUps = config.LevelWallet.PowerUps;
    return std::any_of(powerUps.begin(), powerUps.end(), [&](auto& powerUp) { return powerUp.RewardType == type; });
}

// Replaces the parameter if the event already contains it.
void SetParameter(AnalyticsParams& params, std::string_view name, Json value) {
    auto existing = std::find_if(params.begin(), params.end(), [&](auto& param) { return param.first == name; });
    if (existing != params.end())
        existing->second = std::move(value);
    else
        params.push_back({std::string(name), std::move(value)});
}

// Returns the parameters that don't change during the level. Keep the form of each value, such as "true" or "True", because the programs
// that evaluate the events expect it.
AnalyticsParams DescribeStart(const SolitaireEngine& level) {
    auto& config = level.LevelConfig();
    auto& progression = config.LevelProgressionStats;
    auto& events = config.LevelLiveEvents;
    return {
        {"level", Compose(config.LevelJourneySettings.InternalLevel)},
        {"difficulty", NameOf(config.LevelJourneySettings.UserDifficulty)},
        {"seed", Compose(level.StartSeed)},
        {"userJourneyLevel", Compose(progression.UserJourneyLevel)},
        {"momsGiftLevel", Compose(MomsGiftLevelOf(config))},
        {"startDeckSize", Compose(level.Rule<LevelStatsController>().Stats.StartDeckSize)},
        {"currentWinningStreak", Compose(progression.CurrentWinningStreak)},
        {"solitaireLeagueRound", Compose(events.SolitaireLeagueRound)},
        {"numOfRiggedCards", Compose(progression.NumberOfRiggedCards)},
        {"hasSuperCopter", LowerCaseBool(events.EnabledSuperCopter)},
        {"startExtraDeckCards", Compose(std::max(0, config.LevelJourneySettings.ExtraStartCards))},
        {"momsGiftControlOn", CapitalizedBool(config.LevelJourneySettings.MomGiftControl)},
        {"bonusCards", Compose(progression.BonusStartCards)},
        {"videoAdBonusCards", Compose(progression.VideoAdBonusCard)},
        {"easyModeCards", Compose(progression.EasyModeCards)},
        {"bonusCardsModifier", Compose(progression.BonusCardsModifier)},
        {"winningStreakPenalty", Compose(progression.WinningStreakPenalty)},
        {"forceMatchLastCards", Compose(progression.RiggedForceMatchLastCards)},
        {"overrideMomsGift", CapitalizedBool(progression.OverrideMomsGiftControl)},
        {"inWalkingPath", CapitalizedBool(events.WalkingPathLevelInput.TotalStages > 0)},
        {"startMagnet", LowerCaseBool(HasPowerUp(config, RewardType::MagnetPowerUp))},
        {"startBalloon", LowerCaseBool(HasPowerUp(config, RewardType::BalloonPowerUp))},
        {"startZeppelin", LowerCaseBool(HasPowerUp(config, RewardType::ZeppelinPowerUp))},
    };
}

// Returns the name of a move in analytics. Some undo classes serve several moves. For them, the name depends on the undone move.
std::string_view ActionNameOf(BaseUserAction& move) {
    auto* undone = move.AsUndoAction() ? move.AsUndoAction()->Owner : nullptr;
    if (!undone)
        return ClassNameOf(move);

    static const std::pair<const std::type_info&, std::string_view> Names[] = {
        {typeid(PlainStepAction<LuggageTrack>), "LuggageTrackUndoAction"},
        {typeid(PlainStepAction<SliderBox>), "SliderBoxUndoAction"},
        {typeid(JuiceIngredientEffectAction), "JuiceIngredientUndoCardAction"},
        {typeid(MailIngredientEffectAction), "MailIngredientEffectUndoAction"},
        {typeid(BalloonPowerUpAction), "BalloonPowerUpUndo"},
        {typeid(MagnetCardAction), "MagnetPowerUpUndoAction"},
    };
    for (auto& [type, name] : Names)
        if (type == typeid(*undone))
            return name;

    auto* streak = dynamic_cast<StreakAction*>(undone);
    bool isNextCardStreak = streak && dynamic_cast<NextCardStreakController*>(&streak->Streak);
    return isNextCardStreak ? "NextCardStreakUndoAction" : ClassNameOf(move);
}

// Returns the played card. For a power-up, returns the power-up itself, because the card that the power-up takes from the table has its
// own event.
const Card& PlayedCardOf(const BaseCardAction& play) {
    auto* powerUp = dynamic_cast<const PowerUpDeckCardAction*>(&play);
    return powerUp ? powerUp->DeckCard : play.BaseCard;
}

// Analytics logs the player's moves. Returns the id of the card that this move has played, drawn or bought. Returns nothing if the move
// isn't logged.
std::optional<int64_t> FindTrackedCard(BaseUserAction& move) {
    constexpr int64_t IdForUndo = -1389;  // the programs that evaluate the events know an undo by this number
    if (move.AsUndoAction())
        return IdForUndo;

    if (auto* play = move.AsCardAction())
        return play->Success() ? std::optional<int64_t>(PlayedCardOf(*play).Id) : std::nullopt;

    const Card* card = nullptr;
    if (auto* draw = move.AsStockAction())
        card = draw->IsInitialCard ? nullptr : draw->WasteCardResult.BaseCard;
    else if (auto* purchase = dynamic_cast<BuyWildcardAction*>(&move))
        card = purchase->BoughtCard;
    return card ? std::optional<int64_t>(card->Id) : std::nullopt;
}
}  // namespace

// Logs an event with the current state of the level. `addParameters` adds the event's own parameters.
bool LevelStatsTracker::Send(std::string_view event, const SolitaireEngine& level, FunctionRef<void(AnalyticsParams&)> addParameters) {
    return Guard(Compose("the statistics of a level, ", event), [&] {
        auto& stats = level.Rule<LevelStatsController>().Stats;
        auto& config = level.LevelConfig();
        auto params = DescribeStart(level);

        for (auto& [name, value] : {
                 std::pair{"getNextCard", stats.NextCards},
                 {"onlyDeckNextCard", stats.NextDeckCards},
                 {"maxStockStreak", stats.MaxStockStreak},
                 {"totalActions", stats.TotalActions},
                 {"extraStreakCards", stats.ExtraStreakCards},
                 {"extraEffectCards", stats.ExtraEffectCards},
                 {"streakCompleted", stats.StreaksCompleted},
                 {"additionalCardsNeeded", stats.NextCards - stats.StartDeckSize},
                 {"currentDeckCards", level.StockController.CardCount()},
                 {"RemainingCards", static_cast<int32_t>(level.TableController.GetTableCards().size())},
                 {"extraCardsSpent", stats.ExtraCardsSpent},
                 {"extraCardAdSpent", stats.ExtraCardAdSpent},
                 {"wildcardsSpent", stats.WildcardSpent},
                 {"undoSpent", stats.UndoSpent},
                 {"trashCanSpent", stats.TrashCanSpent},
                 {"transformJokerSpent", stats.HappyJokerSpent},
                 {"broomSpent", stats.BroomSpent},
                 {"magnetSpent", stats.MagnetSpent},
                 {"balloonSpent", stats.BalloonSpent},
                 {"zeppelinSpent", stats.ZeppelinSpent},
             })
            params.push_back({name, Compose(value)});

        int64_t duration = GameTime::UtcNowTimestamp() - _started;
        params.push_back({"duration", MathUtil::ToRound(static_cast<float>(duration) / 1000)});
        params.push_back({"isEndGame", config.LevelProgressionStats.IsEndGame});
        params.push_back({"isSolitaireLeague", config.LevelLiveEvents.IsSolitaireLeague});

        addParameters(params);
        AnalyticsTracker::LogEvent(event, std::move(params));
    });
}

// Forgets the last level, and logs the start of the new one.
void LevelStatsTracker::OnLevelStarted(const SolitaireEngine& level) {
    *this = {};
    _started = GameTime::UtcNowTimestamp();
    _myGuid = NewGuid();

    Guard("the statistics of a level that begins", [&] {
        auto& config = level.LevelConfig();
        auto params = DescribeStart(level);
        params.push_back({"currentLoseStreak", Compose(config.LevelProgressionStats.CurrentLoseStreak)});
        params.push_back({"isEndGame", LowerCaseBool(config.LevelProgressionStats.IsEndGame)});
        params.push_back({"isSolitaireLeague", LowerCaseBool(config.LevelLiveEvents.IsSolitaireLeague)});
        AnalyticsTracker::LogEvent("StartLevel", std::move(params));
    });
}

// Logs the result of the level. Called before the player gets the rewards of the level, so the logged wallet doesn't contain them.
void LevelStatsTracker::OnLevelFinished(const SolitaireEngine& level, const LevelEndResultState& result) {
    _finished = true;
    Send("LevelFinished", level, [&](AnalyticsParams& params) {
        params.push_back({"baseCoins", Compose(result.Coins)});
        params.push_back({"quit_reason", NameOf(result.QuitReason)});
        params.push_back({"status", NameOf(result.LevelCurrentState)});

        // Count this level, too. A streak that it ends isn't reset, so the event shows how long that streak was.
        int32_t winningStreak = level.LevelConfig().LevelProgressionStats.CurrentWinningStreak;
        int32_t loseStreak = level.LevelConfig().LevelProgressionStats.CurrentLoseStreak;
        bool isLost = result.LevelCurrentState == LevelCurrentState::Lost;
        if (isLost)
            ++loseStreak;
        else
            ++winningStreak;
        SetParameter(params, "currentWinningStreak", Compose(winningStreak));
        SetParameter(params, "currentLoseStreak", Compose(loseStreak));

        CurrencyAnalyticsUtil::AppendHeaderStats(params);
        int64_t value = WalletModel::Instance().GetCurrentInventoryValue();
        params.push_back({"inventoryValueInCoins", Compose(value)});
        params.push_back({"inventoryValueInDollars", EconomySettings::Instance().ConvertCoinsToDollars(value)});
        params.push_back({"cardMasteryPoints", level.Rule<CardsMasteryLevelController>().TotalClaimedPoints});
        params.push_back({"daysFromRegistration", UserModel::Instance().DaysFromRegistration()});
    });
}

// Logs that the player has used something during the level, such as an undo, and how it was paid.
void LevelStatsTracker::LogCurrency(const SolitaireEngine& level, RewardType type, int32_t amount, LevelPayment payment) {
    Guard("the statistics of what is used in a level", [&] {
        auto& config = level.LevelConfig();
        AnalyticsTracker::LogEvent("LevelCurrencyTransaction",
                                   {{"reward_type", NameOf(type)},
                                    {"amount", Compose(amount)},
                                    {"paid", payment == LevelPayment::Coins},
                                    {"transactionSource", NameOf(RewardSource::InLevel)},
                                    {"level", Compose(config.LevelJourneySettings.InternalLevel)},
                                    {"userJourneyLevel", Compose(config.LevelProgressionStats.UserJourneyLevel)},
                                    {"difficulty", NameOf(config.LevelJourneySettings.UserDifficulty)},
                                    {"startDeck", Compose(level.Rule<LevelStatsController>().Stats.StartDeckSize)},
                                    {"seed", Compose(level.StartSeed)},
                                    {"isUnlimited", payment == LevelPayment::Unlimited},
                                    {"momsGiftLevel", Compose(MomsGiftLevelOf(config))}});
    });
}

void LevelStatsTracker::TrackMissingCards(const SolitaireEngine& level, int32_t count) {
    Send("MissedCardsInLevel", level, [&](AnalyticsParams& params) { params.push_back({"numMissedCards", Compose(count)}); });
}

// Logs each move, and each tap on a card that doesn't fit. The server's settings switch each of the two on or off.
void LevelStatsTracker::OnMoveFinished(const SolitaireEngine& level, BaseUserAction& move) {
    auto& settings = level.LevelConfig().LevelAnalytics;
    auto cardId = FindTrackedCard(move);
    if (settings.TrackUserActions && cardId)
        Send("LevelAction", level, [&](AnalyticsParams& params) {
            params.push_back({"actionName", ActionNameOf(move)});
            params.push_back({"cardId", *cardId});
            params.push_back({"isUndo", move.AsUndoAction() != nullptr});
            params.push_back({"guid", _myGuid});
        });

    auto* play = move.AsCardAction();
    bool isWrongPlay = play && !play->Success() && !play->IsChildAction();
    if (settings.TrackWrongPlay && isWrongPlay)
        Send("LevelWrongPlay", level, [&](AnalyticsParams& params) {
            params.push_back({"actionName", ActionNameOf(move)});
            params.push_back({"targetCardType", NameOf(PlayedCardOf(*play).CardType())});
            if (auto* top = level.WastePileController.GetTopItem())
                params.push_back({"pileCardType", NameOf(top->CardType())});
        });
}

void LevelStatsTracker::ReportBadLevel(const SolitaireEngine& level) {
    Send("BadLevelReport", level, [&](AnalyticsParams& params) {
        auto lastUpdate = TimeUtil::UnixTimeStampToDateTime(level.LevelConfig().LastUpdatedTimestamp);
        params.push_back({"lastModifiedDate", FormatTime(lastUpdate)});
    });
}

// ---- Leaving the app

// Logs the state of the level when the player leaves the app. Returns false if that has failed.
bool LevelStatsTracker::TrackLevelSnapshot(const SolitaireEngine& level, int openPopups, bool rageQuit) {
    if (_finished)  // the result of the level is already logged
        return true;

    return Send("LevelSnapshot", level, [&](AnalyticsParams& params) {
        params.push_back({"numPopups", Compose(openPopups)});
        params.push_back({"hasActiveAd", LowerCaseBool(MultiPlacementRewardedAd::HasAnyActive)});
        params.push_back({"rageQuit", LowerCaseBool(rageQuit)});
    });
}

void LevelStatsTracker::OnPause(const SolitaireEngine& level, int openPopups) {
    bool isSent = TrackLevelSnapshot(level, openPopups, /*rageQuit=*/false);
    if (isSent)
        _sentSnapshot = true;
}

void LevelStatsTracker::OnQuit(const SolitaireEngine& level, int openPopups) {
    if (_sentSnapshot)
        return;

    _sentSnapshot = true;
    TrackLevelSnapshot(level, openPopups, /*rageQuit=*/true);
}
