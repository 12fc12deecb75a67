#include "StatusItems.h"
#include <algorithm>
#include "FindRow.h"
#include "UIKernel.h"
#include "awaymode.h"
#include "phonekit.h"

struct Look {
    int id = 0;
    const char* name = "";
    const char* icon = "";
    const char* page = "";                      // that says more
};

static const Look& LookOf(int id)
{
    static const Look kLooks[] = {
        {STATUS_DND, "Do not disturb", "menu/menu_dnd", "account_dnd"},
        {STATUS_AUTO_ANSWER, "Auto answer", "menu/menu_aa", "auto_answer"},
        {STATUS_FORWARD, "Calls are forwarded", "icon/forward_big", "account_forward"},
        {STATUS_VPN, "VPN", "menu/network", "vpn"},
        {STATUS_NETWORK_FAULT, "No network", "menu/network", "status_network"},
        {STATUS_MISSED_CALL, "Missed calls", "icon/missedcall_big", "call_log_1"},
        {STATUS_VOICE_MAIL, "Voice mail", "icon/voicemail", "voice_mail"},
        {STATUS_TEXT_MESSAGE, "New messages", "general/message_in_unread", "text_message_inbox"},
        {STATUS_FORWARDED_CALL, "Forwarded calls", "icon/forward_big", "call_log_1"},
        {STATUS_HEADSET, "Headset", "menu/headset", ""},
        {STATUS_REMOTE_PHONEBOOK, "Phonebook failed", "menu/menu_xmlphonebook", ""},
        {STATUS_BLUETOOTH, "Bluetooth", "menu/bluetooth", "bluetooth"},
        {STATUS_BLUETOOTH_HEADSET, "Bluetooth headset", "menu/bluetooth", "bluetooth"},
        {STATUS_DAMAGED_LIST, "Damaged data", "menu/status", ""},
        {STATUS_RESTART, "Restart needed", "menu/restart", "restart"},
    };
    static const Look none = {};
    const Look* look = FindRow(kLooks, id);
    return look ? *look : none;
}

// Where calls of the default line go, a line for each rule that counts.
static QString ForwardText()
{
    static const struct { ForwardType id; const char* text; } kTexts[] = {
        {FORWARD_ALWAYS, "Forward to "}, {FORWARD_BUSY, "When busy to "}, {FORWARD_NO_ANSWER, "Unanswered to "}};
    QStringList rules;
    for (const auto& kind : kTexts)
        if (fwd_IsForwardOn(-1, kind.id))
            rules += kind.text + toQString(fwd_GetFWDElemData(-1, kind.id)->target);
    return fwd_IsForwardOn(-1, FORWARD_ALWAYS) ? rules.first() : rules.join('\n');
}

std::vector<PhoneStateData> statusItem_All()
{
    TopPhoneStateList list;
    list.count = int(std::size(list.items));
    CommonUnits_GetTopStateList(&list);
    const auto isFree = [](const PhoneStateData& item) { return item.id == 0; };
    return {std::begin(list.items), std::find_if(std::begin(list.items), std::end(list.items), isFree)};
}

PhoneStateData statusItem_Get(int id)
{
    const std::vector<PhoneStateData> items = statusItem_All();
    const auto item = std::find_if(items.begin(), items.end(),
                                   [=](const PhoneStateData& candidate) { return candidate.id == id; });
    return item == items.end() ? PhoneStateData() : *item;
}

QString statusItem_Text(const PhoneStateData& item)
{
    const QString name = LookOf(item.id).name, text = toQString(item.text);
    if (text.isEmpty() && item.id == STATUS_FORWARD && !ForwardText().isEmpty())
        return ForwardText();
    const bool isNumber = std::all_of(text.begin(), text.end(), [](QChar c) { return c.isDigit(); });
    return text.isEmpty() ? name : isNumber ? name + ": " + text : text;
}

const char* statusItem_Icon(int id) { return LookOf(id).icon; }
const char* statusItem_Page(int id) { return LookOf(id).page; }
