/*
 * Turns the body of a BLF list notification into a flat list of entries and tells which status a
 * member has. Parse cuts the body into XML documents, first adds an entry for each resource of the
 * list document, then lets the dialog documents fill in the calls. That order is needed because a
 * call is dropped unless its user already has an entry. m_list holds the entries in order of
 * arrival and m_places the indexes of each user's entries; both grow together in Add.
 */
#include "BLFListParse.h"
#include <algorithm>
#include <pugixml.hpp>
#include "CommonAPI.h"
#include "trace.h"

// Parts of the body

// The document in a part: from "<?xml" through its end tag. Empty if it is truncated.
static std::string_view GetListXML(std::string_view part, std::string_view endTag)
{
    // Without "<?xml" the search for the end tag starts at the end of the part and finds nothing,
    // so the result is empty here as well.
    const size_t begin = part.find("<?xml"), end = part.find(endTag, std::min(begin, part.size()));
    return end == part.npos ? std::string_view() : part.substr(begin, end + endTag.size() - begin);
}

// Calls use(document) for each part that has this content type and contains a document.
template <class Use>
static int ForEachDocument(std::string_view body, std::string_view type, std::string_view endTag, Use use)
{
    int found = 0;
    // A part runs from one occurrence of the type to the next, or to the end of the body, so a
    // truncated document cannot borrow the end tag of a later one.
    for (size_t part = body.find(type); part != body.npos;) {
        const size_t next = body.find(type, part + type.size());
        const std::string_view text = GetListXML(body.substr(part, next == body.npos ? next : next - part), endTag);
        pugi::xml_document document;
        // Counts complete documents, even one that pugixml then rejects, so Parse returns false
        // only if there is no complete list document.
        found += !text.empty();
        if (document.load_buffer(text.data(), text.size()))
            use(document);
        part = next;
    }
    return found;
}

// The user of "sip:USER@HOST", empty for any other text.
static std::string UserOf(const char* address)
{
    constexpr std::string_view kScheme = "sip:";
    constexpr size_t kLongest = 127;
    const std::string text = CommonAPI_TrimWhitespaceFromString(address, TRIM_BOTH);
    if (text.compare(0, kScheme.size(), kScheme) != 0)
        return "";
    // In "sip:201@host" the "@" is at 7, so 7 - 4 = 3 characters are taken: "201". Without "@" the
    // difference is huge and the limit of 127 characters applies.
    return text.substr(kScheme.size(), std::min(text.find('@') - kScheme.size(), kLongest));
}

bool CBLFListParse::Parse(const std::string& body)
{
    const auto parseList = [this](const pugi::xml_node& document) { ParseList(document.child("list")); };
    const auto parseCalls = [this](const pugi::xml_node& document) { ParseStatus(document.child("dialog-info")); };
    if (ForEachDocument(body, "application/rlmi+xml", "</list>", parseList) == 0)
        return false;
    ForEachDocument(body, "application/dialog-info+xml", "</dialog-info>", parseCalls);
    return true;
}

void CBLFListParse::ParseList(const pugi::xml_node& list)
{
    m_fullList = list.attribute("fullState").value() == std::string_view("true");
    for (const pugi::xml_node resource : list.children("resource")) {
        BLF_DATE member;
        member.strUser = UserOf(resource.attribute("uri").value());
        member.strName = resource.child("name") ? CommonAPI_CutText(resource.child_value("name")) : "BLF List";
        Add(member);
    }
}

void CBLFListParse::Add(const BLF_DATE& entry)
{
    // The index is taken before push_back, while the size is still the new entry's place. Indexes
    // stay valid when m_list reallocates, pointers would not.
    m_places[entry.strUser].push_back(m_list.size());
    m_list.push_back(entry);
}

// Calls

static std::string ReadExtension(pugi::xml_node identity)
{
    constexpr std::string_view kMark = "ext=";
    // The search starts after the given identity, which is never looked at itself. A null identity
    // has no siblings and gives "".
    while ((identity = identity.next_sibling("identity"))) {
        const std::string_view text = identity.child_value();
        const size_t mark = text.find(kMark);
        if (mark != text.npos)
            return std::string(text.substr(mark + kMark.size()));
    }
    return "";
}

// Runs twice for each call, so a parked party overrides the remote one. A missing identity leaves
// the call as it was; a missing display name keeps the earlier name, but the user is replaced.
static void ReadRemoteParty(const pugi::xml_node& party, BLF_DATE& call)
{
    const pugi::xml_node identity = party.child("identity");
    if (!identity)
        return;
    call.strRemoteName = CommonAPI_CutText(identity.attribute("display").as_string(call.strRemoteName.c_str()));
    call.strRemoteUser = UserOf(identity.child_value());
}

