#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

class Popup;

// Holds all open popups. They are the children of one canvas above everything else, the newest on top. There is no queue: to
// show several popups one after another, wait until none is open.
class PopupManager : public ActorSingletonPersistent<PopupManager> {
public:
    static constexpr int SortingOrder = 1000, AbovePopups = SortingOrder + 1;

    Event<Ref<Popup>> OnPopupShown{"popup shown"}, OnPopupClose{"popup closed"};

    Ref<Popup> Show(std::string_view path);
    Ref<Popup> TopPopup() const;
    int NumOfPopups() const { return Object().ChildCount(); }
    void Close(Popup& popup);  // for Popup::Close() only
    void RemoveAllPopups();
    bool IsRemovingAll() const { return _isRemovingAll; }  // while true, popups must not refuse to close

    template <class T>
    Ref<T> GetPopup() const {
        auto open = Object().FindAllInSubtree<T>();
        return open.empty() ? Ref<T>() : open.front();
    }

private:
    void OnCreated() override;

    bool _isRemovingAll = false;
    uint64_t _lastDimmedFrame = 0;  // the frame in which a popup that dimmed the screen was closed
};
