/*
 * Cover switches a sheet on and listens for the back key, which calls the derived class's Close;
 * Uncover undoes both.
 */
#include "ui/windows/StandInSheet.h"

#include "engine/object/Fields.h"
#include "engine/scene/FrameLoop.h"
#include "engine/system/Input.h"

FIELDS(StandInSheet)

void StandInSheet::Cover(SceneObject& sheet) {
    cover = &sheet;
    sheet.SetActive(true);
    FrameLoop::OnInput.AddOnce<&StandInSheet::CloseAtBackKey>(this);
}

void StandInSheet::Uncover() {
    if (cover) cover->SetActive(false);
    FrameLoop::OnInput.Remove<&StandInSheet::CloseAtBackKey>(this);
}

void StandInSheet::CloseAtBackKey() {
    if (Input::TakeBack()) Close();
}
