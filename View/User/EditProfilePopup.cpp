#include "View/User/EditProfilePopup.h"

#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Templates/ComponentTable.h"
#include "Features/Collection/CollectionModel.h"
#include "Model/User/UserModel.h"
#include "Services/Social/FacebookManagerWrapper.h"
#include "Settings/VisualSettings.h"
#include "Utility/Contains.h"
#include "Utility/Log.h"
#include "View/Account/ChangeUsernamePopup.h"
#include "View/Common/SolitaireUIExtensions.h"
#include "View/Popup/AlertPopup.h"
#include "View/User/ProfileChoices.h"
#include "View/User/UsernameViewController.h"

COMPONENT(EditProfilePopup, Popup, userProfile, lblUsername, avatarTab, frameTab, badgeTab, contentHolder, contentGridLayout,
          profilePicRenderer, facebookProfileRenderer, frameRenderer, badgeRenderer, btnSave, OnProfilesClicked, OnFramesClicked,
          OnBadgeClicked, OnBtnSaveClicked, OnEditNameClicked)

// Returns the player's frame. Players who have never chosen one have the first.
static int32_t OwnFrame() {
    auto& frames = VisualSettings::Instance().frameIds;
    int32_t ownFrame = UserModel::Instance().Me.frameId;
    if (ownFrame == 0 && !frames.empty())
        return frames.front();
    return ownFrame;
}

Ref<EditProfilePopup> EditProfilePopup::Show() { return FromTemplate<EditProfilePopup>("UI/UserProfile/EditProfilePopup"); }

// Begins with the player's current picture and frame. If the player has got a new badge, opens the tab of the badges first.
void EditProfilePopup::OnStart() {
    auto& user = UserModel::Instance();
    _imgId = user.Me.imgId;
    _frameId = OwnFrame();
    lblUsername->SetUser(user.Me);
    user.ProfileUpdatedEvent.Subscribe(*this, &EditProfilePopup::ShowChoice);

    bool hasNewBadge = user.HasMissingViewedBadges();
    if (hasNewBadge) {
        _tabSelected = Tab::Badge;
        user.MarkViewedBadges();
    }
    ShowTab();
}

// ---- The tabs

void EditProfilePopup::SelectTab(Tab tab) {
    if (tab == _tabSelected)
        return;
    _tabSelected = tab;
    ShowTab();
}

// Lists all pictures, frames or badges, and marks the player's choice.
void EditProfilePopup::ShowTab() {
    for (auto& [button, tab] : {std::pair{avatarTab, Tab::Picture}, {frameTab, Tab::Frame}, {badgeTab, Tab::Badge}}) {
        if (tab == _tabSelected)
            button->Select();
        else
            button->Deselect();
    }

    _renderers.clear();
    contentGridLayout->Object().DestroyChildren();
    contentGridLayout->childAlignment = _tabSelected == Tab::Badge ? Align::UpperLeft : Align::UpperCenter;
    contentHolder->SetOffset(0);

    switch (_tabSelected) {
    case Tab::Picture: AddPictures(); break;
    case Tab::Frame: AddFrames(); break;
    case Tab::Badge: AddBadges(); break;
    }
    ShowChoice();
}

template <class T>
T& EditProfilePopup::AddChoice(const TemplateRef& renderer) {
    auto choice = SceneObject::FromTemplate(renderer, contentGridLayout->Object())->Get<T>();
    _renderers.push_back(choice);
    return *choice;
}

void EditProfilePopup::AddPictures() {
    if (FacebookManagerWrapper::Instance().IsInitialized())
        AddChoice<ChoseFacebookProfileRenderer>(facebookProfileRenderer);
    for (int32_t id = 1; id <= VisualSettings::Instance().totalProfilesCount; ++id)
        AddChoice<ChoseProfilePicRenderer>(profilePicRenderer).Set(id);

    for (auto& picture : _renderers)  // all that AddChoice() has just added
        picture->OnClickEvent.Subscribe(*this, [this](int64_t id) {
            _imgId = id;
            ShowChoice();
        });
}

void EditProfilePopup::AddFrames() {
    for (int32_t id : VisualSettings::Instance().frameIds) {
        auto& frame = AddChoice<ChoseProfileFrameRenderer>(frameRenderer);
        frame.Set(id);
        frame.OnClickEvent.Subscribe(*this, [this](int64_t clickedId) {
            _frameId = static_cast<int32_t>(clickedId);
            ShowChoice();
        });
    }
}

// Shows the badges that the player has, and those that the album can still bring.
void EditProfilePopup::AddBadges() {
    auto ids = UserModel::Instance().GetUnlockedBadgeIds();
    for (int32_t id : CollectionModel::Instance().GetPossibleBadgeRewardIds()) {
        bool isUnlocked = Contains(ids, id);
        if (!isUnlocked)
            ids.push_back(id);
    }

    for (int32_t id : ids)
        if (SpriteAtlas::Find(Compose("user_badge_", id)))  // skips badges that only a newer version of the game has
            AddChoice<ChoseProfileBadgeRenderer>(badgeRenderer).Set(id);
}

// ---- Current choice

// Shows how the player would look with the chosen picture and frame. They are saved by the Save button. A badge is saved as soon as it is
// chosen, so the player's own one is always shown.
void EditProfilePopup::ShowChoice() {
    auto preview = UserModel::Instance().Me;
    preview.imgId = _imgId;
    preview.frameId = _frameId;
    userProfile->SetUser(preview);

    int64_t selectedId = 0;
    switch (_tabSelected) {
    case Tab::Picture: selectedId = preview.imgId; break;
    case Tab::Frame: selectedId = preview.frameId; break;
    case Tab::Badge: selectedId = preview.badgeId; break;
    }
    for (auto& renderer : _renderers)
        renderer->UpdateSelected(selectedId);

    btnSave->interactable = HasChanges();
    SolitaireUIExtensions::SetMainButtonState(*btnSave, HasChanges());
}

bool EditProfilePopup::HasChanges() const { return _imgId != UserModel::Instance().Me.imgId || _frameId != OwnFrame(); }

void EditProfilePopup::OnBtnSaveClicked() {
    auto& user = UserModel::Instance();
    user.UpdateUserProfile(_imgId, _frameId, user.Me.badgeId);
    Popup::Close();
}

// If the player closes the popup without saving, asks whether to save the changes.
void EditProfilePopup::Close() {
    if (!HasChanges() || PopupManager::Instance().IsRemovingAll()) {
        Popup::Close();
        return;
    }

    auto onAnswer = [this](bool shouldSave) {
        if (shouldSave)
            OnBtnSaveClicked();
        else
            Popup::Close();
    };
    AlertPopup::Show(Words::Translate("UserProfile/edit_profile_quit_editing_title"),
                     Words::Translate("UserProfile/edit_profile_quit_editing_body"), {*this, onAnswer},
                     Words::Translate("UserProfile/edit_profile_quit_edit_save"),
                     Words::Translate("UserProfile/edit_profile_quit_edit_quit"));
}

void EditProfilePopup::OnEditNameClicked() {
    Popup::Close();
    ChangeUsernamePopup::Show(/*isTutorial=*/false);
}
