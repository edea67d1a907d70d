#include "View/Popup/PopupManager.h"

#include "Engine/Frame/Time.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Scene/DrawOrder.h"
#include "Engine/Templates/ComponentTable.h"
#include "View/Common/CanvasUtil.h"
#include "View/Popup/Popup.h"

COMPONENT(PopupManager, Component)

void PopupManager::OnCreated() {
    ActorSingletonPersistent::OnCreated();
    Object().SetName("Popups");
    Object().SetAnchors({0, 0}, {1, 1});
    Object().SetSizeDelta({});
    CanvasUtil::AddCanvasAndRaycaster(Object(), SortingOrder);
}

Ref<Popup> PopupManager::Show(std::string_view path) {
    auto popup = SceneObject::FromTemplate(path, Object())->Get<Popup>();
    if (auto* renderer = Renderer::Current())
        renderer->StartPopups();
    popup->Object().MoveToFront();
    // If another popup has only just closed, the screen still looks dimmed. So show the new background at once, without fading in.
    if (_lastDimmed != 0 && Time::Frame() <= _lastDimmed + 1)
        popup->fadeBackground = false;
    OnPopupShown.Raise(popup);
    return popup;
}

Ref<Popup> PopupManager::TopPopup() const {
    int count = NumOfPopups();
    return count == 0 ? Ref<Popup>() : Object().Child(count - 1)->Find<Popup>();
}

void PopupManager::Close(Popup& popup) {
    auto isDark = [](auto& image) { return image && DrawOrder::IsInSight(image->Object()); };  // false if the popup has already faded out
    if (isDark(popup.background) || isDark(popup.rawBackground))
        _lastDimmed = Time::Frame();
    popup.Object().SetParent(World::Get().SceneRoot());
    popup.Object().SetActive(false);
    if (auto* renderer = Renderer::Current(); renderer && NumOfPopups() == 0)
        renderer->EndPopups();
    OnPopupClose.Raise(popup);
}

void PopupManager::RemoveAllPopups() {
    bool wasRemoving = std::exchange(_isRemovingAll, true);
    Finally finish([this, wasRemoving] { _isRemovingAll = wasRemoving; });
    for (auto& popup : Object().FindAllInSubtree<Popup>(true))
        if (popup)
            Guard("closing a popup", [&] { popup->Close(); });
    Object().DestroyChildren();
}
