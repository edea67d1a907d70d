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

bool PaperMergeCardEffect::IsThere() const { return !IsDeactivated && MyCard->InTable(); }

// Also counts a half on a covered card, which will be open later.
bool PaperMergeCardEffect::HasOther() const {
    auto& elements = MyCard->Controller.TableController.AllTableElements();
    return std::any_of(elements.begin(), elements.end(), [&](auto* element) {
        auto* card = element != MyCard && element->IsInPlay() ? element->AsCard() : nullptr;
        auto* other = card ? card->GetEffect(CardEffectType::PaperMerge) : nullptr;
        return other && !other->IsDeactivated;
    });
}

BaseUserAction* PaperMergeCardEffect::CreateOverrideBaseAction() { return &MyCard->Controller.Make<PaperMergeAction>(*MyCard); }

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
