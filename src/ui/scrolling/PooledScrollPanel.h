#pragma once

#include "engine/object/Listening.h"
#include "ui/scrolling/IPooledScrollPanelItem.h"
#include "ui/scrolling/ScrollCells.h"

namespace Engine {
class ScrollView;
}

// A list of any length with only as many views as are in sight: those that scroll out serve the rows that scroll in.
// Each row takes a cell of the template's size, so the gap between rows is a margin inside the template. The panel
// sizes and anchors the scroll view's content itself. Hiding it drops its data.
class PooledScrollPanel : public Component {
    OBJECT(PooledScrollPanel, Component)
public:
    enum class ContentDirection { Down, Up, Right, Left };
    // Columns run rightward, but for Right; in a sideways list they run downward, but for Left.
    enum class Alignment { Left, Center, Right };
    using View = IPooledScrollPanelItem;
    using Condition = std::function<bool(const RowData&)>;

    Ref<ScrollView> Scroller;
    // Both while the view holds its row's data.
    Event<View&> OnItemShow, OnItemHide;

    // A list of anything that RowData takes.
    template <std::ranges::range List> void Set(const List& data, bool resetScroll) {
        SetRows(ToRows(data), resetScroll);
    }
    // Rows that are in both lists keep their views.
    template <std::ranges::range List> void Replace(const List& data) { ReplaceRows(ToRows(data)); }
    void Add(RowData data);
    // The last row that equals it.
    void Remove(const RowData& data);
    // The fixed objects keep their positions.
    void Clear();
    // By position; none for the fixed objects.
    std::vector<RowData> GetDataList() const;

    // Brings a row's line to the start of the view, or as near as the end of the list allows.
    void ScrollTo(int index);
    // Whether its whole line is in view.
    bool IsInView(int index) const;
    void ScrollTo(const Condition& condition);
    template <class T> void ScrollTo(const std::function<bool(const T&)>& condition) { ScrollTo(For(condition)); }
    // To that very one, not to an equal one.
    void ScrollTo(const RowData& element);

    // The view of the first such row that has one. Forced, the first such row is scrolled to and shown at once.
    View* Find(const Condition& condition, bool forced);
    template <class T> View* Find(const std::function<bool(const T&)>& condition, bool forced) {
        return Find(For(condition), forced);
    }

    // Follows the content at once; the scroll view tells of a move only late in the frame.
    void OnViewMove();
    // The viewport's length along the main direction.
    float viewSizeX() const;

    void OnWake() override { Prepare(); }
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    struct ItemLink {
        RowData Data;
        Ref<View> Visual;
    };

    template <class List> static std::vector<RowData> ToRows(const List& data) {
        std::vector<RowData> rows;
        for (const auto& value : data) rows.push_back(RowData::Of(value));
        return rows;
    }
    template <class T> static Condition For(const std::function<bool(const T&)>& condition) {
        return [&condition](const RowData& data) { return data.As<T>() && condition(*data.As<T>()); };
    }

    // On waking, or when it is filled before that.
    void Prepare();
    void CalculateValues();
    void SetRows(std::vector<RowData> rows, bool resetScroll);
    void ReplaceRows(std::vector<RowData> rows);
    void RemoveAt(int position);
    int Count() const { return int(elements.size()); }
    int FixedCount() const { return int(ForcedItems.size()); }
    // -1 when there is none.
    int PositionOf(const Condition& condition, bool withView) const;

    void Rearrange();
    void UpdateContentSize();
    // How much longer than the viewport the content is.
    float ScrollRange() const;
    float Scrolled() const;
    void SetScrolled(float distance);
    ScrollCells::Range VisibleRange() const;
    void CheckVisibility(ScrollCells::Range before);

    bool IsShown(int position) const;
    void Request(int position);
    void Show(int position);
    void Hide(int position);
    View& TakeView();

    Ref<SceneObject> ElementPrefab;             // a template's name, or an object of the window
    std::vector<Ref<SceneObject>> ForcedItems;  // they take the first positions, and stay where data puts them
    ContentDirection Direction = ContentDirection::Up;
    Alignment Align = Alignment::Center;
    int numColumns = 1;
    Vector2 ViewSizeOffsets{0};         // spare lines before and after those in sight
    bool CenterOnSmallContent = false;  // what fits the view stands in its middle, and doesn't scroll
    float ShowTimeout = -1;             // from 0 on, views appear one by one, so many seconds apart

    bool prepared = false;
    ScrollCells cells;
    std::vector<ItemLink> elements;
    ScrollCells::Range shown;
    std::vector<int> showElements;
    float waited = 0;
    std::vector<Ref<View>> pool;  // the oldest first
    Listening heard{this};
};
ENUM(PooledScrollPanel::ContentDirection, Down, Up, Right, Left)
ENUM(PooledScrollPanel::Alignment, Left, Center, Right)
