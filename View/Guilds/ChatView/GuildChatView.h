#pragma once

#include "Engine/Effects/ColourEffect.h"
#include "Engine/Text/InputField.h"
#include "View/Common/ButtonAl.h"
#include "View/Guilds/ChatView/GuildsList.h"

// The team's page for those who are in one: its chat, a line to write, and two buttons to ask the others for help.
class GuildChatView : public Component {
public:
    Ref<AtlasImage> emblem;
    Ref<Label> guildName;
    Ref<SceneObject> listHolder;  // hidden until the first messages are there
    Ref<SceneObject> loadingCircle;  // meanwhile
    Ref<SceneObject> noNetwork;      // says why there are none
    Ref<GuildsList> chatList;
    Ref<SceneObject> writeField;
    Ref<Label> writeText;
    Ref<InputField> keyboard;  // over the buttons while the player writes

    Ref<ButtonAl> requestButton, btnShardRequest;  // for lives, for scraps
    Ref<ColourEffect> heartEffect, shardEffect;

private:
    void OnStarted() override;
    void OnUpdate() override;
    Routine ShowFlow();
    bool Follow();  // the model; true when there is something new
    void OnDonationsUpdated(const std::shared_ptr<GuildMessage>& message);
    void SecondsTick();
    void OnTeamInfoClicked();

    void ShowRequestButtons();
    void CreateLifeDonationRequest();
    void CreateShardsDonationRequest();
    void OnWantToSendMessage();
    void OnSubmitted();
    void ShowRefused();

    std::string _refused;  // that the player is sending again
    float _writeWidth = 0;  // beside both buttons
    int _totalSeconds = 0;  // since the times in the chat were right
};
