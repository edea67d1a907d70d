#include "View/Level/Mechanics/MailBox/MailBoxViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(MailBoxViewRenderer, CollectingViewRenderer, myPanelRect, flag, envEntryPos, progressBar)

// Shows how many letters have arrived. The flag goes up with the last one.
void MailBoxViewRenderer::ShowAmount(int amount, float duration) {
    progressBar->Show(amount, duration);

    constexpr Vector3 Up, Down{0, 0, 90};
    constexpr float FlagDuration = 0.15f;  // short, so that the flag is up before the mailbox disappears
    auto flagRotation = amount >= Data->TotalAmount() ? Up : Down;
    Tween::KillAll(*flag);
    if (duration > 0)
        Tween::LocalRotate(flag, flagRotation, FlagDuration).Ease(Ease::OutBack);
    else
        flag->SetLocalDegrees(flagRotation);
}

void MailBoxViewRenderer::OnFill() {
    CollectingViewRenderer::OnFill();
    Shake(myPanelRect, 0.15f, 10, 45);
    AudioManager::Instance().PlaySfx("Level/mail_box_fill");
}
