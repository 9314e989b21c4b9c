// Procedures and recipes. A procedure stands for a class of frames (FrameClass.h) and is all that the class's
// header needs to show. Calling it gives a recipe, which owns a copy of the parameter:
//
//     extern const TFrameProc<FriendRecord> RenameDlgProc;
//     FrameCreate(parent, FRAME_STYLE_POPUP, CHILD_RENAME, RenameDlgProc(record));
//
// A recipe can be kept and copied, and makes any number of frames. So parameters own what they hold.
#pragma once

#include <memory>
#include <type_traits>

#include "Engine/Frame/Msg/FrameMsg.h"

class CFrameClass;
class FrameRecipe;

// A procedure of whichever parameter. It is known by its address.
struct FrameProc {
    const char* name;
    FrameRecipe (*getBase)(const void* param, uint32_t& styles, FrameId parent);
    std::unique_ptr<CFrameClass> (*construct)();
    void (*create)(CFrameClass& object, const void* param);
    bool hasHitTest;  // so it may be hit outside its rectangle
};

class FrameRecipe {
public:
    // Makes a frame without a class.
    FrameRecipe() = default;

    explicit operator bool() const { return m_proc != nullptr; }
    const FrameProc* GetProc() const { return m_proc; }

    // Class flags choose among a class's looks: UiCtlDlgProc().WithFlags(UI_CTL_DLG_CLOSE)
    FrameRecipe WithFlags(uint32_t flags) const { return {m_proc, m_param, flags}; }

private:
    template <class Param>
    friend struct TFrameProc;
    friend class CFrameChain;

    FrameRecipe(const FrameProc* proc, std::shared_ptr<const void> param, uint32_t flags = 0)
        : m_proc(proc), m_param(std::move(param)), m_flags(flags) {}

    const FrameProc* m_proc = nullptr;
    std::shared_ptr<const void> m_param;
    uint32_t m_flags = 0;
};

template <class Param = FrameNothing>
struct TFrameProc : FrameProc {
    FrameRecipe operator()(Param param) const { return Make(std::move(param)); }
    FrameRecipe operator()() const { return Make(Param{}); }
    // From what makes the parameter.
    template <class... Args>
    FrameRecipe operator()(Args&&... args) const {
        Param param(std::forward<Args>(args)...);
        return Make(std::move(param));
    }

private:
    FrameRecipe Make(Param&& param) const {
        if constexpr (std::is_same_v<Param, FrameNothing>)
            return {this, nullptr};
        else
            return {this, std::make_shared<const Param>(std::move(param))};
    }
};
