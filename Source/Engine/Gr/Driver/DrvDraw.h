// Draws batches: the common half of every driver's drawing. The interface's half is an IDrvPipeline.
//
// The device's side owns one of these for each device, keeps it while the interface's context lives, and
// calls it for the commands that it doesn't handle itself.
#pragma once

#include <memory>

#include "Engine/Gr/Ddi/DdiCommand.h"
#include "Engine/Gr/Ddi/DdiDriver.h"
#include "Engine/Gr/Driver/DrvDevice.h"
#include "Engine/Gr/Driver/DrvGeometry.h"
#include "Engine/Gr/Driver/DrvTextures.h"

class IDrvPipeline;

class CDrvDraw {
public:
    // All of them must outlive it.
    CDrvDraw(const DrvDevice& device, IDrvGeometry& geometry, IDrvTextures& textures, IDrvPipeline& pipeline);
    ~CDrvDraw();
    CDrvDraw(const CDrvDraw&) = delete;
    CDrvDraw& operator=(const CDrvDraw&) = delete;

    EDdiResult DrawBatch(const DdiCmdDrawBatch& batch);
    // Builds the shader now. False when nothing can be drawn with it.
    bool BindShader(uint32_t shaderId);
    void DestroyShader(uint32_t shaderId);
    // Settings that shaders depend on have changed: each is made anew when it is next needed.
    void DestroyShaders();

private:
    struct Impl;
    std::unique_ptr<Impl> m_impl;
};
