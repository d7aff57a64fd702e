/*
 * Builds the scene the camera tests share and records what the camera raises as words in one
 * static list. The view starts over the origin: from height 100, looking 30 degrees down, its ray
 * runs 122.47 units along both x and z. Tests then act through touches or camera calls and read
 * the list, which is emptied by reading.
 */
#include "CameraTest.h"

void CameraTest::Start(std::string_view members, std::string_view moreInScene) {
    Data("templates/PlainCamera.json", R"({ "children": [
        { "name": "view", "position": [-122.4745, 100, -122.4745], "rotation": [30, 45, 0], "parts": [ "Camera",
            { "is": "GameCamera", "mapBorders": "#borders", "minZoom": 5, "maxZoom": 25, "ZoomLevels": [
                { "Value": 0.2 }, { "Value": 0.5 }, { "Value": 0.9 }, { "Value": 0.6, "UseForSnapping": false } ] } ] },
        { "name": "borders", "parts": [ { "is": "BoxCollider", "center": [10, 0, 0], "size": [100, 1, 60] } ] },
        { "name": "events", "parts": [ "EventSystem" ] } ] })");
    StartGame(Format(R"({ "children": [ { "use": "PlainCamera", "children": [
        { "name": "view", "parts": [ { "is": "GameCamera", {0} } ] } ] }, {1} ] })",
                     members, moreInScene));
    // Outlasts the opening zoom, which would otherwise still be running when a test takes its
    // first measurements.
    RunFor(1.5);

    GameCamera::OnPreClick.Add<[](bool allowed) { heard.push_back(allowed ? "press" : "blocked press"); }>();
    GameCamera::OnClick.Add<[](bool allowed) { heard.push_back(allowed ? "tap" : "blocked tap"); }>();
    GameCamera::OnClickCharged.Add<[] { heard.push_back("charged"); }>();
    GameCamera::OnClickEndCharge.Add<[] { heard.push_back("end charge"); }>();
    GameCamera::OnScrollBegin.Add<[] { heard.push_back("scroll"); }>();
    GameCamera::OnScrollEnd.Add<[] { heard.push_back("end scroll"); }>();
    GameCamera::OnStopFollow.Add<[] { heard.push_back("stop follow"); }>();
}

SceneObject& CameraTest::Thing(Vector3 position) {
    SceneObject& thing = SceneObject::Create("thing");
    thing.SetPosition(position);
    return thing;
}

bool CameraTest::PlayerHasControl() {
    Heard();
    Vector3 before = Centre();
    WorldTouches::Tap(before);
    bool tappedOnce = std::ranges::count(Heard(), "tap") == 1;
    // Dragging the ground 2 to the right takes the centre 2 to the left, hence the minus below.
    // The view stays moved and the drag's events stay in the record.
    WorldTouches::Drag(before, before + AxisRight * 2.f);
    return tappedOnce && Centre().x < before.x - 1;
}
