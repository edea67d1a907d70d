#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

class Popup;

// The popups that are open: the children of one canvas above everything else, the newest on top. There is no queue; who
// wants to show several one after another waits until none is left.
class PopupManager : public ActorSingletonPersistent<PopupManager> {
public:
    static constexpr int SortingOrder = 1000, AbovePopups = SortingOrder + 1;

    Event<Ref<Popup>> OnPopupShown{"popup shown"}, OnPopupClose{"popup closed"};

    Ref<Popup> Show(std::string_view path);
    Ref<Popup> TopPopup() const;
    int NumOfPopups() const { return Object().ChildCount(); }
    void Close(Popup& popup);  // by the popup itself
    void RemoveAllPopups();
    bool IsRemovingAll() const { return _isRemovingAll; }  // also those that don't want to close

    template <class T>
    Ref<T> GetPopup() const {
        auto open = Object().FindAllBelow<T>();
        return open.empty() ? Ref<T>() : open.front();
    }

private:
    void OnCreated() override;

    bool _isRemovingAll = false;
    uint64_t _lastDimmed = 0;  // the frame in which a popup that dimmed the screen was closed
};
