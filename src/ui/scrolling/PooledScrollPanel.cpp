/*
 * Keeps a long list of rows on screen with a small pool of views. Each row is an entry in
 * elements, and its position decides its cell; the first entries belong to the fixed objects. A
 * scroll, a resize or a change of the list leads to CheckVisibility, which hides rows outside the
 * visible range and requests those inside it, at once or through a queue that OnFrame empties.
 * Prepare must have run before anything touches the content. Views and listeners may change the
 * list while they are called, so positions are checked again after such calls.
 */
#include "ui/scrolling/PooledScrollPanel.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Strings.h"
#include "engine/ui/ScrollView.h"

FIELDS(PooledScrollPanel, Scroller, ElementPrefab, ForcedItems, Direction, Align, numColumns, ViewSizeOffsets,
       CenterOnSmallContent, ShowTimeout)

static const SceneObject& RootOf(const SceneObject& object) {
    return object.Parent() ? RootOf(*object.Parent()) : object;
}

void PooledScrollPanel::Prepare() {
    if (prepared) return;
    if (!Scroller || !Scroller->Content() || !ElementPrefab || !ElementPrefab->GetComponent<View>())
        throw std::runtime_error(Format("{0} needs a scroll view and a template with a row view", LogName()));
    // Set before the Clear below, which calls Prepare again and would otherwise recurse without
    // end.
    prepared = true;
    CalculateValues();
    cells.AnchorContent(*Scroller->Content());

    // A stored template is shared with others, and stays as it is.
    if (ElementPrefab->IsChildOf(RootOf(GetObject()))) ElementPrefab->SetActive(false);
    // A template that lies inside the panel becomes the first pooled view, so it is used as a row
    // itself.
    if (ElementPrefab->IsChildOf(GetObject())) {
        ElementPrefab->SetParent(&Scroller->Content()->GetObject(), Keep::Local);
        pool.push_back(ElementPrefab->GetComponent<View>());
    }
    elements.resize(ForcedItems.size());
    Clear();
}

void PooledScrollPanel::CalculateValues() {
    // In the order of ContentDirection, which indexes it; reordering the enum would turn lists
    // around.
    static const Vector2 directions[] = {{0, -1}, {0, 1}, {1, 0}, {-1, 0}};
    cells.main = directions[size_t(Direction) % std::size(directions)];
    cells.cross = cells.MainAxis() == AxisY ? Vector2(Align == Alignment::Right ? -1 : 1, 0)
                                            : Vector2(0, Align == Alignment::Left ? 1 : -1);
    // At least 1 each way, so that a template without size still gives a cell with an extent.
    cells.cell = glm::max(Frame::Of(*ElementPrefab).Size(), 1.f);
    cells.columns = std::max(numColumns, 1);
}

void PooledScrollPanel::OnEnable() {
    if (!prepared) return;
    heard.To<&Self::OnViewMove>(Scroller->OnScrolled);
    heard.To<&Self::Rearrange>(Scroller->Viewport().OnResized);
}

void PooledScrollPanel::OnDisable() {
    heard.Stop();
    if (prepared && Scroller && Scroller->Content()) Clear();
}

void PooledScrollPanel::SetRows(std::vector<RowData> rows, bool resetScroll) {
    Clear();
    for (RowData& data : rows) elements.push_back({std::move(data)});
    UpdateContentSize();
    if (resetScroll) ScrollTo(0);
    else OnViewMove();
}

void PooledScrollPanel::ReplaceRows(std::vector<RowData> rows) {
    Prepare();
    // Starts with empty links for the fixed objects, so that positions mean the same in both
    // lists.
    std::vector<ItemLink> replaced(ForcedItems.size());
    for (RowData& data : rows) replaced.push_back({std::move(data)});
    for (int position = FixedCount(); position < Count(); ++position) {
        ItemLink& old = elements[size_t(position)];
        if (!old.Visual) continue;
        // A new row that already has a view is passed over, so equal rows don't share one: if the
        // old list shows A twice and the new one holds A once, the second view is hidden.
        auto heir = std::find_if(replaced.begin() + FixedCount(), replaced.end(),
                                 [&](const ItemLink& link) { return !link.Visual && link.Data == old.Data; });
        if (heir != replaced.end()) heir->Visual = std::exchange(old.Visual, nullptr);
        else Hide(position);
    }
    // The queued positions refer to the old list. Rearrange requests again whatever is still
    // lacking.
    showElements.clear();
    elements = std::move(replaced);
    Rearrange();
}

