#pragma once

#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "Records/Guilds/GuildMessage.h"
#include "View/Home/ApplicationHeader.h"

// Animates the coins that the player gets for helping the team. They fly from the tapped row into the header, which replaces the name of
// the page during that time.
class GuildsDonationFlyout : public Component {
public:
    Ref<SceneObject> viewHolder;    // contains the chat
    Ref<SceneObject> flyoutHolder;  // parent of the rising labels with the amounts
    TemplateRef coinsAmountFlyoutComponent;
    TemplateRef header;
    Ref<SceneObject> headerHolder;
    Ref<Label> screenName;
    float fadeOutDuration = 0.6f, coinFlyInDuration = 1;

private:
    void OnCreated() override;
    void OnSuccessDonation(const std::shared_ptr<GuildMessage>& message);
    void OnSuccessClaimBattlePassGift(const std::shared_ptr<GuildMessage>& message);
    Vector3 FindStartPosition(const GuildMessage& message) const;
    Routine StartFlyingFlow(Vector3 from, int32_t amount);
    void ShowHeader();
    void FadeOut();

    Ref<ApplicationHeader> _header;  // exists only while coins fly
    int _runningFlights = 0;
};
