#pragma once

#include "engine/scene/Component.h"
#include "ui/requests/DialogElements.h"

class UIDialog;

// Shows one record of a dialog. It is parked between dialogs and used again, so Init sets all that it shows.
class UIDialogPart : public Component {
    OBJECT(UIDialogPart, Component)
public:
    using Element = DialogElements::Element;

    // Throws for a record of a class that it can't show.
    virtual void Init(UIDialog& dialog, const Element& record) = 0;

protected:
    template <class Kind> std::shared_ptr<Kind> Expect(const Element& record) const {
        auto typed = std::dynamic_pointer_cast<Kind>(record);
        if (!typed) Refuse(*record);
        return typed;
    }

private:
    [[noreturn]] void Refuse(const Object& record) const;
};
