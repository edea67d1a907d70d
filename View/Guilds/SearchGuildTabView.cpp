#include "View/Guilds/SearchGuildTabView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Utility/Text/StringExtensions.h"
#include "View/Common/Toast.h"

COMPONENT(SearchGuildTabView, GuildsTabView, inputField, OnBtnSearchClicked, OnClearButtonClicked)

void SearchGuildTabView::OnCreated() {
    GuildsTabView::OnCreated();
    inputField->characterLimit = decltype(GuildInfo::name)::MaxLetters;
}

// Repeats a search that ended without an answer because the player looked at another tab.
void SearchGuildTabView::OnEnabled() {
    if (!_pendingQuery.empty())
        _searching = StartRoutine(Search());
}

// Searches for teams whose name contains the text that the player has entered.
void SearchGuildTabView::OnBtnSearchClicked() {
    std::string query(StringUtil::Trim(inputField->Text()));
    if (StringUtil::CountLetters(query) < 3) {
        inputField->Focus();
        Toast::ShowTerm("Guilds/guild_search_tab_min_characters");
        return;
    }
    if (_searching.IsRunning())
        return;

    _pendingQuery = std::move(query);
    _searching = StartRoutine(Search());
}

void SearchGuildTabView::OnClearButtonClicked() {
    _searching.Stop();
    _pendingQuery.clear();
    guildsList->Clear();
    nothing->SetActive(false);
    inputField->SetText("");
}

// Asks the server for the teams. Stops when the player opens another tab, and then keeps _pendingQuery for OnEnabled().
Routine SearchGuildTabView::Search() {
    loadingCircle->SetActive(true);
    guildsList->Clear();
    nothing->SetActive(false);
    Finally hideLoadingCircle([this] {
        if (loadingCircle)
            loadingCircle->SetActive(false);
    });

    auto guilds = co_await GuildsModel::Instance().SearchGuilds(_pendingQuery);
    _pendingQuery.clear();
    ShowGuilds(guilds);
}
