/*
 * Starts the interface, answers questions about its windows and keeps track of which interface
 * parts are hidden. On waking it registers the windows behind a disabled canvas and shows them
 * once they have settled. Window queries read the lists of WindowBase. Requests to hide or show
 * parts are held per key, merged into one set at once, and reported to listeners at the end of the
 * frame.
 */
#include "ui/windows/GUIManager.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Material.h"
#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Frame.h"
#include "ui/windows/WindowBackground.h"

FIELDS(GUIManager, customUIShader, canvasCamera, uiParts)

// What the windows set going when they woke has settled by then.
static constexpr float FirstDrawDelay = 0.1f;

// The list is in opening order, so the search runs backwards. Derived classes count too, unlike in
// the registry's own lookup.
static WindowBase* NewestOpened(const TypeInfo& type) {
    for (WindowBase* window : WindowBase::Opened() | std::views::reverse)
        if (window && window->DynamicType().IsA(type)) return window;
    return nullptr;
}

// The search in the scenes serves callers that come before OnWake has set the instance.
GUIManager* GUIManager::Instance() {
    if (!instance) instance = Scenes::Find<GUIManager>();
    return instance;
}

Camera* GUIManager::GetCamera() {
    if (!Instance()) return nullptr;
    // A camera named in the data goes before the canvas's own.
    if (instance->canvasCamera) return instance->canvasCamera;
    return RootCanvas() ? RootCanvas()->GetCamera() : nullptr;
}

Canvas* GUIManager::RootCanvas() { return Instance() ? instance->GetComponent<Canvas>() : nullptr; }
Frame* GUIManager::RootFrame() { return Instance() ? &Frame::Of(instance->GetObject()) : nullptr; }
bool GUIManager::IsLandscape() { return Screen::Size().x > Screen::Size().y; }

void GUIManager::OnWake() {
    if (!instance) instance = this;
    // This changes the shared default material, so it reaches everything drawn with that.
    if (customUIShader) Material::Default().shader = *customUIShader;
    Frame::Of(GetObject()).OnResized.Add<&GUIManager::AnnounceSize>(this);
    StartRoutine(Init());
}

Routine GUIManager::Init() {
    Ref<Canvas> canvas = &GetObject().GetOrAddComponent<Canvas>();
    // Registration activates every new window for a frame, and the disabled canvas keeps that from
    // being seen.
    canvas->SetEnabled(false);
    RoutineHandle registration = WindowBase::InitElements(*this);
    co_await registration;
    co_await Seconds(FirstDrawDelay);
    canvas->SetEnabled(true);
    AnnounceSize();
}

void GUIManager::OnFrame() {
    if (!Input::BackWentDown()) return;
    // Read before the closing, so that listeners learn whether there was anything to close.
    bool wasOpen = AnyWindowsOpened();
    if (wasOpen) CloseAllWindows();
    OnReturn(wasOpen);
}

std::vector<WindowBase*> GUIManager::GetWindows(const TypeInfo& type) {
    std::vector<WindowBase*> found;
    for (WindowBase* window : WindowBase::Existing())
        if (window && window->DynamicType().IsA(type)) found.push_back(window);
    return found;
}

// The order of the classes ranks first: the newest window of the first class that has one open
// wins, even if a later class has a newer one.
WindowBase* GUIManager::GetOpened(Classes types) {
    for (const TypeInfo* type : types)
        if (WindowBase* window = type ? NewestOpened(*type) : nullptr) return window;
    return nullptr;
}

bool GUIManager::IsWindowOpened(const TypeInfo& type) { return NewestOpened(type); }

// An empty list gives true in both modes, whatever is open. A null class is passed over when any
// will do, but fails the test for all.
bool GUIManager::IsWindowOpened(bool any, Classes types) {
    if (any) return types.empty() || GetOpened(types);
    return std::ranges::all_of(types, [](const TypeInfo* type) { return type && NewestOpened(*type); });
}

bool GUIManager::AnyWindowsOpened(bool ignoreSecondary) {
    return std::ranges::any_of(WindowBase::Opened(), [&](WindowBase* window) {
        return window && !(ignoreSecondary && window->Has(WindowSettings::Secondary));
    });
}

