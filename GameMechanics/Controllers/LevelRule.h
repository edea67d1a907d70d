#pragma once

#include "GameMechanics/Hooks.h"
#include "Utility/List.h"

#include <string>
#include <vector>

class BaseUndoAction;
class BaseUserAction;
class SolitaireEngine;
struct LevelEndResultState;

// When a rule of the whole level is told of something, and when it deals.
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

// A rule that lies on no element: streaks, goals, statistics, what a live event counts. The engine makes all of them for each
// run and tells them after the elements. Each enters itself in its .cpp:
//
//     LEVEL_RULE(StreakController, LevelRulePlace::Streak)
//
// Others find it by its class: engine.Rule<StreakController>().
class LevelRule {
public:
    explicit LevelRule(SolitaireEngine& engine) : Engine(engine) {}
    LevelRule(const LevelRule&) = delete;
    virtual ~LevelRule() = default;

    SolitaireEngine& Engine;

    // Its state in words, as TableElement::Describe.
    virtual std::string Describe() const = 0;

    // ---- the deal, in this order
    virtual void OnTableInitialized() {}  // the elements lie on the table, the stock is empty
    virtual void OnStockGenerated() {}    // the level's fixed cards are still missing on top of it
    virtual void OnDealt() {}

    // ---- what happens (see Hooks)
    virtual void OnUserAction(BaseUserAction& action) {}
    virtual void OnUndoAction(BaseUndoAction& undo) {}
    virtual void AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {}  // also of forced follow-ups
    virtual void OnLevelFinished(const LevelEndResultState& result) {}

    const Hooks& OwnHooks() const { return _hooks; }
    template <class T>
    void FindHooks() {
        _hooks.Find(Hook::OnUserAction, &T::OnUserAction, &LevelRule::OnUserAction);
        _hooks.Find(Hook::OnUndoAction, &T::OnUndoAction, &LevelRule::OnUndoAction);
        _hooks.Find(Hook::AddAutoActions, &T::AddAutoCompleteActions, &LevelRule::AddAutoCompleteActions);
    }

private:
    Hooks _hooks;
};

// The rules that there are, in the order of their places.
class LevelRules {
public:
    struct Kind {
        LevelRulePlace place;
        const void* id;  // of its class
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