void PooledScrollPanel::Add(RowData data) {
    Prepare();
    elements.push_back({std::move(data)});
    UpdateContentSize();
    OnViewMove();
}

void PooledScrollPanel::Remove(const RowData& data) {
    for (int position = Count() - 1; position >= FixedCount(); --position)
        if (elements[size_t(position)].Data == data) return RemoveAt(position);
}

void PooledScrollPanel::RemoveAt(int position) {
    // Hiding calls the view and listeners, who may shorten the list, hence the check that follows.
    Hide(position);
    if (position >= Count()) return;
    // Rows behind the gap move up by one: removing 3 turns a queue of 2 and 5 into 2 and 4.
    for (int& queued : showElements) queued -= queued > position;
    elements.erase(elements.begin() + position);
    Rearrange();
}

void PooledScrollPanel::Clear() {
    Prepare();
    showElements.clear();
    for (int position = Count() - 1; position >= 0; --position) Hide(position);
    elements.resize(ForcedItems.size());
    shown = {};
    // The content stays where it is, for a list that is set again without a reset.
    Scroller->Content()->SetSize(cells.ContentSize(Count()));
}

// The fixed objects yield empty entries, so an index into this list is also a position.
std::vector<RowData> PooledScrollPanel::GetDataList() const {
    std::vector<RowData> list;
    for (const ItemLink& link : elements) list.push_back(link.Data);
    return list;
}

int PooledScrollPanel::PositionOf(const Condition& condition, bool withView) const {
    auto found = std::ranges::find_if(elements, [&](const ItemLink& link) {
        return link.Data && (link.Visual || !withView) && condition(link.Data);
    });
    return found != elements.end() ? int(found - elements.begin()) : -1;
}

void PooledScrollPanel::ScrollTo(int index) {
    Prepare();
    // The speed is cleared as well, or a list still coasting would drift away from the row.
    SetScrolled(cells.LineStart(index));
    Scroller->SetVelocity({});
    OnViewMove();
}

bool PooledScrollPanel::IsInView(int index) const {
    const float start = cells.LineStart(index) - Scrolled();
    return start >= 0 && start + cells.LineLength() <= viewSizeX();
}

void PooledScrollPanel::ScrollTo(const Condition& condition) {
    if (const int position = PositionOf(condition, false); position >= 0) ScrollTo(position);
}

void PooledScrollPanel::ScrollTo(const RowData& element) {
    ScrollTo([&](const RowData& data) { return data.Is(element); });
}

PooledScrollPanel::View* PooledScrollPanel::Find(const Condition& condition, bool forced) {
    const int position = PositionOf(condition, !forced);
    if (position < 0) return nullptr;
    // ScrollTo may only queue the row when ShowTimeout is set, so Show is called directly to have
    // the view now.
    if (forced) {
        ScrollTo(position);
        Show(position);
    }
    return position < Count() ? elements[size_t(position)].Visual.Get() : nullptr;
}

float PooledScrollPanel::viewSizeX() const { return Scroller->Viewport().Size()[cells.MainAxis()]; }
float PooledScrollPanel::ScrollRange() const { return cells.ContentSize(Count())[cells.MainAxis()] - viewSizeX(); }
// The content moves against the direction of its rows: in a downward list, content raised by 150
// is scrolled by 150.
float PooledScrollPanel::Scrolled() const { return -glm::dot(Scroller->Content()->AnchoredPosition(), cells.main); }

void PooledScrollPanel::SetScrolled(float distance) {
    const float range = ScrollRange();
    // Content of 1000 in a view of 400 scrolls from 0 to 600. Content of 300 gives a range of
    // -100, so centred it sits at -50, with 50 free at both ends; otherwise it stays at 0.
    distance = CenterOnSmallContent && range <= 0 ? range / 2 : Clamp(distance, 0, std::max(range, 0.f));
    Frame& content = *Scroller->Content();
    content.SetAnchoredPosition(content.AnchoredPosition() + cells.main * (Scrolled() - distance));
}

