#include "GameMechanics/SolitaireEngine.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"

SolitaireEngine::SolitaireEngine(LevelSurroundings& surroundings, FreeRandom free)
    : Surroundings(surroundings),
      Free(free),
      StockController(*this) {}

SolitaireEngine::~SolitaireEngine() = default;

// Each controller has its place in this list: seeds rest on the order of the draws.
void SolitaireEngine::Initialize(::LevelConfig& levelConfig) {
    _levelConfig = &levelConfig;
    auto& board = levelConfig.LevelSettings.Board;
    levelConfig.Initialize(Surroundings);
    StartSeed = levelConfig.GetMySeed(Surroundings, Free);
    RandomnessProvider = CardRandomnessProvider(StartSeed, board.RandomnessAlgorithm == RandomnessAlgorithm::Fast);

    UndoLogicController.Initialize(levelConfig.LevelWallet.UnlimitedUndo);
    StockController.Initialize(levelConfig);
    WildcardLogicController.FreeAmount = levelConfig.LevelWallet.WildcardFree;
    WildcardLogicController.IsEnabled = levelConfig.LevelWallet.WildcardEnabled;

    auto remaining = LevelCardSetup::Init(*this, levelConfig.LevelSettings);
    TableController.OnTableInitialized();
    StockController.AddRemainingCards(std::move(remaining));
    int newCards = std::max(0, levelConfig.GetStartDeckSize() - static_cast<int>(board.RiggedDeck.size()));
    StockController.GenerateCardsToStock(newCards, CardsSource::Initial, false, false);
    StockController.InitializeRiggedDeck(board);
}

void SolitaireEngine::GiveBack(const Mark& mark) {
    TableController.ForgetSince(mark.elements);
    TableElementIdGenerator = mark.ids;
    RandomnessProvider = mark.random;
    StockController.RestoreRemainingCards(mark.remainingCards);
    _arena.GiveBack(mark.memory);
}

Card& SolitaireEngine::CreateCard(const CardSettingsInfo& settings) {
    auto& own = Make<CardSettingsInfo>(settings);
    own.Id = TableElementIdGenerator.GenerateNewId();
    auto* card = CardFactory::CreateCardByType(own, *this);
    if (!card)
        throw std::runtime_error(Compose("there is no card of type ", settings.CardType));
    return *card;
}

Card& SolitaireEngine::CreateCard(CardType type) { return CreateCard(CardSettingsInfo::CreateDefaultSettings(type)); }

// ---- what moves do

WasteCardResult SolitaireEngine::MoveCardFromStockToWaste(bool isFirstRig) {
    auto& card = StockController.RemoveLastStockCard();
    WastePileController.AddCardToWaste(card);
    WasteCardResult result{&card, WastePileController.IsInitialState()};
    if (auto* ranked = card.AsRanked(); ranked && !ranked->RankInfo) {
        auto type = card.SettingsInfo.DeckRiggedType;
        auto rank = type == DeckRiggedType::ForceNoMatch ? StockController.FindNoMatchForced()
                    : type == DeckRiggedType::ForceMatch ? StockController.FindTableMatchForced(isFirstRig)
                                                         : StockController.PopRankInfo();
        if (!rank && type != DeckRiggedType::None)
            rank = StockController.PopRankInfo();
        if (!rank)
            ReportError("Houston we have a problem.");
        ranked->SetRank(rank);
        result.IsRankDealt = !!rank;
    }
    return result;
}

bool SolitaireEngine::CanMoveCardFromTableToWaste(Card& card) const {
    auto* top = WastePileController.GetTopItem();
    return top && card.CanPlayOnOtherCard(*top, true);
}

List<int32_t> SolitaireEngine::MoveCardFromTableToWaste(Card& card) {
    WastePileController.AddCardToWaste(card);
    return RemoveElementFromTable(card);
}

List<int32_t> SolitaireEngine::MoveCardFromTableToStock(Card& card, bool randomize) {
    StockController.AddCardToStock(card, randomize);
    return RemoveElementFromTable(card);
}

List<int32_t> SolitaireEngine::RemoveElementFromTable(TableElement& element) {
    element.SetInTable(false);
    List<int32_t> covered;
    for (auto* other : TableController.AllTableElements())
        if (auto& blockedBy = other->GetSettings().BlockedBy; !blockedBy.empty() && blockedBy.Remove(element.Id))
            covered.push_back(other->Id);
    return covered;
}

