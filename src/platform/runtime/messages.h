// The messages between the threads of the phone: ids, areas of BROAD_MSG_CONFIG_CHANGE, and records. An id belongs to
// its receiver: for another thread the same number may mean something else.
//
//   SIP_REQ_HOLD = 0x40006;  // P | call id | bit 0: 1 hold, 0 resume
//                            how it travels | wParam | lParam | data; "–" or nothing: not used
//
//   P  posted to one thread             S  sent, the sender waits for the reply, for at most the time given
//   B  broadcast to every thread        N  notice inside phoneui
//
// Nothing here sends an id without such a comment. Ids and names are fixed: other programs know them.
#pragma once
#include <cstdint>

// Runtime
// P to a worker thread: run the action; then P to the thread that started it: the action has finished | – |
// NS_TA::CTaskAction*
constexpr uint32_t TM_TASK_ACTION = 0x8000;
constexpr uint32_t TM_INIT = 0x8001;  // P, first message of a local thread
constexpr uint32_t TM_QUIT = 0x8002;  // P, ends the receiver's message loop
constexpr uint32_t TM_TIMER = 0x8113;  // P to the thread that set the timer | timer id
// S to a thread; reply: how long it may be idle, in ms. Not sent any more: threads sleep until a message arrives
constexpr uint32_t TM_IDLE = 0x8121;

// Network and time
constexpr uint32_t MSG_NETWORK_WAIT = 0x2001;  // B: no address yet, or address lost
constexpr uint32_t MSG_NETWORK_CHANGED = 0x2002;  // B: an address is in use, new or changed
constexpr uint32_t MSG_CABLE_CONNECTED = 0x2003;  // B
constexpr uint32_t MSG_CABLE_DISCONNECTED = 0x2004;  // B
// B | 1 IPv4 conflict, 2 IPv6 conflict, 0 the conflict is over | 1 the phone already used the address, 0 it could not
// take the address | text, the other host's MAC (IPv4 only)
constexpr uint32_t MSG_IP_CONFLICT = 0x2005;
constexpr uint32_t MSG_SYSTEM_TIME_CHANGED = 0x2006;  // B after NTP set the clock
constexpr uint32_t MSG_TIME_OFFSET_CHANGED = 0x2007;  // B after the new offsets are stored
constexpr uint32_t MSG_UPDATE_DHCP_OPTION = 0x2008;  // B
constexpr uint32_t MSG_SYSTEM_COMMAND = 0x2010;  // P to "netkeeper" | – | – | text, a shell command
// P to "taskLocalTime" after a change of ST_DATETIME or ST_TIMEFORMAT. Also B when "AutoDST.xml" was replaced, so that
// phoneui reads it again, but nothing here sends that
constexpr uint32_t MSG_UPDATE_TIMEZONE = 0x2011;
// S to "netServer"; reply 1 when the network start-up step has run, else 0
constexpr uint32_t MSG_CHECK_NETWORK_COMPLETE = 0x2012;
constexpr uint32_t MSG_RESETUP_NETWORK = 0x2101;  // P to "netServer"
// S to "netServer"; reply 1 when another host has the address | IPv4 address, network order | timeout in ms, 0: 500
constexpr uint32_t MSG_CHECK_IP_USED = 0x2104;
// S to "netServer"; reply: task id of a new worker thread. Then S to that thread; reply: IPv4 address in network order,
// -1 on failure | – | – | text, the host name
constexpr uint32_t MSG_GET_HOST_BY_NAME = 0x2105;
constexpr uint32_t BROAD_MSG_CABLE_STATE = 0x10004;  // B, only if deviceFamily is 0 | – | 1 connected, 0 not
constexpr uint32_t BROAD_MSG_IP_READY = 0x10005;  // B, only if deviceFamily is 0
// B, only if deviceFamily is 0 | IPv4 address, network order | 0 free, 1 taken by another host, 2 conflict while in use
// | with 1 and 2: text, the other host's MAC
constexpr uint32_t BROAD_MSG_IP_STATE = 0x10010;
constexpr uint32_t BROAD_MSG_DHCP_TIME = 0x10100;  // B
constexpr uint32_t MSG_DHCP_VLAN = 0x70125;  // B | VLAN id

// System-wide
// P to "app_phoneui", B, or N; ST_CONTACT_FILE is S | the area, ST_…; its comment below explains lParam and data
constexpr uint32_t BROAD_MSG_CONFIG_CHANGE = 0x10007;
constexpr uint32_t BROAD_MSG_UPGRADE_PREPARE = 0x10009;  // S to "app_phoneui"; reply not used
constexpr uint32_t BROAD_MSG_BEFORE_REBOOT = 0x1000A;  // B; the sender then waits some seconds
constexpr uint32_t BROAD_MSG_AUTOP_SERVER_CHANGED = 0x1000B;  // P to "app_phoneui"
constexpr uint32_t BROAD_MSG_NETWORK_STATE = 0x1000C;  // N at each change of netIsNetworkReady() | 0 lost, 1 back
constexpr uint32_t BROAD_MSG_CONFIG_IMPORT = 0x1000F;  // S to "app_phoneui", 3000 ms; reply not used
constexpr uint32_t BROAD_MSG_EXP_CHANGED = 0x10012;  // B | module type (38, 39, 40, 255 none) | module count
// S to "app_phoneui"; reply 1 when "/tmp/CSTAResponseXml.xml" is written, else 0 | – | – | request body as read,
// no NUL
constexpr uint32_t BROAD_MSG_CSTA_REQUEST = 0x10014;
constexpr uint32_t BROAD_MSG_REBOOT = 0x10101;  // P to "app_phoneui" | reboot mode, 0 means 1
constexpr uint32_t BROAD_MSG_OPENVPN_STATUS = 0x10102;  // P to "app_phoneui" | 1 connected, else not
constexpr uint32_t BROAD_MSG_FACTORY_RESET = 0x10103;  // B
// P to "app_phoneui" | 1 success, 0 failure | 1 the phone will be rebooted
constexpr uint32_t BROAD_MSG_AUTOP_RESULT = 0x10201;

