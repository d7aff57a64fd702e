/*
 * Passes the visibility of interface parts and the way the screen is held to an animator, and
 * raises one static event on which the small widgets renew themselves. Waking finds out which
 * parts the animator knows, and ties level-ups, changes of the active player, VIP changes and
 * closed windows to that event. A loaded player raises it too, but only while the display is
 * enabled. Each enabling sends the animator its whole state again.
 */
#include "windows/main_display/UIMainInterface.h"

#include "economy/boosters/VIP.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/ui/Canvas.h"
#include "state/player/Player.h"
#include "ui/buttons/EnhancedButton.h"
#include "ui/windows/GUIManager.h"

FIELDS(UIMainInterface, hideAnimation)

static const int32_t IsVerticalHash = NameHash("IsVertical");

Canvas* UIMainInterface::myCanvas() const { return GetObject().GetComponentAbove<Canvas>(); }

void UIMainInterface::OnWake() {
    GUIManager::OnUIVisibilityChanged.Add<&UIMainInterface::NeedShowMainUi>(this);
    GUIManager::OnDimentionChangeGlobal.Add<&UIMainInterface::UpdateMainUI>(this);
    mainInterface = this;
    // Only parts for which the animator has a parameter get an entry. NeedShowMainUi finds none
    // for the others and passes over them; without an animator the map stays empty.
    for (const std::string& part : GUIManager::UIParts())
        if (hideAnimation && hideAnimation->HasParameter(part)) usedVisibilityFlags[part] = NameHash(part);

    Player::OnLevelUpAnimation.AddOnce<&UIMainInterface::Refresh>();
    Player::OnActiveChanged.AddOnce<&UIMainInterface::Refresh>();
    VIP::OnVIPBoosterActiveChanged.AddOnce<&UIMainInterface::Refresh>();
    // What is new in the shop changes inside windows: the new level's tells it, the shop's takes it off.
    GUIManager::OnWindowClosed.AddOnce<&UIMainInterface::Refresh>();
    Refresh();
}

void UIMainInterface::OnEnable() {
    Player::OnLoaded.AddOnce<&UIMainInterface::OnPlayerLoaded>(this);
    // An animator forgets its parameters while it is hidden.
    for (const auto& [part, hash] : usedVisibilityFlags) NeedShowMainUi(part, !GUIManager::IsUIHidden(part));
    UpdateMainUI();
}

void UIMainInterface::OnDisable() { Player::OnLoaded.Remove<&UIMainInterface::OnPlayerLoaded>(this); }

void UIMainInterface::NeedShowMainUi(const std::string& part, bool visible) {
    if (auto flag = usedVisibilityFlags.find(part); flag != usedVisibilityFlags.end() && hideAnimation)
        hideAnimation->SetBool(flag->second, visible);
}

void UIMainInterface::UpdateMainUI() {
    if (hideAnimation) hideAnimation->SetBool(IsVerticalHash, !GUIManager::IsLandscape());
    for (EnhancedButton* button : GetObject().GetComponentsBelow<EnhancedButton>()) button->UpdateScale();
}

void UIMainInterface::OnPlayerLoaded(Player& player, bool) {
    Refresh();
    if (Player::IsCurrent(&player)) Refresh();
}
