/*
 * Searches a directory through the LDAP client library and returns the hits as a linked list of
 * names and numbers. A caller binds, starts a search, reads its result, frees the list and
 * unbinds, in that order; the handle from the bind carries the connection through. Binding,
 * searching and reading each take what they need from the settings. The search requests the
 * attributes that the reading step turns into names and numbers, so the two must agree on them.
 * Each call that uses the connection holds back SIGPIPE meanwhile.
 */
#include "LdapClient.h"
#include <algorithm>
#include <cctype>
#include <chrono>
#include <csignal>
#include <cstring>
#include <ldap.h>
#include <memory>
#include <regex>
#include <sstream>
#include <string>
#include <vector>
#include "CommonAPI.h"
#include "PhoneNumber.h"
#include "configParser.h"
#include "fetch.h"
#include "trace.h"

namespace {

constexpr int kTimeoutSeconds = 5;              // to connect and to bind
constexpr size_t kMaxEntries = 1000;            // of one search
constexpr ber_len_t kLongestMessage = 256 * 1024;       // one person
// A percent sign without a letter, digit or hyphen after it does not match and stays as text: "%sn
// (100%): %cn" names only sn and cn.
const std::regex kAttribute("%([[:alnum:]-]+)");        // in "LDAPDisplayName"

// Blocks SIGPIPE: the LDAP library may write to a closed connection, which must fail the search, not end the process.
class SigPipeBlocker {
public:
    // Changes the mask of the calling thread only, and keeps the old one for the destructor.
    SigPipeBlocker()
    {
        sigemptyset(&m_pipe);
        sigaddset(&m_pipe, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &m_pipe, &m_before);
    }
    ~SigPipeBlocker()
    {
        // A SIGPIPE raised meanwhile is still pending. The zero timeout takes it without waiting;
        // otherwise restoring the mask would deliver it and end the process after all.
        const timespec now{};
        sigtimedwait(&m_pipe, nullptr, &now);
        pthread_sigmask(SIG_SETMASK, &m_before, nullptr);
    }
    SigPipeBlocker(const SigPipeBlocker&) = delete;
    SigPipeBlocker& operator=(const SigPipeBlocker&) = delete;

private:
    sigset_t m_pipe, m_before;
};

std::string Setting(const char* key, const char* fallback)
{
    const std::string value = configParser_GetConfigString(key);
    return value.empty() ? fallback : value;
}

// Splits at white space, so "telephoneNumber mobile" gives two attributes.
std::vector<std::string> Attributes(const char* key, const char* fallback)
{
    std::istringstream words(Setting(key, fallback));
    std::vector<std::string> attributes;
    for (std::string word; words >> word;)
        attributes.push_back(word);
    return attributes;
}

std::vector<std::string> NumberAttributes() { return Attributes("LDAPNumbAttr", "telephoneNumber"); }

// Makes brackets, stars and backslashes in the text literal, so that it can only be a value in a
// filter and not change its structure. Returns an empty text if the library fails.
std::string Escaped(const char* number)
{
    berval in{strlen(number), const_cast<char*>(number)}, out{0, nullptr};
    if (ldap_bv2escaped_filter_value(&in, &out) != 0)
        return "";
    const std::string escaped(out.bv_val, out.bv_len);
    // Frees the result only if it is a buffer of its own and not the caller's text.
    if (out.bv_val != in.bv_val)
        ber_memfree(out.bv_val);
    return escaped;
}

// The filter in the settings, or else one for the attributes, with each "%" replaced by the text. `more`: the text is
// only a beginning.
std::string Filter(const char* key, const std::vector<std::string>& attributes, const std::string& escaped, bool more)
{
    std::string filter = configParser_GetConfigString(key);
    // For telephoneNumber and mobile this gives "(|(telephoneNumber=%)(mobile=%))", which matches
    // if either does.
    if (filter.empty()) {
        for (const std::string& attribute : attributes)
            filter += "(" + attribute + "=%)";
        filter = "(|" + filter + ")";
    }
    for (size_t at = 0; (at = filter.find('%', at)) != std::string::npos;) {
        // Adds the star for a beginning unless the filter already has one there: with "jo",
        // "(cn=%)" becomes "(cn=jo*)" and "(cn=*%*)" becomes "(cn=*jo*)".
        const std::string text = more && filter.compare(at + 1, 1, "*") != 0 ? escaped + "*" : escaped;
        filter.replace(at, 1, text);
        // Continues behind the inserted text. A percent sign that the user typed would otherwise
        // be replaced by itself again and again.
        at += text.size();
    }
    return filter;
}

// A text with letters matches the beginning of a name, but also the whole number of a SIP user.
std::string Filter(const char* text)
{
    // With the default settings, "1007" gives "(|(telephoneNumber=1007))" and "anna" gives
    // "(|(|(telephoneNumber=anna))(|(cn=anna*)))".
    const std::string escaped = Escaped(text);
    const std::string number = Filter("LDAPNumberFilter", NumberAttributes(), escaped, false);
    // Bytes above 127 belong to UTF-8 characters such as "ö" and count as letters. The parameter
    // is unsigned because isalpha is undefined for negative values.
    const bool hasLetters =
        std::any_of(text, text + strlen(text), [](unsigned char c) { return isalpha(c) || c > 127; });
    return hasLetters ? "(|" + number + Filter("LDAPNameFilter", Attributes("LDAPNameAttr", "cn"), escaped, true) + ")"
                      : number;
}

// EntryList can read only what the server was asked for: an attribute that is used there but left
// out here would look as if the person had none.
std::vector<std::string> WantedAttributes()
{
    std::vector<std::string> wanted = NumberAttributes();
    const std::string pattern = Setting("LDAPDisplayName", "%cn");
    for (std::sregex_iterator found(pattern.begin(), pattern.end(), kAttribute), end; found != end; ++found)
        wanted.push_back((*found)[1]);
    return wanted;
}

// The library returns null for an attribute the person lacks, which gives an empty vector. Lengths
// are taken from the values, as these may contain zero bytes.
std::vector<std::string> Values(LDAP* ldap, LDAPMessage* entry, const std::string& attribute)
{
    std::vector<std::string> values;
    berval** found = ldap_get_values_len(ldap, entry, attribute.c_str());
    for (int i = 0; found && found[i]; ++i)
        values.emplace_back(found[i]->bv_val, found[i]->bv_len);
    ldap_value_free_len(found);
    return values;
}

// Copies the pattern and puts the first value in place of each attribute, with `rest` marking
// where the uncopied text begins. "%sn (100%): %cn" becomes "J (100%): Jörg Müller". A missing
// attribute leaves nothing in its place.
std::string Name(LDAP* ldap, LDAPMessage* person, const std::string& pattern)
{
    std::string name;
    auto rest = pattern.begin();
    for (std::sregex_iterator found(pattern.begin(), pattern.end(), kAttribute), end; found != end; ++found) {
        const std::vector<std::string> values = Values(ldap, person, (*found)[1]);
        name.append(rest, (*found)[0].first).append(values.empty() ? "" : values.front());
        rest = (*found)[0].second;
    }
    return name.append(rest, pattern.end());
}

// Truncates the text to the array, but never inside a character.
template <size_t size>
void Store(char (&field)[size], const std::string& text)
{
    // One byte stays free for the zero that strcpy appends. In the name field of 100 bytes, 98
    // letters and a two-byte "ü" are one byte too many, so the "ü" is dropped whole.
    strcpy(field, CommonAPI_CutText(text, size - 1).c_str());
}

// One entry for each number of each person, in the server's order.
class EntryList {
public:
    explicit EntryList(VantoroLdapEntry** list) : m_last(list) {}
    // Tests for equality, so the limit must be checked before each entry: a list that had grown
    // past it would never count as full.
    bool IsFull() const { return m_entries == kMaxEntries; }

