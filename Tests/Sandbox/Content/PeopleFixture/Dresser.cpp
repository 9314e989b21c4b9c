#include "Tests/Sandbox/Content/PeopleFixture/Dresser.h"

#include "Engine/Gr/Img/ImgBlt.h"

namespace {

void Paint(const HGrTexture& target, const PeoplePartId& id, EPeopleSlot slot, const GrColorAdjust& tint) {
    const auto load = [](FileId file) {
        return GrTextureCreateFromFile(file, GR_TEXTURE_ENABLE_MODIFICATION);
    };
    const PeopleRect rect = PEOPLE_RECTS[slot][id.component];
    const HGrTexture picture = load(id.GetPicture(slot));
    const HGrTexture tinted = GrTextureCreateEmpty(GR_FORMAT_DXT5, {rect.Width(), rect.Height()}, 0,
                                                   GR_TEXTURE_ENABLE_MODIFICATION);
    GrTextureCopy(tinted, {0, 0}, picture);
    GrTextureCopy(tinted, {0, 0}, load(id.GetMask(slot)), GR_BLT_PRESERVE_DEST_RGB);
    GrTextureAdjust(tinted, tint);
    GrTextureCopy(target, {rect.x0, rect.y0}, picture);
    GrTextureCopy(target, {rect.x0, rect.y0}, tinted, GR_BLT_BLEND | GR_BLT_PRESERVE_DEST_ALPHA);
}

}  // namespace

HModel DresserMake(const PeopleLook& look, const DresserStyle& style) {
    ModelBlitTextures slots;
    slots[PEOPLE_SLOT_SKIN] = GrTextureCreateEmpty(GR_FORMAT_DXT1, PEOPLE_SLOT_DIMS[PEOPLE_SLOT_SKIN], 0,
                                                   GR_TEXTURE_ENABLE_MODIFICATION);
    slots[PEOPLE_SLOT_DRESS] = GrTextureCreateEmpty(GR_FORMAT_DXT5, PEOPLE_SLOT_DIMS[PEOPLE_SLOT_DRESS], 0,
                                                    GR_TEXTURE_ENABLE_MODIFICATION);
    TArray<FileId> files;
    for (const PeoplePartId& id : look.GetParts()) {
        files.Add(id.GetGeometry());
        const bool isWorn = id.component >= PEOPLE_CHEST;
        const PeoplePartId bare = {id.sex, id.component, isWorn ? PEOPLE_BARE : id.kind};
        if (bare.HasPicture(PEOPLE_SLOT_SKIN))
            Paint(slots[PEOPLE_SLOT_SKIN], bare, PEOPLE_SLOT_SKIN, style.skin);
        if (id.HasPicture(PEOPLE_SLOT_DRESS))
            Paint(slots[PEOPLE_SLOT_DRESS], id, PEOPLE_SLOT_DRESS, isWorn ? style.dye : style.hair);
    }
    if (style.hasCape) files.Add(PeoplePartId{look.sex, PEOPLE_CAPE}.GetGeometry());

    const HModel model = ModelCreateWithSkeleton(
        PEOPLE_FILE_SKELETON + look.sex, {},
        style.flags | MODEL_CREATE_WRAP_LIGHTING | MODEL_CREATE_NO_TEXTURE_WAIT, slots);
    ModelLoadGeometryFileIds(model, files);
    return model;
}
