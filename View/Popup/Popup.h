#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Images/RawImage.h"
#include "View/Popup/PopupManager.h"

// Base of every popup. Each popup class has a static Show() that creates it from its template and sets its
// arguments. OnStart() runs after Show() has returned.
class Popup : public Component {
public:
    Ref<AtlasImage> background;   // dims the screen behind the popup; the template's alpha says how much
    Ref<RawImage> rawBackground;
    Ref<SceneObject> mainHolder;  // the sheet of the popup, without the background
    bool fadeBackground = true;
    float startAnimationAlpha = 0, animationAlpha = 0.9f, animationDuration = 0.5f;
    bool scaleMainHolder = true;
    Vector3 startScaleAnimation{0.8f, 0.8f, 1}, maxScaleAnimation{1.05f, 1.05f, 1.05f};

    virtual void Close();
    float PopupWidth() const { return Object().Size().x; }

    // Keeps the popup open during a change of scenes, and closes it when the scene `sceneName` has loaded.
    Routine WaitForClose(std::string sceneName);

protected:
    template <class T>
    static Ref<T> FromTemplate(std::string_view path) {
        return PopupManager::Instance().Show(path)->Object().Get<T>();
    }

    // Returns whether the popup has everything that it needs, such as arguments of its Show() or a running event. If not, OnStart() isn't
    // called. So a developer can look at the template alone, with ./play --show.
    virtual bool HasContent() const { return true; }
    virtual void OnStart() {}
    virtual void OnClose() {}
    virtual void StartOpenAnimation();
    void OnStarted() override;

private:
    void FadeIn(Ref<Graphic> image);

    bool _isClosed = false;
};
