#pragma once

#include "core/data/DatabaseCategory.h"
#include "engine/object/Event.h"
#include "ui/requests/DialogElements.h"
#include "ui/windows/WindowSettings.h"

namespace Engine {
class SceneObject;
}
class ComponentJobQueueData;
class EntityBase;
class EntityData;
class ItemStorage;

// Where the game asks for the standard windows without knowing them. Each window subscribes to its requests when it
// wakes; a request that nobody hears is dropped.
class GUIController : public DialogElements {
public:
    // Dialogs

    static inline Event<const Elements&, const std::string& /*title*/, const Callback<>& /*onCancel*/> CallDialog;
    static void ShowDialog(const std::string& title, const Elements& elements, const Callback<>& onCancel = {}) {
        CallDialog(elements, title, onCancel);
    }

    using ExtendStorage = Callback<ItemStorage&, SceneObject* /*view*/>;
    static inline Event<ItemStorage&, const Item&, SceneObject*, const ExtendStorage&> OnStorageUpgradeRequested;
    // With an item of the upgrade's price that the player lacks, or none.
    static void StorageUpgradeRequested(ItemStorage& storage, const Item& adItem, SceneObject* targetStorageObject,
                                        const ExtendStorage& extendStorage) {
        OnStorageUpgradeRequested(storage, adItem, targetStorageObject, extendStorage);
    }

    // The progress window

    static inline Event<EntityBase*, bool> CallProgress;
    static void ShowProgress(EntityBase* entity, bool autoMainTarget = false) { CallProgress(entity, autoMainTarget); }

    using Jobs = std::vector<Ref<ComponentJobQueueData>>;
    static inline Event<const Jobs&, bool> CallProgressForFeed;
    static inline Event<const Jobs&, WindowSettings, bool> CallProgressForFeedCustom;
    static void ShowProgress(const Jobs& jobs, bool autoMainTarget = true) {
        CallProgressForFeed(jobs, autoMainTarget);
    }
    static void ShowProgress(const Jobs& jobs, WindowSettings settings, bool autoMainTarget = true) {
        CallProgressForFeedCustom(jobs, settings, autoMainTarget);
    }

    // For a timer that is no job, of an entity or of another object. The window keeps the two functions and they have
    // no owner, so they hold a Ref to whatever they ask.
    using SpeedUpPrice = std::function<double()>;
    using TapTapSpeedUp = std::function<int64_t()>;
    static inline Event<Object*, int64_t /*finishTime*/, int /*length*/, const std::string& /*name*/, const Callback<>&,
                        const SpeedUpPrice&, const TapTapSpeedUp&>
        CallProgressFull;
    static void ShowProgress(Object* subject, int64_t finishTime, int length, const std::string& name = {},
                             const Callback<>& onSpeedUp = {}, const SpeedUpPrice& price = {},
                             const TapTapSpeedUp& onTapTap = {}) {
        CallProgressFull(subject, finishTime, length, name, onSpeedUp, price, onTapTap);
    }

    static inline Event<EntityBase*> CallProgressBonusEffect;
    static void ShowProgressBonusEffect(EntityBase* entity) { CallProgressBonusEffect(entity); }

    // Other windows

    // Where the shop opens: where it was left, at a kind, or at a category.
    using ShopTarget = std::variant<std::monostate, EntityData*, DatabaseCategory>;
    static inline Event<const ShopTarget&> CallShop;
    static void ShowShop(const ShopTarget& data = {}) { CallShop(data); }

    // At a page, or at that of an item.
    static inline Event<int> CallBank;
    static void ShowBank(int id) { CallBank(id); }

    static inline Event<> CallFBConnect, CallFriends;
    static void ShowFBConnect() { CallFBConnect(); }
    static void ShowFriends() { CallFriends(); }

    static inline Event<Object*, SceneObject* /*place*/, bool> CallHint;
    static inline Event<> CallCloseHint;
    static void ShowHint(Object* subject, SceneObject* place, bool flag = false) { CallHint(subject, place, flag); }
    static void CloseHint() { CallCloseHint(); }
};
