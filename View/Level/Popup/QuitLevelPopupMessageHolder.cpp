#include "View/Level/Popup/QuitLevelPopupMessageHolder.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/CardsMastery/CardsMasteryModel.h"
#include "Features/ZoveduzAdivev/ZoveduzAdivevModel.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Mechanics/CardsMastery/CardsMasteryLevelController.h"
#include "Model/Wallet/WalletModel.h"
#include "Settings/Economy/EconomySettings.h"
#include "Utility/Log.h"
#include "View/Level/LevelViewController.h"

#include <bit>

COMPONENT(QuitLevelPopupMessageHolder, Component)
COMPONENT(QuitLevelLifeHolder, QuitLevelPopupMessageHolder, image, descriptionLocalized)
COMPONENT(QuitLevelBuyExtraMovesHolder, QuitLevelPopupMessageHolder, messageHolder, extraCardsAmountHolder, extraCardsAmountText,
          descriptionLocalized, extraCardsAmountController)
COMPONENT(QuitLevelMomsGiftMessageHolder, QuitLevelPopupMessageHolder, momImage, messageHolder, cardMastery, superCopter, walkingPath,
          giftLevel, cardMasteryImage, messageLocalized, cardMasteryPointsLabel, walkingPathProgress, zoveduzAdivev, zoveduzAdivevProgress,
          cardMasteryOffer)

bool QuitLevelLifeHolder::ShouldShow(LevelViewController&, QuitReason reason) const { return reason == QuitReason::ForceQuit; }

// Warns that giving up costs a life, or says that it costs none while lives are unlimited.
void QuitLevelLifeHolder::Show(LevelViewController&) {
    bool isFree = WalletModel::Instance().LivesUnlimited();  // now, not when the level began: they may have become limited again
    image->SetSprite(isFree ? "Heart_unlimited" : "heart_broken");
    descriptionLocalized->SetTerm(isFree ? "quit_level_unlimited_lives_description" : "quit_level_lose_life_description");
    float size = image->Object().LocalScale().x;
    image->Object().SetLocalScale(0);
    Tween::Scale(image->Object(), size, 0.4f);
}

bool QuitLevelBuyExtraMovesHolder::ShouldShow(LevelViewController&, QuitReason reason) const {
    return reason == QuitReason::RegularEndGame;
}

// The stock is empty. Before the player gives up, offers a pack of extra cards: one that the player owns, or one for coins.
void QuitLevelBuyExtraMovesHolder::Show(LevelViewController& level) {
    int64_t ownedPacks = WalletModel::Instance().Wallet().ExtraMoves.Amount;
    bool costsCoins = ownedPacks <= 0;
    extraCardsAmountText->SetText(std::to_string(ownedPacks));
    extraCardsAmountHolder->SetActive(!costsCoins);

    auto& stock = level.SolitaireEngine().StockController;
    int cardsInPack = stock.CountExtraMovesCards(costsCoins);
    bool hasWildcard = stock.ShouldAddWildCardOnExtraMoves(costsCoins);
    descriptionLocalized->SetTerm(hasWildcard ? "quit_level_buy_cards_and_wildcard" : "quit_level_buy_cards");
    descriptionLocalized->SetParameter("cards", std::to_string(cardsInPack));

    // The picture begins with the usual number of cards. If this pack has more, Reveal() adds the difference.
    int usualCardsInPack = EconomySettings::Instance().ExtraMovesCardCount;
    extraCardsAmountController->SetAmount(usualCardsInPack, hasWildcard);
    StartRoutine(Reveal(cardsInPack, hasWildcard));
}

Routine QuitLevelBuyExtraMovesHolder::Reveal(int amount, bool hasWildcard) {
    messageHolder->SetLocalScale(0);
    co_await Tween::Scale(messageHolder, 1, 0.4f).Ease(Ease::OutSine);
    co_await Seconds(0.1);
    extraCardsAmountController->ShowWithNewAmount(amount, hasWildcard);
}

