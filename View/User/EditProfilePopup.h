#pragma once

#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Lists/ScrollRect.h"
#include "Engine/Templates/Template.h"
#include "View/Common/ButtonAl.h"
#include "View/Common/TabButton.h"
#include "View/Popup/Popup.h"

class ChoseProfileImageBaseRenderer;
class UserProfileComponent;
class UsernameViewController;

// Lets the player change picture, frame and badge. A new picture or frame is only a preview until the player saves it; a new badge is saved
// at once.
class EditProfilePopup : public Popup {
public:
    Ref<UserProfileComponent> userProfile;
    Ref<UsernameViewController> lblUsername;
    Ref<TabButton> avatarTab, frameTab, badgeTab;
    Ref<ScrollRect> contentHolder;
    Ref<CustomGridLayoutGroup> contentGridLayout;
    TemplateRef profilePicRenderer, facebookProfileRenderer, frameRenderer, badgeRenderer;
    Ref<ButtonAl> btnSave;

    static Ref<EditProfilePopup> Show();
    void Close() override;  // asks whether to save changes

private:
    enum class Tab : uint8_t { Picture, Frame, Badge };

    void OnStart() override;
    void OnProfilesClicked() { SelectTab(Tab::Picture); }
    void OnFramesClicked() { SelectTab(Tab::Frame); }
    void OnBadgeClicked() { SelectTab(Tab::Badge); }
    void OnBtnSaveClicked();
    void OnEditNameClicked();

    void SelectTab(Tab tab);
    void ShowTab();
    void AddPictures();
    void AddFrames();
    void AddBadges();
    template <class T>
    T& AddChoice(const TemplateRef& renderer);
    void ShowChoice();
    bool HasChanges() const;

    Tab _tabSelected = Tab::Picture;
    int64_t _imgId = 0;  // the chosen picture and frame, which may not be saved yet
    int32_t _frameId = 0;
    std::vector<Ref<ChoseProfileImageBaseRenderer>> _renderers;  // the choices of the current tab
};
