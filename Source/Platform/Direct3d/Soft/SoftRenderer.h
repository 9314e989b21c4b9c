// Collects clears and draws for one target, and carries them out on all cores while the caller continues:
// first the geometry in parcels, then the pixels in tiles. The result doesn't depend on the number of
// threads. All calls come from one thread.
#pragma once

#include "Platform/Direct3d/Soft/SoftCrew.h"
#include "Platform/Direct3d/Soft/SoftGeometry.h"
#include "Platform/Direct3d/Soft/SoftTile.h"

// A pool of unused objects, which keep their memory while they are needed regularly. Any thread may call.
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
        // Large enough that loading a map, which needs far more objects than a frame, doesn't count as
        // regular use.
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
    size_t m_leastIdle = 0;  // the minimum since objects were last freed
    uint32_t m_returns = 0;
};

class CSoftRenderer {
public:
    explicit CSoftRenderer(uint32_t threads);
    ~CSoftRenderer();

    // Sets the targets for the following calls. The depth target may be missing, or must be at least as
    // large.
    void SetTargets(const SoftTarget& color, const SoftTarget& depth);
    void Clear(const SoftClear& clear);
    // Copies the constants. Everything else that the draw points to must stay unchanged until Finish. The
    // viewport must be inside the target and not empty.
    void Draw(SoftDraw&& draw, std::span<const Coord4f, D3D_VERTEX_CONSTANTS> vertexConstants,
              std::span<const Coord4f, SOFT_PIXEL_REGISTERS> pixelConstants);
    // Starts drawing what has been collected.
    void Flush();
    // Waits until everything has been drawn. Then the renderer holds no objects.
    void Finish();

    // Prepares data for the following draws, on all cores, while earlier draws continue.
    uint64_t AddBefore(uint32_t parts, std::function<void(uint32_t part)> prepare, std::function<void()> end);

    // Calls the function for bands of rows, on all cores, once everything before has been drawn.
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

    std::unique_ptr<SoftPass> m_pass = std::make_unique<SoftPass>();  // the one being collected
    uint32_t m_room = 0;                                              // for primitives in its last parcel
    std::deque<Begun> m_begun;
    size_t m_begunParcels = 0;
    uint64_t m_lastJob = 0;
    size_t m_lastLarge = 0;  // number of draws in the last large pass
    TSoftSpares<SoftPass> m_passes;
    TSoftSpares<SoftParcel> m_parcels;
    TArray<Member> m_members;
    CSoftCrew m_crew;
};
