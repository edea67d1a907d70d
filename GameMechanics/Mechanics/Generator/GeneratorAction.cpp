#include "GameMechanics/Mechanics/Generator/GeneratorAction.h"

#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Generator/GeneratorCardEffect.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/CoverCardAction.h"

#include <algorithm>

bool GeneratorAction::IsCounting() const {
    auto& card = *Generator.MyCard;
    if (!card.InTable() || !card.IsOpen() || !Parent || Parent->IsChildAction() || card.BlockGeneratorCounter())
        return false;
    auto* play = dynamic_cast<PlayRegularCardAction*>(Parent);
    return !play || play->Success();
}

void GeneratorAction::ExecuteLogic(SolitaireEngine& engine) {
    if (!Generator.TriggerOnPlay()) {
        if (!IsCounting())
            return;
        Generator.OnPlay(*this);
    }
    _updated = true;
    _triggered = Generator.TriggerOnPlay() || Generator.ShouldTrigger();
    if (!_triggered)
        return;
    Generator.Deactivate();
    auto targets = FindTargetCards(engine);
    if (Generator.TriggerOnPlay())
        engine.RandomnessProvider.Shuffle(targets);
    auto count = std::min(targets.size(), static_cast<size_t>(Generator.SettingsInfo().MaxTargets));
    for (size_t i = 0; i < count; ++i)
        AcquiredEffects.push_back(AcquiredEffect(*targets[i], Generator.FactorySettings));
}

// Returns the cards that can get the effect. Leaves out cards that another effect already covers or hides.
List<Card*, 16> GeneratorAction::FindTargetCards(SolitaireEngine& engine) const {
    constexpr CardEffectType Hindrances[] = {CardEffectType::ScrollHiddenEffect,
                                             CardEffectType::DirectionalScrollHiddenEffect,
                                             CardEffectType::SemaphoreCloudHiddenEffect,
                                             CardEffectType::Scarf,
                                             CardEffectType::Oyster,
                                             CardEffectType::Jelly,
                                             CardEffectType::Freeze,
                                             CardEffectType::PackedBox,
                                             CardEffectType::MagicPackedBox,
                                             CardEffectType::Generator,
                                             CardEffectType::MailBoxIngredient};
    auto* cover = dynamic_cast<CoverCardAction*>(Parent);
    bool hasJustMelted = cover && cover->SourceEffect.EffectType() == Generator.FactorySettings.EffectType;
    auto isTarget = [&](Card& card) {
        if (card.CardType() != CardType::Regular || card.Marked || (Generator.TargetOnlyOpenCards() && !card.IsOpen()))
            return false;
        if (&card == Generator.MyCard || (hasJustMelted && &card == &cover->BaseCard))
            return false;
        return std::none_of(std::begin(Hindrances), std::end(Hindrances), [&](auto type) { return card.HasActiveEffect(type); });
    };
    List<Card*, 16> targets;
    for (auto* card : engine.TableController.GetTableCards())
        if (isTarget(*card))
            targets.push_back(card);
    return targets;
}

bool GeneratorAction::IsShowing(const TableElement& element) const { return _triggered && !IsTakenBack && &element == Generator.MyCard; }

BaseUndoAction* GeneratorAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<GeneratorUndoAction>(*this); }

void GeneratorUndoAction::ExecuteLogic(SolitaireEngine&) {
    Step.Generator.OnUndo(*this);
    for (size_t i = Step.AcquiredEffects.size(); i-- > 0;)
        Step.AcquiredEffects[i].TakeBack();
    Step.Generator.Reactivate();
}
