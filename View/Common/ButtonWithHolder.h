#pragma once

#include "View/Common/ButtonAl.h"

// Holds a button that comes and goes as a whole.
class ButtonWithHolder : public Component {
public:
    Ref<ButtonAl> mainButton;
};
