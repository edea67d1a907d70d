#include "GameMechanics/SolitaireEngine.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"

#include <algorithm>

SolitaireEngine::SolitaireEngine(LevelContext& context, FreeRandom free) : Context(context), Free(free), StockController(*this) {}

SolitaireEngine::~SolitaireEngine() = default;

// Deals a level. Keep the order of these steps: they use random numbers, and saved seeds must reproduce the same deal.
void SolitaireEngine::Initialize(::LevelConfig& levelConfig) {
    _levelConfig = &levelConfig;
    auto& board = levelConfig.LevelSettings.Board;
    levelConfig.Initialize(Context);
    auto& unseededRandom = Free;
    StartSeed = levelConfig.GetMySeed(Context, unseededRandom);
    RandomnessProvider = CardRandomnessProvider(StartSeed, board.RandomnessAlgorithm == RandomnessAlgorithm::Fast);

    UndoLogicController.Initialize(levelConfig.LevelWallet.UnlimitedUndo);
    StockController.Initialize(levelConfig);
    WildcardLogicController.FreeAmount = levelConfig.LevelWallet.WildcardFree;
    WildcardLogicController.IsEnabled = levelConfig.LevelWallet.WildcardEnabled;

    for (auto& kind : LevelRules::All())
        _rules.push_back(&kind.make(*this));

    auto remainingRanks = LevelCardSetup::Init(*this, levelConfig.LevelSettings);  // those that no card of the table has got
    TableController.OnTableInitialized();
    StockController.AddRemainingCards(std::move(remainingRanks));
    NotifyRulesOfDeal(&LevelRule::OnTableInitialized);

    // These cards get the remaining ranks when they are drawn.
    int newCards = std::max(0, levelConfig.GetStartDeckSize() - static_cast<int>(board.RiggedDeck.size()));
    StockController.GenerateCardsToStock(newCards, CardsSource::Initial, /*randomize=*/false, /*addOnEnd=*/false);
    NotifyRulesOfDeal(&LevelRule::OnStockGenerated);

    StockController.InitializeRiggedDeck(board);
    NotifyRulesOfDeal(&LevelRule::OnDealt);

    StockController.AddPowerUps(levelConfig.LevelWallet.PowerUps, levelConfig.LevelWallet.SwapPowerUpCards);
}

void SolitaireEngine::NotifyRulesOfDeal(void (LevelRule::*event)()) {
    for (auto* rule : _rules)
        (rule->*event)();
}

// Stores what an undo doesn't restore, above all the random generators. See RestoreMark().
SolitaireEngine::Mark SolitaireEngine::GetMark() const {
    Mark mark{_arena.GetMark(), TableController.Count(), TableElementIdGenerator, RandomnessProvider, StockController.RemainingCards(), {}};
    for (auto* chance : _elementGenerators)
        mark.elementGenerators.push_back(*chance);
    return mark;
}

// Called by a solver after it has undone all moves since GetMark(). Destroys the cards and moves that were created since then, and lets all
// random generators return the same numbers again.
void SolitaireEngine::RestoreMark(const Mark& mark) {
    for (size_t i = 0; i < _elementGenerators.size(); ++i)
        *_elementGenerators[i] = mark.elementGenerators[i];
    TableController.RemoveElementsSince(mark.elements);
    TableElementIdGenerator = mark.ids;
    RandomnessProvider = mark.random;
    StockController.RestoreRemainingCards(mark.remainingCards);
    _arena.RestoreMark(mark.memory);
}

Card& SolitaireEngine::CreateCard(const CardSettingsInfo& settings) {
    auto& ownSettings = Make<CardSettingsInfo>(settings);
    ownSettings.Id = TableElementIdGenerator.GenerateNewId();

    auto* card = CardFactory::CreateCardByType(ownSettings, *this);
    if (!card)
        throw std::runtime_error(Compose("there is no card of type ", settings.CardType));
    return *card;
}

Card& SolitaireEngine::CreateCard(CardType type) { return CreateCard(CardSettingsInfo::CreateDefaultSettings(type)); }

// ---- Changes by moves

// Draws the top card of the stock onto the waste pile. Most cards get their rank only now, because some must fit a card that is open on the
// table. isFirstRig: this is the first card of the level.
WasteCardResult SolitaireEngine::MoveCardFromStockToWaste(bool isFirstRig) {
    auto& card = StockController.RemoveLastStockCard();
    WastePileController.AddCardToWaste(card);
    bool isOnlyWasteCard = WastePileController.IsInitialState();
    WasteCardResult result{&card, isOnlyWasteCard};

    auto* cardWithRank = card.AsRanked();
    bool needsRank = cardWithRank && !cardWithRank->RankInfo;
    if (needsRank) {
        auto rank = PopRankForDrawnCard(card, isFirstRig);
        if (!rank)  // should never happen, because an empty pool of ranks is refilled
            ReportError("Houston we have a problem.");
        cardWithRank->SetRank(rank);
        result.IsRankDealt = !!rank;
    }
    return result;
}

