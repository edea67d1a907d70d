#pragma once

#include "Engine/Scene/Component.h"

class CardViewRenderer;

// The shadow right below a card, as wide as what is seen of it while it turns over.
class CardShadow : public Component {
private:
    void OnLayout() override;
    float SeenHeight() const;

    Ref<CardViewRenderer> _card;
};
