// The only monitor of a VirtualScreen, as the desktop's settings see it. Modes are added before SDL opens,
// since it lists them only once. Include it last, because Xlib's macros have ordinary names.
#pragma once

#include <X11/Xlib.h>
#include <X11/extensions/Xrandr.h>

#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Str.h"
#include "Tests/VirtualScreen.h"

class VirtualMonitor {
public:
    ~VirtualMonitor() {
        XRRFreeScreenResources(m_resources);
        XCloseDisplay(m_display);
    }

    RRMode GetMode() const {
        XRRCrtcInfo* crtc = XRRGetCrtcInfo(m_display, m_resources, m_resources->crtcs[0]);
        const RRMode mode = crtc->mode;
        XRRFreeCrtcInfo(crtc);
        return mode;
    }
    RRMode AddMode(Coord2u size) {
        const std::string name = StrPrintf("%ux%u", size.x, size.y);
        XRRModeInfo* info = XRRAllocModeInfo(name.c_str(), static_cast<int>(name.size()));
        info->width = size.x;
        info->height = size.y;
        const RRMode mode = XRRCreateMode(m_display, DefaultRootWindow(m_display), info);
        XRRFreeModeInfo(info);
        XRRAddOutputMode(m_display, m_resources->outputs[0], mode);
        XSync(m_display, False);
        return mode;
    }
    void RemoveMode(RRMode mode) {
        XRRDeleteOutputMode(m_display, m_resources->outputs[0], mode);
        XSync(m_display, False);
    }

private:
    Display* const m_display = [] {
        VirtualScreen::Open();
        return XOpenDisplay(nullptr);
    }();
    XRRScreenResources* const m_resources = XRRGetScreenResources(m_display, DefaultRootWindow(m_display));
};
