#include "View/StartUp/SavingNotice.h"

#include "Model/Save/SaveGameManager.h"
#include "Utility/Words.h"
#include "View/Common/Toast.h"

namespace {
bool CanSave() { return SaveGameManager::Instance().Trouble() == DiskTrouble::None; }
}  // namespace

const std::string& SavingNotice::Explain(DiskTrouble trouble) {
    return trouble == DiskTrouble::Full ? Words::Translate("trouble_no_room") : Words::Translate("trouble_no_writing");
}

// Something that the player wanted couldn't be sent. Says whether the disk or the connection is the reason.
void SavingNotice::ExplainUnsentRequest() {
    if (CanSave())
        Toast::ShowNoAnswer();
    else
        Instance().ShowNotice();
}

void SavingNotice::OnCreated() {
    ActorSingletonPersistent::OnCreated();
    World::Get().onFromBackground.Subscribe(*this, &SavingNotice::ShowNotice);
}

void SavingNotice::ShowNotice() {
    if (CanSave() || _popup)
        return;
    _popup = AlertPopup::ShowError(Explain(SaveGameManager::Instance().Trouble()));
}

// Tells the player when the progress can't be saved any more, and when saving works again.
Routine SavingNotice::Watch() {
    while (true) {
        co_await Until([] { return !CanSave(); });
        ShowNotice();

        // A nearly full disk may accept one save and refuse the next. So wait until saving has worked for some time.
        while (!CanSave()) {
            co_await Until(&CanSave);
            co_await Seconds(20);
        }
        Toast::ShowTerm("trouble_saved_again");
    }
}
