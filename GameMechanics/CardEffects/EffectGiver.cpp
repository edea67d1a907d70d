#include "GameMechanics/CardEffects/EffectGiver.h"

#include "GameMechanics/Data/CardEffectType.h"

#pragma clang diagnostic error "-Wswitch"

// Lists for each effect which mechanics leave out a card that has it, because it covers or hides the card, or wouldn't go with what they
// put there. An effect that isn't listed doesn't compile. Change nothing for effects that levels already use: saved seeds depend on it.
// The machine at a belt has rules of its own, see FactoryElement::CanGetProduct().
bool IsHinderedBy(EffectGiver giver, CardEffectType effect) {
    using enum EffectGiver;
    auto isOneOf = [giver](auto... hinderedGivers) { return ((giver == hinderedGivers) || ...); };

    switch (effect) {
    case CardEffectType::Freeze:
    case CardEffectType::Jelly:
    case CardEffectType::Oyster:
    case CardEffectType::Scarf:
    case CardEffectType::Generator: return isOneOf(Generator, Bush, Mailbox);

    case CardEffectType::PackedBox:
    case CardEffectType::MagicPackedBox:
    case CardEffectType::MailBoxIngredient: return isOneOf(Generator, Mailbox);

    case CardEffectType::ScrollHiddenEffect:
    case CardEffectType::SemaphoreCloudHiddenEffect: return isOneOf(Generator, Bush);
    case CardEffectType::DirectionalScrollHiddenEffect: return true;

    case CardEffectType::Airplane: return isOneOf(Bush);
    case CardEffectType::Runway: return isOneOf(Bush, Mailbox, Juicer);

    case CardEffectType::Bomb:
    case CardEffectType::JuiceIngredient: return isOneOf(Mailbox, Juicer);

    case CardEffectType::CardDealer:
    case CardEffectType::RandomEffect:
    case CardEffectType::Split: return isOneOf(Mailbox);

    case CardEffectType::Box:
    case CardEffectType::MagicBox:
    case CardEffectType::PaperMerge:
    case CardEffectType::Counter:
    case CardEffectType::PaintRoller:
    case CardEffectType::Tied:
    case CardEffectType::RopePoint:
    case CardEffectType::Hint:
    case CardEffectType::WindowBlinds:
    case CardEffectType::LuggageTrack:
    case CardEffectType::BushEffect:
    case CardEffectType::SliderBoxEffect:
    case CardEffectType::IceAreaCardEffect: return false;
    }
    return false;  // an unknown number in a level file
}