// Areas of BROAD_MSG_CONFIG_CHANGE
constexpr uint32_t ST_FORWARD = 1;
// lParam -1 all keys, 0 line keys, 1 memory keys; data text, for each changed key a byte with its index + 1. With
// lParam 0 or 1 but no data, nothing is reloaded
constexpr uint32_t ST_DSSKEY = 2;
constexpr uint32_t ST_ACCOUNT = 3;  // lParam account id
constexpr uint32_t ST_DIALPLAN = 4;
constexpr uint32_t ST_DIALNOW = 6;
constexpr uint32_t ST_CONTACT = 8;  // lParam 1 groups, 2 contacts changed (not read)
constexpr uint32_t ST_NETWORK = 9;
constexpr uint32_t ST_DSSKEY_CHANGED = 10;  // lParam flat key number or 0
constexpr uint32_t ST_CALLWAITING = 11;
constexpr uint32_t ST_TONES = 12;
constexpr uint32_t ST_AUTO_ANSWER = 13;
constexpr uint32_t ST_LANGUAGE = 16;
constexpr uint32_t ST_VOICE = 17;
constexpr uint32_t ST_AREACODE = 18;
constexpr uint32_t ST_BLOCKOUT = 19;
constexpr uint32_t ST_PHONELOCK = 20;
constexpr uint32_t ST_LOGO = 21;
constexpr uint32_t ST_DATETIME = 22;
constexpr uint32_t ST_TR069 = 23;
constexpr uint32_t ST_SMS = 24;  // lParam 0 save the message store now, 1 read it again
constexpr uint32_t ST_EXPKEY = 25;  // lParam expansion module index from 0; data as for ST_DSSKEY
constexpr uint32_t ST_AUTO_REDIAL = 26;
constexpr uint32_t ST_TIMEFORMAT = 27;  // lParam 0 clock set by hand, 1 time servers, 2 display format
constexpr uint32_t ST_ADVANCED = 28;
constexpr uint32_t ST_INTERCOM = 29;
constexpr uint32_t ST_DND = 30;
constexpr uint32_t ST_PROGRAMKEY = 31;
constexpr uint32_t ST_CALLCOMPLETION = 32;
constexpr uint32_t ST_LDAP = 35;
constexpr uint32_t ST_SOFTKEY = 36;
constexpr uint32_t ST_FEATURE_SYNC = 37;
constexpr uint32_t ST_ACTION_URL = 38;
constexpr uint32_t ST_ACD = 39;
constexpr uint32_t ST_SAVE_CALLLOG = 40;
constexpr uint32_t ST_PREFERENCE = 41;
constexpr uint32_t ST_PAGING = 42;
constexpr uint32_t ST_MULTI_FORWARD = 43;  // lParam key address, data text, the target
// lParam 0 or 3: import, replacing the phonebook; 4: the same, but only if the file does not exceed the limits;
// 2: import, adding to the phonebook; 1: export; above 10: write back damaged files (PhonebookStore.h)
constexpr uint32_t ST_CONTACT_FILE = 46;
constexpr uint32_t ST_REMOTE_PHONEBOOK = 47;  // lParam 0 list changed, 1 refresh period changed
constexpr uint32_t ST_BSFT_CALLLOG = 48;
constexpr uint32_t ST_BSFT_DIRECTORY = 49;
constexpr uint32_t ST_BLACKLIST = 50;
constexpr uint32_t ST_SUPERSEARCH = 52;
constexpr uint32_t ST_RING = 53;
constexpr uint32_t ST_XSI = 54;
constexpr uint32_t ST_BSFT_DIRECTORY_SWITCH = 55;
constexpr uint32_t ST_FAVORITE_CONFIG = 56;
constexpr uint32_t ST_DISTINCTIVE_RING = 57;
constexpr uint32_t ST_BACKLIGHT = 85;
constexpr uint32_t ST_WALLPAPER = 86;  // lParam 1 list changed, 0 another wallpaper chosen
constexpr uint32_t ST_CONTACT_PHOTO = 88;  // data text, the picture's path (not read)
constexpr uint32_t ST_POWER_LIGHT = 90;
constexpr uint32_t ST_PAGE_TIPS = 91;
constexpr uint32_t ST_AUTO_BLFLIST = 92;
constexpr uint32_t ST_DSSKEY_LENGTH = 96;
constexpr uint32_t ST_VOICEMAIL_POPUP = 97;

// Requests to phoneui (thread "app_phoneui")
constexpr uint32_t PHONE_MSG_UNUSED = 7;  // P
constexpr uint32_t PHONE_MSG_STATUS_5 = 0xA35;  // P | 1 show status item 5, else remove it
constexpr uint32_t PHONE_MSG_SAVE_LINE_STATES = 0x30005;  // P: write "/tmp/tmpAllAccountState"
// S; reply LINE_STATE, or with lParam 1 the SIP status of the failed registration; -1: no such account | account id |
// 0 or 1
constexpr uint32_t PHONE_MSG_GET_LINE_STATE = 0x30006;
constexpr uint32_t PHONE_MSG_GET_WORK_STATUS = 0x30007;  // S; reply 1 no visible call, 0 a call is up | – | not read
// S; reply: bits 0 to 3 module count, bits 4 to 9 module type (38, 39, 40), bit 10 a wireless headset adapter is
// attached. With count 0 the type means nothing. The web's expKind is 1 for type 38, else 2
constexpr uint32_t PHONE_MSG_ENUM_EXTENSION = 0x3000E;
constexpr uint32_t PHONE_MSG_HANG_UP = 0x30011;  // S; reply 1 a call was ended, 0 no call or an emergency call
constexpr uint32_t PHONE_MSG_VALUE_CHANGED = 0x30016;  // P | 3 ends the start-up logon of hot desking
// A remote command; the next three have data of the same form. S; reply 1 accepted, 0 unknown key, 403 forbidden | – |
// – | text ACTION&RIP=ADDRESS&Login=admin
constexpr uint32_t PHONE_MSG_ACTION_URI = 0x30017;
// S, 3000 ms; reply 1 when "/tmp/phonecfg.ini" is written, else 0 | – | – | text
constexpr uint32_t PHONE_MSG_EXPORT_PHONECFG = 0x3001F;
constexpr uint32_t PHONE_MSG_REDIRECT_CALL = 0x30020;  // S; reply 1 accepted, 403 forbidden | – | – | text
constexpr uint32_t PHONE_MSG_SETPHONE_CFG = 0x30021;  // S; reply 1 accepted, 403 forbidden | – | – | text
constexpr uint32_t PHONE_MSG_XML_PUSH_FILE = 0x3001A;  // P after "/tmp/XmlBrowserFile.xml" was written
// S; reply 1 when "/tmp/tmpBLFListValues" is written | 0 line keys, 1 memory keys, 2 expansion module | module
// number from 1
constexpr uint32_t PHONE_MSG_WEB_QUERY_BLFLIST = 0x3001E;
// P, from the paging library's thread | 1 page begins, 0 page ended | – | PAGING_PARAM_T
constexpr uint32_t PHONE_MSG_LISTEN_MULTICAST = 0x30023;
constexpr uint32_t PHONE_MSG_WEB_BLFLISTCONFIG_CHANGE = 0x30029;  // P
constexpr uint32_t PHONE_MSG_BT_REDIAL = 0x3002A;  // P
constexpr uint32_t PHONE_MSG_BT_HANG_UP = 0x3002B;  // P
constexpr uint32_t PHONE_MSG_LIST_DAMAGED = 0x3002C;  // P | – | – | text, the name of the list, such as "contacts"
constexpr uint32_t PHONE_MSG_EXP_READY = 0x40002;  // P | module index | module type
constexpr uint32_t PHONE_MSG_EXP_REMOVED = 0x40003;  // P | module index | module type
constexpr uint32_t PHONE_MSG_EHS_INSERTED = 0x40004;  // P | expansion port index
constexpr uint32_t PHONE_MSG_EHS_REMOVED = 0x40005;  // P | expansion port index
constexpr uint32_t PHONE_MSG_SAVE_CALLLOG = 0x50004;  // S; reply 1 when "/config/data/call_data.xml" is written
// P | key of a module (DSSKEYINFO), (uint32_t)-1: none; or code of another key: headsets send 0x2000084 to lift,
// 0x2000085 to hang up | 0 down, 1 up
constexpr uint32_t PHONE_MSG_EXP_KEY = 0xA8006;

