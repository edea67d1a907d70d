#include "View/User/UsernameViewController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/User/UserModel.h"
#include "Settings/VisualSettings.h"

#include <utility>

COMPONENT(UsernameViewController, Component, usernameLabel, usernameOutline, usernameShiny, disableOutline, keepsColour)

void UsernameViewController::OnCreated() {
    UserModel::Instance().ProfileUpdatedEvent.Subscribe(*this, [this] {
        if (_user.IsMe())
            SetUser(UserModel::Instance().Me);
    });
}

void UsernameViewController::SetUser(const ::User& user) {
    _user = user;
    Refresh();
}

// Shows the name. The name of a player with the Season Pass gleams and has colours of its own.
void UsernameViewController::Refresh() {
    if (!_startUsernameColor) {  // not in OnCreated(), because the label gets the colour of its style later
        _startUsernameColor = usernameLabel->colour;
        _outlineColor = usernameOutline->effectColour;
    }
    ShowName();

    bool hasPass = _user.HasBattlePass();
    usernameShiny->SetEnabled(hasPass);
    if (keepsColour) {
        usernameOutline->SetEnabled(!disableOutline);
        return;
    }

    auto& settings = VisualSettings::Instance();
    auto passTextColour = settings.battlePassUsernameColor;
    auto passOutlineColour = settings.battlePassOutlineColor;
    if (_startUsernameColor->g > 0.5f)  // light text is on a dark background, where dark text can't be read
        std::swap(passTextColour, passOutlineColour);

    usernameLabel->colour = hasPass ? passTextColour : *_startUsernameColor;
    usernameOutline->effectColour = hasPass ? passOutlineColour : _outlineColor;
    usernameOutline->SetEnabled(hasPass || !disableOutline);
}

// A player who hasn't chosen a name yet sees the word "You".
void UsernameViewController::ShowName() {
    if (_user.IsMe() && !UserModel::Instance().IsUsernameSetByUser()) {
        usernameLabel->SetTerm("username_you");
        return;
    }
    usernameLabel->term.clear();  // otherwise an empty name would show the old term
    usernameLabel->SetText(_user.username);
}
