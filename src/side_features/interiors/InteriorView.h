#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
}
class InteriorViewSlot;
class UIValueSlider;
struct RoomData;

// The picture of a room, made of a piece for each slot. The pieces stay and serve every room that it shows.
class InteriorView : public Component {
    OBJECT(InteriorView, Component)
public:
    Event<const RoomData&> OnRoomLoaded;

    // Makes what pieces are lacking, some a frame. All views together load one room at a time; what is asked for
    // meanwhile follows, the latest only.
    void LoadRoom(const RoomData& room);
    // As the local player has it.
    void DrawRoom(const RoomData& room);
    // A preview moves; that of the default variant as something that is going to be cleared away.
    void SetItem(const RoomData& room, std::string_view item, std::string_view variant, bool preview = false);
    // Over each piece of the variant; over the old look for an item that was cleared away.
    void PlayEffect(const RoomData& room, std::string_view item, std::string_view variant, std::string_view effectName);

private:
    static Routine Load(Ref<InteriorView> view, const RoomData* room);
    static Routine MakeSlots(Ref<InteriorView> view, const RoomData* room);
    void AddSlot();
    void ShowProgress(size_t made, size_t count);

    Ref<SceneObject> root;
    Ref<SceneObject> slotTemplate;
    Ref<UIValueSlider> loadSlider;
    std::vector<Ref<InteriorViewSlot>> parts;  // in the order of the slots of the last room

    static inline bool isLoading = false;
    static inline std::string pendingRoom;
    static inline Callback<> onAtlasRelease;  // loads it
};