    void Add(LDAP* ldap, LDAPMessage* person)
    {
        const std::string name = Name(ldap, person, m_pattern);
        // A person may have several numbers, so the list can fill up in the middle of one person.
        // The rest of the numbers are then skipped.
        for (const std::string& attribute : m_attributes)
            for (const std::string& number : Values(ldap, person, attribute))
                if (!IsFull())
                    Add(name, DialledNumber(number));
    }

private:
    // The new entry is zeroed, so its `next` is null and the list has a proper end after each
    // call. The entries belong to whoever holds the list, not to this class.
    void Add(const std::string& name, const std::string& number)
    {
        *m_last = new VantoroLdapEntry{};
        Store((*m_last)->name, name);
        Store((*m_last)->number, number);
        m_last = &(*m_last)->next;
        ++m_entries;
    }

    const std::string m_pattern = Setting("LDAPDisplayName", "%cn");
    const std::vector<std::string> m_attributes = NumberAttributes();
    // Where the pointer to the next entry goes: first the caller's variable, then the `next` of
    // the last entry. Appending thus needs no walk through the list.
    VantoroLdapEntry** m_last;
    size_t m_entries = 0;
};

using Message = std::unique_ptr<LDAPMessage, int (*)(LDAPMessage*)>;

// The next message of the search, null when none comes in time.
Message NextMessage(LDAP* ldap, int searchId, std::chrono::steady_clock::time_point end)
{
    int socket = -1;
    ldap_get_option(ldap, LDAP_OPT_DESC, &socket);
    for (;;) {
        // Asks the library first, without waiting: it may already hold messages it has read from
        // the socket, for which the socket would no longer become readable. An error also returns
        // here, with a null message.
        timeval now{};
        LDAPMessage* message = nullptr;
        if (ldap_result(ldap, searchId, LDAP_MSG_ONE, &now, &message) != 0)
            return {message, ldap_msgfree};
        // Rounds up, since the wait takes whole seconds: 0.4 seconds left count as 1, where
        // truncation would give 0 and stop early. After the wait the loop asks again, as the data
        // may be only part of a message.
        const auto left = std::chrono::ceil<std::chrono::seconds>(end - std::chrono::steady_clock::now()).count();
        if (left <= 0 || dl_select(socket, 1, static_cast<int>(left)) <= 0)
            return {nullptr, ldap_msgfree};
    }
}

// Whether the search has succeeded, even if the server has stopped at its limit.
bool IsSuccessfulResult(LDAP* ldap, LDAPMessage* message)
{
    // Stays an error unless the library can read the code from the message. The final 0 below
    // leaves the message to its owner, which frees it.
    int code = LDAP_OTHER;
    if (ldap_parse_result(ldap, message, &code, nullptr, nullptr, nullptr, nullptr, 0) == LDAP_SUCCESS &&
        (code == LDAP_SUCCESS || code == LDAP_SIZELIMIT_EXCEEDED))
        return true;
    app_log(MODULE_TASKS, 4, "LDAP result: %s\n", ldap_err2string(code));
    return false;
}

// Reads the result person by person, so that an endless one does not fill the memory.
bool ReadSearchResults(LDAP* ldap, int searchId, std::chrono::steady_clock::time_point end, VantoroLdapEntry** list)
{
    // Reading ends in success with the server's final result or with a full list. A timeout or a
    // lost connection ends it in failure, possibly with some entries already in the list.
    EntryList entries(list);
    while (!entries.IsFull()) {
        const Message message = NextMessage(ldap, searchId, end);
        if (!message)
            break;
        if (ldap_msgtype(message.get()) == LDAP_RES_SEARCH_RESULT)
            return IsSuccessfulResult(ldap, message.get());
        // Messages of other types, such as references to other servers, are passed over.
        if (ldap_msgtype(message.get()) == LDAP_RES_SEARCH_ENTRY)
            entries.Add(ldap, message.get());
    }
    // The final result has not been read here, so the server may still be sending; this gives up
    // the search.
    ldap_abandon_ext(ldap, searchId, nullptr, nullptr);
    return entries.IsFull();
}

void LimitMessages(LDAP* ldap)
{
    // The library refuses a message longer than this, so a person of 300000 bytes breaks off the
    // reading instead of being stored.
    Sockbuf* socket = nullptr;
    ber_len_t longest = kLongestMessage;
    if (ldap_get_option(ldap, LDAP_OPT_SOCKBUF, &socket) == LDAP_OPT_SUCCESS && socket)
        ber_sockbuf_ctrl(socket, LBER_SB_OPT_SET_MAX_INCOMING, &longest);
}

// Has to run before the bind, which opens the connection and already uses version and timeouts. A
// version setting other than 2 means 3. Without referrals, the library does not go on to other
// servers by itself.
bool Configure(LDAP* ldap)
{
    const int version = configParser_GetConfigInt("LDAPversion") == 2 ? LDAP_VERSION2 : LDAP_VERSION3;
    const timeval timeout{kTimeoutSeconds, 0};
    LimitMessages(ldap);
    return ldap_set_option(ldap, LDAP_OPT_PROTOCOL_VERSION, &version) == LDAP_OPT_SUCCESS &&
           ldap_set_option(ldap, LDAP_OPT_NETWORK_TIMEOUT, &timeout) == LDAP_OPT_SUCCESS &&
           ldap_set_option(ldap, LDAP_OPT_TIMEOUT, &timeout) == LDAP_OPT_SUCCESS &&
           ldap_set_option(ldap, LDAP_OPT_REFERRALS, LDAP_OPT_OFF) == LDAP_OPT_SUCCESS;
}

}

