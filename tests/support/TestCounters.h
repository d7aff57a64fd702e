#pragma once

// For TestInterface's hud: "all" holds the experience bar, the coins and the "storages", with the game's drop rules.
inline constexpr std::string_view TestCounters = R"({ "name": "all", "frame": { "anchors": "stretch" },
    "children": [
        { "use": "widgets/ExperienceBar", "frame": { "position": [-500, 380] } },
        { "use": "widgets/CoinCounter", "frame": { "position": [500, 380] } },
        { "name": "storages", "frame": { "size": 240, "position": [500, 200] }, "column": {},
          "parts": [{ "is": "GUIList", "entryTemplate": "drops/StorageIndicator" }] },
        { "use": "drops/Animator", "dropAnimator": { "StorageIndicatorList": "#storages", "Links": [
            { "Item": "coins", "Indicator": "#CoinCounter" }, { "Item": "experience", "Indicator": "#ExperienceBar" } ] } } ] })";
