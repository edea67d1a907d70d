#pragma once

#include "Engine/Lists/Slider.h"
#include "View/Common/ButtonAl.h"
#include "View/Guilds/ChatView/GuildMessageRenderer.h"

// Somebody asks for lives, or for scraps of the album. Whoever helps gets coins.
class GuildDonationRenderer : public BaseGuildChatElementRenderer {
public:
    Ref<UsernameViewController> usernameViewController;
    Ref<UserProfileComponent> userProfile;
    Ref<Slider> progressBar;
    Ref<Label> progressLabel;
    Ref<ButtonAl> btnHelp;  // not on the own request
    Ref<AtlasImage> btnHelImg;
    Ref<SceneObject> imgHeart;
    bool isCollection = false;

private:
    void OnDataChanged() override;
    void ShowProgress(const DonationMessage& donation, bool isNews);
    void OnHelpClicked();
    const std::optional<DonationMessage>& Donation() const;

    int64_t _shownId = 0;
};
