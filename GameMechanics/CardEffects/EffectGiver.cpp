#include "GameMechanics/CardEffects/EffectGiver.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"

#include <algorithm>

#pragma clang diagnostic error "-Wswitch"

// Says for each effect which mechanics it hinders: they put nothing onto a card with this effect, because it covers or hides the card, or
// doesn't go with what they would put there. The compiler reports an effect that is missing here. Don't change effects that levels already
// use, because saved seeds depend on them. The machine at a belt has its own rules, see FactoryElement::CanGetProduct().
bool IsHinderedBy(EffectGiver giver, CardEffectType effect) {
    using enum EffectGiver;
    auto hinders = [giver](auto... hinderedGivers) { return ((giver == hinderedGivers) || ...); };

    switch (effect) {
    case CardEffectType::Freeze:
    case CardEffectType::Jelly:
    case CardEffectType::Oyster:
    case CardEffectType::Scarf:
    case CardEffectType::Generator: return hinders(Generator, Bush, Mailbox);

    case CardEffectType::PackedBox:
    case CardEffectType::MagicPackedBox:
    case CardEffectType::MailBoxIngredient: return hinders(Generator, Mailbox);

    case CardEffectType::ScrollHiddenEffect:
    case CardEffectType::SemaphoreCloudHiddenEffect: return hinders(Generator, Bush);
    case CardEffectType::DirectionalScrollHiddenEffect: return true;

    case CardEffectType::Airplane: return hinders(Bush);
    case CardEffectType::Runway: return hinders(Bush, Mailbox, Juicer);

    case CardEffectType::Bomb:
    case CardEffectType::JuiceIngredient: return hinders(Mailbox, Juicer);

    case CardEffectType::CardDealer:
    case CardEffectType::RandomEffect:
    case CardEffectType::Split: return hinders(Mailbox);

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

bool HasHinderingEffect(const Card& card, EffectGiver giver) {
    auto& effects = card.GetEffects();
    return std::any_of(effects.begin(), effects.end(),
                       [&](auto* effect) { return IsHinderedBy(giver, effect->EffectType()) && effect->IsActive(); });
}
