#pragma once

#include "Model/BaseModel.h"

// All models, in the order in which each of their functions is called (see Model). A later model may rely on what an earlier one has
// done.
enum class ModelOrder {
    UserModel,  // first: a login replaces `Me`, to which GuildsModel adds the team and BattlePassModel the bought pass
    DynamicSettingsModel,  // before WalletModel: a new player's wallet is filled from these settings
    LevelModel,
    WalletModel,  // before ProgressionModel: analytics counts the coins of a won level for that level, not for the next one
    ProgressionModel,  // before all events: the level that has just been won may unlock them
    AreasModel,
    CardsMasteryModel,
    BonusRewardsModel,
    LeaderboardsModel,  // after ProgressionModel: reports the number of won levels to the server
    SolitaireCupModel,
    CollectionModel,
    GuildsModel,
    PendingJoinGuildModel,
    GuildRecommendedModel,
    BattlePassModel,
    MomsGiftModel,
    VideoAdsModel,
    CardTreasuryOfferModel,
    TutorialModel,
    SolitaireLeagueModel,  // after WalletModel: when a level starts, replaces the life that the wallet has just reserved for it
    LiveEventSyncer,  // after ProgressionModel: the server answers for the level that the player has reached
    KittyEventModel,
    LuckyMailModel,  // after CollectionModel: at a login, pays the gifts of an unfinished run, which may hold pieces for the album
    RemoteNotificationModel,
    CookieRushModel,
    TeamBattleModel,
    RateMyAppModel,
    DailyBonusModel,
    LuckyGuessEventModel,
    FeedbackModel,
    DynamicDifficultyModel,  // after UserModel: reads the last login. After ProgressionModel: reads the new winning streak
    CarRaceModel,
    ShopModel,
    FamilyModel,
    BlackJackModel,
    HiddenGardenModel,
    SuperCopterModel,
    MarketModel,
    BalloonHuntModel,
    DailyCoinsModel,
    HappyMealModel,
    ThreeWayOfferModel,
    OnePlusOneOfferModel,
    WalkingPathModel,
    SpecialOffersModel,
    RewardRoadModel,
    PiggyBankModel,
    ZoveduzAdivevModel,
};

// Registers a model, at the end of its .cpp: MODEL(MomsGiftModel)
#define MODEL(Class) static const bool isModel##Class = Model::Register(ModelOrder::Class, []() -> Model& { return Class::Instance(); });
