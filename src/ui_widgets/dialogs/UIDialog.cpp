/*
 * Shows each request in one window, by giving every record a part cloned from the template for its
 * class. Requests from the hub, from Messages and from direct callers meet in Present, which sets
 * the cancel action before Init fills the window. Parts of the last request are parked in a pool
 * and taken out again by class. An answer goes through ExecuteAndClose, which drops the close
 * actions; on another close OnClose runs them.
 */
#include "ui_widgets/dialogs/UIDialog.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Strings.h"
#include "engine/ui/Text.h"
#include "state/conditions/ExQueueConditions.h"
#include "state/items/PlayerItems.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/dialogs/parts/UIDialogPart.h"

FIELDS(UIDialog::TypeLink, DataType, part)
FIELDS(UIDialog, titleText, elementPanel, buttonPanel, backgroundPanel, links)

namespace {

constexpr int NoButton = -1;

// Accepts derived classes too, unlike the lookups in pool and links, which compare the exact
// class.
template <class Kind> bool Is(const UIDialog::Data& record) { return dynamic_cast<const Kind*>(&record); }

ItemList AsItems(const LabeledIcons& icons) {
    ItemList items;
    for (const auto& icon : icons) {
        auto* item = dynamic_cast<const Item*>(icon.get());
        // A null icon ends here as well, since the cast gives null for it.
        if (!item) throw std::logic_error("A dialog lists only items");
        items.push_back(*item);
    }
    return items;
}

}

Text* UIDialog::TitleText() const { return titleText; }

void UIDialog::OnWake() {
    GUIController::CallDialog.AddOnce<&UIDialog::ShowDialogNew>();
    Messages::OnDialogRequested.AddOnce<&UIDialog::ShowMessage>();
}

void UIDialog::Show(const std::string& title, Elements records, Callback<> onCancel) {
    records.push_back(AddBackgroundDefault());
    Present(title, records, std::move(onCancel));
}

void UIDialog::ShowQueued(std::string title, Elements records, Callback<> onCancel) {
    // Title, records and cancel action are held by the callback itself, because it may run long
    // after this method has returned.
    Callback<> show([title = std::move(title), records = std::move(records), onCancel = std::move(onCancel)] {
        Show(title, records, onCancel);
    });
    ExQueueConditions::CallInTurn(nullptr, std::move(show));
}

void UIDialog::ShowDialogNew(const Elements& elements, const std::string& title, const Callback<>& onCancel) {
    Elements records = elements;
    // Null records go first, since the search for a background below dereferences each one that is
    // left.
    std::erase_if(records, [](const Element& element) { return !element || Is<SocialCheckBoxes>(*element); });
    if (std::ranges::none_of(records, [](const Element& record) { return Is<BackgroundDefault>(*record); }))
        records.push_back(AddBackgroundDefault());
    Present(title, records, onCancel);
}

static DialogElements::Element MessageButton(const DialogButton& button, Callback<> action) {
    // Without a text the look is ignored, and the button is the confirm button.
    if (button.text.empty()) return DialogElements::AddButtonConfirm(std::move(action));
    switch (button.look) {
    case DialogButton::Red: return DialogElements::AddButtonRed(button.text, std::move(action));
    case DialogButton::Blue: return DialogElements::AddButtonBlue(button.text, std::move(action));
    default: return DialogElements::AddButtonDefault(button.text, std::move(action));
    }
}

void UIDialog::ShowMessage(const DialogRequest& request) {
    // Each callback copies the result function, as the request may be gone by the time a button is
    // pressed.
    auto answer = [&](int index) { return Callback<>([result = request.result, index] { result(index); }); };

    Elements records;
    // With icons the message becomes the title of the item list, so it needs no label of its own.
    if (!request.icons.empty()) records.push_back(AddItemsList(request.message, AsItems(request.icons)));
    else if (!request.message.empty()) records.push_back(AddTextLabel(request.message));
    // Buttons answer with their position: of two, the first gives 0 and the second 1, while a
    // close without an answer gives -1.
    for (int i = 0; const DialogButton& button : request.buttons) records.push_back(MessageButton(button, answer(i++)));

    if (request.queued) ShowQueued(request.title, std::move(records), answer(NoButton));
    else Show(request.title, std::move(records), answer(NoButton));
}

