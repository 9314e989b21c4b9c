// A Direct3D device through its life: made, lost, reset, and failing. Until it is first made it counts as
// lost. The other parts of the driver call it through this, and bring the answers here:
//
//     if (!device.Note(device->StretchRect(source, dest, D3D_FILTER_NONE))) return DDI_RESULT_FAILED;
#pragma once

#include "Engine/Gr/Driver/DrvGpu.h"
#include "Engine/Gr/Dx9/Dx9Format.h"

class CDx9Device {
public:
    CDx9Device(std::shared_ptr<Dx9Binding> binding, const Dx9Adapter& adapter, IWindow* window)
        : m_binding(std::move(binding)), m_adapter(adapter), m_window(window) {}

    ID3dDevice* operator->() const { return m_device.get(); }
    bool IsMade() const { return m_device != nullptr; }
    bool IsLost() const { return m_isLost; }
    bool HasDriverError() const { return m_hasDriverError; }
    bool IsWorking() const { return !m_isLost && !m_hasDriverError; }

    // Whether a call has succeeded. Remembers a loss and a driver error.
    bool Note(ED3dResult result);
    // For calls that can't fail in any other way: that ends the program.
    bool Check(ED3dResult result);
    // Notes the result, and gives what was made, or null.
    template <class T>
    std::shared_ptr<T> Take(TD3dMade<T> made) {
        Note(made.result);
        return std::move(made.object);
    }
    // Makes something in the default pool. When that fails, managed textures leave the video memory, and
    // whatever else `release` frees, and it tries once more.
    template <class Create>
    auto MakeRoomFor(Create create, const std::function<void()>& release = {}) {
        auto made = create();
        if (Note(made.result) || !IsWorking()) return made;
        m_device->EvictManagedResources();
        if (release) release();
        made = create();
        Note(made.result);
        return made;
    }

    // False as long as another program has the screen.
    bool CanReset();
    // Makes the device, or resets it. Nothing of the default pool may be left. When it fails, it is lost.
    bool Reset(const DrvBackBuffer& backBuffer);

    // Clears and draws need a scene; copies, resets and presenting end it.
    bool BeginScene() { return m_isInScene || (m_isInScene = Note(m_device->BeginScene())); }
    void EndScene();
    // Also ends a driver error.
    void Present(const DrvPresent& present);

    const Dx9Adapter& GetAdapter() const { return m_adapter; }
    // As the last reset left them.
    const D3dPresentation& GetPresentation() const { return m_presentation; }
    const CDx9Formats& GetFormats() const { return m_formats; }
    bool HasStencil() const { return m_presentation.depthFormat == D3D_FORMAT_D24S8; }
    bool HasSoftwareVertices() const { return m_hasSoftwareVertices; }
    // Bytes of the screen and the back buffer.
    uint64_t GetScreenBytes() const;

private:
    D3dPresentation MakePresentation(const DrvBackBuffer& backBuffer) const;
    ED3dResult Create(const D3dPresentation& presentation);
    void SetGamma(float gamma);

    const std::shared_ptr<Dx9Binding> m_binding;
    const Dx9Adapter m_adapter;
    IWindow* const m_window;
    std::shared_ptr<ID3dDevice> m_device;

    D3dPresentation m_presentation;
    D3dDisplayMode m_displayMode;
    CDx9Formats m_formats;
    std::optional<float> m_gamma;
    bool m_hasSoftwareVertices = false;
    bool m_isLost = true;
    bool m_hasDriverError = false;
    bool m_isInScene = false;
};
