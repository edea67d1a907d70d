#pragma once

#include "View/LiveEvents/LiveEventPopups.h"

// Explains the album. Its title is the name of the album.
class PuzzleCollectionTutorialPopup : public LiveEventTutorialPopup {
public:
    Ref<Label> title;

    static void Show();

private:
    void OnStart() override;
};
