#include "Engine/Gr/Driver/DrvDriver.h"

EDdiResult CDrvDriver::Execute(uint32_t deviceId, std::span<const DdiCommand> commands) {
    if (deviceId >= m_contexts.Count()) m_contexts.SetCount(deviceId + 1);
    std::unique_ptr<CDrvContext>& context = m_contexts[deviceId];

    EDdiResult result = DDI_RESULT_OK;
    for (const DdiCommand& command : commands) {
        if (const auto* create = std::get_if<DdiCmdCreateContext>(&command))
            result = Create(deviceId, *create);
        else if (std::holds_alternative<DdiCmdDestroyContext>(command))
            context.reset(), result = DDI_RESULT_OK;
        else if (!context)
            result = DDI_RESULT_NO_DEVICE;
        else
            result = context->Execute(command);
    }
    // The context recovers by itself.
    return result == DDI_RESULT_DEVICE_LOST || result == DDI_RESULT_DRIVER_ERROR ? DDI_RESULT_OK : result;
}

EDdiResult CDrvDriver::Create(uint32_t deviceId, const DdiCmdCreateContext& command) {
    const auto adapter = GetAdapter(command.adapter);
    if (!adapter) return DDI_RESULT_NO_DEVICE;
    auto context = std::make_unique<CDrvContext>(
        deviceId, *command.services, *adapter,
        [this](const DrvDevice& device, IWindow* window) { return CreateGpu(device, window); });
    const EDdiResult result = context->Execute(command);
    if (result == DDI_RESULT_OK) m_contexts[deviceId] = std::move(context);
    return result;
}
