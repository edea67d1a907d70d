#pragma once

#include "GameMechanics/Mechanics/MailBox/MailBoxSettings.h"
#include "GameMechanics/TableElements/CollectingElement.h"

// A mailbox that covers some cards. It puts letters onto other cards and leaves the table when all letters have come back.
class MailBox final : public CollectingElement {
public:
    MailBox(SolitaireEngine& engine, MailBoxSettings& settings) : CollectingElement(engine, settings), SettingsInfo(settings) {}

    MailBoxSettings& SettingsInfo;

    bool IsMine(const BaseCardEffect& ingredient) const override;
    void OnInitialized() override;

protected:
    BaseCardEffect& CreateIngredientCardEffect(Card& card) override;
};
