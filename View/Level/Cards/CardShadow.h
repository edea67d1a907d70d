#pragma once

#include "Engine/Scene/Component.h"

class CardViewRenderer;

// The shadow below a card. It gets narrower with the card while the card turns over.
class CardShadow : public Component {
private:
    void OnLayout() override;
    float VisibleHeight() const;

    Ref<CardViewRenderer> _card;
};
