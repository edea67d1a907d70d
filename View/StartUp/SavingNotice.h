#pragma once

#include "Utility/Files/DiskTrouble.h"
#include "View/Popup/AlertPopup.h"

// Tells the player once that the progress can't be saved. Repeats the message when the player comes back to the game, perhaps after freeing
// disk space, or asks for something that must be saved first. Also tells the player when saving works again.
class SavingNotice : public ActorSingletonPersistent<SavingNotice> {
public:
    static const std::string& Explain(DiskTrouble trouble);  // returns a translated text
    // Call it when a request of the player got no answer, or wasn't sent because it couldn't be saved first. Tells the player whether the
    // disk or the server is the reason.
    static void ExplainUnsentRequest();

private:
    void OnCreated() override;
    void OnStarted() override { StartRoutine(Watch()); }
    Routine Watch();
    void ShowNotice();

    Ref<AlertPopup> _popup;
};