// Removes a rank from the pool of remaining ranks and returns it. If the card is rigged, tries to find a rank that fits a card of the
// table, or one that doesn't. isFirstRig: this is the first card of the level.
CardRankInfo SolitaireEngine::PopRankForDrawnCard(const Card& card, bool isFirstRig) {
    CardRankInfo rank = CardRankInfo::None();
    switch (card.SettingsInfo.DeckRiggedType) {
    case DeckRiggedType::ForceMatch: rank = StockController.FindTableMatchForced(card, isFirstRig); break;
    case DeckRiggedType::ForceNoMatch: rank = StockController.FindNoMatchForced(); break;
    default: return StockController.PopRankInfo();
    }
    return rank ? rank : StockController.PopRankInfo();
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

// Takes a card or another element off the table, and uncovers what lies under it. Returns the ids of the elements that it had covered.
List<int32_t> SolitaireEngine::RemoveElementFromTable(TableElement& element) {
    element.SetInTable(false);

    List<int32_t> covered;
    for (auto* other : TableController.AllTableElements()) {
        auto& blockedBy = other->GetSettings().BlockedBy;
        bool wasCovered = !blockedBy.empty() && blockedBy.Remove(element.Id);
        if (wasCovered)
            covered.push_back(other->Id);
    }
    return covered;
}

// Puts a card or another element back onto the table, where it covers these elements again.
void SolitaireEngine::ReturnElementToTable(TableElement& element, const List<int32_t>& covered) {
    element.SetInTable(true);
    for (int32_t id : covered)
        TableController.GetElement(id).GetSettings().BlockedBy.push_back(element.Id);
}

// If a power-up lies on top of the waste pile, a tap lets the power-up act on the tapped card. Otherwise it plays the card.
BaseUserAction* SolitaireEngine::CreateActionOfTap(Card& card) const {
    if (auto* top = WastePileController.GetTopItem())
        if (auto* action = top->CreateActionOn(card))
            return action;
    return card.CreateAction();
}

// ---- Queries

namespace {
// Returns whether the player could play this card, which is open, onto the card "onto". False for cards with the PaperMerge effect, which
// are merged in pairs instead. (StockController includes them when it searches for a matching rank.) Also false for cards that act by
// themselves, unless an effect replaces what a tap on them does.
bool IsPlayableOn(Card& card, Card& onto) {
    return card.CanPlayOnOtherCard(onto, true) && !card.HasActiveEffect(CardEffectType::PaperMerge) &&
           (!card.ActsByItself() || card.HasOverridenEffects());
}

// Calls visit for each open card of the table that could be played onto the card "onto", until visit returns true.
template <class Visit>
bool VisitPlayableCards(const TableController& table, Card& onto, Visit visit) {
    for (auto* element : table.AllTableElements()) {
        if (!element->IsInPlay() || !element->IsOpen())
            continue;

        auto* card = element->AsCard();
        if (card && IsPlayableOn(*card, onto) && visit(*card))
            return true;
    }
    return false;
}
}  // namespace

// Finds the cards that the player overlooks by drawing a card now.
List<int32_t> SolitaireEngine::GetMissedCards() const {
    auto* top = WastePileController.GetTopItem();
    if (!top)
        return {};

    List<int32_t> missed;
    VisitPlayableCards(TableController, *top, [&](Card& card) {
        missed.push_back(card.Id);
        return false;  // continue with the next card
    });
    return missed;
}

bool SolitaireEngine::IsThereAnyPlayableCardOnTable(Card& onto) const {
    return VisitPlayableCards(TableController, onto, [](Card&) { return true; });
}

// Tells whether the level is over. It is won when nothing is left in play. An element or a card effect can decide it earlier.
LevelEndResultState SolitaireEngine::GetEndResult() const {
    LevelEndResultState result;
    bool isAnythingLeft = false;
    for (auto* element : TableController.AllTableElements()) {
        if (!element->IsInPlay())
            continue;
        isAnythingLeft = true;

        if (element->OwnHooks().Has(Hook::CheckWinningCondition))
            result.LevelCurrentState = element->CheckWinningCondition();
        if (element->EffectHooks().Has(Hook::CheckWinningCondition)) {
            for (auto* effect : element->AsCard()->GetEffects())
                if (result.LevelCurrentState == LevelCurrentState::Continue)
                    result.LevelCurrentState = effect->CheckWinningCondition();
        }

        if (result.LevelCurrentState != LevelCurrentState::Continue)
            return result;
    }

    if (!isAnythingLeft)
        result.LevelCurrentState = LevelCurrentState::Won;
    return result;
}

// ---- Events

namespace {
// Combines several lambdas into one function object. Used where table elements and card effects have to be called in different ways.
template <class... Calls>
struct Overloaded : Calls... {
    using Calls::operator()...;
};
template <class... Calls>
Overloaded(Calls...) -> Overloaded<Calls...>;

// Passes an event (hook) to an element, then to the effects on it if the element is a card. `call` calls the event function.
template <class Call>
void NotifyElement(TableElement& element, Hook hook, Call& call) {
    // If a listener throws, report the exception and continue with the other listeners and the move. A listener that isn't told of an
    // undo would have a wrong state for the rest of the level.
    auto notify = [&](auto& listener, const BaseCardEffect* effect = nullptr) {
        try {
            call(listener);
        } catch (...) {
            auto effectName = effect ? Compose(", ", NameOf(effect->EffectType())) : std::string();
            element.Controller.ReportError(Compose("element ", element.Id, effectName, ": ", CurrentFailure()));
        }
    };
    if (element.OwnHooks().Has(hook))
        notify(element);

    if (!element.EffectHooks().Has(hook))
        return;
    auto& card = *element.AsCard();
    if (hook == Hook::AddAutoActions && card.ActsByItself())  // such a card has added its own follow-up move above, and needs no others
        return;
    auto& effects = card.GetEffects();
    if (effects.size() == 1) {
        notify(*effects[0], effects[0]);
        return;
    }

    auto effectsToNotify = effects;  // a copy, because listeners may add or remove effects
    if (hook == Hook::OnUndoAction)  // two effects may have changed the card's rank, so undo the newer change first
        std::reverse(effectsToNotify.begin(), effectsToNotify.end());
    for (auto* effect : effectsToNotify)
        if (effect->OwnHooks().Has(hook))
            notify(*effect, effect);
}
}  // namespace

// Passes an event (hook) to all table elements whose class handles it, and to the effects on cards. onlyInPlay: leaves out elements that
// have left the table.
template <class Call>
void SolitaireEngine::NotifyElements(Hook hook, bool onlyInPlay, Call call) {
    if (!TableController.HasHook(hook))
        return;
    auto& elements = TableController.AllTableElements();
    size_t count = elements.size();  // listeners may add elements, which are only told of later events
    for (size_t i = 0; i < count; ++i) {
        auto& element = *elements[i];
        bool handlesEvent = element.OwnHooks().Has(hook) || element.EffectHooks().Has(hook);
        if (handlesEvent && (!onlyInPlay || element.IsInPlay()))
            NotifyElement(element, hook, call);
    }
}

// Passes an event (hook) to the rules of the level that handle it, for example to the streak. A rule that throws doesn't stop the others.
template <class Call>
void SolitaireEngine::NotifyRules(Hook hook, Call call) {
    for (auto* rule : _rules) {
        if (!rule->OwnHooks().Has(hook))
            continue;
        try {
            call(*rule);
        } catch (...) {
            ReportError(Compose("a rule of the level: ", CurrentFailure()));
        }
    }
}

LevelRule& SolitaireEngine::FindRule(const void* id) const {
    auto& kinds = LevelRules::All();
    for (size_t i = 0; i < _rules.size(); ++i)
        if (kinds[i].id == id)
            return *_rules[i];
    throw std::logic_error("the level has no such rule");
}

void SolitaireEngine::PrepareForUserAction(BaseUserAction& action) {
    NotifyElements(Hook::PrepareForUserAction, true, [&](auto& listener) { listener.PrepareForUserAction(action); });
}

// Tells all elements, effects and level rules that a move has changed the table. Effects on cards aren't told of follow-up moves, nor while
// another move is taking their card.
void SolitaireEngine::OnUserAction(BaseUserAction& action) {
    NotifyElements(Hook::OnUserAction, false,
                   Overloaded{[&](TableElement& element) { element.OnUserAction(action); },
                              [&](BaseCardEffect& effect) {
                                  if (!action.IsChildAction() && !effect.MyCard->IgnoreEffectUpdate)
                                      effect.OnUserAction(action);
                              }});
    NotifyRules(Hook::OnUserAction, [&](LevelRule& rule) { rule.OnUserAction(action); });
}

// Tells all elements and effects that a move was undone. Effects on cards are only told when the player's whole move is undone, or when the
// undo brings back a card that had been forced off the table (ApplyOnAllElementsAnyways).
void SolitaireEngine::OnElementsUndoAction(BaseUndoAction& undo) {
    NotifyElements(Hook::OnUndoAction, false,
                   Overloaded{[&](TableElement& element) { element.OnUndoAction(undo); },
                              [&](BaseCardEffect& effect) {
                                  if (!undo.IsChildAction() || undo.ApplyOnAllElementsAnyways())
                                      effect.OnUndoAction(undo);
                              }});
}

void SolitaireEngine::OnBaseUndoAction(BaseUndoAction& undo) {
    OnElementsUndoAction(undo);
    NotifyRules(Hook::OnUndoAction, [&](LevelRule& rule) { rule.OnUndoAction(undo); });
}

// Collects the moves that follow from a move: every element, effect and level rule can add some.
void SolitaireEngine::AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    NotifyElements(Hook::AddAutoActions, true,
                   Overloaded{[&](TableElement& element) { element.AddAutoAction(owner, actions); },
                              [&](BaseCardEffect& effect) { effect.AddAutoActions(owner, actions); }});
    NotifyRules(Hook::AddAutoActions, [&](LevelRule& rule) { rule.AddAutoCompleteActions(owner, actions); });
}

