#pragma once

#include "ui/scrolling/IPooledScrollPanelItem.h"

// A row view that keeps its data, for the window or a derived class to show.
class PooledScrollPanelItem : public Component, public IPooledScrollPanelItem {
    OBJECT(PooledScrollPanelItem, Component)
public:
    RowData Data() const override { return data; }
    void SetData(RowData value) override { data = std::move(value); }
    void OnShow() override {}
    void OnHide() override {}

private:
    RowData data;
};
