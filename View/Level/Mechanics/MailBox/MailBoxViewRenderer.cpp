#include "View/Level/Mechanics/MailBox/MailBoxViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(MailBoxViewRenderer, CollectingViewRenderer, myPanelRect, flag, envEntryPos, progressBar)

void MailBoxViewRenderer::ShowAmount(int amount, float duration) {
    constexpr Vector3 Up, Down{0, 0, 90};
    constexpr float TimeToSpring = 0.15f;  // short, so that the flag is up before the mailbox disappears
    auto wanted = amount >= Data->TotalAmount() ? Up : Down;
    progressBar->Show(amount, duration);
    Tween::KillAll(*flag);
    if (duration > 0)
        Tween::LocalRotate(flag, wanted, TimeToSpring).Ease(Ease::OutBack);
    else
        flag->SetLocalDegrees(wanted);
}

void MailBoxViewRenderer::OnFill() {
    CollectingViewRenderer::OnFill();
    Shake(myPanelRect, 0.15f, 10, 45);
    AudioManager::Instance().PlaySfx("Level/mail_box_fill");
}
