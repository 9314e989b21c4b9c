// A frame's chain of classes: it creates and destroys their objects and takes messages through them. For the
// engine alone.
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Frame/FrameClass.h"

class CFrameChain {
public:
    explicit CFrameChain(FrameId frame) : m_frame(frame) {}

    // Asks each class for its base, which may change the styles, and constructs the objects. Returns the
    // recipes, the most basic first, for Create.
    TArray<FrameRecipe> Build(const FrameRecipe& top, uint32_t& styles, FrameId parent);
    void Create(std::span<const FrameRecipe> recipes);
    // Tells each class once, also when a handler calls it again.
    void Destroy();
    // After Destroy: nothing more is delivered, and the objects go as soon as none of them runs.
    void Release();

    // To the highest class that takes messages.
    void Send(FrameMsg& msg) { SendBelow(m_classes.Count(), msg); }
    void SendBelow(size_t index, FrameMsg& msg);

    // For a class's code that no message has called: its object stays until that returns.
    void Run(const std::function<void()>& function);

    uint32_t Add(const FrameRecipe& recipe);
    void Replace(uint32_t index, const FrameRecipe& recipe);
    void Remove(uint32_t index);
    void SetFlags(const FrameProc& proc, uint32_t set, uint32_t clear);
    bool Has(const FrameProc& proc) const;
    bool HasHitTest() const;
    // The top one first.
    TArray<const FrameProc*> GetProcs() const;

    // Whether some handler of any frame is running.
    static bool IsAnyRunning() { return s_runningCount != 0; }

private:
    // Keeps the objects while their code runs.
    class CRunning;

    void Construct(size_t index, const FrameRecipe& recipe);
    void CreateClass(CFrameClass& object, const FrameRecipe& recipe);
    void DestroyClass(CFrameClass& object);
    void Retire(std::unique_ptr<CFrameClass> object);

    static inline uint32_t s_runningCount = 0;

    TArray<std::unique_ptr<CFrameClass>> m_classes;  // the most basic first; null keeps a place
    uint32_t m_runningCount = 0;
    bool m_isEnding = false;
    FrameId m_frame;
    TArray<std::unique_ptr<CFrameClass>> m_retired;
};
