// For measurements that draw: a context, the sandbox's files, and a small hidden device of the real driver.
#pragma once

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Gles3/Gles3Driver.h"
#include "Sandbox/Content/Content.h"

class CBenchDevice {
public:
    CBenchDevice() {
        DdiDriverRegister(GR_INTERFACE_GLES3, &m_driver);
        m_device = GrDeviceCreate(GR_INTERFACE_GLES3);
        GrDeviceSetMetric(GR_MODE_HIDDEN, GR_METRIC_WIDTH, 64);
        GrDeviceSetMetric(GR_MODE_HIDDEN, GR_METRIC_HEIGHT, 64);
        GrDeviceSetMode(GR_MODE_HIDDEN);
    }

private:
    PropContext m_context{true};
    const CPropScope m_scope{&m_context};
    const CContentArchive m_content;
    CGles3Driver m_driver;
    HGrDevice m_device;
};
