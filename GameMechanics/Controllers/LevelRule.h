#pragma once

#include "GameMechanics/Hooks.h"
#include "Utility/List.h"

#include <string>
#include <vector>

class BaseUndoAction;
class BaseUserAction;
class SolitaireEngine;
struct LevelEndResultState;

// The order in which the functions of the level rules are called, during the deal and for events.
enum class LevelRulePlace : int32_t {
    LevelEffects,
    MomsGift,
    Goals,
    Streak,
    NextCardStreak,
    Statistics,
    CardsMastery,
    CookieRush,
    Boosters
};

// A rule that doesn't belong to a table element: streaks, goals, statistics, points for a live event. The engine creates one rule of each
// class for every run, and calls the rules after the table elements. Each class registers itself in its .cpp:
//
//     LEVEL_RULE(StreakController, LevelRulePlace::Streak)
//
// To get a rule, use its class: engine.Rule<StreakController>().
class LevelRule {
public:
    explicit LevelRule(SolitaireEngine& engine) : Engine(engine) {}
    LevelRule(const LevelRule&) = delete;
    virtual ~LevelRule() = default;

    SolitaireEngine& Engine;

    // Returns the state of the rule as text, as TableElement::Describe() does.
    virtual std::string Describe() const = 0;

    // ---- The deal, in this order
    virtual void OnTableInitialized() {}  // the elements lie on the table, the stock is empty
    virtual void OnStockGenerated() {}    // the cards of RiggedDeck are still missing on top of the stock
    virtual void OnDealt() {}

    // ---- Events (see Hooks)
    virtual void OnUserAction(BaseUserAction& action) {}
    virtual void OnUndoAction(BaseUndoAction& undo) {}
    virtual void AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {}  // also called for forced follow-up moves
    virtual void OnLevelFinished(const LevelEndResultState& result) {}

    const Hooks& OwnHooks() const { return _hooks; }
    template <class T>
    void FindHooks() {
        _hooks.AddIfOverridden(Hook::OnUserAction, &T::OnUserAction, &LevelRule::OnUserAction);
        _hooks.AddIfOverridden(Hook::OnUndoAction, &T::OnUndoAction, &LevelRule::OnUndoAction);
        _hooks.AddIfOverridden(Hook::AddAutoActions, &T::AddAutoCompleteActions, &LevelRule::AddAutoCompleteActions);
    }

private:
    Hooks _hooks;
};

// All registered level rules, in the order of LevelRulePlace.
class LevelRules {
public:
    struct Kind {
        LevelRulePlace place;
        const void* id;  // identifies the class
        LevelRule& (*make)(SolitaireEngine& engine);
    };
    static const std::vector<Kind>& All();

    template <class T>
    static constexpr char Id = 0;
    template <class T>
    static bool Add(LevelRulePlace place) {
        return Add({place, &Id<T>, &Make<T>});
    }

private:
    template <class T, class Engine>
    static LevelRule& Make(Engine& engine) {
        return engine.template Make<T>(engine);
    }
    static bool Add(Kind kind);
};

#define LEVEL_RULE(Class, place) static const bool is##Class##Known = LevelRules::Add<Class>(place);
