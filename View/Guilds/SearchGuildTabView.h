#pragma once

#include "Engine/Text/InputField.h"
#include "View/Guilds/JoinGuildTabView.h"

// Teams by their name.
class SearchGuildTabView : public GuildsTabView {
public:
    Ref<InputField> inputField;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnBtnSearchClicked();
    void OnClearButtonClicked();
    Routine Search();

    std::string _unanswered;  // what is being searched for
    RunningRoutine _searching;
};
