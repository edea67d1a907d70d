#include "View/Guilds/ChatView/GuildChatView.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Model/Rewards/AlbumGifts.h"
#include "Settings/GuildSettings.h"
#include "Settings/VisualSettings.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/TimeUtil.h"
#include "View/Common/Toast.h"
#include "View/Debug/DebugCommand.h"
#include "View/Guilds/GuildInfoPopup.h"
#include "View/StartUp/SavingNotice.h"

COMPONENT(GuildChatView, Component, emblem, guildName, listHolder, loadingCircle, noNetwork, chatList, writeField, writeText, keyboard,
          requestButton, btnShardRequest, heartEffect, shardEffect, CreateLifeDonationRequest, CreateShardsDonationRequest,
          OnWantToSendMessage, OnSubmitted, OnTeamInfoClicked)

// Shows the chat of the player's team, and keeps it up to date. A single message that arrives scrolls into view. If several arrive at once,
// for example after the game was in the background, the end of the chat is shown without scrolling.
void GuildChatView::OnStarted() {
    auto& model = GuildsModel::Instance();
    model.OnGuildMessageUpdated.Subscribe(*this, [this](auto& event) {
        if (!event.IsSingleMessage)
            return;
        bool hasNewMessage = UpdateMessages();
        if (hasNewMessage)
            chatList->ScrollToLastCell();
    });
    model.OnMultipleMessagesReceived.Subscribe(*this, [this] {
        bool hasNewMessage = UpdateMessages();
        chatList->RefreshVisible();  // other members may have helped
        if (hasNewMessage)
            chatList->ShowLastCell();
    });
    model.OnDonationsUpdated.Subscribe(*this, &GuildChatView::OnDonationsUpdated);
    model.OnCollectionDonationUpdated.Subscribe(*this, &GuildChatView::OnDonationsUpdated);
    model.OnMessageRemoved.Subscribe(*this, [this](auto&, int) { UpdateMessages(); });
    model.OnProfileUpdated.Subscribe(*this, [this] { chatList->RefreshVisible(); });
    model.OnMessageRefused.Subscribe(*this, &GuildChatView::ShowRefusedMessage);
    model.OnRequestUnanswered.Subscribe(*this, &SavingNotice::ExplainUnsentRequest);
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &GuildChatView::SecondsTick);

    if (auto& guild = model.MyGuild()) {
        guildName->SetText(guild->name);
        emblem->SetSprite(VisualSettings::Instance().GetGuildEmblem(guild->logo));
    }

    keyboard->characterLimit = decltype(ChatMessage::message)::MaxLetters;
    _writeWidth = writeField->Size().x;  // ShowRequestButtons() makes the field wider if one of the buttons is hidden
    ShowRequestButtons();
    ShowRefusedMessage();
    StartRoutine(ShowFlow());
}

// Fills the chat when the page is opened. Shows a loading animation until the messages are there.
Routine GuildChatView::ShowFlow() {
    while (GuildsModel::Instance().FetchingMessages())
        co_await NextFrame();
    listHolder->SetActive(true);
    co_await NextFrame();  // the list has its size only after a layout pass

    // Add the newest messages first and the older ones in the next frames, because measuring a long chat takes time.
    constexpr size_t MessagesPerFrame = 40;
    auto& messages = GuildsModel::Instance().Messages();
    bool isFirstFrame = true;
    while (chatList->Items().size() < messages.size()) {
        auto count = static_cast<std::ptrdiff_t>(std::min(messages.size(), chatList->Items().size() + MessagesPerFrame));
        chatList->UpdateMessages({messages.end() - count, messages.end()});
        if (isFirstFrame)
            chatList->ShowLastCell();
        isFirstFrame = false;
        co_await NextFrame();
    }
    UpdateMessages();  // other messages may have changed meanwhile, even if their number is the same
}

// Returns true if there are new messages. Does nothing until ShowFlow() has begun to fill the list.
bool GuildChatView::UpdateMessages() { return listHolder->IsActiveSelf() && chatList->UpdateMessages(GuildsModel::Instance().Messages()); }

// Updates the row of a request for help after a member has helped. A request with enough help disappears from the chat.
void GuildChatView::OnDonationsUpdated(const std::shared_ptr<GuildMessage>& message) {
    UpdateMessages();
    if (auto row = chatList->GetGuildVisibleItem(*message))
        row->SetData(message);
}

