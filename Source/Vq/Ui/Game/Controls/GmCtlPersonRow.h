// The row of a friend, a guild member and their like: a menu, a name and a status. A double press whispers to
// the person, if he can be whispered to. A class above this one creates the menu, as the child
// GM_CTL_PERSON_ROW_MENU: a button gets its look from here, and a drop menu is made with
// GM_CTL_PERSON_ROW_LOOK.
//
//     class CFriendRow final : public CGmListRow {
//         enum { MENU = GM_CTL_PERSON_ROW_MENU };
//     public:
//         static FrameRecipe Base() { return GmCtlPersonRowProc(); }
//     private:
//         void Build() override { Create(MENU, GmCharActionProc(), FRAME_STYLE_MEASURED); }
//         void Refresh() override {
//             const Friend* person = FriendFind(GetId());
//             if (!person) return;
//             FrameSendMsg(Child(MENU), CHAR_ACTION_MSG_SET_MENU, GetMenu(*person));
//             GmCtlPersonRowShow(m_frame, {.name = GetTitle(*person), .color = GetColor(*person)});
//         }
//         ...
//     };
#pragma once

#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Controls/GmCtlMenuFace.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"

// The parameter is the least width of the status, so that the rows' statuses form a column.
extern const TFrameProc<float> GmCtlPersonRowProc;
enum : uint32_t { GM_CTL_PERSON_ROW_MENU, GM_CTL_PERSON_ROW_NAME, GM_CTL_PERSON_ROW_STATUS };  // child codes

extern const GmCtlMenuLook GM_CTL_PERSON_ROW_LOOK;

struct GmPerson {
    CodedString name = {};
    CodedString status = {};  // may be empty
    uint32_t color = UI_COLOR_TEXT, statusColor = UI_COLOR_TEXT;
    std::u16string whisperTo = {};  // a character; empty if he can't be whispered to
};
inline constexpr TFrameMsg<GmPerson> GM_CTL_PERSON_ROW_MSG_SHOW;
inline void GmCtlPersonRowShow(FrameId row, const GmPerson& person) {
    FrameSendMsg(row, GM_CTL_PERSON_ROW_MSG_SHOW, person);
}
