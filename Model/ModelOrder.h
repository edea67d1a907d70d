#pragma once

#include "Model/BaseModel.h"

// All models, in the order in which each of their functions is called (see Model). A later model may rely on what an earlier one has
// done.
enum class ModelOrder {
    UserModel,  // first: a login replaces `UserModel::Me`, to which GuildsModel adds the team and BattlePassModel the Season Pass
    DynamicSettingsModel,  // before WalletModel: its settings say what a new player's wallet contains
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
    SolitaireLeagueModel,  // after WalletModel: when a level starts, overwrites the reserved life that WalletModel has just stored
    LiveEventSyncer,  // after ProgressionModel: the request tells the server which level the player has reached
    KittyEventModel,
    LuckyMailModel,  // after CollectionModel: at a login, gives the gifts of an unfinished game, which may contain album pieces
    RemoteNotificationModel,
    CookieRushModel,
    TeamBattleModel,
    RateMyAppModel,
    DailyBonusModel,
    LuckyGuessEventModel,
    FeedbackModel,
    DynamicDifficultyModel,  // after UserModel: reads the last login. After ProgressionModel: reads the new number of wins in a row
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
