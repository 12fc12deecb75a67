/*
 * Runs the thread that draws on the expansion modules, so that other threads only post a message
 * and do not wait for the device. TryThreadMessage finds the handler of a message, and
 * OnEXPMsgCtrl picks the drawing method by the operation in wParam. That method reads the
 * message's extra data as a small struct, fills an ExpRequest from it and sends this through the
 * port. The structs are a contract with the senders: a change of layout here needs the same change
 * there.
 */
#include "EXPDrawThread.h"
#include <algorithm>
#include "EXPHelper.h"
#include "EXPPort.h"
#include "MessageTable.h"
#include "TestMode.h"
#include "messageData.h"
#include "messages.h"

int CEXPDrawThread::TryThreadMessage(msgObject& msg)
{
    static constexpr MessageHandler<CEXPDrawThread> kHandlers[] = {
        {TM_INIT,      &CEXPDrawThread::OnInitInstance},
        {TM_QUIT,      &CEXPDrawThread::OnExitInstance},
        {TM_IDLE,      &CEXPDrawThread::OnIdle},
        {MSG_EXP_CTRL, &CEXPDrawThread::OnEXPMsgCtrl},
    };
    return HandleByTable(*this, kHandlers, msg);
}

// Replies how long the thread may be idle, in ms.
int CEXPDrawThread::OnIdle(msgObject& msg) { return msg.ReplyMessage(m_helper.GetEXPModuleNum() > 0 ? 100 : 1000); }

int CEXPDrawThread::OnEXPMsgCtrl(msgObject& msg)
{
    // A new operation needs only a row here. One without a row is ignored and still answered with
    // 1.
    static constexpr struct {
        uintptr_t operation;
        void (CEXPDrawThread::*draw)(msgObject& msg) const;
    } kOperations[] = {
        {EXT_LED_CTRL,      &CEXPDrawThread::SetLamp},
        {EXT_LCD_DISPLAY,   &CEXPDrawThread::DrawLabel},
        {EXT_SET_CONTRAST,  &CEXPDrawThread::SetLevel},
        {EXT_SET_BACKLIGHT, &CEXPDrawThread::SetLevel},
        {EXT_SCREEN_SWITCH, &CEXPDrawThread::SwitchScreen},
        {EXT_STATE_ICON,    &CEXPDrawThread::DrawIcon},
    };
    for (const auto& [operation, draw] : kOperations)
        if (operation == msg.wParam)
            (this->*draw)(msg);
    return 1;
}

void CEXPDrawThread::SetLamp(msgObject& msg) const
{
    struct Lamp { int32_t module, position; };
    const auto* lamp = recordOf<Lamp>(msg);
    if (!lamp || !m_helper.IsKMX1OnLine(lamp->module))
        return;
    ExpRequest request = {};
    request.module = static_cast<uint16_t>(lamp->module);
    // The position packs row and column into one byte each: 0x0201 is row 2, column 1. The lamp's
    // state comes separately, in lParam.
    request.row = lamp->position >> 8 & 0xFF;
    request.column = lamp->position & 0xFF;
    request.value = static_cast<int32_t>(msg.lParam);
    m_port.Send(EXP_SET_LAMP, request);
}

// Gives one bit for each gradient: 1, 2 and 3 become 0x100, 0x200 and 0x400, and 0 sets none. The
// display position uses 0x1000, so the two can be joined with a bitwise or.
static int MapGradMode(int gradient) { return gradient > 0 ? 0x100 << (gradient - 1) : 0; }
static int MapDisplayPosition(int position) { return position ? 0x1000 : 0; }

void CEXPDrawThread::DrawLabel(msgObject& msg) const
{
    // The text follows directly behind these four bytes. In place, the top two bits are the page,
    // the next five the cell and the lowest the display position; in style, the top two bits are
    // the gradient and the other six go out as the value.
    struct Label { uint8_t module, unused, place, style; };
    constexpr int kLongest = 46;
    auto* label = recordOf<Label>(msg);
    if (!label || !m_helper.IsKMX1OnLine(label->module) || TestMode_IsTestRunning())
        return;
    constexpr int kHeaderSize = sizeof(Label);
    // Both sizes include the header, and the smaller one counts: 64 bytes of data with an lParam
    // of 20 leave 16 bytes of text.
    const int length = std::min(msg.GetExtraSize(), static_cast<int>(msg.lParam)) - kHeaderSize;
    // With place 0x4F the page is 1, the cell is 7 and the display position is 1; cell 7 is row 3,
    // column 1, as cells run across two columns.
    const int cell = label->place >> 1 & 0x1F;
    ExpRequest request = {};
    request.module = label->module;
    request.flags = MapGradMode(label->style >> 6) | MapDisplayPosition(label->place & 1);
    request.page = label->place >> 6;
    request.row = static_cast<uint16_t>(cell / 2);
    request.column = cell % 2;
    // The length is negative if lParam is smaller than the header, and becomes 0 then; longer
    // texts are cut to 46 bytes.
    request.textSize = static_cast<uint16_t>(std::clamp(length, 0, kLongest));
    request.value = label->style & 0x3F;
    // Points into the message, not to a copy, so the request must be sent before the message is
    // released.
    request.text = label + 1;
    m_port.Send(EXP_DRAW_LABEL, request);
    DrawIcon(request.module, request.page, 9, 1, request.page == 0 ? 15 : 16);      // the page's number
}

void CEXPDrawThread::SetLevel(msgObject& msg) const
{
    struct Level { int32_t module, value; };
    // Both level operations share this method, so wParam is looked at once more to choose the
    // request.
    const EXP_REQUEST request = msg.wParam == EXT_SET_CONTRAST ? EXP_SET_CONTRAST : EXP_SET_BACKLIGHT;
    if (const auto* level = recordOf<Level>(msg))
        m_port.Send(request, level->module, level->value);
}

void CEXPDrawThread::SwitchScreen(msgObject& msg) const
{
    struct Screen { int32_t module, page, row, icon; };
    const auto* screen = recordOf<Screen>(msg);
    if (!screen || !m_helper.IsKMX1OnLine(screen->module))
        return;
    // KMX2 modules take the page through a request of their own and get no icon from here. The
    // other types are shown the page first and then the icon, in column 1 of the row the sender
    // chose.
    if (CEXPHelper::GetCurrentEXPType() == KMX2) {
        m_port.ShowPageByNumber(screen->module, screen->page);
        return;
    }
    m_port.ShowPage(screen->module, screen->page);
    DrawIcon(screen->module, screen->page, screen->row, 1, screen->icon);
}

void CEXPDrawThread::DrawIcon(msgObject& msg) const
{
    struct Icon { int32_t module, page, position, icon; };
    const auto* icon = recordOf<Icon>(msg);
    if (icon && m_helper.IsKMX1OnLine(icon->module) && !TestMode_IsTestRunning())
        DrawIcon(icon->module, icon->page, icon->position >> 8, icon->position & 0xFF, icon->icon);
}

// Does not check the module or the test mode itself; that is left to the methods that call it with
// values from a message.
void CEXPDrawThread::DrawIcon(int module, int page, int row, int column, int icon) const
{
    ExpRequest request = {};
    request.module = static_cast<uint16_t>(module);
    request.page = static_cast<uint16_t>(page);
    request.row = static_cast<uint16_t>(row);
    request.column = static_cast<uint16_t>(column);
    request.value = icon;
    m_port.Send(EXP_DRAW_ICON, request);
}
