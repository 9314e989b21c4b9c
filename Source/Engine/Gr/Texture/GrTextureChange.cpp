// Changes to textures. What can't happen at once waits in one list, in which no change overtakes another that
// has a texture in common with it.

#include <algorithm>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Img/ImgAdjust.h"
#include "Engine/Gr/Texture/GrTextureData.h"
#include "Engine/Gr/Texture/GrTexturePace.h"

namespace {

constexpr uint32_t GR_TEXTURE_UPDATE_LIMIT = 60;  // costs in a frame
constexpr uint32_t LARGE_BLEND_COST = 10;
constexpr uint32_t LARGE_BLEND_DIMS = 64;

struct Change {
    CGrTextureData* target;  // drops its changes when it goes
    GrTextureDataRef source;
    uint32_t cost;
    bool makesTarget;  // a copy gives the target its first image
    GrTextureChange apply;
};

TArray<Change>& Waiting() {
    static auto& changes = *new TArray<Change>;
    return changes;
}
uint32_t s_updateCount;
uint32_t s_updateLimit = GR_TEXTURE_UPDATE_LIMIT;

bool HasRationLeft() { return s_updateCount / IGrTextureGetRations() < s_updateLimit; }

void Apply(const Change& change) {
    const CGrTextureData* source = HandleGetObject(change.source);
    if (!change.makesTarget && !(change.target->isValid && (!source || source->isValid))) return;
    s_updateCount += change.cost;
    change.apply(*change.target, source);
}

void Count(const Change& change, int step) {
    change.target->changeCount += static_cast<uint32_t>(step);
    if (CGrTextureData* source = HandleGetObject(change.source))
        source->changeCount += static_cast<uint32_t>(step);
}

bool HasImages(const Change& change) {
    const CGrTextureData* source = HandleGetObject(change.source);
    return (change.target->isReady || change.makesTarget) && (!source || source->isReady);
}

void Wait(Change change) {
    ASSERT(!change.target->IsRenderTarget());
    ASSERT(HandleGetObject(change.source) != change.target);
    Count(change, 1);
    change.target->MarkChanged();
    Waiting().Add(std::move(change));
}

void Make(Change change, bool isLimited) {
    const CGrTextureData* source = HandleGetObject(change.source);
    const bool isFirst = !change.target->changeCount && (!source || !source->changeCount);
    if (isFirst && HasImages(change) && (!isLimited || HasRationLeft()))
        Apply(change);
    else
        Wait(std::move(change));
}

// Textures that have something in common bear the number of the same round, so that finding them needs no
// search.
uint32_t s_round;

bool IsMarked(const Change& change, uint32_t CGrTextureData::*mark, uint32_t round) {
    const CGrTextureData* source = HandleGetObject(change.source);
    return change.target->*mark == round || (source && source->*mark == round);
}
void Mark(const Change& change, uint32_t CGrTextureData::*mark, uint32_t round) {
    change.target->*mark = round;
    if (CGrTextureData* source = HandleGetObject(change.source)) source->*mark = round;
}

// Makes those changes, in order, for which the function is true and that nothing holds up.
template <class Function>
void RunChanges(Function&& isWanted) {
    const uint32_t round = ++s_round;
    TArray<Change> before, held;
    std::swap(before, Waiting());
    for (Change& change : before) {
        if (!IsMarked(change, &CGrTextureData::heldRound, round) && isWanted(change) && HasImages(change)) {
            Count(change, -1);
            Apply(change);
        } else {
            Mark(change, &CGrTextureData::heldRound, round);
            held.Add(std::move(change));
        }
    }
    // What was applied lets go of its source only now, when all is in order again.
    held.Append(Waiting());
    std::swap(held, Waiting());
}

// Files decide about formats and sizes, and not all of them go together.
bool IsBltPossible(const CGrTextureData& target, const TRect<uint32_t>& destRect, const ImgConstView& source,
                   const TRect<uint32_t>& sourceRect, uint32_t bltFlags) {
    const auto liesBetweenBlocks = [](const TRect<uint32_t>& rect, EGrFormat format) {
        const Coord2u block = ImgFmtGetBlockDims(format);
        return !((rect.x0 | rect.x1) % block.x) && !((rect.y0 | rect.y1) % block.y);
    };
    return ImgBltIsPossible(target.format, source.format, bltFlags) &&
           liesBetweenBlocks(destRect, target.format) && liesBetweenBlocks(sourceRect, source.format);
}

CGrTexture& GetChangeable(const HGrTexture& texture) {
    ASSERT(texture);
    CGrTexture& object = *HandleGetObject(texture);
    ASSERT(object.GetData().type == DDI_TEXTURE_2D);
    ASSERT(object.GetData().IsModifiable());
    object.MakeUnique();
    return object;
}

// For what works on the pixels that are there.
template <class Function>
void ChangeImage(const HGrTexture& texture, Function function) {
    IGrTextureChange(GetChangeable(texture).GetData(), nullptr, 1,
                     [function](CGrTextureData& target, const CGrTextureData*) {
                         if (!target.image) return;
                         function(target.image);
                         target.MarkAllDirty();
                     });
}

}  // namespace

