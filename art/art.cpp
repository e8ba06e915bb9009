/*
 * Joins the art to a world: PaintPicture becomes the picture store's PaintUnknown hook, and two
 * component types are registered with their fields under names.
 */
#include "art/art.h"

#include "art/corridor.h"
#include "art/pictures.h"
#include "platform/draw/picture_store.h"

namespace Qor::Art {

using namespace Platform;

static void RegisterArtTypes(Types& t) {
    // The first three fields come from the base SceneLight but are listed flat among
    // SceneSettings' own.
    t.Add<SceneSettings>("SceneSettings")
        .Field("AmbientLight", &SceneSettings::AmbientLight)
        .Field("DirectionalColor", &SceneSettings::DirectionalColor)
        .Field("LampColor", &SceneSettings::LampColor)
        .Field("FogColor", &SceneSettings::FogColor)
        .Field("FogStartDistance", &SceneSettings::FogStartDistance)
        .Field("FogEndDistance", &SceneSettings::FogEndDistance)
        .Field("Glow", &SceneSettings::Glow);
    t.Add<Corridor>("Corridor").Field("Theme", &Corridor::Theme).Field("Torch", &Corridor::Torch);
}

void AddArt(World& world) {
    world.The<PictureStore>().PaintUnknown = PaintPicture;
    RegisterArtTypes(world.Types);
}

}
