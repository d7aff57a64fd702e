/*
 * Reads the named GIF at the start, decodes it and plays it in the GifSprite on the same object.
 */
#include "app/PreviewGif.h"

#include "engine/object/Fields.h"
#include "engine/system/Disk.h"
#include "presentation/effects/GifSprite.h"

FIELDS(PreviewGif, file)

void PreviewGif::OnStart() {
    auto* player = GetComponent<GifSprite>();
    if (!player) return;
    player->Textures = Gif::Decode(Disk::Read(Disk::GameFolder() / "data" / file).value_or(""));
    player->Play();
}