void UIDialog::Present(const std::string& title, const Elements& records, Callback<> onCancel) {
    UIDialog* dialog = GUIManager::GetWindow<UIDialog>();
    if (!dialog) return;
    // This drops the close actions of a request that is being replaced without running them. It
    // must precede Init, in which buttons may add their own through CallOnClose.
    dialog->onClose = {std::move(onCancel)};
    dialog->Init(title, records);
}

void UIDialog::Init(const std::string& title, const Elements& records) {
    PushEverything();
    // Set before the parts are made, because a button asks CanPay during its Init and must also
    // count prices listed after it.
    shown = records;
    titleText->SetText(title);
    for (const Element& record : records) {
        if (record) Pull(record);
        // A timer that is over answers at once, and the answer may have been another dialog.
        if (shown != records) return;
    }
    Open();
}

UIDialogPart* UIDialog::Pull(const Element& record) {
    UIDialogPart* part = TakeParked(record->DynamicType());
    if (!part) part = Build(*record);
    if (!part) return nullptr;
    // Noted before Init runs: if that opens another dialog, PushEverything must find this part and
    // park it too.
    existing.push_back({record->DynamicType(), part});
    // A part from the pool keeps its old place among its siblings, so moving each to the end
    // restores the order of the records.
    part->GetObject().SetAsLastSibling();
    part->GetObject().SetActive(true);
    part->Init(*this, record);
    return part;
}

UIDialogPart* UIDialog::TakeParked(const TypeInfo& type) {
    auto parked = std::ranges::find(pool, TypeSerialized(type), &TypeLink::DataType);
    if (parked == pool.end()) return nullptr;
    UIDialogPart* part = parked->part;
    // The part is taken out of the pool, so that it is never both parked and in use; a second
    // record of the same class gets another one.
    pool.erase(parked);
    return part;
}

UIDialogPart* UIDialog::Build(const Data& record) {
    const TypeInfo& type = record.DynamicType();
    // The search runs from the back, so of two links for one class the later wins.
    auto link = std::ranges::find(links.rbegin(), links.rend(), TypeSerialized(type), &TypeLink::DataType);
    if (link != links.rend() && link->part) return &InstantiateInactive(*link->part, PanelFor(record));
    Log::Error(Format("{0} has no template for {1}", LogName(), type.name));
    return nullptr;
}

SceneObject* UIDialog::PanelFor(const Data& record) const {
    if (Is<BackgroundDefault>(record)) return backgroundPanel;
    // A video button stands among the elements, not in the row of answers.
    return Is<ButtonDefault>(record) && !Is<VideoButton>(record) ? buttonPanel : elementPanel;
}

void UIDialog::PushEverything() {
    for (const TypeLink& link : existing) link.part->GetObject().SetActive(false);
    std::ranges::move(existing, std::back_inserter(pool));
    existing.clear();
}

bool UIDialog::CanPay() const {
    // Without a listed price the answer is true and the player's items aren't asked for, which
    // lets a dialog open before there is a player.
    return std::ranges::all_of(shown, [](const Element& record) {
        const auto* price = dynamic_cast<const ItemListBuy*>(record.get());
        return !price || PlayerItems::Current()->CanRemoveItems(price->Items);
    });
}

Callback<> UIDialog::ExecuteAndClose(Callback<> action) {
    return {this, [this, action = std::move(action)] {
                // Clearing comes first, or Close would run the cancel action as well. The action
                // comes last, so that a dialog it opens isn't closed by this one.
                onClose.clear();
                Close();
                action();
            }};
}

void UIDialog::CloseIfShowing(const Element& record) {
    // Records are compared by pointer, so a later request with the same content doesn't count as
    // this one.
    if (IsOpened() && std::ranges::count(shown, record)) Close();
}

// They are taken out first: one of them may ask for the next dialog, which brings its own.
void UIDialog::OnClose() {
    for (const Callback<>& action : std::exchange(onClose, {})) action();
}
