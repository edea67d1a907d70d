#pragma once

#include "View/Common/ButtonAl.h"

// Contains a button and everything that is shown and hidden together with it.
class ButtonWithHolder : public Component {
public:
    Ref<ButtonAl> mainButton;
};
