#pragma once

#include "core/language/StringLocale.h"
#include "world/map/MapSelection.h"

// The layer of Map that moves the selected object with the finger, cell by cell. When the finger lifts, the drag is
// accepted, or waits for the confirm bar; a press on the object takes hold of it again.
class MapDragging : public MapSelection {
    OBJECT(MapDragging, MapSelection)
public:
    enum class MapControlMode { Normal, Drag };

    using OnValidateDragObjectDelegate = Event<IMapObject*&>;
    using DragProcessDelegate = Event<IMapObject&, const NodeArea&, bool /*isAllowed*/>;
    using DargEndDelegate = Event<IMapObject&, bool& /*showConfirm*/>;
    using ConfirmationDelegate = Event<IMapObject&, bool& /*isAllowed*/>;
    using CancelDelegate = Event<bool& /*isAllowed*/, bool /*failedToAccept*/>;

    // In the order of a drag. A subscriber may replace the object, or clear it.
    static inline OnValidateDragObjectDelegate OnValidateDragObject;
    static inline Event<MapControlMode> OnModeChanged;
    // Where the finger takes it. A subscriber may set it down a little beside.
    static inline Event<IMapObject&, Vector3& /*place*/> OnDragAimed;
    // At the first cell and at each new one.
    static inline DragProcessDelegate OnDragCellProgress;
    // Whenever the finger takes hold, and whenever it lifts.
    static inline MapObjectEventHandler OnDragStart;
    static inline DargEndDelegate OnDragEnd;
    // Show or hide the confirm bar.
    static inline Event<bool> OnConfirmUIRequested;
    // At every accept, with the verdict on the place, which a subscriber may turn either way.
    static inline ConfirmationDelegate OnDragConfirm;
    // A refusal keeps the drag going, unless the call was forced.
    static inline ConfirmationDelegate BeforeDragConfirm;
    static inline CancelDelegate BeforeDragCancel;
    // Confirmed or cancelled, before the drag's own callback. Null when the object was destroyed.
    static inline Event<IMapObject*> OnDragFinalize;

    static MapControlMode CurrentMode() { return currentMode; }
    static bool IsDragging() { return currentMode == MapControlMode::Drag; }
    static IMapObject* DraggedObject() { return IsDragging() ? CurrentSelected() : nullptr; }
    static Vector3 DraggedObjectPositionOrigin() { return positionOrigin; }
    static Vector3 DraggedObjectLastAllowedPoint() { return lastAllowedPoint; }
    static bool DraggedObjectFlipOrigin() { return flipOrigin; }

    // The drag of another object is accepted by force. That of the same one goes on, with its origin and callbacks.
    void StartDrag(IMapObject* object);
    void StartDrag(IMapObject* object, Callback<> onConfirm, Callback<> onCancel);
    // A refused place gives way to a free one nearby, else to the last allowed one. Both are true when the drag is
    // over, as it always is after a forced call.
    bool DragAccept(bool forced) final;
    bool DragCancel(bool forced);

protected:
    void OnFrame() override;
    void OnDestroy() override;

private:
    bool TakeHold(IMapObject* object);
    void BeginDrag(IMapObject& object);
    void FollowFinger();
    void SetDown(IMapObject& object, Vector3 place);
    Routine ObjectDragRoutine();
    void DragProcess();
    void Release(bool isLost);
    bool SendBack(IMapObject& object, bool forced);
    bool MayCancel(bool forced, bool failedToAccept);
    void CancelDragOfLostObject();
    void DragFinalize(bool isConfirmed);
    static void SetMode(MapControlMode mode);

    static inline MapControlMode currentMode = MapControlMode::Normal;
    static inline Vector3 positionOrigin, lastAllowedPoint;
    static inline bool flipOrigin = false;

    bool alwaysShowDragConfirm = true;
    StringLocale dragNotAllowedTag = "DragNotAllowed";

    bool allow = false;                   // the verdict on the present cell
    std::optional<double> dragStartTime;  // until the first release
    Callback<> onDragConfirm, onDragCancel;
    RoutineHandle dragRoutine;
};
ENUM(MapDragging::MapControlMode, Normal, Drag)