void SolitaireEngine::AddAutoActions(TableElement& listener, BaseUserAction& owner, List<BaseUserAction*>& actions) {
    Overloaded call{[&](TableElement& element) { element.AddAutoAction(owner, actions); },
                    [&](BaseCardEffect& effect) { effect.AddAutoActions(owner, actions); }};
    NotifyElement(listener, Hook::AddAutoActions, call);
}

void SolitaireEngine::AddLastActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    NotifyElements(Hook::AddLastActions, true,
                   Overloaded{[&](TableElement& element) { element.AddLastAction(owner, actions); }, [](BaseCardEffect&) {}});
}

void SolitaireEngine::OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) {
    NotifyElements(Hook::OnCardForcedRemovedFromTable, true, [&](auto& listener) { listener.OnCardForcedRemovedFromTable(card, owner); });
}

void SolitaireEngine::OnCardSpawned(Card& card, BaseUserAction& owner, const Listeners& listeners) {
    Overloaded call{[&](TableElement& element) { element.OnCardSpawned(card, owner); }, [](BaseCardEffect&) {}};
    for (auto* element : listeners)
        NotifyElement(*element, Hook::OnCardSpawned, call);
}

void SolitaireEngine::OnCardDeSpawned(Card& card, BaseUserAction& owner, const Listeners& listeners) {
    Overloaded call{[&](TableElement& element) { element.OnCardDeSpawned(card, owner); }, [](BaseCardEffect&) {}};
    for (auto* element : listeners)
        NotifyElement(*element, Hook::OnCardDeSpawned, call);
}

