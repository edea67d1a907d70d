#pragma once

#include "Utility/Files/DiskTrouble.h"
#include "View/Popup/AlertPopup.h"

// Says once that the progress can't be saved, again to whoever comes back to the game and could have made room or asks for
// something that has to be saved, and when all is well again.
class SavingNotice : public ActorSingletonPersistent<SavingNotice> {
public:
    static const std::string& Explain(DiskTrouble trouble);  // in the player's language
    // To whoever has tapped on what must be on the disk before the server hears of it, and nothing came of it.
    static void ShowWhyUnheard();

private:
    void OnCreated() override;
    void OnStarted() override { StartRoutine(Watch()); }
    Routine Watch();
    void Tell();

    Ref<AlertPopup> _popup;
};
