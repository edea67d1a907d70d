#pragma once

#include "GameMechanics/Arena.h"
#include "GameMechanics/Controllers/LevelRule.h"
#include "GameMechanics/Controllers/StockController.h"
#include "GameMechanics/Controllers/TableController.h"
#include "GameMechanics/Controllers/UndoLogicController.h"
#include "GameMechanics/Controllers/WastePileController.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/LevelSurroundings.h"
#include "Utility/Random/Random.h"

ENUM(QuitReason, int32_t, ForceQuit, RegularEndGame)

struct LevelEndResultState {
    ::LevelCurrentState LevelCurrentState = ::LevelCurrentState::Continue;
    int64_t Coins = 0;
    ::QuitReason QuitReason = ::QuitReason::ForceQuit;
};

struct WasteCardResult {
    Card* BaseCard = nullptr;
    bool IsInitialState = false;  // the waste holds this card alone
    bool IsRankDealt = false;     // it had none before
};

// The whole state of one run of a level, without any screen. It owns all that the run makes: cards, moves and undo
// records point at each other freely and go with it.
class SolitaireEngine {
public:
    explicit SolitaireEngine(LevelSurroundings& surroundings, FreeRandom free = FreeRandom());
    SolitaireEngine(const SolitaireEngine&) = delete;
    ~SolitaireEngine();

    // Deals. The configuration stays with the caller and is changed by play.
    void Initialize(::LevelConfig& levelConfig);

    LevelSurroundings& Surroundings;
    FreeRandom Free;  // for what no seed has to repeat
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
    // No screen shows this run: what the player has not seen need not be kept.
    bool OnlyLogic = true;

    // ---- what the run makes

    template <class T, class... Args>
    T& Make(Args&&... args) {
        T& made = _arena.Make<T>(std::forward<Args>(args)...);
        if constexpr (requires { made.template FindHooks<T>(); })
            made.template FindHooks<T>();
        return made;
    }
    // For a solver, which steps back and tries something else: after all moves since the mark have been taken back, what
    // they made goes, and chance stands as it stood. So every way it finds can be played in a new game.
    struct Mark {
        Arena::Mark memory;
        size_t elements;
        ::TableElementIdGenerator ids;
        CardRandomnessProvider random;
        RankDeck remainingCards;
        List<CardRandomnessProvider, 1> elementsChance;
    };
    Mark GetMark() const;
    void GiveBack(const Mark& mark);
    // For an element whose own chance comes back only in part with an undo.
    void KeepInMark(CardRandomnessProvider& chance) { _elementsChance.push_back(&chance); }

    Card& CreateCard(const CardSettingsInfo& settings);  // from a copy with a new id; placed nowhere
    Card& CreateCard(CardType type);

    // The run's streak, statistics and the like, by class.
    template <class T>
    T& Rule() const {
        return static_cast<T&>(FindRule(&LevelRules::Id<T>));
    }
    const std::vector<LevelRule*>& Rules() const { return _rules; }

    // ---- what moves do

    WasteCardResult MoveCardFromStockToWaste(bool isFirstRig);
    bool CanMoveCardFromTableToWaste(Card& card) const;
    // These answer which elements the card had covered; the undo hands them back.
    List<int32_t> MoveCardFromTableToWaste(Card& card);
    List<int32_t> MoveCardFromTableToStock(Card& card, bool randomize);
    List<int32_t> RemoveElementFromTable(TableElement& element);
    void ReturnElementToTable(TableElement& element, const List<int32_t>& covered);

    // The move that a tap on a card of the table makes. The top of the waste is asked first.
    BaseUserAction* CreateActionOfTap(Card& card) const;

    // ---- questions

    List<int32_t> GetMissedCards() const;  // that could be played now
    bool IsThereAnyPlayableCardOnTable(Card& onto) const;
    LevelEndResultState GetEndResult() const;

    // ---- telling the elements with their effects, in the order in which they lie in the level, then the rules

    void PrepareForUserAction(BaseUserAction& action);
    void OnUserAction(BaseUserAction& action);
    void OnBaseUndoAction(BaseUndoAction& undo);
    void AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions);
    void AddLastActions(BaseUserAction& owner, List<BaseUserAction*>& actions);  // once all others are known
    void OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner);
    void OnElementsUndoAction(BaseUndoAction& undo);  // without the rules
    // To those in play, or to a list that was taken before.
    using Listeners = List<TableElement*, 16>;
    void OnCardSpawned(Card& card, BaseUserAction& owner, const Listeners& listeners);
    void OnCardSpawned(Card& card, BaseUserAction& owner) { OnCardSpawned(card, owner, TableController.GetTableElements()); }
    void OnCardDeSpawned(Card& card, BaseUserAction& owner, const Listeners& listeners);
    void OnCardDeSpawned(Card& card, BaseUserAction& owner) { OnCardDeSpawned(card, owner, TableController.GetTableElements()); }
    void OnBuyWildcard(BuyWildcardAction& action);
    // Of one element, which may have left the table.
    void AddAutoActions(TableElement& element, BaseUserAction& owner, List<BaseUserAction*>& actions);

    // The coins of a won level, drawn once.
    void OnLevelFinished(LevelEndResultState& result);

    uint64_t NextMoveNumber() { return ++_moves; }
    void ReportError(std::string_view message) { Surroundings.ReportError(message); }

private:
    LevelRule& FindRule(const void* id) const;
    void TellDeal(void (LevelRule::*moment)());
    int64_t DrawBonus();
    template <class Call>
    void TellElements(Hook hook, bool onlyInPlay, Call call);
    template <class Call>
    void TellRules(Hook hook, Call call);

    Arena _arena;
    ::LevelConfig* _levelConfig = nullptr;
    std::vector<LevelRule*> _rules;
    List<CardRandomnessProvider*> _elementsChance;
    uint64_t _moves = 0;
};
