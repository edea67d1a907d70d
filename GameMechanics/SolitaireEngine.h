#pragma once

#include "GameMechanics/Arena.h"
#include "GameMechanics/Controllers/LevelRule.h"
#include "GameMechanics/Controllers/StockController.h"
#include "GameMechanics/Controllers/TableController.h"
#include "GameMechanics/Controllers/UndoLogicController.h"
#include "GameMechanics/Controllers/WastePileController.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/LevelContext.h"
#include "Utility/Random/Random.h"

struct LevelConfig;

ENUM(QuitReason, int32_t, ForceQuit, RegularEndGame)

struct LevelEndResultState {
    ::LevelCurrentState LevelCurrentState = ::LevelCurrentState::Continue;
    int64_t Coins = 0;
    ::QuitReason QuitReason = ::QuitReason::ForceQuit;
};

// What a draw from the stock has done.
struct WasteCardResult {
    Card* BaseCard = nullptr;
    bool IsInitialState = false;  // the waste pile contains only this card
    bool IsRankDealt = false;     // the card had no rank before it was drawn
};

// The whole state of one run of a level, without any screen, and the functions by which moves change it. Owns everything that the run
// creates: cards, moves and undo records may point at each other freely, because they are destroyed together.
class SolitaireEngine {
public:
    explicit SolitaireEngine(LevelContext& context, FreeRandom free = FreeRandom());
    SolitaireEngine(const SolitaireEngine&) = delete;
    ~SolitaireEngine();

    // Deals the level. The caller owns the configuration, which must outlive the engine; playing changes it.
    void Initialize(::LevelConfig& levelConfig);

    LevelContext& Context;
    FreeRandom Free;  // for random choices that a saved seed needn't reproduce
    ::LevelConfig& LevelConfig() const { return *_levelConfig; }

    CardRandomnessProvider RandomnessProvider{0};
    ::UndoLogicController UndoLogicController;
    ::WastePileController WastePileController;
    ::StockController StockController;
    ::TableController TableController;
    ::TableElementIdGenerator TableElementIdGenerator;
    ::WildcardLogicController WildcardLogicController;

    int64_t StartSeed = 0;
    int64_t CoinsEarned = 0;
    // True if no screen shows this run. Then copters arrive at once, and an undo also resets what a player on the screen would
    // remember. For example, a drawn card loses its rank when the draw is undone. On the screen the card keeps its rank.
    bool OnlyLogic = true;

    // ---- Objects that live as long as the run

    template <class T, class... Args>
    T& Make(Args&&... args) {
        T& made = _arena.Make<T>(std::forward<Args>(args)...);
        if constexpr (requires { made.template FindHooks<T>(); })
            made.template FindHooks<T>();
        return made;
    }
    // For a solver that undoes moves to try others. First undo all moves since GetMark(). Then RestoreMark() destroys the
    // objects that they had created and restores the random generators, so that every sequence of moves that the solver
    // finds can be repeated in a new game.
    struct Mark {
        Arena::Mark memory;
        size_t elements;
        ::TableElementIdGenerator ids;
        CardRandomnessProvider random;
        RankDeck remainingCards;
        List<CardRandomnessProvider, 1> elementGenerators;
    };
    Mark GetMark() const;
    void RestoreMark(const Mark& mark);
    // Makes GetMark() and RestoreMark() also save and restore an element's own random generator. Needed if the element's undo doesn't
    // restore the generator completely.
    void IncludeInMark(CardRandomnessProvider& chance) { _elementGenerators.push_back(&chance); }

    Card& CreateCard(const CardSettingsInfo& settings);  // copies the settings with a new id; doesn't place the card
    Card& CreateCard(CardType type);

    // Returns the level rule of this class, for example the streak or the statistics.
    template <class T>
    T& Rule() const {
        return static_cast<T&>(FindRule(&LevelRules::Id<T>));
    }
    const std::vector<LevelRule*>& Rules() const { return _rules; }

    // ---- Changes by moves

    WasteCardResult MoveCardFromStockToWaste(bool isFirstRig);
    bool CanMoveCardFromTableToWaste(Card& card) const;
    // The next three functions return the ids of the elements that the removed card or element had covered. Pass these ids to
    // ReturnElementToTable() for the undo.
    List<int32_t> MoveCardFromTableToWaste(Card& card);
    List<int32_t> MoveCardFromTableToStock(Card& card, bool randomize);
    List<int32_t> RemoveElementFromTable(TableElement& element);
    void ReturnElementToTable(TableElement& element, const List<int32_t>& covered);

    // Returns the move for a tap on a card of the table. If the top card of the waste pile acts on the tapped card, as a power-up
    // does, the top card creates the move. Otherwise the tapped card does. Null if the tap does nothing.
    BaseUserAction* CreateActionOfTap(Card& card) const;

    // ---- Queries

    List<int32_t> GetMissedCards() const;  // ids of the cards that could be played now
    bool IsThereAnyPlayableCardOnTable(Card& onto) const;
    LevelEndResultState GetEndResult() const;

    // ---- Events
    // The functions of this section call the event functions of all table elements and their card effects, in the order in which the
    // elements were added, and then those of the level rules.

    void PrepareForUserAction(BaseUserAction& action);
    void OnUserAction(BaseUserAction& action);
    void OnBaseUndoAction(BaseUndoAction& undo);
    void AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions);
    void AddLastActions(BaseUserAction& owner, List<BaseUserAction*>& actions);  // called when all other follow-up moves are known
    void OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner);
    void OnElementsUndoAction(BaseUndoAction& undo);  // doesn't call the level rules
    // The next four functions call all elements in play, or the given listeners if the caller has collected them earlier.
    using Listeners = List<TableElement*, 16>;
    void OnCardSpawned(Card& card, BaseUserAction& owner, const Listeners& listeners);
    void OnCardSpawned(Card& card, BaseUserAction& owner) { OnCardSpawned(card, owner, TableController.GetTableElements()); }
    void OnCardDeSpawned(Card& card, BaseUserAction& owner, const Listeners& listeners);
    void OnCardDeSpawned(Card& card, BaseUserAction& owner) { OnCardDeSpawned(card, owner, TableController.GetTableElements()); }
    void OnBuyWildcard(BuyWildcardAction& action);
    // Asks a single element for follow-up moves, even if it has left the table.
    void AddAutoActions(TableElement& listener, BaseUserAction& owner, List<BaseUserAction*>& actions);

    // Adds the coins of a won level to the result and tells the level rules. Call it once: it adds a random bonus each time.
    void OnLevelFinished(LevelEndResultState& result);

    uint64_t NextMoveNumber() { return ++_moves; }
    void ReportError(std::string_view message) { Context.ReportError(message); }

private:
    LevelRule& FindRule(const void* id) const;
    CardRankInfo PopRankForDrawnCard(const Card& card, bool isFirstRig);
    void NotifyRulesOfDeal(void (LevelRule::*event)());
    int64_t DrawBonus();
    template <class Call>
    void NotifyElements(Hook hook, bool onlyInPlay, Call call);
    template <class Call>
    void NotifyRules(Hook hook, Call call);

    Arena _arena;
    ::LevelConfig* _levelConfig = nullptr;
    std::vector<LevelRule*> _rules;
    List<CardRandomnessProvider*> _elementGenerators;
    uint64_t _moves = 0;
};
