#pragma once

#include "GameMechanics/Controllers/LevelRule.h"
#include "GameMechanics/Data/LevelEffectSettings.h"
#include "GameMechanics/SolitaireEngine.h"

// A rule that a level file asks for and that acts on the whole table. Each enters itself in its .cpp:
//
//     LEVEL_EFFECT(ScrollLevelEffect)
class BaseLevelEffect {
public:
    BaseLevelEffect(SolitaireEngine& engine, const LevelEffectSettings& settings) : Engine(engine), MySettings(settings) {}
    BaseLevelEffect(const BaseLevelEffect&) = delete;
    virtual ~BaseLevelEffect() = default;

    SolitaireEngine& Engine;
    const LevelEffectSettings& MySettings;

    virtual std::string Describe() const = 0;  // as LevelRule::Describe
    virtual void OnTableInitialized() = 0;
    virtual void OnUndoAction(BaseUndoAction& undo) {}
    virtual void AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) = 0;  // also of forced follow-ups
};

// Makes the effects of the level, before there are any cards: these look for them.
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