int vantoro_ldap_bind(void** handle)
{
    const SigPipeBlocker quiet;
    *handle = nullptr;
    std::string host = configParser_GetConfigString("LDAPhost");
    if (host.empty())
        return 0;
    // An IPv6 address needs brackets to set its colons apart from the one before the port: "::1"
    // becomes "[::1]". A port setting of 0 means the standard 389.
    if (host.find(':') != std::string::npos && host.front() != '[')
        host = "[" + host + "]";
    const int port = configParser_GetConfigInt("LDAPport");
    const std::string url = "ldap://" + host + ":" + std::to_string(port ? port : LDAP_PORT);
    LDAP* ldap = nullptr;
    if (ldap_initialize(&ldap, url.c_str()) != LDAP_SUCCESS)
        return 0;

    const std::string user = configParser_GetConfigString("LDAPuser");
    std::string password = configParser_GetConfigString("LDAPpswd");
    berval credentials{password.size(), password.data()};
    // Failed options count as a failed bind, so that one branch logs and releases the handle in
    // both cases. The library does not connect before this call.
    const int result = Configure(ldap) ? ldap_sasl_bind_s(ldap, user.c_str(), LDAP_SASL_SIMPLE, &credentials, nullptr,
                                                          nullptr, nullptr) : LDAP_OTHER;
    if (result != LDAP_SUCCESS) {
        app_log(MODULE_TASKS, 4, "LDAP server %s: %s\n", url.c_str(), ldap_err2string(result));
        ldap_unbind_ext_s(ldap, nullptr, nullptr);
        return 0;
    }
    *handle = ldap;
    return 1;
}

