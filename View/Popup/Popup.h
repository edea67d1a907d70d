#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Images/RawImage.h"
#include "View/Popup/PopupManager.h"

// Base of every popup. Each has a static Show that opens its template and hands over its arguments at once, so they are
// there when OnStart runs.
class Popup : public Component {
public:
    Ref<AtlasImage> background;   // dims what lies below, as far as the template says
    Ref<RawImage> rawBackground;
    Ref<SceneObject> mainHolder;  // the sheet itself
    bool fadeBackground = true;
    float startAnimationAlpha = 0, animationAlpha = 0.9f, animationDuration = 0.5f;
    bool scaleMainHolder = true;
    Vector3 startScaleAnimation{0.8f, 0.8f, 1}, maxScaleAnimation{1.05f, 1.05f, 1.05f};

    virtual void Close();
    float PopupWidth() const { return Object().Size().x; }

    // Stays over a change of scenes and goes when the new one is there.
    Routine WaitForClose(std::string sceneName);

protected:
    template <class T>
    static Ref<T> FromTemplate(std::string_view path) {
        return PopupManager::Instance().Show(path)->Object().Get<T>();
    }

    // What it can't do without: arguments of its Show, or a running event. Whoever looks at its template alone has neither, and sees
    // it as it is laid out.
    virtual bool HasContent() const { return true; }
    virtual void OnStart() {}
    virtual void OnClose() {}
    virtual void StartOpenAnimation();
    void OnStarted() override;

private:
    void FadeIn(Ref<Graphic> image);

    bool _isClosed = false;
};
