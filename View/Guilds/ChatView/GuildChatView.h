#pragma once

#include "Engine/Effects/ColourEffect.h"
#include "Engine/Text/InputField.h"
#include "View/Common/ButtonAl.h"
#include "View/Guilds/ChatView/GuildsList.h"

// The page for players who are in a team: the chat, a text field, and two buttons that ask the other members for help.
class GuildChatView : public Component {
public:
    Ref<AtlasImage> emblem;
    Ref<Label> guildName;
    Ref<SceneObject> listHolder;  // hidden while the messages are loading
    Ref<SceneObject> loadingCircle;  // shown while the messages are loading
    Ref<SceneObject> noNetwork;      // shown if the messages couldn't be loaded
    Ref<GuildsList> chatList;
    Ref<SceneObject> writeField;
    Ref<Label> writeText;
    Ref<InputField> keyboard;  // over the buttons while the player writes

    Ref<ButtonAl> requestButton, btnShardRequest;  // requestButton asks for lives, btnShardRequest for shards (album scraps)
    Ref<ColourEffect> heartEffect, shardEffect;

private:
    void OnStarted() override;
    void OnUpdate() override;
    Routine ShowFlow();
    bool UpdateMessages();
    void OnDonationsUpdated(const std::shared_ptr<GuildMessage>& message);
    void SecondsTick();
    void OnTeamInfoClicked();

    void ShowRequestButtons();
    void CreateLifeDonationRequest();
    void CreateShardsDonationRequest();
    void OnWantToSendMessage();
    void OnSubmitted();
    void ShowRefusedMessage();

    std::string _refusedMessage;  // the refused message that the player is sending again
    float _writeWidth = 0;  // width of the text field beside both buttons
    int _totalSeconds = 0;  // since the times in the chat were updated
};