void GuildChatView::SecondsTick() {
    ShowRequestButtons();

    ++_totalSeconds;
    if (_totalSeconds < 60)
        return;
    _totalSeconds = 0;
    chatList->RefreshVisible();  // updates times such as "1m ago"
}

void GuildChatView::OnTeamInfoClicked() {
    if (auto& guild = GuildsModel::Instance().MyGuild())
        GuildInfoPopup::Show(guild);
}

// ---- Asking for help

// Shows a button that asks the team for help, with `sprite` as its background. If the player has asked a short time ago, the button is grey
// and shows how long it takes until the player can ask again.
static void ShowRequest(ButtonAl& button, ColourEffect& iconEffect, const char* sprite, bool isPossible, int64_t nextTimestamp) {
    if (isPossible)
        button.Title->SetTerm("Guilds/donation_btn_request");
    else
        button.Title->SetText(TimeUtil::GetRemainingTimeFormattedString(nextTimestamp));
    button.backgroundImage->SetSprite(isPossible ? sprite : "btn_default_disabled");
    iconEffect.mode = isPossible ? ColourMode::None : ColourMode::Grayscale;
}

// Shows the two buttons that ask the team for help: one for lives, the other for shards (album scraps).
void GuildChatView::ShowRequestButtons() {
    auto& model = GuildsModel::Instance();
    ShowRequest(*requestButton, *heartEffect, "btn_default_normal", model.IsLifeRequestTimeAvailable(), model.NextLifeRequestTimestamp());

    // Without an album, the text field also takes the place of the second button.
    bool hasAlbum = AlbumGifts::Now().canBeUsed;
    auto& shardButton = btnShardRequest->Object();
    shardButton.SetActive(hasAlbum);
    writeField->SetSize({_writeWidth + (hasAlbum ? 0 : shardButton.Size().x), writeField->Size().y});
    if (hasAlbum)
        ShowRequest(*btnShardRequest, *shardEffect, "btn_default_col_purple", model.IsShardRequestTimeAvailable(),
                    model.NextShardRequestTimestamp());
}

// Asks the other members for lives, unless the player has enough lives already or has asked a short time ago.
void GuildChatView::CreateLifeDonationRequest() {
    auto& model = GuildsModel::Instance();
    if (model.IsReachedMaxFreeLivesForDonationRequest()) {
        auto maxLives = std::to_string(GuildSettings::Instance().maxFreeLivesDonationLimit);
        Toast::Show(StringExtensions::SwapPlaceholders(Words::Translate("donation_free_lives_full"), {maxLives}));
        return;
    }
    if (!model.IsLifeRequestTimeAvailable()) {
        Toast::ShowTerm("Guilds/guilds_toast_request_wait");
        return;
    }

    model.CreateDonationRequest();
    ShowRequestButtons();
}

// Asks the other members for shards (album scraps), unless the player has asked a short time ago.
void GuildChatView::CreateShardsDonationRequest() {
    auto& model = GuildsModel::Instance();
    if (!model.IsShardRequestTimeAvailable()) {
        Toast::ShowTerm("Collection/guilds_toast_request_wait");
        return;
    }

    model.CreateCollectionDonationRequest();
    ShowRequestButtons();
}

// ---- Writing messages

// Opens the text field. If the player's last message couldn't be sent, the field contains it, so that the player can send it again.
void GuildChatView::OnWantToSendMessage() {
    keyboard->Object().SetActive(true);
    _refusedMessage = GuildsModel::Instance().RefusedMessage();
    keyboard->SetText(_refusedMessage);
    keyboard->Focus();
}

void GuildChatView::OnUpdate() {
    loadingCircle->SetActive(!listHolder->IsActiveSelf());
    noNetwork->SetActive(listHolder->IsActiveSelf() && GuildsModel::Instance().IsChatUnavailable());
    if (!keyboard->IsFocused())
        keyboard->Object().SetActive(false);
}

void GuildChatView::OnSubmitted() {
    GuildsModel::Instance().SendMessage(keyboard->Text(), _refusedMessage);
    ShowRefusedMessage();
}

// If a message couldn't be sent, shows it in the text field, from where the player can send it again.
void GuildChatView::ShowRefusedMessage() {
    auto refusedMessage = GuildsModel::Instance().RefusedMessage();
    if (refusedMessage.empty())
        writeText->SetTerm("Guilds/chat_input");
    else
        writeText->SetText(refusedMessage);
}

DEBUG_COMMAND("Reset Guild Data", [] { GuildsModel::Instance().ResetRequests(); })
