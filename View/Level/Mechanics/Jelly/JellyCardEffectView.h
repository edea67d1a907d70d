#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// Jelly that hides a whole card. The card lies face down below it until the jelly has melted.
class JellyCardEffectView final : public CoverCardEffectView {
public:
    TemplateRef redDestroyVfx, blackDestroyVfx;

    void UpdateView() override;
    bool CanRevealCard() const override { return !_isThere; }
    void OnFaceUp() override;
    void OnFaceDown() override {}
    void OnPlay() override;
    void OnPropellerAttached() override { Object().SetActive(false); }

private:
    void OnAttached() override;
    void UpdateImage() override;
    bool IsRed() const;
    bool MustLieFaceUp() const;

    bool _isThere = false;  // whether the jelly was last shown; it stays until the view of a move calls OnPlay()
    bool _isFirstUpdate = true;
};