void IGrTextureChange(CGrTextureData& target, const GrTextureDataRef& source, uint32_t cost,
                      GrTextureChange change) {
    Make({&target, source, cost, false, std::move(change)}, true);
}

void IGrTextureDropChanges(CGrTextureData& target) {
    TArray<Change> dropped;  // which may let go of further textures
    TArray<Change>& waiting = Waiting();
    for (size_t i = 0; i < waiting.Count();) {
        if (waiting[i].target != &target) {
            ++i;
            continue;
        }
        Count(waiting[i], -1);
        dropped.Add(std::move(waiting[i]));
        waiting.RemoveAt(i);
    }
}

void IGrTextureFinishChanges(CGrTextureData& data) {
    if (!data.changeCount) return;
    // What the image depends on: going back, every change to one that counts makes its other texture count.
    const uint32_t round = ++s_round;
    data.neededRound = round;
    const TArray<Change>& waiting = Waiting();
    for (size_t i = waiting.Count(); i-- > 0;) {
        const Change& change = waiting[i];
        if (!IsMarked(change, &CGrTextureData::neededRound, round)) continue;
        Mark(change, &CGrTextureData::neededRound, round);
        IGrTextureFinishLoad(*change.target);
        if (change.source) IGrTextureFinishLoad(*HandleGetObject(change.source));
    }
    RunChanges([round](const Change& change) { return change.target->neededRound == round; });
}

void IGrTextureRunChanges() {
    if (Waiting().IsEmpty()) return;
    RunChanges([](const Change&) { return HasRationLeft(); });
}

void IGrTextureResetUpdates() { s_updateCount = 0; }

GrTextureDataRef IGrTextureClone(const GrTextureDataRef& source) {
    const CGrTextureData& original = *HandleGetObject(source);
    ASSERT(original.type == DDI_TEXTURE_2D);
    const GrTextureDataRef clone =
        HandleCreate<CGrTextureData>(original.flags & ~DDI_TEXTURE_TRANSFER_DEVICE);
    const auto copyImage = [](CGrTextureData& target, const CGrTextureData* from) {
        if (!from->isValid) return target.SetPlaceholder();
        if (!from->image) return target.SetLayout(from->format, from->dims, from->levels);
        CImage copy(from->format, from->dims, from->levels);
        ImgBlt(copy, from->image);
        target.SetImage(std::move(copy), from->levels);
    };
    Make({HandleGetObject(clone), source, 0, true, copyImage}, false);
    return clone;
}

void IGrTextureBlt(CGrTextureData& target, Coord2u destPos, const ImgConstView& source, TRect<uint32_t> rect,
                   uint32_t bltFlags) {
    const auto [width, height] = target.dims;
    destPos = {std::min(destPos.x, width), std::min(destPos.y, height)};
    // In 64 bits, since "all of it" is the largest number.
    const auto cut = [](uint32_t start, uint32_t end, uint32_t sourceSize, uint32_t room) {
        return static_cast<uint32_t>(std::min<uint64_t>({end, sourceSize, uint64_t(start) + room}));
    };
    rect.x1 = cut(rect.x0, rect.x1, source.dims.x, width - destPos.x);
    rect.y1 = cut(rect.y0, rect.y1, source.dims.y, height - destPos.y);
    if (rect.x0 >= rect.x1 || rect.y0 >= rect.y1) {
        LogPrintfThrottled(LOG_ERROR, "ProcessBlt(): Rectangle entirely outside bounds");
        return;
    }
    const Coord2u size = rect.Size();
    const auto destRect = TRect<uint32_t>::At(destPos, size);
    if (!IsBltPossible(target, destRect, source, rect, bltFlags)) {
        LogPrintfThrottled(LOG_ERROR, "ProcessBlt(): No way from %ux%u in %s to %ux%u in %s", size.x, size.y,
                           ImgFmtGetName(source.format), target.dims.x, target.dims.y,
                           ImgFmtGetName(target.format));
        return;
    }
    const bool isNew = !target.image;
    if (isNew) {
        target.image = CImage(target.format, target.dims, target.levels);
        for (uint32_t level = 0; level < target.levels; ++level)
            std::ranges::fill(target.image.GetBits(level), std::byte());
    }
    ImgBltRect(target.image, destPos, source, rect, bltFlags);
    if (isNew)
        target.MarkChanged();
    else
        target.MarkDirty(destRect);
}

