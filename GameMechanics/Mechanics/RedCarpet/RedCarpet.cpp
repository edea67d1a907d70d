#include "GameMechanics/Mechanics/RedCarpet/RedCarpet.h"

#include "GameMechanics/Mechanics/RedCarpet/RedCarpetAction.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "Utility/Json.h"
#include "Utility/Log.h"

TABLE_ELEMENT(RedCarpet, RedCarpet, RedCarpetSettings)

RedCarpet::RedCarpet(SolitaireEngine& engine, RedCarpetSettings& settings) : TableElement(engine, settings), SettingsInfo(settings) {
    SetReportsInTable();
    for (auto& condition : settings.Conditions)
        condition.Active = true;
}

std::string RedCarpet::Describe() const {
    std::string text = "carpet";
    for (auto& condition : SettingsInfo.Conditions)
        if (condition.Active)
            text += Compose(' ', ToJson(condition.CardFilter, {.enumNames = true}));
    return text;
}

CarpetCondition* RedCarpet::Current() const {
    for (auto& condition : SettingsInfo.Conditions)
        if (condition.Active)
            return &condition;
    return nullptr;
}

// Ignores cards that lay on the carpet itself.
bool RedCarpet::Accepts(const PlayRegularCardAction& play) const {
    auto* condition = Current();
    bool layOnCarpet = play.BlockingCards.Contains(Id);
    if (!condition || !play.Success() || layOnCarpet)
        return false;
    auto* filterable = play.BaseCard.AsFilterable();
    return filterable && filterable->IsMatching(condition->CardFilter);
}

void RedCarpet::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    auto* play = dynamic_cast<PlayRegularCardAction*>(&owner);
    if (play && IsOpen() && Accepts(*play))
        actions.push_back(&Controller.Make<RedCarpetAction>(*this, *play));
}
