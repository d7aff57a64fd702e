#pragma once

#include "engine/scene/Component.h"
#include "ui/scrolling/RowData.h"

// A component that shows one row of a PooledScrollPanel after another.
class IPooledScrollPanelItem {
public:
    virtual ~IPooledScrollPanelItem() = default;
    SceneObject& RowObject() const { return dynamic_cast<const Component&>(*this).GetObject(); }

    virtual RowData Data() const = 0;
    // With none after OnHide.
    virtual void SetData(RowData value) = 0;
    // Both are called while it holds the row's data. Data that OnShow sets becomes the row's.
    virtual void OnShow() = 0;
    virtual void OnHide() = 0;
};