// Notices in phoneui
constexpr uint32_t PHONESTATE_TOP_LIST_CHANGED = 0x261;  // N
constexpr uint32_t PHONESTATE_VOICEMAIL_TEXT = 0x262;  // N
constexpr uint32_t SETTING_MSG_MODEL = 0x32A;  // N | – | – | text, the model
constexpr uint32_t SETTING_MSG_PRODUCT_ID = 0x32D;  // N | – | – | text, the product id
constexpr uint32_t SETTING_MSG_CALLWAITING = 0x38F;  // N | – | value 0, 1
constexpr uint32_t SETTING_MSG_CALLWAITING_TONE = 0x390;  // N | – | value 0, 1
constexpr uint32_t SETTING_MSG_INTERCOM = 0x3F4;  // N | – | value 0, 1
constexpr uint32_t SETTING_MSG_INTERCOM_MUTE = 0x3F5;  // N | – | value 0, 1
constexpr uint32_t SETTING_MSG_INTERCOM_TONE = 0x3F6;  // N | – | value 0, 1
constexpr uint32_t SETTING_MSG_INTERCOM_BARGE = 0x3F7;  // N | – | value 0, 1
constexpr uint32_t SETTING_MSG_SAVE_CALLLOG = 0x45A;  // N | – | value 0, 1
constexpr uint32_t SETTING_MSG_HOTLINE_NUMBER = 0x45B;  // N | – | – | text, the number
constexpr uint32_t SETTING_MSG_HOTLINE_DELAY = 0x45C;  // N | – | value, s
constexpr uint32_t SETTING_MSG_AUTO_REDIAL = 0x45D;  // N | – | value 0, 1
constexpr uint32_t SETTING_MSG_REDIAL_INTERVAL = 0x45E;  // N | – | value
constexpr uint32_t SETTING_MSG_REDIAL_TIMES = 0x45F;  // N | – | value
constexpr uint32_t SETTING_MSG_CALL_COMPLETION = 0x460;  // N | – | value 0, 1
constexpr uint32_t SETTING_MSG_DIRECTORY_NAME = 0x4BE;  // N | – | entry index | text, the new value
constexpr uint32_t SETTING_MSG_DIRECTORY_SERVER = 0x4BF;  // N | – | entry index | text, the new value
constexpr uint32_t SETTING_MSG_DIRECTORY_PORT = 0x4C0;  // N | – | entry index | text, the new value
constexpr uint32_t SETTING_MSG_DIRECTORY_USER = 0x4C1;  // N | – | entry index | text, the new value
constexpr uint32_t SETTING_MSG_DIRECTORY_PASSWORD = 0x4C2;  // N | – | entry index | text, the new value
constexpr uint32_t SETTING_MSG_CALLLOG_NAME = 0x4D1;  // N | – | entry index | text, the new value
constexpr uint32_t SETTING_MSG_CALLLOG_SERVER = 0x4D2;  // N | – | entry index | text, the new value
constexpr uint32_t SETTING_MSG_CALLLOG_PORT = 0x4D3;  // N | – | entry index | text, the new value
constexpr uint32_t SETTING_MSG_CALLLOG_USER = 0x4D4;  // N | – | entry index | text, the new value
constexpr uint32_t SETTING_MSG_CALLLOG_PASSWORD = 0x4D5;  // N | – | entry index | text, the new value
constexpr uint32_t SETTING_MSG_BACKLIGHT_TIME = 0x523;  // N | – | value, s
constexpr uint32_t SETTING_MSG_SCREENSAVER_TYPE = 0x524;  // N | – | value 1, 2
constexpr uint32_t SETTING_MSG_SCREENSAVER_TIME = 0x525;  // N | – | value, s
constexpr uint32_t SETTING_MSG_WALLPAPER = 0x527;  // N | – | – | text, real path
constexpr uint32_t SETTING_MSG_THEME = 0x529;  // N | – | – | text, theme path
constexpr uint32_t SETTING_MSG_VIDEO_LIST = 0x52B;  // N
constexpr uint32_t SETTING_MSG_TV_OUTPUT = 0x588;  // N | – | value
constexpr uint32_t SETTING_MSG_TV_FORMAT = 0x589;  // N | – | value
constexpr uint32_t SETTING_MSG_PHONE_LOCK = 0x5ED;  // N | – | lock type
// N | – | – | text, the new language, before its texts are loaded; none: they are loaded
constexpr uint32_t SETTING_MSG_LANGUAGE = 0x652;
constexpr uint32_t DIRECTORY_MSG_LOCAL_CHANGED = 0x6B8;  // N
constexpr uint32_t DIRECTORY_MSG_SHORTCUT_CHANGED = 0x6B9;  // N
constexpr uint32_t DIRECTORY_MSG_RELOAD = 0x6BA;  // N | – | 1 started, 2 finished
constexpr uint32_t DIRECTORY_MSG_REMOTE_CONFIG = 0x71D;  // N
constexpr uint32_t DIRECTORY_MSG_REMOTE_PAGE = 0x71E;  // N | – | 0 arrived, 1 failed
constexpr uint32_t DIRECTORY_MSG_REMOTE_REFRESH = 0x71F;  // N
constexpr uint32_t DIRECTORY_MSG_REMOTE_PAGING = 0x720;  // N | – | 0 arrived, 1 failed
// N | directory index + 1, -1 unknown, 777 account probe failed | 1 loaded, 401 login refused, 0 failed | text,
// remote address
constexpr uint32_t DIRECTORY_MSG_BSFT_PAGE = 0x780;
constexpr uint32_t DIRECTORY_MSG_BSFT_RELOAD_FAILED = 0x781;  // N
constexpr uint32_t DEFAULT_ACCOUNT_CHANGED = 0x848;  // N
constexpr uint32_t ACCOUNT_STATUS_CHANGED = 0x849;  // N | account id | old LINE_STATE
// N | 1 an account has unread voice mail, else 0 | 1 the account that has just reported its count has some, else 0
constexpr uint32_t ACCOUNT_VOICEMAIL_CHANGED = 0x84A;
constexpr uint32_t AUTOP_CODE_ENTERED = 0x9DC;  // N
// N | account id | agent state 0 logged off, 1 ready, 2 not ready, 3 wrap-up | text, reason (not read)
constexpr uint32_t ACD_STATUS_CHANGED = 0x9E7;
constexpr uint32_t ACD_STATUS_FROM_SERVER = 0x9E8;  // N | account id | agent state | text, reason
constexpr uint32_t HOTELING_STATUS_CHANGED = 0x9F2;  // N | account id | 1 a guest is logged in, else 0
// N | account id | 1 a call is parked, 0 none | number, NUL, display name, NUL
constexpr uint32_t CALLPARK_NOTIFY = 0x9FD;
constexpr uint32_t CALLPARK_HELPER_DONE = 0x9FE;  // N | helper id
constexpr uint32_t CALLPARK_FAILED = 0xA00;  // N | SIP call id | – | text, reason
constexpr uint32_t CALLPARK_RETRIEVE_FAILED = 0xA01;  // N | – | – | text "Retrieve Failed."
constexpr uint32_t ANYWHERE_LIST = 0xA08;  // N
constexpr uint32_t ANYWHERE_FAILED = 0xA09;  // N | request type | error code
constexpr uint32_t ANYWHERE_DELETED = 0xA0B;  // N
constexpr uint32_t ANYWHERE_ADDED = 0xA0C;  // N
constexpr uint32_t ANYWHERE_MODIFIED = 0xA0D;  // N
constexpr uint32_t ANYWHERE_EXISTS = 0xA0E;  // N | 1 found, else 0
constexpr uint32_t ANYWHERE_DETAIL = 0xA0F;  // N | 1 found, else 0
constexpr uint32_t XSI_CLID_BLOCKING_SET = 0xA13;  // N | – | line
constexpr uint32_t XSI_ANONYMOUS_REJECT_SET = 0xA15;  // N | – | line
constexpr uint32_t XSI_SIMRING_SET = 0xA29;  // N | – | line
constexpr uint32_t XSI_CLID_BLOCKING_GOT = 0xA14;  // N | state 0, 1 | line
constexpr uint32_t XSI_ANONYMOUS_REJECT_GOT = 0xA16;  // N | state 0, 1 | line
constexpr uint32_t XSI_SIMRING_GOT = 0xA2A;  // N | – | line
constexpr uint32_t XSI_ANONYMOUS_FAILED = 0xA17;  // N | error code | line
constexpr uint32_t XSI_REMOTE_OFFICE_FAILED = 0xA20;  // N | error code | line
constexpr uint32_t XSI_SIMRING_FAILED = 0xA2B;  // N | error code | line
constexpr uint32_t XSI_MOBILITY_FAILED = 0xA82;  // N | error code | line
constexpr uint32_t XSI_NIGHT_FORWARD_FAILED = 0xA8D;  // N | error code | line
constexpr uint32_t XSI_REMOTE_OFFICE_OTHER = 0xA1D;  // N | state 0, 1 | line | text, the number
constexpr uint32_t XSI_REMOTE_OFFICE_SET = 0xA1E;  // N | state 0, 1 | line | text, the number
constexpr uint32_t XSI_REMOTE_OFFICE_GOT = 0xA1F;  // N | state 0, 1 | line | text, the number
constexpr uint32_t XSI_MOBILITY_SET = 0xA80;  // N | – | line
constexpr uint32_t XSI_NIGHT_FORWARD_SET = 0xA8B;  // N | – | line
constexpr uint32_t XSI_NIGHT_FORWARD_GOT = 0xA8C;  // N | – | line
constexpr uint32_t XSI_MOBILITY_GOT = 0xA81;  // N | 1 active | line
constexpr uint32_t TALK_MSG_RINGING = 0xA4A;  // N | 1 a visible call rings, 0 none
constexpr uint32_t TALK_MSG_TALKING = 0xA4B;  // N | 1 the call in focus does not ring, 0 it rings or there is none
constexpr uint32_t VOICEMAIL_UNREAD = 0xA4C;  // N | 1 some, 0 none
constexpr uint32_t SMS_UNREAD = 0xA4D;  // N | 1 some, 0 none
constexpr uint32_t BT_MSG_HEADSET = 0xA56;  // N | 1 connected, 0 not
constexpr uint32_t BT_MSG_ASK_PIN = 0xA57;  // N
constexpr uint32_t BT_MSG_RESULT = 0xA58;  // N | OPERATION_RESULT 1 to 4 | 1 success, 0 failure
constexpr uint32_t PHONE_MSG_KEY_STATUS_UPDATE = 0xA0041;  // N | – | 1 list update, 0 network lost | n × key_status

