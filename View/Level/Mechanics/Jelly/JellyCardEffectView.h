#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// Jelly hides the whole card, which lies face down below it until the jelly has melted.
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
    bool ShowsCard() const;

    bool _isThere = false;  // as it was drawn last: it stays until it is hit
    bool _isFirst = true;
};
