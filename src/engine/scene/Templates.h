#pragma once

#include "engine/scene/Component.h"

// The trees written in data/templates/, named as "widgets/Window" (TemplateReader.h tells how). Each is read once
// and never wakes; Instantiate makes what runs.
namespace Engine::Templates {

// Null, and silent, when there is none.
SceneObject* Find(std::string_view name);
// A missing template is logged, and gives null.
SceneObject* Instantiate(std::string_view name, SceneObject* parent = nullptr);

}
