#pragma once

#include "Engine/Text/InputField.h"
#include "View/Guilds/JoinGuildTabView.h"

// Searches for teams by name.
class SearchGuildTabView : public GuildsTabView {
public:
    Ref<InputField> inputField;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnBtnSearchClicked();
    void OnClearButtonClicked();
    Routine Search();

    std::string _pendingQuery;  // the text of a search that has no answer yet
    RunningRoutine _searching;
};