void SolitaireEngine::ReturnElementToTable(TableElement& element, const List<int32_t>& covered) {
    element.SetInTable(true);
    for (int32_t id : covered)
        TableController.GetElement(id).GetSettings().BlockedBy.push_back(element.Id);
}

// ---- questions

namespace {
template <class Visit>
bool AnyPlayable(const TableController& table, Card& onto, Visit visit) {
    for (auto* element : table.AllTableElements())
        if (element->IsInPlay() && element->IsOpen())
            if (auto* card = element->AsCard(); card && card->CanPlayOnOtherCard(onto, true) && visit(*card))
                return true;
    return false;
}
}  // namespace

List<int32_t> SolitaireEngine::GetMissedCards() const {
    List<int32_t> missed;
    if (auto* top = WastePileController.GetTopItem())
        AnyPlayable(TableController, *top, [&](Card& card) {
            missed.push_back(card.Id);
            return false;
        });
    return missed;
}

bool SolitaireEngine::IsThereAnyPlayableCardOnTable(Card& onto) const {
    return AnyPlayable(TableController, onto, [](Card&) { return true; });
}

LevelEndResultState SolitaireEngine::GetEndResult() const {
    LevelEndResultState result;
    bool isAnythingLeft = false;
    for (auto* element : TableController.AllTableElements()) {
        if (!element->IsInPlay())
            continue;
        isAnythingLeft = true;
        if (!element->Reacts())
            continue;
        result.LevelCurrentState = element->CheckWinningCondition();
        if (result.LevelCurrentState != LevelCurrentState::Continue)
            return result;
    }
    if (!isAnythingLeft)
        result.LevelCurrentState = LevelCurrentState::Won;
    return result;
}

// ---- telling the elements

template <class Call>
void SolitaireEngine::TellReacting(bool onlyInPlay, Call call) {
    auto& elements = TableController.AllTableElements();
    // Those who are told may add elements; these hear of the next move first.
    for (size_t i = 0, count = elements.size(); i < count; ++i) {
        // One that fails must not keep the others, or the move itself, from going on: an undo would be lost for ever.
        try {
            if (elements[i]->Reacts() && (!onlyInPlay || elements[i]->IsInPlay()))
                call(*elements[i]);
        } catch (...) {
            ReportError(Compose("element ", elements[i]->Id, ": ", CurrentFailure()));
        }
    }
}

void SolitaireEngine::PrepareForUserAction(BaseUserAction& action) {
    TellReacting(true, [&](TableElement& element) { element.PrepareForUserAction(action); });
}
void SolitaireEngine::OnUserAction(BaseUserAction& action) {
    TellReacting(false, [&](TableElement& element) { element.OnUserAction(action); });
}
void SolitaireEngine::OnBaseUndoAction(BaseUndoAction& undo) {
    TellReacting(false, [&](TableElement& element) { element.OnUndoAction(undo); });
}
void SolitaireEngine::AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    TellReacting(true, [&](TableElement& element) { element.AddAutoAction(owner, actions); });
}
void SolitaireEngine::OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) {
    TellReacting(true, [&](TableElement& element) { element.OnCardForcedRemovedFromTable(card, owner); });
}
void SolitaireEngine::OnCardSpawned(Card& card, BaseUserAction& owner) {
    TellReacting(true, [&](TableElement& element) { element.OnCardSpawned(card, owner); });
}
void SolitaireEngine::OnCardDeSpawned(Card& card, BaseUserAction& owner) {
    TellReacting(true, [&](TableElement& element) { element.OnCardDeSpawned(card, owner); });
}

void SolitaireEngine::OnLevelFinished(LevelEndResultState& result) {
    if (result.LevelCurrentState != LevelCurrentState::Won)
        return;
    int64_t bonus = 0;
    if (auto& reward = _levelConfig->LevelWallet.CoinReward) {
        bonus = reward->MinCoins;
        if (reward->MaxCoins > reward->MinCoins)
            bonus += static_cast<int64_t>(Free.Next() % static_cast<uint64_t>(reward->MaxCoins - reward->MinCoins + 1));
    }
    result.Coins += CoinsEarned + bonus;
}
