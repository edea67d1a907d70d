#pragma once

#include "Engine/Effects/OutlineEffect.h"
#include "Engine/Effects/ShineEffect.h"
#include "Engine/Text/Label.h"
#include "Records/User/User.h"

#include <optional>

// A player's name, wherever somebody is named. With the season pass it gleams.
class UsernameViewController : public Component {
public:
    Ref<Label> usernameLabel;
    Ref<OutlineEffect> usernameOutline;
    Ref<ShineEffect> usernameShiny;
    bool disableOutline = true;  // only pass holders have one
    bool keepsColour = false;    // where theirs can't be read: it only gleams

    const ::User& User() const { return _user; }
    void SetUser(const ::User& user);
    void Refresh();

private:
    void OnCreated() override;
    void ShowName();

    ::User _user;
    std::optional<Colour> _startUsernameColor;
    Colour _outlineColor;
};