int vantoro_ldap_search(void** handle, unsigned* searchId, const char* number)
{
    const SigPipeBlocker quiet;
    auto* ldap = static_cast<LDAP*>(*handle);
    if (!ldap || !number)
        return 0;
    // `attributes` only points into the strings of `wanted`, which must therefore stay unchanged
    // until the search is sent. The library finds the end by the null pointer.
    std::vector<std::string> wanted = WantedAttributes();
    std::vector<char*> attributes;
    for (std::string& name : wanted)
        attributes.push_back(name.data());
    attributes.push_back(nullptr);
    int id = 0;
    // A malformed filter already fails here. The hit limit is applied by the server; with 0 the
    // client requests none, and kMaxEntries still bounds the list.
    const int result = ldap_search_ext(ldap, configParser_GetConfigString("LDAPbase").c_str(), LDAP_SCOPE_SUBTREE,
                                       Filter(number).c_str(), attributes.data(), 0, nullptr, nullptr, nullptr,
                                       configParser_GetConfigInt("LDAPMaxHits"), &id);
    if (result != LDAP_SUCCESS) {
        app_log(MODULE_TASKS, 4, "LDAP search: %s\n", ldap_err2string(result));
        return 0;
    }
    *searchId = static_cast<unsigned>(id);
    return 1;
}

int vantoro_ldap_result(void** handle, unsigned searchId, int seconds, int microseconds, VantoroLdapEntry** list)
{
    const SigPipeBlocker quiet;
    *list = nullptr;
    auto* ldap = static_cast<LDAP*>(*handle);
    if (!ldap)
        return 0;
    // Becomes one fixed end for the whole result. A timeout for each message would let a slow
    // server hold the caller much longer.
    const auto timeout = std::chrono::seconds(seconds) + std::chrono::microseconds(microseconds);
    if (ReadSearchResults(ldap, static_cast<int>(searchId), std::chrono::steady_clock::now() + timeout, list))
        return 1;
    // Entries read before a failure are dropped, so the caller gets either a successful result or
    // null.
    vantoro_ldap_memfree(*list);
    *list = nullptr;
    return 0;
}

void vantoro_ldap_memfree(VantoroLdapEntry* list)
{
    while (list) {
        // Read before the entry is deleted. A null list is allowed.
        VantoroLdapEntry* next = list->next;
        delete list;
        list = next;
    }
}

int vantoro_ldap_ubind(void** handle)
{
    const SigPipeBlocker quiet;
    // A handle that is already null is left alone, so unbinding after a failed bind or a second
    // time does nothing.
    if (*handle)
        ldap_unbind_ext_s(static_cast<LDAP*>(*handle), nullptr, nullptr);
    *handle = nullptr;
    return 0;
}
