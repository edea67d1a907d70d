#pragma once

#include "View/Level/CollectingViewRenderer.h"
#include "View/Level/ProgressUnits.h"

// View of a mailbox, with a mark for each letter that it needs. Its flag goes up when the last letter arrives.
class MailBoxViewRenderer final : public CollectingViewRenderer {
public:
    Ref<SceneObject> myPanelRect, flag, envEntryPos;
    Ref<ProgressUnits> progressBar;

    void Initialize() override { progressBar->SetTotal(Data->TotalAmount()); }
    void OnFill() override;
    Ref<SceneObject> Entry() const override { return envEntryPos; }

protected:
    void ShowAmount(int amount, float duration) override;
};
