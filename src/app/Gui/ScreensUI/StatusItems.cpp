/*
 * Turns the phone's status items into texts and list rows. statusItem_All copies the current
 * items, and both the search by id and the rows start from that copy. The kLooks table adds a
 * name, an icon and a page by id, while the text comes from the item itself, from the forwarding
 * rules or, failing both, from the table's name.
 */
#include "StatusItems.h"
#include <algorithm>
#include "CallLog.h"
#include "FindRow.h"
#include "Language.h"
#include "Menu.h"
#include "UIKernel.h"
#include "awaymode.h"
#include "phonekit.h"
#include "prefs.h"

// The defaults stand for an id that the table does not know: no name, no icon, no page.
struct Look {
    int id = 0;
    const char* name = "";
    Icon icon = {};
    const char* page = "";                      // with details
};

static const Look& LookOf(int id)
{
    static const Look kLooks[] = {
        {STATUS_DND, "Do not disturb", MENU_ICON_DND, "account_dnd"},
        {STATUS_AUTO_ANSWER, "Auto answer", MENU_ICON_AUTO_ANSWER, "auto_answer"},
        {STATUS_FORWARD, "Calls are forwarded", CALLLOG_ICON_FORWARDED, "account_forward"},
        {STATUS_VPN, "VPN", "menu/network", "vpn"},
        {STATUS_NETWORK_FAULT, "No network", "menu/network", "status_network"},
        {STATUS_MISSED_CALL, "Missed calls", CALLLOG_ICON_MISSED, "call_log_1"},
        {STATUS_VOICE_MAIL, "New voice mail", "icon/voicemail", "voice_mail"},
        {STATUS_TEXT_MESSAGE, "New messages", SETTING_ICON_UNREAD, "text_message_inbox"},
        {STATUS_FORWARDED_CALL, "Forwarded calls", CALLLOG_ICON_FORWARDED, "call_log_1"},
        {STATUS_HEADSET, "Headset", "menu/headset", ""},
        {STATUS_REMOTE_PHONEBOOK, "Phonebook not loaded", MENU_ICON_REMOTE_PHONEBOOK, "remote_phonebooks"},
        {STATUS_BLUETOOTH, "Bluetooth", "menu/bluetooth", "bluetooth"},
        {STATUS_BLUETOOTH_HEADSET, "Bluetooth headset", "menu/bluetooth", "bluetooth"},
        {STATUS_DAMAGED_LIST, "Damaged data", "menu/status", ""},
        {STATUS_RESTART, "Restart needed", "menu/restart", "restart"},
    };
    static const Look none = {};
    const Look* look = FindRow(kLooks, id);
    return look ? *look : none;
}

// The default line's forwarding targets, one text line for each rule that applies.
static QString ForwardText()
{
    // FORWARD_ALWAYS must stay first, because the return below takes the first rule when it is on.
    static const struct { ForwardType id; const char* text; } kTexts[] = {
        {FORWARD_ALWAYS, "Forward to "}, {FORWARD_BUSY, "When busy to "}, {FORWARD_NO_ANSWER, "Unanswered to "}};
    QStringList rules;
    for (const auto& kind : kTexts)
        if (fwd_IsForwardOn(-1, kind.id))
            rules += kind.text + toQString(fwd_GetFWDElemData(-1, kind.id)->target);
    // Forwarding every call leaves the other rules without effect, so only its target is shown.
    // Otherwise busy to 200 and unanswered to 300 give two lines.
    return fwd_IsForwardOn(-1, FORWARD_ALWAYS) ? rules.first() : rules.join('\n');
}

std::vector<PhoneStateData> statusItem_All()
{
    TopPhoneStateList list;
    list.count = int(std::size(list.items));
    CommonUnits_GetTopStateList(&list);
    const auto isFree = [](const PhoneStateData& item) { return item.id == 0; };
    // The first item with id 0 ends the list; if there is none, the whole array is copied.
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
    const QString name = LookOf(item.id).name, text = GetLanguageHelper()->TranslateText(toQString(item.text));
    // Without a rule on the default line the item falls through to its name, "Calls are
    // forwarded".
    if (text.isEmpty() && item.id == STATUS_FORWARD && !ForwardText().isEmpty())
        return ForwardText();
    // Also true for an empty text, which is why emptiness is tested first below. A voice mail item
    // with the text "3" becomes "New voice mail: 3", while a text with any other character stands
    // alone.
    const bool isNumber = std::all_of(text.begin(), text.end(), [](QChar c) { return c.isDigit(); });
    return text.isEmpty() ? name : isNumber ? name + ": " + text : text;
}

ListRows statusItem_Rows()
{
    std::vector<PhoneStateData> items = statusItem_All();
    // Stable, so that both groups keep their order from statusItem_All.
    std::stable_partition(items.begin(), items.end(), [](const PhoneStateData& item) {
        return item.id == STATUS_DND || item.id == STATUS_FORWARD;              // first: they affect new calls
    });
    ListRows rows;
    // Each forwarding rule gets its own row, all with the same icon, page and id. An item with
    // neither text nor name gives no row, since empty parts are skipped.
    for (const PhoneStateData& item : items)
        for (const QString& text : statusItem_Text(item).split('\n', Qt::SkipEmptyParts))
            rows.push_back({text.toStdString(), "", LookOf(item.id).icon, LookOf(item.id).page, false,
                            std::to_string(item.id)});
    return rows;
}
