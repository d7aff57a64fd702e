/*
 * Shows collected items as labels that rise over the map. OnShown gathers the gains of one frame
 * in a list, ReleaseWaiting hands them out in the next frame, and a Rise routine for each one
 * keeps its label over the place until the pool takes it back.
 */
#include "ui_widgets/messages/RisingGains.h"

#include "camera/GameCamera.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/scene/Pool.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "state/items/PlayerItems.h"

FIELDS(RisingGains, label, seconds, lineHeight)

void RisingGains::OnEnable() { PlayerItems::ItemUpdatedEventEndGlobal.AddOnce<&RisingGains::OnShown>(this); }

void RisingGains::OnDisable() {
    PlayerItems::ItemUpdatedEventEndGlobal.Remove<&RisingGains::OnShown>(this);
    // OnShown starts a release only when the list is empty, so entries left here would block later
    // ones.
    waiting.clear();
}

void RisingGains::OnShown(Player& player, int kind, double count, SceneObject* source, DisplayType display, bool) {
    // A source with a Frame belongs to the interface, not to the map.
    const bool isFromMap = source && !source->GetComponent<Frame>();
    const bool isHidden = display == DisplayType::Hidden || display == DisplayType::DoNotShow;
    if (count <= 0 || !isFromMap || isHidden || !Player::IsCurrent(&player)) return;

    if (waiting.empty()) StartRoutine(ReleaseWaiting());
    // A kind that is already waiting adds to its count and keeps the place of the first gain.
    if (auto same = std::ranges::find(waiting, kind, &Gain::kind); same != waiting.end()) same->count += count;
    else waiting.push_back({kind, count, source->Position()});
}

Routine RisingGains::ReleaseWaiting() {
    co_await NextFrame();
    int line = int(waiting.size());
    for (const Gain& gain : std::exchange(waiting, {})) StartRoutine(Rise(gain, --line));
}

// It stays over its place while the camera moves.
Routine RisingGains::Rise(Gain gain, int line) {
    Pool& pool = Pool::Get("gains");
    Spawned<> shown = pool.Spawn(*label, {}, {}, &GetObject());
    // Returning the label is also what ends the loop below.
    pool.Despawn(shown, seconds);
    shown->GetComponentBelow<Image>()->SetSprite(Item(gain.kind, 0).Icon());
    shown->GetComponentBelow<Text>()->SetText(Format("+{0}", gain.count));
    while (shown) {
        if (auto point = Frame::Of(GetObject()).ScreenToLocal(GameCamera::GetCamera()->WorldToScreen(gain.place)))
            shown->SetLocalPosition({point->x, point->y + lineHeight * float(line), 0});
        co_await NextFrame();
    }
}