// Other threads of phoneui
// "exp_draw_thead" P | the operation, EXT_…; its comment below explains lParam and data
constexpr uint32_t MSG_EXP_CTRL = 0x6001;
constexpr uint32_t MSG_CLOSE_WATCHDOG = 0x2001A;  // "app_WatchDog" P
constexpr uint32_t BT_MSG_EVENT = 0xA55;  // "bluetooththread" P, from the stack's thread | – | – | BT_MSG
constexpr uint32_t BT_MSG_CONFIG = 0xA59;  // "bluetooththread" P | not read
constexpr uint32_t BT_MSG_RING = 0xA5A;  // "bluetooththread" P | 1 play, 0 stop
constexpr uint32_t BT_MSG_ENABLE = 0xA5B;  // "bluetooththread" P | 1 on, 0 off
constexpr uint32_t BT_MSG_SCAN = 0xA5C;  // "bluetooththread" P | 1 start, 0 stop
constexpr uint32_t BT_MSG_ANSWER_PIN = 0xA5D;  // "bluetooththread" P | – | – | text, MAC + "&" + PIN
constexpr uint32_t BT_MSG_CONNECT = 0xA5E;  // "bluetooththread" P | 1 connect, 0 disconnect | – | text, MAC
constexpr uint32_t BT_MSG_DELETE = 0xA5F;  // "bluetooththread" P | – | – | text, MAC; none: all devices
constexpr uint32_t BT_MSG_SET_NAME = 0xA60;  // "bluetooththread" P | – | – | text, adapter name
constexpr uint32_t BT_MSG_MOVE = 0xA61;  // "bluetooththread" P | 1 up, 0 down | – | text, MAC
constexpr uint32_t BT_MSG_AUTO_CONNECT = 0xA62;  // "bluetooththread" P | 1 on, 0 off | – | text, MAC
constexpr uint32_t BT_MSG_CALL_OUT = 0xA63;  // "bluetooththread" P | – | – | text, number
constexpr uint32_t BT_MSG_CALL_END = 0xA64;  // "bluetooththread" P
constexpr uint32_t BT_MSG_CALL_ANSWER = 0xA65;  // "bluetooththread" P
constexpr uint32_t BT_MSG_CALL_IN = 0xA66;  // "bluetooththread" P | – | – | text, number
constexpr uint32_t EXT_LED_CTRL = 26;  // data: module, position; lParam: lamp state
// data: byte 0 module; byte 1 unused; byte 2 page << 6 | cell << 1 | display position; byte 3 gradient << 6 | text
// attribute; from byte 4 the label; lParam: size of the data
constexpr uint32_t EXT_LCD_DISPLAY = 41;
constexpr uint32_t EXT_SET_CONTRAST = 43;  // data: module, value
constexpr uint32_t EXT_SCREEN_SWITCH = 46;  // data: module, page, row, icon
constexpr uint32_t EXT_SET_BACKLIGHT = 47;  // data: module, value
constexpr uint32_t EXT_STATE_ICON = 48;  // data: module, page, position, icon

