// Gathers clears and draws for one target, and does them on all cores: first the geometry in parcels, then
// the pixels in tiles. Meanwhile the caller goes on. The picture doesn't depend on how many threads there
// are. Calls come from one thread.
#pragma once

#include "Platform/Direct3d/Soft/SoftCrew.h"
#include "Platform/Direct3d/Soft/SoftGeometry.h"
#include "Platform/Direct3d/Soft/SoftTile.h"

// Things that nobody uses, which keep their memory as long as it is needed again and again. Any thread.
template <class T>
class TSoftSpares {
public:
    std::unique_ptr<T> Take() {
        const std::unique_lock lock(m_mutex);
        if (m_idle.IsEmpty()) return std::make_unique<T>();
        std::unique_ptr<T> spare = m_idle.Pop();
        m_leastIdle = std::min(m_leastIdle, m_idle.Count());
        return spare;
    }
    void GiveBack(std::unique_ptr<T> spare) {
        // A map that is being loaded takes many times what a frame does.
        constexpr uint32_t RETURNS = 4096;
        const std::unique_lock lock(m_mutex);
        m_idle.Add(std::move(spare));
        if (++m_returns % RETURNS) return;
        m_idle.RemoveAt(0, m_leastIdle);
        m_leastIdle = m_idle.Count();
    }

private:
    std::mutex m_mutex;
    TArray<std::unique_ptr<T>> m_idle;
    size_t m_leastIdle = 0;  // since some were last let go
    uint32_t m_returns = 0;
};

class CSoftRenderer {
public:
    explicit CSoftRenderer(uint32_t threads);
    ~CSoftRenderer();

    // For what follows. The depth is none, or at least as large.
    void SetTargets(const SoftTarget& color, const SoftTarget& depth);
    void Clear(const SoftClear& clear);
    // The constants are copied; what the draw points to must stay as it is until Finish. Its viewport lies
    // inside the target, and isn't empty.
    void Draw(SoftDraw&& draw, std::span<const Coord4f, D3D_VERTEX_CONSTANTS> vertexConstants,
              std::span<const Coord4f, SOFT_PIXEL_REGISTERS> pixelConstants);
    // What was gathered is drawn from now on.
    void Flush();
    // Afterwards the targets hold everything, and the renderer points to nothing.
    void Finish();

    // Prepares things for what is drawn from now on, on all cores, while earlier draws go on.
    uint64_t AddBefore(uint32_t parts, std::function<void(uint32_t part)> prepare, std::function<void()> end);

    // Calls the function for bands of rows, on all cores, when all that came before it is drawn.
    uint64_t AddForRows(uint32_t rows, std::function<void(uint32_t first, uint32_t end)> function);
    void ForRows(uint32_t rows, std::function<void(uint32_t first, uint32_t end)> function) {
        Wait(AddForRows(rows, std::move(function)));
    }
    bool HasEnded(uint64_t job) { return m_crew.HasEnded(job); }
    void Wait(uint64_t job) { m_crew.Wait(job); }

private:
    struct alignas(64) Member {
        CSoftGeometry geometry;
        SoftTileRoom room;
    };

    struct Begun {
        std::unique_ptr<SoftPass> pass;
        uint64_t job;
    };

    uint32_t KeepUniforms(const SoftProgram& program, std::span<const Coord4f> constants);
    void Pack(uint32_t primitives);
    void TakeBack();

    std::unique_ptr<SoftPass> m_pass = std::make_unique<SoftPass>();  // that is being gathered
    uint32_t m_room = 0;  // for primitives in the last of its parcels
    std::deque<Begun> m_begun;
    size_t m_begunParcels = 0;
    uint64_t m_lastJob = 0;
    size_t m_lastLarge = 0;  // the draws of a large pass
    TSoftSpares<SoftPass> m_passes;
    TSoftSpares<SoftParcel> m_parcels;
    TArray<Member> m_members;
    CSoftCrew m_crew;
};
