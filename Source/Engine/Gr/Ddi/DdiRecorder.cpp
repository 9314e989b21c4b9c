#include "Engine/Gr/Ddi/DdiRecorder.h"

EDdiResult CDdiRecorder::Execute(uint32_t, std::span<const DdiCommand> commands) {
    for (DdiCommand command : commands) {
        if (auto* planes = std::get_if<DdiCmdSetClipPlanes>(&command)) {
            planes->planes = Keep(planes->planes);

        } else if (auto* textures = std::get_if<DdiCmdUseTextures>(&command)) {
            textures->textureIds = Keep(std::span(textures->textureIds, 1)).data();
        } else if (auto* readBack = std::get_if<DdiCmdReadBack>(&command)) {
            readBack->dest = Keep(std::span(readBack->dest, 1)).data();
        } else if (auto* batch = std::get_if<DdiCmdDrawBatch>(&command)) {
            TArray<const DdiDraw*> draws;
            for (const DdiDraw* source : batch->draws) {
                DdiDraw draw = *source;
                draw.transforms = Keep(draw.transforms);
                draw.texTransforms = Keep(draw.texTransforms);
                draw.texProjections = Keep(draw.texProjections);
                draw.constants = Keep(draw.constants);
                draws.Add(Keep(std::span<const DdiDraw>(&draw, 1)).data());
            }
            batch->draws = Keep(std::span<const DdiDraw* const>(draws));
        }
        m_commands.Add(command);
    }
    return m_result;
}

void CDdiRecorder::Clear() {
    m_commands.Clear();
    m_kept.Clear();
}

std::optional<GrAdapterInfo> CDdiRecorder::GetAdapter(uint32_t adapter) {
    if (adapter) return {};
    return GrAdapterInfo{.name = "Recorder", .caps = 0, .videoMemory = 0};
}

std::optional<GrDisplayMode> CDdiRecorder::GetDisplayMode(uint32_t adapter, uint32_t index) {
    static constexpr GrDisplayMode modes[] = {{{1280, 720}, 32, 60}, {{1920, 1080}, 32, 60}};
    if (adapter || index >= std::size(modes)) return {};
    return modes[index];
}
