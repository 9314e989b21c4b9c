#include "Engine/Frame/FrameChain.h"

#include "Engine/Frame/IFrame.h"

namespace {

// Lets a class's members know their frame while they are constructed.
FrameId s_constructing;

}  // namespace

CFrameClass::CFrameClass() : m_frame(s_constructing) {}

class CFrameChain::CRunning {
public:
    explicit CRunning(CFrameChain& chain) : m_chain(chain) {
        ++m_chain.m_runningCount;
        ++s_runningCount;
    }
    ~CRunning() {
        if (m_chain.m_runningCount == 1)
            while (!m_chain.m_retired.IsEmpty()) m_chain.m_retired.Pop();
        --m_chain.m_runningCount;
        --s_runningCount;
    }
    CRunning(const CRunning&) = delete;
    CRunning& operator=(const CRunning&) = delete;

private:
    CFrameChain& m_chain;
};

TArray<FrameRecipe> CFrameChain::Build(const FrameRecipe& top, uint32_t& styles, FrameId parent) {
    const CRunning running(*this);
    TArray<FrameRecipe> recipes;
    for (FrameRecipe recipe = top; recipe;) {
        FrameRecipe base = recipe.m_proc->getBase(recipe.m_param.get(), styles, parent);
        ASSERT(base.m_proc != recipe.m_proc);
        recipes.Insert(0, std::exchange(recipe, std::move(base)));
    }
    for (size_t i = 0; i < recipes.Count() && !m_isEnding; ++i) {
        m_classes.Emplace();
        Construct(i, recipes[i]);
    }
    return recipes;
}

void CFrameChain::Construct(size_t index, const FrameRecipe& recipe) {
    const FrameId outer = std::exchange(s_constructing, m_frame);
    std::unique_ptr<CFrameClass> object = recipe.m_proc->construct();
    s_constructing = outer;
    object->m_proc = recipe.m_proc;
    object->m_classIndex = static_cast<uint32_t>(index);
    object->m_classFlags = recipe.m_flags;
    if (index < m_classes.Count()) std::swap(m_classes[index], object);
    Retire(std::move(object));
}

void CFrameChain::Create(std::span<const FrameRecipe> recipes) {
    const CRunning running(*this);
    for (size_t i = 0; i < std::min(recipes.size(), m_classes.Count()) && !m_isEnding; ++i) {
        // A class below may have put another in its place.
        CFrameClass* object = m_classes[i].get();
        if (object && !object->m_takesMessages && !object->m_isDestroyed) CreateClass(*object, recipes[i]);
    }
}

void CFrameChain::CreateClass(CFrameClass& object, const FrameRecipe& recipe) {
    object.m_takesMessages = true;
    CFrameClass::Call* outer = std::exchange(object.m_call, nullptr);
    recipe.m_proc->create(object, recipe.m_param.get());
    object.m_call = outer;
}

void CFrameChain::DestroyClass(CFrameClass& object) {
    if (!object.m_takesMessages || std::exchange(object.m_isDestroyed, true)) return;
    CFrameClass::Call* outer = std::exchange(object.m_call, nullptr);
    object.OnFrameDestroy();
    object.m_call = outer;
    object.m_takesMessages = false;
}

void CFrameChain::Destroy() {
    const CRunning running(*this);
    m_isEnding = true;
    for (size_t i = m_classes.Count(); i-- > 0;)
        if (i < m_classes.Count() && m_classes[i]) DestroyClass(*m_classes[i]);
}

void CFrameChain::Release() {
    const CRunning running(*this);
    for (auto& object : m_classes) Retire(std::move(object));
    m_classes.Clear();
}

void CFrameChain::Retire(std::unique_ptr<CFrameClass> object) {
    if (!object) return;
    object->m_takesMessages = false;
    m_retired.Add(std::move(object));
}

void CFrameChain::SendBelow(size_t index, FrameMsg& msg) {
    const CRunning running(*this);
    while (index-- > 0) {
        // Handlers may have shortened the chain.
        CFrameClass* object = index < m_classes.Count() ? m_classes[index].get() : nullptr;
        if (!object || !object->m_takesMessages) continue;
        CFrameClass::Call call{msg, false};
        CFrameClass::Call* outer = std::exchange(object->m_call, &call);
        if (msg.IsOfEngine()) object->CallHandler(msg);
        if (!call.isOver && object->m_takesMessages) object->OnMessage(msg);
        object->m_call = outer;
        if (call.isOver) return;
    }
}

void CFrameChain::Run(const std::function<void()>& function) {
    const CRunning running(*this);
    function();
}

uint32_t CFrameChain::Add(const FrameRecipe& recipe) {
    const auto index = static_cast<uint32_t>(m_classes.Add(nullptr));
    Replace(index, recipe);
    return index;
}

void CFrameChain::Replace(uint32_t index, const FrameRecipe& recipe) {
    ASSERT(index < m_classes.Count());
    const CRunning running(*this);
    if (m_classes[index]) DestroyClass(*m_classes[index]);
    if (index >= m_classes.Count()) return;
    Retire(std::move(m_classes[index]));
    if (!recipe || m_isEnding) return;
    Construct(index, recipe);
    if (!m_isEnding && index < m_classes.Count()) CreateClass(*m_classes[index], recipe);
}

void CFrameChain::Remove(uint32_t index) {
    ASSERT(index == m_classes.Count() - 1);
    const CRunning running(*this);
    Retire(m_classes.Pop());
}

void CFrameChain::SetFlags(const FrameProc& proc, uint32_t set, uint32_t clear) {
    for (const auto& object : m_classes)
        if (object && object->m_proc == &proc) object->m_classFlags = (object->m_classFlags & ~clear) | set;
}

bool CFrameChain::Has(const FrameProc& proc) const {
    return std::ranges::any_of(m_classes,
                               [&](const auto& object) { return object && object->m_proc == &proc; });
}

bool CFrameChain::HasHitTest() const {
    return std::ranges::any_of(m_classes,
                               [](const auto& object) { return object && object->m_proc->hasHitTest; });
}

TArray<const FrameProc*> CFrameChain::GetProcs() const {
    TArray<const FrameProc*> procs;
    for (const auto& object : m_classes)
        if (object) procs.Insert(0, object->m_proc);
    return procs;
}