namespace {
// The progress that giving up can cost, as bits.
enum Loss {
    SuperCopter = 1,  // the Golden Zeppelin, which helps in each level after some wins in a row
    WalkingPath = 2,  // the event Across the Pond
    Dreams = 4,       // the event Redeze's Dreams (ZoveduzAdivev), which counts wins in a row
    MomsGift = 8,     // a bonus for wins in a row
    Mastery = 16,     // the points of this level for the event Favorite Color (CardsMastery)
};

// Finds the progress that the player would lose by giving up, for the message that warns of it. Leaves out Mom's Gift and the points for
// Favorite Color if the message already names two other losses.
int FindLosses(LevelViewController& level, bool canSaveMasteryPoints) {
    auto& config = level.LevelConfig();
    auto& dreams = ZoveduzAdivevModel::Instance();  // the event Redeze's Dreams
    int losses = 0;
    if (config.LevelLiveEvents.EnabledSuperCopter)
        losses |= SuperCopter;
    if (config.LevelLiveEvents.WalkingPathLevelInput.TotalStages > 0)
        losses |= WalkingPath;
    if (dreams.IsParticipating() && dreams.State()->CanLoseStreakInEvent())
        losses |= Dreams;
    if (canSaveMasteryPoints)  // with a video, which the popup offers, so always name these points
        losses |= Mastery;

    int remainingPlaces = 2 - std::popcount(static_cast<unsigned>(losses));  // may be negative
    if (config.HasMomGift() && remainingPlaces > 0) {
        losses |= MomsGift;
        --remainingPlaces;
    }
    bool hasPoints = level.SolitaireEngine().Rule<CardsMasteryLevelController>().TotalClaimedPoints > 0;
    if (hasPoints && CardsMasteryModel::Instance().IsActive() && remainingPlaces > 0)
        losses |= Mastery;
    return losses;
}

// Returns the key of the first text that names only actual losses. Not every pair of losses has its own text, so the order matters:
// Mastery, which a video can save, must always be named.
const char* GetMessageTerm(int losses) {
    constexpr std::pair<int, const char*> terms[] = {
        {SuperCopter | Mastery, "MomsGift/super_copter_lose_with_card_mastery"},
        {WalkingPath | Mastery, "MomsGift/walking_path_lose_with_card_mastery"},
        {MomsGift | Mastery, "MomsGift/mom_gift_card_mastery_will_lose"},
        {Mastery | Dreams, "MomsGift/redezes_dreams_will_lose_with_card_mastery"},
        {SuperCopter | WalkingPath, "MomsGift/super_copter_lose_with_walking_path"},
        {SuperCopter | MomsGift, "MomsGift/super_copter_lose_with_moms_gift"},
        {SuperCopter | Dreams, "MomsGift/super_copter_lose_with_redezes_dreams"},
        {WalkingPath | MomsGift, "MomsGift/walking_path_lose_with_moms_gift"},
        {MomsGift | Dreams, "MomsGift/redezes_dreams_lose_with_moms_gift"},
        {Dreams, "MomsGift/redezes_dreams_only"},
        {SuperCopter, "MomsGift/super_copter_only"},
        {WalkingPath, "MomsGift/walking_path_only"},
        {MomsGift, "MomsGift/mom_gift_will_lose"},
        {Mastery, "MomsGift/card_mastery_will_lose"},
    };

    for (auto& [namedLosses, term] : terms) {
        bool isTrue = (losses & namedLosses) == namedLosses;
        if (isTrue)
            return term;
    }
    return "";
}

// Lets an object grow a little larger than it is, and then shrink to its size. Both durations are in seconds.
void PopIn(SceneObject& object, float rise, float settle) {
    float size = object.LocalScale().x;
    object.SetLocalScale(0);
    auto growing = Tween::Sequence();
    growing.Append(Tween::Scale(object, size * 1.15f, rise).Ease(Ease::OutSine));
    growing.Append(Tween::Scale(object, size, settle).Ease(Ease::InSine));
}
}  // namespace

bool QuitLevelMomsGiftMessageHolder::ShouldShow(LevelViewController& level, QuitReason) const {
    return FindLosses(level, /*canSaveMasteryPoints=*/static_cast<bool>(cardMasteryOffer)) != 0;
}

// Says which progress the player would lose by giving up, with a text and a picture for each loss.
void QuitLevelMomsGiftMessageHolder::Show(LevelViewController& level) {
    bool canSaveMasteryPoints = static_cast<bool>(cardMasteryOffer);  // the popup has removed this button if there are no points to save
    int losses = FindLosses(level, canSaveMasteryPoints);
    if (canSaveMasteryPoints)
        cardMasteryOffer->SetActive(true);
    messageLocalized->SetTerm(GetMessageTerm(losses));
    superCopter->SetActive(losses & SuperCopter);
    walkingPath->SetActive(losses & WalkingPath);
    auto& dreamsPicture = zoveduzAdivev;  // the code's name for the event Redeze's Dreams
    dreamsPicture->SetActive(losses & Dreams);
    giftLevel->Object().SetActive(losses & MomsGift);
    cardMastery->SetActive(losses & Mastery);

    if (losses & Dreams) {
        auto& dream = *ZoveduzAdivevModel::Instance().State();
        zoveduzAdivevProgress->SetText(Compose(dream.currentStreak, "/", dream.CurrentStageStreakGoal()));
    }

    auto& config = level.LevelConfig();
    auto& path = config.LevelLiveEvents.WalkingPathLevelInput;
    walkingPathProgress->SetText(Compose(path.Stage + 1, "/", path.TotalStages));
    if (losses & MomsGift) {
        int value = config.MomsGiftLevelStarter->CurrentValue;
        auto kind = config.LevelLiveEvents.EnabledSuperCopter ? "_super" : "_base";
        if (value <= 1)  // the gift looks the same in both cases
            kind = "";
        giftLevel->SetSprite(Compose("mom_gift_level_", value, kind));
    }

    auto& mastery = level.SolitaireEngine().Rule<CardsMasteryLevelController>();
    cardMasteryPointsLabel->SetText(std::to_string(mastery.TotalClaimedPoints));
    cardMasteryImage->SetSprite(GetCardMasteryTargetCard(mastery.CardFilter.TargetColor));

    PopIn(*momImage, 0.2f, 0.1f);
    PopIn(*messageHolder, 0.2f, 0.1f);
}
