#include "Tests/Engine/Map/Fixture/MapStage.h"

#include "Base/File/File.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Map/MapFile.h"

CMapStage::~CMapStage() {
    drawn.Clear();
    MapDestroy();
}

FileId CMapStage::Store(MapDesc map) {
    map.fileId = GetNextId();
    const ByteArray stripped = *MapWrite(map, MapModelsOfArchive);
    ASSERT(MapBloat(Store(stripped), stripped));
    return map.fileId;
}

void CMapStage::SetCamera(const MapCamera& camera) {
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, 0.9f, 40000, 16.0f / 9, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, camera.position, camera.target, camera.up);
}

void CMapStage::Collect(const MapCamera& camera, float seconds) {
    Pass(seconds);
    drawn.Clear();
    SetCamera(camera);
    ModelViewSet(camera.position, MapUpdate(seconds, camera));
    MapRenderPrepare(seconds);
    MapRender(seconds, drawn);
}

void CMapStage::Frame(const MapCamera& camera, float seconds) {
    driver.Clear();
    Collect(camera, seconds);
    GrDeviceRenderModels(drawn);
    GrDeviceEndFrame();
}

MapDesc MapDescribePlain(int32_t chunks) {
    const MapParams params = MapParamsCreateDefault({chunks * CHUNK_DIMS, chunks * CHUNK_DIMS});
    MapDesc map = {0, TrnGround(params.rect, params.flags)};
    map.ground.tileTypes = map.ground.tileFlags = {0};
    return map;
}

MapDesc MapDescribeWhiteYard() {
    MapDesc map = YardDescribe();
    map.ground.tileTextures.Clear();
    return map;
}

ByteArray MapReplaceChunk(std::span<const std::byte> file, uint32_t chunkId,
                          std::span<const std::byte> data) {
    const CRiffReader reader = *CRiffReader::Open(file);
    CRiffWriter writer(reader.GetType());
    for (const RiffChunk& chunk : reader.GetChunks()) writer.Set(chunk.id, ByteArray(chunk.data));
    writer.Set(chunkId, ByteArray(data));
    return writer.Save();
}
