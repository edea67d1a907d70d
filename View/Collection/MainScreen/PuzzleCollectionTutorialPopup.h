#pragma once

#include "View/LiveEvents/LiveEventPopups.h"

// Explains the album, below its name.
class PuzzleCollectionTutorialPopup : public LiveEventTutorialPopup {
public:
    Ref<Label> title;

    static void Show();

private:
    void OnStart() override;
};