// Requests to the SIP client
constexpr uint32_t SIP_REQ_REGISTER = 0x40002;  // P | account id
// P | call id, chosen by the phone | CALL_AV_TYPE (1 and 3 audio, else with video) + flags: 0x4 intercom, 0x10 with
// appearance index, 0x20 with BLF index, 0x80 with local number; 0 for a feature code | text "sip:user@host" +
// parameters (";appearance-index=", ";BLF-Index=", ";local_number=", ";code=")
constexpr uint32_t SIP_REQ_INVITE = 0x40003;
constexpr uint32_t SIP_REQ_HANG_UP = 0x40004;  // P | call id
// P | call id | 0 to 9, 10 "*", 11 "#", 12 to 15 "A" to "D", but to "app_PSTN" the character itself; 20 requests a full
// video frame | with 20: the setting "IFrameData" without NUL, or none
constexpr uint32_t SIP_REQ_DTMF = 0x40005;
constexpr uint32_t SIP_REQ_HOLD = 0x40006;  // P | call id | bit 0: 1 hold, 0 resume; bit 1: second hold
constexpr uint32_t SIP_REQ_ACCEPT = 0x40007;  // P | call id | 0 audio, 1 with video
constexpr uint32_t SIP_REQ_REFUSE = 0x40008;  // P | call id | SIP status, 0 means 486
constexpr uint32_t SIP_REQ_FORWARD = 0x40009;  // P | call id | – | text, target
// P | call id | call id of the target call, -1 blind | text, target "sip:user@host"
constexpr uint32_t SIP_REQ_TRANSFER = 0x4000A;
// P | bytes of the text | bytes of the address | text and address joined, one NUL
constexpr uint32_t SIP_REQ_TEXT_MESSAGE = 0x4000B;
constexpr uint32_t SIP_REQ_VIDEO_TYPE = 0x4000D;  // P | call id | video type
constexpr uint32_t SIP_REQ_QUERY_KEYS = 0x4000E;  // P
// P | call id of the conference call, chosen by the phone | 2, the number of calls to join | int32_t[2], their ids
constexpr uint32_t SIP_REQ_CONFERENCE = 0x4000F;
constexpr uint32_t SIP_REQ_CONFERENCE_ADD = 0x40010;  // P | conference call id | call id to add
constexpr uint32_t SIP_REQ_AD = 0x40011;  // P | call id | 1 on, 0 off
constexpr uint32_t SIP_REQ_FLASH = 0x40014;  // P | call id
constexpr uint32_t SIP_REQ_EXP_NUM = 0x40015;  // P | module count
// P | call id | 1 seize, 0 release | text "appearance-index=N", or empty
constexpr uint32_t SIP_REQ_SEIZE_LINE = 0x40016;
constexpr uint32_t SIP_REQ_PUBLIC_HOLD = 0x40017;  // P | call id | 1 hold, 0 resume | text "appearance-index=N"
constexpr uint32_t SIP_REQ_PRIVATE_HOLD = 0x40018;  // P | call id | 1 hold, 0 resume | text "appearance-index=N"
constexpr uint32_t SIP_REQ_RECORD = 0x4001B;  // P | call id | 1 on, 0 off
// P | account id | bytes of the text | CSTA XML without NUL; nothing is sent for an empty text
constexpr uint32_t SIP_REQ_FEATURE_SYNC = 0x4001C;
// P | account id | ACD_ACTION 0 to 4; 0 with data: log in | none, or SIP_LOGIN
constexpr uint32_t SIP_REQ_ACD = 0x4001D;
constexpr uint32_t SIP_REQ_INFO = 0x40021;  // P | call id | 6 for the call centre, else 0 | with 6 text, else SIP_INFO
constexpr uint32_t SIP_REQ_HOTELING = 0x40029;  // P | account id | – | SIP_LOGIN, all 0: log off
constexpr uint32_t SIP_REQ_QUEUE_STATUS = 0x40030;  // P | 0 or 1

