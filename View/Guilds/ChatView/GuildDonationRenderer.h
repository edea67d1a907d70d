#pragma once

#include "Engine/Lists/Slider.h"
#include "View/Common/ButtonAl.h"
#include "View/Guilds/ChatView/GuildMessageRenderer.h"

// A message in the chat: a member asks for lives or for shards (album scraps). Players who help get coins.
class GuildDonationRenderer : public BaseGuildChatElementRenderer {
public:
    Ref<UsernameViewController> usernameViewController;
    Ref<UserProfileComponent> userProfile;
    Ref<Slider> progressBar;
    Ref<Label> progressLabel;
    Ref<ButtonAl> btnHelp;  // hidden if it is the player's own request
    Ref<AtlasImage> btnHelImg;
    Ref<SceneObject> imgHeart;
    bool isCollection = false;

private:
    void OnDataChanged() override;
    void ShowProgress(const DonationMessage& donation, bool animate);
    void OnHelpClicked();
    const std::optional<DonationMessage>& Donation() const;

    int64_t _shownId = 0;
};