void IGrTextureBlt(CGrTextureData& target, Coord2u destPos, const CGrTextureData& source,
                   TRect<uint32_t> sourceRect, uint32_t sourceLevel, uint32_t bltFlags) {
    if (!source.image) return;
    if (sourceLevel >= source.levels) {
        LogPrintfThrottled(LOG_ERROR, "ProcessBlt(): Level offset beyond available level data");
        return;
    }
    IGrTextureBlt(target, destPos, source.image.GetView().Sub(sourceLevel), sourceRect, bltFlags);
}

void GrTextureBlt(const HGrTexture& dest, Coord2u destPos, const HGrTexture& source,
                  const TRect<uint32_t>& sourceRect, uint32_t sourceLevel, uint32_t bltFlags) {
    ASSERT(source);
    const GrTextureDataRef sourceData = HandleGetObject(source)->GetDataRef();
    ASSERT(HandleGetObject(sourceData)->type == DDI_TEXTURE_2D);
    ASSERT(!HandleGetObject(sourceData)->IsRenderTarget());
    HandleGetObject(sourceData)->Restore();
    CGrTextureData& target = GetChangeable(dest).GetData();
    const bool isBlend = bltFlags & GR_BLT_BLEND;
    IGrTextureChange(target, sourceData, isBlend, [=](CGrTextureData& to, const CGrTextureData* from) {
        // The source's file may have told its size only now.
        if (isBlend && std::max(from->dims.x, from->dims.y) > LARGE_BLEND_DIMS)
            s_updateCount += LARGE_BLEND_COST - 1;
        IGrTextureBlt(to, destPos, *from, sourceRect, sourceLevel, bltFlags);
    });
}

void GrTextureCopy(const HGrTexture& dest, Coord2u destPos, const HGrTexture& source, uint32_t bltFlags) {
    GrTextureBlt(dest, destPos, source, {0, 0, UINT32_MAX, UINT32_MAX}, 0, bltFlags);
}

void GrTextureAdjust(const HGrTexture& texture, const GrColorAdjust& adjust) {
    const auto& [brightness, contrast, hue, saturation, value] = adjust;
    ImgAdjMatrix matrix;
    if (brightness != 0 || contrast != 1) matrix.AddBrightnessContrast(brightness, contrast);
    if (hue != 0 || saturation != 1 || value != 1) matrix.AddHueSaturation(hue, saturation, value);
    ChangeImage(texture, [matrix](CImage& image) {
        if (ImgAdjustIsPossible(image.GetFormat())) ImgAdjust(image, matrix);
    });
}

void GrTextureUnpack(const HGrTexture& texture, EImgUnpackKey key) {
    ChangeImage(texture, [key](CImage& image) {
        if (ImgUnpackIsPossible(image.GetFormat())) ImgUnpack(image, key);
    });
}

void GrTextureRemoveLevel(const HGrTexture& texture, bool notify) {
    const auto removeLevel = [notify](CGrTextureData& target, const CGrTextureData*) {
        const Coord2u block = ImgFmtGetBlockDims(target.format);
        if (target.levels < 2 || target.dims.x == block.x || target.dims.y == block.y) {
            LogPrintf(LOG_ERROR, "ProcessRemoveLevel(): Attempted to remove last level");
            return;
        }
        --target.levels;
        target.dims = ImgCalcLevelDims(target.dims, 1);
        if (target.image) target.image.SetLevels(target.dims, target.levels);
        if (notify) target.MarkChanged();
    };
    Make({&GetChangeable(texture).GetData(), nullptr, 0, false, removeLevel}, false);
}

void GrTextureLimitUpdates(bool enable) { s_updateLimit = enable ? GR_TEXTURE_UPDATE_LIMIT : UINT32_MAX; }
