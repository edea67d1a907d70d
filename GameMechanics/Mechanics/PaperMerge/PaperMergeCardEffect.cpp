#include "GameMechanics/Mechanics/PaperMerge/PaperMergeCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/Mechanics/PaperMerge/PaperMergeAction.h"
#include "GameMechanics/OpenCloseCycle.h"
#include "Utility/Log.h"

#include <algorithm>

CARD_EFFECT(PaperMerge, PaperMergeCardEffect)

bool PaperMergeCardEffect::IsPresent() const { return !IsDeactivated && MyCard->InTable(); }

// Also counts a half on a covered card, which will be open later.
bool PaperMergeCardEffect::HasOtherHalf() const {
    for (auto* element : MyCard->Controller.TableController.AllTableElements()) {
        if (element == MyCard || !element->IsInPlay())
            continue;
        auto* card = element->AsCard();
        auto* otherHalf = card ? card->GetEffect(CardEffectType::PaperMerge) : nullptr;
        if (otherHalf && !otherHalf->IsDeactivated)
            return true;
    }
    return false;
}

BaseUserAction* PaperMergeCardEffect::CreateOverrideBaseAction() { return &MyCard->Controller.Make<PaperMergeAction>(*MyCard); }

// Returns a fault for the designer of the level, or an empty text. The player merges two halves of a parcel into a box, so there must be an
// even number of halves.
std::string PaperMergeCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput& level,
                                           const CardSettingsInfo& owner) {
    for (auto type : {CardEffectType::Box, CardEffectType::PackedBox})
        if (owner.ContainsEffect(type))
            return Compose("You can not have also ", NameOf(type));

    auto& cycle = settings.BoxEffectSettings;
    if (!cycle)
        return "Paper merge has no BoxEffectSettings";
    if (auto fault = OpenCloseCycle::FindFault(*cycle); !fault.empty())
        return fault;

    auto& elements = level.Board.allTableObjects;
    auto halves = std::count_if(elements.begin(), elements.end(), [](auto& element) {
        return element->ElementType == TableElementType::Card &&
               static_cast<const CardSettingsInfo&>(*element).ContainsEffect(CardEffectType::PaperMerge);
    });
    return halves % 2 == 0 ? "" : "There is uneven number of paper merge effects!";
}
