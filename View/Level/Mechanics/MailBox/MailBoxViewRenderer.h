#pragma once

#include "View/Level/CollectingViewRenderer.h"
#include "View/Level/ProgressUnits.h"

// A mailbox with a mark for each letter. Its flag goes up with the last one.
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
