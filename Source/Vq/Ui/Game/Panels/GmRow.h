// The kinds of rows in the table of panels (GmPanels.h).
#pragma once

#include <functional>

#include "Base/Rtl/Assert.h"
#include "Engine/Frame/Frame.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

// How a panel is made. Its styles are its class's own; whoever makes it adds those of the engine.
struct GmChild {
    GmChild(FrameRecipe itsRecipe = {}, uint32_t itsStyles = 0)
        : recipe(std::move(itsRecipe)), styles(itsStyles) {}

    explicit operator bool() const { return static_cast<bool>(recipe); }

    FrameRecipe recipe;
    uint32_t styles;
};

// No frame for an empty one.
inline FrameId GmCreate(FrameId parent, uint32_t childCode, const GmChild& child, uint32_t styles = 0,
                        std::u16string_view name = {}) {
    return child ? FrameCreate(parent, styles | child.styles, childCode, child.recipe, name) : FrameId();
}

// Sends a message to a child that may not exist.
template <class Data, class Reply>
auto GmSend(FrameId frame, const TFrameMsg<Data, Reply>& message,
            const std::type_identity_t<Data>& data = {}) {
    return FrameMsgAsk(message, data, [&](FrameMsg& msg) {
        if (frame) FrameSendMsg(frame, msg);
    });
}

// A panel: from a procedure that takes the row's parameters, or from a function that returns a recipe or a
// GmChild.
template <class... Params>
class TGmRow : public std::function<GmChild(const Params&...)> {
public:
    using std::function<GmChild(const Params&...)>::function;
    TGmRow() : TGmRow([](const Params&...) { return GmChild(); }) {}
    template <class Param>
    TGmRow(const TFrameProc<Param>* proc, uint32_t styles = 0)
        : TGmRow([=](const Params&... params) { return GmChild((*proc)(params...), styles); }) {}
};

// A floating dialog, and its window, whose parameter is the dialog's record. That is zeros where the dialog
// is opened without one. The view puts the window's frame on top, and gives it its title.
struct GmDialogRow {
    template <class Record>
    GmDialogRow(const GmDialog<Record>& itsDialog, std::type_identity_t<TGmRow<Record>> window)
        : dialog(&itsDialog), make([window](const void* record) {
              return window(record ? *static_cast<const Record*>(record) : Record{});
          }) {}

    const GmDialogBase* dialog;
    std::function<GmChild(const void* record)> make;
};

// A feature's own part of the view: a function that makes its object or, where that has no state, only lets
// it listen. GmFeature.h tells how.
class IGmView;
class GmFeatureRow : public std::function<std::shared_ptr<void>(IGmView&)> {
public:
    template <std::invocable<IGmView&> Make>
    GmFeatureRow(Make make)
        : function([=](IGmView& view) -> std::shared_ptr<void> {
              if constexpr (std::is_void_v<std::invoke_result_t<Make, IGmView&>>) {
                  make(view);
                  return {};
              } else {
                  return make(view);
              }
          }) {}
};