// Events of the SIP client (thread "app_phoneui")
// P | account id | LINE_STATE | none, or text <info failid="403" failreason="Forbidden"/>
constexpr uint32_t PHONE_MSG_LINE_STATE = 0x10006;
// S or P; reply 1, or 0 or 403 if no call is made | account id, -1 any; id + 100 or id + 1100: the call shows the
// setting "DisplayNameValue" as the callee's name; id + 10000 (only enter the number): ignored | format of the text |
// text, the number. Format 0 may add "&specify_number=LINE", the line to call with: its number, or the "user@server"
// that it had at a former call. Format 2 adds "&local_number=N"
constexpr uint32_t PHONE_MSG_MAKE_CALL = 0xA0002;
constexpr uint32_t PHONE_MSG_CALL_ESTABLISHED_PREVIEW = 0xA0003;  // P | call id | – | VOICE_PARAM
// P | call id | 0 ring-back, 2 second ring-back, 1 early media | with 1: VOICE_PARAM
constexpr uint32_t PHONE_MSG_CALL_RINGBACK = 0xA0005;
constexpr uint32_t PHONE_MSG_CALL_ESTABLISHED = 0xA0006;  // P | call id | – | VOICE_PARAM
constexpr uint32_t PHONE_MSG_CALL_SESSION_PROGRESS = 0xA0007;  // P | call id | – | VOICE_PARAM
// P | call id | 1 held by the far end, 0 released | none, or VOICE_PARAM
constexpr uint32_t PHONE_MSG_CALL_REMOTE_HOLD = 0xA0008;
constexpr uint32_t PHONE_MSG_CALL_FAIL = 0xA0009;  // P | call id | SIP status | none, or text, the reason
constexpr uint32_t PHONE_MSG_CALL_FORWARDED = 0xA000A;  // P | call id | – | sipua_user_info_t, the new party
// P | call id | call id of the new call to the target | sipua_user_info_t, the target
constexpr uint32_t PHONE_MSG_CALL_BE_TRANSFERED = 0xA000B;
// P | call id | the call's new id | none, or sipua_ext_user_info_t
constexpr uint32_t PHONE_MSG_CALL_REPLACED = 0xA000C;
// S; reply 1 ringing, 0 forwarded, -1 the data is missing, else the SIP status to reject the call with | call id |
// account id | sipua_ext_user_info_t
constexpr uint32_t PHONE_MSG_CALL_INCOME = 0xA000D;
// P | call id | -1 no call log entry | none, or text, the reason
constexpr uint32_t PHONE_MSG_CALL_FINISHED = 0xA000E;
// P | account id | unread messages | none, or SIP_VOICE_MESSAGE
constexpr uint32_t PHONE_MSG_NEW_VOICE_MESSAGE = 0xA000F;
// P | account id | bytes of the text | the text without NUL, then sipua_ext_user_info_t, the sender
constexpr uint32_t PHONE_MSG_INSTANCE_MESSAGE = 0xA0010;
constexpr uint32_t PHONE_MSG_BLF_STATUS_UPDATE = 0xA0012;  // P | – | – | uint8_t[270], remote key states
constexpr uint32_t PHONE_MSG_SMS_RESULT = 0xA0013;  // P | account id | 0 sent, else failed
constexpr uint32_t PHONE_MSG_CALLEE_ID = 0xA0015;  // P | call id | – | sipua_user_info_t
// P | 0: answer the incoming call. Session id | 2: join the two calls. Call id | 0: answer it if it rings, otherwise
// resume it; 1: hold it
constexpr uint32_t PHONE_MSG_CLICK_TO_DIAL = 0xA0017;
constexpr uint32_t PHONE_MSG_I_FRAME_SYNC_REQUEST = 0xA001A;  // P | call id
constexpr uint32_t PHONE_MSG_GET_KMX1SN = 0xA001B;  // P
constexpr uint32_t PHONE_MSG_BLA_SEIZE_LINE = 0xA001C;  // P | call id (not read) | 1 granted, 0 refused
constexpr uint32_t PHONE_MSG_TRANSFER_RESULT = 0xA001D;  // P | call id | 0 success, else failed
constexpr uint32_t PHONE_MSG_XML_SIP_NOTIFY = 0xA0021;  // P | – | – | text, the NOTIFY body
constexpr uint32_t PHONE_MSG_FEATURE_KEY_SUBSCRIBE_RESULT = 0xA0022;  // P | account id | 1 accepted
constexpr uint32_t PHONE_MSG_FEATURE_KEY_STATUS_UPDATE = 0xA0023;  // P | account id | – | text, CSTA XML
// P | account id | 2: the server has withdrawn the list. 0: the data is the NOTIFY body; 1: it is the path of a file to
// delete after reading; else of a file to keep | text
constexpr uint32_t PHONE_MSG_BLF_LIST_UPDATE = 0xA0024;
// P | flat key index, -1 all agent keys | agent state 0 to 3
constexpr uint32_t PHONE_MSG_ACD_STATUS_UPDATE = 0xA0026;
constexpr uint32_t PHONE_MSG_SIP_SERVER_CHANGED = 0xA002C;  // P | account id | – | text, server
constexpr uint32_t PHONE_MSG_SCA_CALLSTATUS_INFO = 0xA0034;  // P | account id | – | text, appearance states
constexpr uint32_t PHONE_MSG_CALL_NUMBER = 0xA0040;  // P | account id | 1 call now | text, number
constexpr uint32_t PHONE_MSG_PARK_NOTIFY = 0xA0044;  // P | account id | – | text, park NOTIFY body
// P | call id | 2 call-centre information, 3 caller picture | text, XML or URL
constexpr uint32_t PHONE_MSG_CALL_INFORMATION_UPDATE = 0xA0046;
constexpr uint32_t PHONE_MSG_FIRST = 0xA0000;
constexpr uint32_t PHONE_MSG_REPORT_LINE_STATE = 0xA0001;
constexpr uint32_t PHONE_MSG_CALL_TRYING = 0xA0004;
constexpr uint32_t PHONE_MSG_INCOME_RINGTYPE_MESSAGE = 0xA0011;
constexpr uint32_t PHONE_MSG_COLOR_PICTURE = 0xA0014;
constexpr uint32_t PHONE_MSG_IP_TV = 0xA0016;
constexpr uint32_t PHONE_MSG_VIDEO_REQUEST = 0xA0018;
constexpr uint32_t PHONE_MSG_VIDEO_RESPONSE = 0xA0019;
constexpr uint32_t PHONE_MSG_BLA_STATUS_UPDATE = 0xA001E;
constexpr uint32_t PHONE_MSG_CALL_COMPLETION_SUBSCRIBE_RESULT = 0xA001F;
constexpr uint32_t PHONE_MSG_CALL_COMPLETION_STATUS_UPDATE = 0xA0020;
constexpr uint32_t PHONE_MSG_CALL_CONFERENCE_STATUS = 0xA0025;
constexpr uint32_t PHONE_MSG_VOICE_MAIL_CALL = 0xA0027;
constexpr uint32_t PHONE_MSG_PBXNSIP_BUTTON_MESSAGE = 0xA0028;
constexpr uint32_t PHONE_MSG_LAST = 0xA0029;

