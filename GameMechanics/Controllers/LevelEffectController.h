#pragma once

#include "GameMechanics/Controllers/LevelRule.h"
#include "GameMechanics/Data/LevelEffectSettings.h"
#include "GameMechanics/SolitaireEngine.h"

// A rule for the whole table that only some level files use. Each rule registers itself in its .cpp:
//
//     LEVEL_EFFECT(ScrollLevelEffect)
class BaseLevelEffect {
public:
    BaseLevelEffect(SolitaireEngine& engine, const LevelEffectSettings& settings) : Engine(engine), MySettings(settings) {}
    BaseLevelEffect(const BaseLevelEffect&) = delete;
    virtual ~BaseLevelEffect() = default;

    SolitaireEngine& Engine;
    const LevelEffectSettings& MySettings;

    virtual std::string Describe() const = 0;  // see LevelRule::Describe()
    virtual void OnTableInitialized() = 0;
    virtual void OnUndoAction(BaseUndoAction& undo) {}
    // Also called for follow-up moves that are forced (BaseUserAction::Forced).
    virtual void AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) = 0;
};

// Creates the level effects of a level and passes the events on to them. The effects are created before the cards, because some cards
// look for a level effect.
class LevelEffectController final : public LevelRule {
public:
    explicit LevelEffectController(SolitaireEngine& engine);

    List<BaseLevelEffect*, 2> ActiveEffects;  // in the order of the level file
    BaseLevelEffect* GetEffect(LevelEffectType type) const;
    template <class Effect>
    static Effect* Find(const SolitaireEngine& engine) {
        return static_cast<Effect*>(engine.Rule<LevelEffectController>().GetEffect(Effect::Type));
    }

    std::string Describe() const override;
    void OnTableInitialized() override;
    void OnUndoAction(BaseUndoAction& undo) override;
    void AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

    using Make = BaseLevelEffect& (*)(SolitaireEngine& engine, const LevelEffectSettings& settings);
    static bool Add(LevelEffectType type, Make make);
    template <class Effect>
    static bool Add() {
        return Add(Effect::Type, [](SolitaireEngine& engine, const LevelEffectSettings& settings) -> BaseLevelEffect& {
            return engine.Make<Effect>(engine, settings);
        });
    }
};

#define LEVEL_EFFECT(Class) static const bool is##Class##Known = LevelEffectController::Add<Class>();
