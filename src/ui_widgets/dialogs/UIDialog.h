#pragma once

#include "core/data/TypeSerialized.h"
#include "ui/requests/DialogElements.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Text;
}
class UIDialogPart;
struct DialogRequest;

// The one general dialog. Each request is a list of records, and each record is shown by a part made for its class.
// It answers GUIController::ShowDialog and Messages::ShowDialog; its records are the hub's elements:
//
//     UIDialog::Show(title, {UIDialog::AddTextLabel(question), UIDialog::AddButtonDefault(yes, {this, [this] { … }})});
//
// A button runs only its own action. Any other close runs the cancel action, then those of the close-bound buttons.
// A request that finds the dialog open takes its place, and the earlier one gets no answer.
class UIDialog : public WindowBase, public DialogElements {
    OBJECT(UIDialog, WindowBase)
public:
    using Element = DialogElements::Element;
    using Data = DialogElement;
    using Label = TextLabel;
    using VideoButton = ButtonVideo;

    struct TypeLink {
        RECORD(TypeLink)
        TypeSerialized DataType;  // a record's class, exactly
        Ref<UIDialogPart> part;
    };

    // These add the default background.
    static void Show(const std::string& title, Elements records, Callback<> onCancel = {});
    // Once no window is open and the player isn't busy.
    static void ShowQueued(std::string title, Elements records, Callback<> onCancel = {});

    Text* TitleText() const;

    // For its parts.
    bool CanPay() const;  // all that it lists as a price
    Callback<> ExecuteAndClose(Callback<> action);
    void CallOnClose(Callback<> action) { onClose.push_back(std::move(action)); }
    // Leaves a request alone that has taken the place of the record's meanwhile.
    void CloseIfShowing(const Element& record);

    void OnWake() override;

protected:
    void OnClose() override;

private:
    static void ShowDialogNew(const Elements& elements, const std::string& title, const Callback<>& onCancel);
    static void ShowMessage(const DialogRequest& request);
    static void Present(const std::string& title, const Elements& records, Callback<> onCancel);

    void Init(const std::string& title, const Elements& records);
    // Null when no template is linked to the record's class.
    UIDialogPart* Pull(const Element& record);
    UIDialogPart* TakeParked(const TypeInfo& type);
    UIDialogPart* Build(const Data& record);
    SceneObject* PanelFor(const Data& record) const;
    void PushEverything();

    Ref<Text> titleText;
    Ref<SceneObject> elementPanel, buttonPanel, backgroundPanel;
    std::vector<TypeLink> links;  // to templates

    std::vector<TypeLink> existing, pool;
    Elements shown;
    std::vector<Callback<>> onClose;
};