// The window is returned right away and may not be open yet, since its turn in the queue decides
// that.
WindowBase* GUIManager::OpenWindowQueued(const TypeInfo& type, Delay::ConditionsOrDefaults conditions,
                                         Delay::Priority priority) {
    WindowBase* window = GetWindow(type);
    if (window) Delay::CallInQueue({window, [window] { window->Open(); }}, std::move(conditions), priority);
    return window;
}

void GUIManager::CloseAllWindows(bool forced) {
    OnCloseAllWindows();
    const WindowBase::List& opened = WindowBase::Opened();
    // This goes through the live list from the newest down. If three are open and closing index 2
    // also removes index 1, one is left: index 1 is then out of range and skipped, and index 0
    // still gets its turn.
    for (size_t i = opened.size(); i-- > 0;) {
        // One window may take others with it.
        WindowBase* window = i < opened.size() ? opened[i].Get() : nullptr;
        if (window && (forced || !window->Has(WindowSettings::ManualCloseOnly))) window->Close();
    }
    // Windows that stayed open, secondary ones included, keep the background.
    if (!AnyWindowsOpened(false)) WindowBackground::Hide();
}

const GUIManager::Parts& GUIManager::UIParts() {
    static const Parts none;
    return Instance() ? instance->uiParts : none;
}

// Reads the merged set without searching for the manager; before there is an instance nothing
// counts as hidden.
bool GUIManager::IsUIHidden(std::string_view part) { return instance && instance->uiPartsHidden.contains(part); }
bool GUIManager::IsAnyUIHidden() { return instance && !instance->uiPartsHidden.empty(); }

GUIManager::Parts GUIManager::AllBut(const Parts& excepted) {
    Parts parts = UIParts();
    // Equal counts are taken to mean that every part is excepted. Given to SetUIHidden, the empty
    // list merely withdraws the key's request.
    if (excepted.size() == parts.size()) return {};
    for (const std::string& part : excepted) std::erase(parts, part);
    return parts;
}

// Each key holds one request, and a new one replaces it whether it hides or shows. Empty parts
// only take the old one back.
void GUIManager::SetUIHidden(const Object* key, bool hidden, Parts parts) {
    if (!instance) return;
    // Callers without a key share the manager's own, so they replace each other's requests.
    if (!key) key = instance;
    // Nobody could ever take back the request of a key that is gone.
    std::erase_if(instance->partRequests, [&](const PartRequest& held) { return !held.key || held.key == key; });
    if (!parts.empty()) instance->partRequests.push_back({key, hidden, std::move(parts)});
    instance->UpdateUIVisibility();
}

void GUIManager::UpdateUIVisibility() {
    // The routine takes its copy of the old set here, before it is cleared. Further changes in the
    // same frame find a report pending, so the comparison stays with the state before the first
    // one.
    if (!pendingReport) StartRoutine(pendingReport, DelayedHideRoutine(uiPartsHidden));
    uiPartsHidden.clear();
    for (const PartRequest& request : partRequests)
        if (request.hides) uiPartsHidden.insert(request.parts.begin(), request.parts.end());
    // Showing wins over hiding, whatever the order of the requests: if one key hides A and B and
    // another shows B, only A is hidden.
    for (const PartRequest& request : partRequests)
        if (!request.hides)
            for (const std::string& part : request.parts) uiPartsHidden.erase(part);
}

Routine GUIManager::DelayedHideRoutine(PartSet hiddenBefore) {
    co_await EndOfFrame();
    // Cleared before the events go out, because UpdateUIVisibility starts no new report while one
    // is pending.
    pendingReport = {};
    // What a listener changes belongs to the next report.
    const PartSet hiddenNow = uiPartsHidden;
    // Only a net change is announced, so a part hidden and shown again within the frame sends
    // nothing. Parts that aren't listed in uiParts are never announced.
    for (const std::string& part : uiParts)
        if (hiddenNow.contains(part) != hiddenBefore.contains(part))
            OnUIVisibilityChanged(part, !hiddenNow.contains(part));
}
