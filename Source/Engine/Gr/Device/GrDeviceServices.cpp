// What drivers ask of devices.
#include "Engine/Gr/Device/GrDeviceObject.h"

namespace {

class CDeviceServices final : public IDdiDevices {
public:
    EGrMode GetMode(uint32_t deviceId) override { return Get(deviceId).settings.mode; }
    void SetMode(uint32_t deviceId, EGrMode mode, bool markPending) override {
        Get(deviceId).SetMode(mode, markPending);
    }
    std::optional<uint32_t> GetMetric(uint32_t deviceId, EGrMetric metric) override {
        return Get(deviceId).settings.GetMetric(metric);
    }
    void SetMetric(uint32_t deviceId, EGrMode mode, EGrMetric metric, uint32_t value,
                   bool markPending) override {
        Get(deviceId).SetMetric(mode, metric, value, markPending);
    }
    std::string GetTitle(uint32_t deviceId) override { return Get(deviceId).settings.title; }
    std::span<const Coord4f> GetConstants(uint32_t deviceId) override { return Get(deviceId).constants; }
    void NotifyReset(uint32_t deviceId) override { Get(deviceId).NotifyReset(); }

private:
    static CGrDevice& Get(uint32_t deviceId) { return DdiIdGet<CGrDevice>(DDI_ID_DEVICE, deviceId); }
};

}  // namespace

IDdiDevices& GrDeviceGetServices() {
    static CDeviceServices services;
    return services;
}