// Requests to the media engine (thread "vaServer")
constexpr uint32_t TALK_START = 0x70001;  // P | call id; -2 with lParam 0: all | 1 start, 0 stop | start: VOICE_PARAM
constexpr uint32_t TALK_MUTE = 0x70002;  // P | not read | 1 mute, 0 unmute the microphone
constexpr uint32_t TALK_HOLD = 0x70003;  // P | call id | 1 hold, 0 resume
// P | number of calls | 1 start, 0 stop | int32_t[], the call ids (not read)
constexpr uint32_t TALK_CONFERECE = 0x70004;
// P | call id | ENGINE_TONE_DIGITS + 0 to 9 digits, 10 to 13 "A" to "D", 14 "*", 15 "#" | DTMF_DIR, 4 bytes; none = 3
constexpr uint32_t SEND_REMOTE_DTMF = 0x70005;
// P | – | 0 to 9 digits, 10 any other key, 11 to 13 "B" to "D", 14 "*", 15 "#"
constexpr uint32_t PLAY_LOCAL_DTMF = 0x70006;
// P | ENGINE_TONE | 0 stop, 1 play, 2 play during a call, 3 play until voice arrives
constexpr uint32_t PLAY_TONE = 0x70007;
constexpr uint32_t PLAY_FILE = 0x70008;  // P | 0 stop, 1 play, 2 pause, 3 resume, 4 seek | 4: position | 1: text, path
constexpr uint32_t OPEN_HANDSET_MODE = 0x7000C;  // P | 1
constexpr uint32_t OPEN_HANDFREE_MODE = 0x7000D;  // P | 1
constexpr uint32_t OPEN_HEADSET_MODE = 0x7000E;  // P | 1
constexpr uint32_t ECHO_TEST = 0x7000F;  // P | 0 end, 1 start, 2 record, 3 play
constexpr uint32_t OPEN_GROUP_MODE = 0x70011;  // P | 1 | 0 with handset, 1 with headset, 2 two headsets
constexpr uint32_t SET_VOLUNE = 0x70014;  // P | 1 | 0 to 15
constexpr uint32_t OPEN_ONLYMIC_MODE = 0x70015;  // P | 1
constexpr uint32_t TALK_RESET = 0x70016;  // P | call id | 1 | VOICE_PARAM
constexpr uint32_t OPEN_BT_HEADSET_MODE = 0x70017;  // P | 1 open, 0 close
constexpr uint32_t RELOAD_CONFIG = 0x70012;
constexpr uint32_t RECORD_FILE = 0x70018;
constexpr uint32_t LOOP_TEST = 0x70019;
constexpr uint32_t SET_HANDSET_VOLUME = 0x70009;
constexpr uint32_t SET_HANDFREE_VOLUME = 0x7000A;
constexpr uint32_t SET_HEADSET_VOLUME = 0x7000B;
constexpr uint32_t SET_GROUP_VOLUME = 0x70010;
constexpr uint32_t HEADSET_GROUP_VOLUME = 0x70013;

// Requests to other programs
constexpr uint32_t AUTOP_MSG_GET_STATE = 0xA0001;  // "autoServer" S, 1000 ms; reply 1 a run is under way, 0 idle
constexpr uint32_t AUTOP_MSG_APPLY_FILE = 0xA0002;  // "autoServer" P | – | – | text "/tmp/xml_browser_config.cfg"
constexpr uint32_t AUTOP_MSG_START = 0xB0001;  // "autoServer" P
// "autoServer" P; answered by 0x10201 | 1 with data, else 0 | – | text, server URL (may hold user:password@)
constexpr uint32_t AUTOP_MSG_RUN = 0xB000A;
constexpr uint32_t UPGRADE_MSG_IS_RUNNING = 0xB0001;  // "smGui" S; reply 1 an upgrade runs
constexpr uint32_t UPGRADE_MSG_BEGIN = 0xB0003;  // B
constexpr uint32_t PCAP_MSG_START = 0x200001;  // "app_pcapServer" S; reply not used
constexpr uint32_t PCAP_MSG_STOP = 0x200002;  // "app_pcapServer" S; reply not used
constexpr uint32_t PCAP_MSG_GET_STATE = 0x200003;  // "app_pcapServer" S; reply 1 capturing, 0 not
// "app_pcapServer" S; replied after the file is written | – | – | text, path
constexpr uint32_t PCAP_MSG_SAVE = 0x200005;

// ---- Not sent in this phone: its screen has no program of its own

