// The terrain's scheduler. It keeps the chunks around the camera, queues what they need
// (TrnUpdateCamera.cpp), and runs the tasks within a budget (TrnUpdate.cpp). What one generation of tasks has
// made is installed at once, so neighbours change in the same frame and no crack shows between them.
#pragma once

#include "Engine/Map/Terrain/TrnTex.h"

// What all terrains share.
struct TrnPrefs {
    uint32_t texQuality = 2;
    uint32_t reflections = 1;
    uint32_t detailScale = 1;
    float distanceScale = 1;  // the inverse of the LOD scale
};

class CTrnUpdate {
public:
    // Budgets count thousands of work units.
    static constexpr uint32_t BUDGET_NORMAL = 3, BUDGET_CINEMATIC = 5, BUDGET_NEAR = 10, BUDGET_JUMP = 5000;

    // All three outlive it.
    CTrnUpdate(const TrnGround& ground, CTrnTex& tex, const TrnPrefs& prefs);

    // True after a jump, until Run has worked it off: it leaves much to do at once.
    bool MoveCamera(const Coord3f& camera);
    // A frame's work, unless updates are frozen.
    void Run();
    // All work, likewise.
    void Flush();
    // Null outside the wanted rectangle. Works, frozen or not, until the chunk has triangles.
    const TrnMesh* FinishChunk(Coord2i coord);

    void SetBudget(uint32_t thousands) { m_budget = thousands; }
    void SetFrozen(bool isFrozen) { m_isFrozen = isFrozen; }
    void RequestEvaluation() { m_needsEvaluation = true; }
    bool IsBusy() const { return m_needsEvaluation || !m_tasks.IsEmpty(); }

    enum ERequeue { REQUEUE_TEXTURES, REQUEUE_LIGHT, REQUEUE_ALL };
    void Requeue(ERequeue what);

    TCellWindow<TrnChunk>& GetChunks() { return m_chunks; }
    const TCellWindow<TrnChunk>& GetChunks() const { return m_chunks; }

private:
    bool IsNearChunkWaiting(Coord2i halfChunk) const;
    void MoveWindow(Coord2i cameraChunk);
    void QueueBuild(TrnChunk& chunk);
    void QueueOnce(ETrnTask kind, const TrnChunk& chunk, bool& isQueued);
    void EvaluateBand(TrnChunk& chunk) const;
    void Evaluate();

    void Work(int64_t units);
    void Install();
    ETrnStep Step(TrnTask& task, CTrnBudget& budget);
    ETrnStep BuildVertices(TrnTask& task, TrnChunk& chunk, CTrnBudget& budget);
    ETrnStep BuildGeoset(TrnChunk& chunk, CTrnBudget& budget);
    ETrnStep Predecimate(TrnChunk& chunk, CTrnBudget& budget);
    ETrnStep Decimate(CTrnBudget& budget);
    void Stitch();

    const TrnGround& m_ground;
    CTrnTex& m_tex;
    const TrnPrefs& m_prefs;
    TCellWindow<TrnChunk> m_chunks;

    Coord3f m_camera{};
    std::optional<Coord2i> m_cameraCell;  // in half chunks
    bool m_needsEvaluation = false;

    CTrnTaskMgr m_tasks;
    uint64_t m_generation = 0;            // the key that new tasks get
    std::optional<uint64_t> m_keyInHand;  // of the tasks that have run since the last install
    uint32_t m_budget = BUDGET_NORMAL;
    uint32_t m_catchUp = BUDGET_NORMAL;  // raises the frame's budget
    bool m_isFrozen = false;

    // For the tasks in hand
    ByteArray m_vertices;
    uint32_t m_unstitchedCount = 0;  // chunks with new triangles
    TArray<TrnMesh> m_stitched;
    TArray<TrnMesh*> m_stitchedGrid;
};
