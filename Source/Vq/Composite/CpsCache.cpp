#include "Vq/Composite/CpsCache.h"

#include <map>

#include "Base/File/PendingFile.h"
#include "Base/Rtl/Log.h"
#include "Engine/Gr/Img/ImageConvert.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Vq/Const/ConstColor.h"

namespace {

constexpr uint32_t PLACEHOLDER_SIDE_MAX = 1024;

// Keyed by file, and whether it is halved.
std::map<std::pair<FileId, bool>, CpsCachedTexture> s_textures;
// Keyed by model, skin and colour shifts, since monsters of one class may differ in colour.
std::map<std::tuple<FileId, FileId, int8_t, int8_t, int8_t>, HGrTexture> s_monsterSkins;

HGrTexture EnlargeCompanion(FileId companion) {
    if (!FileExists(companion)) return {};
    const Result<GrImageFile> file = GrImageLoadFromFile(companion);
    if (!file) return {};
    const ImgConstView small = *file;
    const auto isSound = [](uint32_t side) {
        return std::has_single_bit(side) && side >= 4 && 2 * side <= PLACEHOLDER_SIDE_MAX;
    };
    if (!isSound(small.dims.x) || !isSound(small.dims.y) ||
        !ImgBltIsPossible(small.format, GR_FORMAT_ARGB8888) ||
        !ImgBltIsPossible(GR_FORMAT_ARGB8888, small.format))
        return {};
    CImage large(small.format, small.dims * 2, small.levels + 1);
    GrImageConvert(large.GetView().Sub(0, 1), small.Sub(0, 1), 1);
    ImgBlt(large.GetView().Sub(1), small);
    return GrTextureCreate(std::move(large), GR_TEXTURE_ENABLE_MODIFICATION);
}

CpsCachedTexture Load(FileId fileId, uint32_t flags) {
    if (flags == CPS_CACHE_PLACEHOLDER && !FileExists(fileId)) {
        FileRequest(fileId);
        if (HGrTexture placeholder = EnlargeCompanion(fileId + 1)) return {std::move(placeholder), true};
    }
    HGrTexture texture =
        GrTextureCreateFromFile(fileId + (flags == CPS_CACHE_HALF), GR_TEXTURE_ENABLE_MODIFICATION);
    if (flags == CPS_CACHE_HALVED) GrTextureRemoveLevel(texture, false);
    return {std::move(texture)};
}

HModel CreateMonster(const CpsMonsterLook& look, const Coord3f& position, const HGrTexture& skin) {
    if (look.parts.IsEmpty()) return ModelCreate(look.model, position, look.modelFlags, {skin});
    const HModel model = ModelCreateWithSkeleton(look.model, position, look.modelFlags, {skin});
    ModelLoadGeometryFileIds(model, look.parts);
    return model;
}

}  // namespace

CpsCachedTexture CpsCacheGetTexture(FileId fileId, uint32_t flags) {
    ASSERT(fileId);
    CpsCachedTexture& entry = s_textures[{fileId, flags & CPS_CACHE_HALF}];
    if (!entry.texture || (entry.isPlaceholder && FileExists(fileId))) entry = Load(fileId, flags);
    return entry;
}

HModel CpsCacheCreateMonsterModel(const CpsMonsterLook& look, const Coord3f& position) {
    const std::tuple key = {look.model, look.skin, look.hue, look.saturation, look.value};
    if (const auto cached = s_monsterSkins.find(key); cached != s_monsterSkins.end())
        return CreateMonster(look, position, cached->second);

    const HModel model = CreateMonster(
        look, position,
        look.skin ? GrTextureCreateFromFile(look.skin, GR_TEXTURE_ENABLE_MODIFICATION) : nullptr);
    const bool isShifted = look.hue || look.saturation || look.value;
    if (!isShifted && !look.skin) return model;

    const HGrTexture skin = ModelGetTexture(model, COMPOSITE_BLIT_SKIN).texture;
    if (skin) {
        if (isShifted) GrTextureAdjust(skin, ConstColorAdjustHsv(look.hue, look.saturation, look.value));
        s_monsterSkins[key] = skin;
    } else if (isShifted) {
        LogPrintf(LOG_ERROR,
                  "Monster class %u specifies a hue shift but model does not use MODEL_TEX_BLITID_SKIN.  "
                  "FileId=%x.",
                  look.classId, look.model);
    }
    return model;
}

void CpsCacheClear() {
    s_textures.clear();
    s_monsterSkins.clear();
}
