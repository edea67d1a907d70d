#pragma once

#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "Records/Guilds/GuildMessage.h"
#include "View/Home/ApplicationHeader.h"

// Whoever helps the team gets coins. They fly from the row that was tapped into the header, which shows itself for that time
// in place of the page's name.
class GuildsDonationFlyout : public Component {
public:
    Ref<SceneObject> viewHolder;    // of the page: somewhere below it is the chat
    Ref<SceneObject> flyoutHolder;  // of the amounts that rise
    TemplateRef coinsAmountFlyoutComponent;
    TemplateRef header;
    Ref<SceneObject> headerHolder;
    Ref<Label> screenName;
    float fadeOutDuration = 0.6f, coinFlyInDuration = 1;

private:
    void OnCreated() override;
    void OnSuccessDonation(const std::shared_ptr<GuildMessage>& message);
    void OnSuccessClaimBattlePassGift(const std::shared_ptr<GuildMessage>& message);
    Vector3 StartOf(const GuildMessage& message) const;
    Routine StartFlyingFlow(Vector3 from, int32_t amount);
    void ShowHeader();
    void FadeOut();

    Ref<ApplicationHeader> _header;  // only while something flies
    int _flights = 0;
};
