#pragma once

#include "Utility/Files/DiskTrouble.h"
#include "View/Popup/AlertPopup.h"

// Says once that the progress can't be saved, again to whoever comes back to the game and could have made room, and when
// all is well again.
class SavingNotice : public ActorSingletonPersistent<SavingNotice> {
public:
    static const std::string& Explain(DiskTrouble trouble);  // in the player's language

private:
    void OnCreated() override;
    void OnStarted() override { StartRoutine(Watch()); }
    Routine Watch();
    void Tell();

    Ref<AlertPopup> _popup;
};