void PooledScrollPanel::UpdateContentSize() {
    Scroller->Content()->SetSize(cells.ContentSize(Count()));
    Scroller->SetEnabled(!CenterOnSmallContent || ScrollRange() > 0);
    // During a drag the position is left to the scroll view, so the list doesn't jump under the
    // finger.
    if (!Scroller->IsDragged()) SetScrolled(Scrolled());
}

// Rows have changed their positions, so any of them may hold a view that is out of sight, or lack one.
void PooledScrollPanel::Rearrange() {
    UpdateContentSize();
    for (int position = 0; position < Count(); ++position)
        if (View* view = elements[size_t(position)].Visual) cells.Place(Frame::Of(view->RowObject()), position);
    CheckVisibility({0, Count() - 1});
}

void PooledScrollPanel::OnViewMove() {
    if (prepared && VisibleRange() != shown) CheckVisibility(shown);
}

ScrollCells::Range PooledScrollPanel::VisibleRange() const {
    // With offsets of 1 and 2 and lines of 100, views are kept from 100 before the viewport to 200
    // past it.
    const Vector2 spare = ViewSizeOffsets * cells.LineLength();
    return cells.Between(Scrolled() - spare.x, Scrolled() + viewSizeX() + spare.y, Count());
}

// Hiding comes first, so that the views that it frees serve at once.
void PooledScrollPanel::CheckVisibility(ScrollCells::Range before) {
    // Stored before any view is called, so an OnViewMove from inside such a call compares with the
    // new range.
    shown = VisibleRange();
    for (int position = before.first; position <= before.last; ++position)
        if (!shown.Contains(position)) Hide(position);
    for (int position = shown.first; position <= shown.last; ++position)
        if (!IsShown(position)) Request(position);
}

// A fixed position without an object counts as shown, which keeps Show from dereferencing null.
bool PooledScrollPanel::IsShown(int position) const {
    if (position >= FixedCount()) return position < Count() && elements[size_t(position)].Visual;
    const SceneObject* fixed = ForcedItems[size_t(position)];
    return !fixed || fixed->IsActive();
}

void PooledScrollPanel::Request(int position) {
    if (ShowTimeout < 0) return Show(position);
    // The wait starts with the first queued row, so that one is delayed by ShowTimeout too.
    if (showElements.empty()) waited = 0;
    if (std::ranges::count(showElements, position) == 0) showElements.push_back(position);
}

// Shows at most one row per call, in the order requested; a ShowTimeout of 0 thus gives one row
// per frame.
void PooledScrollPanel::OnFrame() {
    if (showElements.empty() || (waited += Clock::Delta()) < ShowTimeout) return;
    waited = 0;
    Show(showElements.front());
}

void PooledScrollPanel::Show(int position) {
    std::erase(showElements, position);
    if (position >= Count() || IsShown(position)) return;
    if (position < FixedCount()) return ForcedItems[size_t(position)]->SetActive(true);

    View& view = TakeView();
    // Linked before the callbacks run, so a nested Show of this position finds it shown and takes
    // no second view.
    elements[size_t(position)].Visual = &view;
    cells.Place(Frame::Of(view.RowObject()), position);
    view.RowObject().SetActive(true);
    view.SetData(elements[size_t(position)].Data);
    view.OnShow();
    OnItemShow(view);
    // Whoever was told may have changed the list.
    if (position < Count() && elements[size_t(position)].Visual == &view) elements[size_t(position)].Data = view.Data();
}

void PooledScrollPanel::Hide(int position) {
    if (position >= Count()) return;
    std::erase(showElements, position);
    if (position < FixedCount() && ForcedItems[size_t(position)]) ForcedItems[size_t(position)]->SetActive(false);

    // Unlinked first, so a nested Hide finds nothing and the view can't enter the pool twice. It
    // goes back only after its callbacks, when it no longer holds the row's data.
    View* view = std::exchange(elements[size_t(position)].Visual, nullptr);
    if (!view) return;
    view->OnHide();
    OnItemHide(*view);
    view->SetData({});
    view->RowObject().SetActive(false);
    pool.push_back(view);
}

PooledScrollPanel::View& PooledScrollPanel::TakeView() {
    // Drops entries that have become null before one is handed out.
    std::erase(pool, nullptr);
    if (pool.empty())
        return *InstantiateInactive(*ElementPrefab, &Scroller->Content()->GetObject()).GetComponent<View>();
    View& view = *pool.front();
    pool.erase(pool.begin());
    return view;
}
