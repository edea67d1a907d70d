#pragma once

#include "Engine/Effects/OutlineEffect.h"
#include "Engine/Effects/ShineEffect.h"
#include "Engine/Text/Label.h"
#include "Records/User/User.h"

#include <optional>

// A player's name, used wherever the game names a player. The name gleams if the player has the Season Pass.
class UsernameViewController : public Component {
public:
    Ref<Label> usernameLabel;
    Ref<OutlineEffect> usernameOutline;
    Ref<ShineEffect> usernameShiny;
    bool disableOutline = true;  // true: only names of players with the Season Pass have an outline; with keepsColour, no name has
    bool keepsColour = false;    // for backgrounds on which the colours of the Season Pass can't be read; the name then only gleams

    void SetUser(const ::User& user);
    void Refresh();

private:
    void OnCreated() override;
    void ShowName();

    ::User _user;
    std::optional<Colour> _startUsernameColor;
    Colour _outlineColor;
};