void SolitaireEngine::OnBuyWildcard(BuyWildcardAction& action) {
    NotifyElements(Hook::OnBuyWildcard, true,
                   Overloaded{[&](TableElement& element) { element.OnBuyWildcard(action); },
                              [&](BaseCardEffect& effect) {
                                  if (effect.IsActive())
                                      effect.OnBuyWildcard(action);
                              }});
}

// A won level pays the coins that were earned during play, a random bonus, and coins for each card that is left in the stock.
void SolitaireEngine::OnLevelFinished(LevelEndResultState& result) {
    if (result.LevelCurrentState == LevelCurrentState::Won) {
        result.Coins += CoinsEarned + DrawBonus();
        for (int index = 0; index < StockController.CardCount(); ++index)
            result.Coins += StockController.GetCoinsByIndex(index);
    }
    for (auto* rule : _rules)
        rule->OnLevelFinished(result);
}

// Returns the bonus for winning the level, a random number of coins between two limits.
int64_t SolitaireEngine::DrawBonus() {
    auto& reward = _levelConfig->LevelWallet.CoinReward;
    if (!reward)
        return 0;
    if (reward->MaxCoins <= reward->MinCoins)
        return reward->MinCoins;

    auto possibleAmounts = static_cast<uint64_t>(reward->MaxCoins - reward->MinCoins + 1);
    auto& random = Free;  // the random generator on which saved seeds don't depend
    return reward->MinCoins + static_cast<int64_t>(random.Next() % possibleAmounts);
}
