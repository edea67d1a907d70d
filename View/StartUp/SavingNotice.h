#pragma once

#include "Utility/Files/DiskTrouble.h"
#include "View/Popup/AlertPopup.h"

// Tells the player once that the progress can't be saved. Repeats it when the player returns to the game, and may have made room on the
// disk, or asks for something that must be saved. Also tells when saving works again.
class SavingNotice : public ActorSingletonPersistent<SavingNotice> {
public:
    static const std::string& Explain(DiskTrouble trouble);  // returns a translated text
    // Call it when the player has asked for something that must be saved before it is sent to the server, and that wasn't possible.
    // Tells the player whether the disk or the server is the reason.
    static void ExplainUnsentRequest();

private:
    void OnCreated() override;
    void OnStarted() override { StartRoutine(Watch()); }
    Routine Watch();
    void Tell();

    Ref<AlertPopup> _popup;
};
