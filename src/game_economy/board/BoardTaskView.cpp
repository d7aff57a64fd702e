/*
 * Swaps the sprite of one renderer and keeps no state itself.
 */
#include "game_economy/board/BoardTaskView.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"

FIELDS(BoardTaskView, list, empty, ready, deleted)

void BoardTaskView::Show(Sprite* picture) {
    if (list) list->SetSprite(picture);
}