constexpr uint32_t SCREEN_MSG_BACKLIGHT_TIME = 0x90004;  // "app_screenui" P
constexpr uint32_t SCREEN_MSG_BACKLIGHT_LEVEL = 0x90007;  // "app_screenui" P | level
constexpr uint32_t SCREEN_MSG_CONTRAST = 0x90008;  // "app_screenui" P | level

// Records: little-endian, no padding, no pointers; texts end in a NUL inside their field, unused bytes are 0. The
// comments give byte offsets.

enum LINE_STATE : int32_t {         // state of a line
    LINE_DISABLED = 0, LINE_REGISTERING = 1, LINE_REGISTERED = 2, LINE_FAILED = 3,
    LINE_UNREGISTERED = 4, LINE_DEFAULT = 5 /* registered and default account */, LINE_INEXISTENT = 6,
    LINE_ENDED = 9 /* like LINE_DISABLED */,
    LINE_BOUND = 10 /* only passed to CDssKeyLine::UpdateLineStatus: a call is bound to the key */
};

enum ENGINE_TONE : int32_t {        // tones of the media engine
    ENGINE_TONE_DIAL = 18, ENGINE_TONE_SECOND_DIAL = 19, ENGINE_TONE_BUSY = 20, ENGINE_TONE_DIAL_RECALL = 21,
    ENGINE_TONE_INFO = 22, ENGINE_TONE_RING = 32, ENGINE_TONE_STUTTER = 38, ENGINE_TONE_CALLWAITING = 40,
    ENGINE_TONE_CALLWAITING2 = 41, ENGINE_TONE_CALLWAITING3 = 42, ENGINE_TONE_CALLWAITING4 = 43,
    ENGINE_TONE_CONGESTION = 44, ENGINE_TONE_RING_ALTERNATIVE = 46, ENGINE_TONE_DIGITS = 64 /* to 79 */,
    ENGINE_TONE_AUTO_ANSWER = 80, ENGINE_TONE_RECORD = 81, ENGINE_TONE_MESSAGE = 82
};

enum DTMF_DIR : int32_t { DTMF_LOCAL = 1, DTMF_REMOTE = 2, DTMF_BOTH = 3 };

struct sipua_user_info_t {          // 300: one party
    char display[100];              //    0
    char user[100];                 //  100 number
    char server[100];               //  200 host
};

struct sipua_ext_user_info_t : sipua_user_info_t {  // 1200: the caller of an incoming call
    char answerInfo[100];           //  300 "0" intercom; "urgent", "imperious", "silent", "normal",
                                    //      "SECONDS", "SECONDS;force", "SECONDS;device=NAME;force=true"
    char ringInfo[40];              //  400 "ringtone-N", "Bellcore-drN", "MyMelodyN"
    char urlKind[61];               //  440 "Alert-Info": urls begins with a ring URL
    char skipForward;               //  501 1: no unconditional forward for this call
    char hasPicture;                //  502 1: urls holds a caller picture URL
    char reserved[97];              //  503
    char alertText[40];             //  600 sent with the ring download
    char urls[260];                 //  640 [ring URL, NUL,] picture URL, NUL
    char forwarderDisplay[100];     //  900 party that forwarded the call
    char forwarderNumber[100];      // 1000
    char forwarderServer[100];      // 1100 not read
};

struct VOICE_PARAM {                // 1124: media parameters of a call; made by the SIP client
    char    localIP[48];            //    0 a ':' in it means IPv6
    int32_t audioLocalPort;         //   48
    int32_t videoLocalPort;         //   52 this or videoRemotePort not 0: video call
    int32_t audioLocalRtcpPort;     //   56 0: no RTCP
    int32_t videoLocalRtcpPort;     //   60
    char    audioRemoteIP[48];      //   64
    char    videoRemoteIP[48];      //  112
    int32_t audioRemotePort;        //  160
    int32_t videoRemotePort;        //  164
    int32_t audioRemoteRtcpPort;    //  168
    int32_t videoRemoteRtcpPort;    //  172
    int32_t audioEncPayload;        //  176
    int32_t audioDecPayload;        //  180
    char    audioEncCodec[16];      //  184
    char    audioDecCodec[16];      //  200
    char    audioEncParam[100];     //  216
    char    audioDecParam[100];     //  316
    int32_t audioRate;              //  416 packet time in ms; 0: the codec's shortest
    int32_t videoEncPayload;        //  420
    int32_t videoDecPayload;        //  424
    char    videoEncCodec[16];      //  428
    char    videoDecCodec[16];      //  444
    char    videoEncParam[100];     //  460
    char    videoDecParam[100];     //  560
    int32_t videoRate;              //  660
    int32_t dtmfPayload;            //  664 0: no telephone events
    int32_t remoteRect[4];          //  668 x, y, width, height
    int32_t localRect[4];           //  684
    int32_t audioRemoteBandwidth;   //  700
    int32_t videoRemoteBandwidth;   //  704
    int32_t audioLocalBandwidth;    //  708
    int32_t videoLocalBandwidth;    //  712
    int32_t audioDirection;         //  716 0 both ways, 1 send only, 2 receive only, 3 none
    int32_t videoDirection;         //  720 as audioDirection
    char    audioSrtpEnc[100];      //  724 empty: no SRTP
    char    audioSrtpDec[100];      //  824
    char    videoSrtpEnc[100];      //  924
    char    videoSrtpDec[100];      // 1024
};

struct SIP_VOICE_MESSAGE { int32_t reserved; int32_t read; };               // 8: old voice messages
struct SIP_INFO  { char contentType[64]; char body[448]; };                 // 512
struct SIP_LOGIN { char user[100]; char password[100]; };                   // 200

struct key_status {                 // 212: one BLF list member
    int32_t key;                    //   0 flat key number
    int32_t line_id;                //   4 account id
    int32_t status;                 //   8 BLF_STATUS_CODE
    char    remote[100];            //  12 party it talks to
    char    localn[100];            // 112 its own name
};

static_assert(sizeof(sipua_user_info_t) == 300 && sizeof(sipua_ext_user_info_t) == 1200 &&
              sizeof(VOICE_PARAM) == 1124 && sizeof(SIP_VOICE_MESSAGE) == 8 && sizeof(SIP_INFO) == 512 &&
              sizeof(SIP_LOGIN) == 200 && sizeof(key_status) == 212);