void CBLFListParse::ParseStatus(const pugi::xml_node& dialogInfo)
{
    constexpr std::string_view kCallPark = "http://schema.broadsoft.com/callpark";
    const bool tellsParkedCalls = dialogInfo.attribute("xmlns:bw").value() == kCallPark;
    // Both are kept across the loop: a dialog without a direction takes the one given before it,
    // even by a dialog skipped for lack of a state, and a user found in one dialog serves the
    // later ones.
    std::string user = UserOf(dialogInfo.attribute("entity").value()), direction;
    for (const pugi::xml_node dialog : dialogInfo.children("dialog")) {
        if (const pugi::xml_attribute given = dialog.attribute("direction"))
            direction = given.value();
        if (!dialog.child("state"))
            continue;
        const std::string_view state = dialog.child_value("state");
        const pugi::xml_node ownIdentity = dialog.child("local").child("identity");
        if (user.empty())
            user = UserOf(ownIdentity.child_value());

        BLF_DATE call;
        // A parked call is recognised by the missing local identity; with one, "confirmed" means
        // talking.
        const bool isParked = tellsParkedCalls && !ownIdentity && state == "confirmed";
        call.cStatus = isParked ? CN_BLF_STATUS_PARKED : Translate(state, direction);
        call.strExtension = ReadExtension(ownIdentity);
        ReadRemoteParty(dialog.child("remote"), call);
        ReadRemoteParty(dialog.child("bw:callpark").child("bw:parked"), call);
        AddCall(user, call);
    }
}

// A member's first call goes into the member's entry, each further call gets an entry of its own.
void CBLFListParse::AddCall(const std::string& user, BLF_DATE call)
{
    const BLF_DATE* member = GetElement(user);
    if (!member)
        return;
    call.strName = member->strName;
    call.strUser = member->strUser;
    // GetElement returns a const pointer, so its distance from the start gives the writable entry.
    const auto entry = m_list.begin() + (member - m_list.data());
    const bool isSameCall = entry->strRemoteName == call.strRemoteName && entry->strRemoteUser == call.strRemoteUser;
    if (entry->cStatus == CN_BLF_STATUS_UNKOWN || isSameCall)
        *entry = call;
    else
        Add(call);
}

BLF_STATUS_CODE CBLFListParse::Translate(std::string_view state, std::string_view direction)
{
    if (state == "terminated" || state == "idle")
        return CN_BLF_STATUS_IDLE;
    if (state == "confirmed" || state == "trying")
        return CN_BLF_STATUS_TALKING;
    // The direction counts only here; an empty or unknown one is taken as an incoming call.
    if (state == "proceeding" || state == "early")
        return direction == "initiator" ? CN_BLF_STATUS_CALLOUT : CN_BLF_STATUS_RINGING;
    return CN_BLF_STATUS_UNKOWN;
}

// Lookups

const BLF_DATE* CBLFListParse::GetElement(std::string_view user) const
{
    const auto places = m_places.find(user);
    // The list of places is never empty, since Add creates and fills it in one step. The pointer
    // is good only until the next Add.
    return places == m_places.end() ? nullptr : &m_list[places->second.front()];
}

static int GetStatusLevel(BLF_STATUS_CODE status)               // the lower, the more important
{
    switch (status) {
        case CN_BLF_STATUS_TALKING: return 0;
        case CN_BLF_STATUS_RINGING:
        case CN_BLF_STATUS_CALLOUT: return 1;
        case CN_BLF_STATUS_PARKED:  return 2;
        case CN_BLF_STATUS_IDLE:    return 3;
        case CN_BLF_STATUS_UNKOWN:  return 4;
        default:                    return 10;
    }
}

static void Adjust(BLF_STATUS_CODE status, BLF_STATUS_CODE& mostImportant)
{
    if (GetStatusLevel(status) < GetStatusLevel(mostImportant))
        mostImportant = status;
}

BLF_STATUS_CODE CBLFListParse::GetStatus(std::string_view user) const
{
    // Unknown is the start value, so a user without entries gets it. With an idle and a ringing
    // entry the levels go 4, 3, 1 and the result is ringing; between equal levels the first entry
    // wins.
    BLF_STATUS_CODE status = CN_BLF_STATUS_UNKOWN;
    if (const auto places = m_places.find(user); places != m_places.end())
        for (const size_t place : places->second)
            Adjust(m_list[place].cStatus, status);
    return status;
}
