#include <pugixml.hpp>
#include <unistd.h>
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <set>
#include "CommonAPI.h"
#include "Contacts/CsvFile.h"
#include "ContactLocalManager.h"
#include "FindRow.h"
#include "PageDownloads.h"
#include "PageMedia.h"
#include "PageTools.h"
#include "PageUploads.h"
#include "WebPage.h"
#include "WholeFile.h"
#include "XmlFile.h"
#include "etlFile.h"
#include "etlMessage.h"
#include "trace.h"

enum CSV_CONTACT_INDEX : int {                  // what a column may mean
    CSV_IGNORE = 0, CSV_NAME, CSV_OFFICE, CSV_MOBILE, CSV_OTHER, CSV_LINE, CSV_RING, CSV_GROUP, CSV_PHOTO,
    CSV_PHOTO_DATA
};
static constexpr struct { CSV_CONTACT_INDEX id; const char* name; } kColumns[] = {
    {CSV_IGNORE, "ignore"},       {CSV_NAME, "display_name"},   {CSV_OFFICE, "office_number"},
    {CSV_MOBILE, "mobile_number"}, {CSV_OTHER, "other_number"}, {CSV_LINE, "line"},
    {CSV_RING, "ring"},           {CSV_GROUP, "group_id_name"}, {CSV_PHOTO, "default_photo"},
    {CSV_PHOTO_DATA, "photo_data"},
};
static const char* NameOf(int column) { return FindRow(kColumns, column)->name; }

static constexpr char kExchange[] = "/config/data/contact_xported.xml", kPhotos[] = "/data/userdata/contact-image/",
                      kContactsPage[] = "contactsbasic";

// Imports and exports contacts. The phone itself reads and writes the exchange file.
class ContactsFileOperatorServlet final : public WebPage {
public:
    ContactsFileOperatorServlet()
        : WebPage({"contacts-preview", "contacts-basic", {}},
                  {{"exportxml", &ContactsFileOperatorServlet::exportXml, NO_CALL, "LocalbtnExportXML"},
                   {"importxml", &ContactsFileOperatorServlet::importXml, CHANGES, "LocalbtnImportXML"},
                   {"exportcvs", &ContactsFileOperatorServlet::exportCsv, NO_CALL, "LocalbtnExportCSV"},
                   {"uploadcvs", &ContactsFileOperatorServlet::uploadCsv, CHANGES, "LocalbtnImportCSV"},
                   {"importcsv", &ContactsFileOperatorServlet::importCSV, CHANGES, "LocalbtnImportCSV"}})
    {
    }

private:
    int exportXml(HttpRequest* request, HttpResponse* response);
    int importXml(HttpRequest* request, HttpResponse* response);
    int exportCsv(HttpRequest* request, HttpResponse* response);
    int uploadCsv(HttpRequest* request, HttpResponse* response);
    int importCSV(HttpRequest* request, HttpResponse* response);

    std::vector<CsvRow> m_rows;                 // of the last upload, until it is imported
    int m_upload = 0;                           // its number, for the form that imports it
};

// The phone

enum { XPORT_IMPORT = 0, XPORT_EXPORT = 1, XPORT_ADD = 2, XPORT_REPLACE = 3 };

static std::optional<int> AskPhone(int what)
{
    constexpr int kPatience = 20000;            // ms, for thousands of contacts
    return AskThread(kPhone, BROAD_MSG_CONFIG_CHANGE, ST_CONTACT_FILE, what, kPatience);
}

static int SetUploadErrorNotice(HttpResponse* response, std::optional<int> result)
{
    static constexpr const char* kReasons[] = {
        "Error:Upload error!",           "Error:Invalid file!",         "Error:Duplicate group!",
        "Error:Duplcate contact!",       "Error:Too many group!",       "Error:Too many local contact!",
        "Error:Too many blacklist!",     "Error:Invalid path!",         "Error:Group empty!",
        "Error:Contact name empty!",     "Error:No default group!",     "Error:No contact group!",
        "Error:Contact is asyncing!"};
    const char* reason = !result ? "The phone does not answer. Please look at its contacts later."
                                 : kReasons[*result > 0 && *result < int(std::size(kReasons)) ? *result : 0];
    log_log(MODULE_WEB, 4, "Import phonebook, %s\n", reason);
    return SetNoticePage(response, false, kContactsPage, reason);
}

// Counts the contacts of a file that did not fit into the phone.
static int CountLeftOut(const pugi::xml_document& file)
{
    const auto folded = [](const std::string& name) { return CommonAPI_StringConvert(name, CONVERT_LOWER); };
    std::set<std::string> names = {""};
    for (const int group : {kAllContacts, kBlacklist}) {
        ContactGeneralItemListData stored;
        NS_DIRECTORY::CContactLocalManager::GetInstance()->GetContactListById(&stored, group);
        for (const ContactGeneralItemData& contact : stored.items)
            names.insert(folded(contact.name));
    }
    int leftOut = 0;
    // Older files call the name "sLocalRename" or "sDisplayName".
    for (const pugi::xpath_node& name : file.select_nodes("//contact/@*[name()='display_name' or "
                                                          "name()='sLocalRename' or name()='sDisplayName']"))
        leftOut += names.insert(folded(name.attribute().value())).second;
    return leftOut;
}

static int ShowImported(HttpResponse* response, std::optional<int> result, const pugi::xml_document& file)
{
    if (result != 0)
        return SetUploadErrorNotice(response, result);
    if (const int leftOut = CountLeftOut(file)) {
        const std::string reason = "Error:Imported until the phone was full. Contacts left out: ";
        return SetNoticePage(response, false, kContactsPage, (reason + std::to_string(leftOut)).c_str());
    }
    response->sendRedirect(PageAddress(kContactsPage, {{"num", "1"}, {"group", "0"}}).c_str());
    return 1;
}

// XML

int ContactsFileOperatorServlet::exportXml(HttpRequest*, HttpResponse* response)
{
    if (const std::optional<int> result = AskPhone(XPORT_EXPORT); result != 0) {
        log_log(MODULE_WEB, 3, "Export file error! result = %d\n", result.value_or(-1));
        return SetNoticePage(response, false, kContactsPage, "Error:Export contact file error!");
    }
    SetDownload(response, "text/xml", "contact.xml");
    const bool isSent = SendFile(response, kExchange);
    remove(kExchange);
    return isSent;
}

int ContactsFileOperatorServlet::importXml(HttpRequest* request, HttpResponse* response)
{
    const UploadedFile upload(request, "frameUploadXMLFile", "/config/fileupload_XXXXXX");
    if (!upload.MoveTo(kExchange))
        return SetNoticePage(response, false, kContactsPage, "Error:Import contact file error!");
    const std::optional<int> result = AskPhone(XPORT_IMPORT);
    pugi::xml_document file;
    ReadXmlFile(file, kExchange);
    remove(kExchange);
    return ShowImported(response, result, file);
}

// CSV, out

static std::string PhotoData(const std::string& photo)
{
    std::string owner;
    const std::string name = GetRealRingName(photo.c_str(), &owner);
    if (owner != "Config" || !IsPlainFileName(name))
        return "";
    const std::string data = ReadWholeFile(kPhotos + name).value_or("");
    std::string text((data.size() + 2) / 3 * 4 + 1, 0);
    text.resize(Base64Enc(reinterpret_cast<unsigned char*>(text.data()),
                          reinterpret_cast<const unsigned char*>(data.data()), int(data.size())));
    return text;
}

int ContactsFileOperatorServlet::exportCsv(HttpRequest*, HttpResponse* response)
{
    SetDownload(response, "text/xml;charset=UTF-8", "contact.csv");
    response->print("\xEF\xBB\xBF");
    std::string header;
    for (int column = CSV_NAME; column <= CSV_PHOTO_DATA; ++column)
        header += std::string(column > CSV_NAME ? "," : "") + NameOf(column);
    response->print((header + "\r\n").c_str());

    for (const int group : {kAllContacts, kBlacklist}) {
        ContactGeneralItemListData contacts;
        NS_DIRECTORY::CContactLocalManager::GetInstance()->GetContactListById(&contacts, group);
        for (const ContactGeneralItemData& contact : contacts.items) {
            std::string line;
            for (const std::string& value :
                 {contact.name, contact.officeNumber, contact.mobileNumber, contact.otherNumber,
                  std::to_string(contact.line), contact.ring, contact.groupName, contact.photo})
                line += ToCsvCell(value) + ",";
            response->print((line + PhotoData(contact.photo) + "\r\n").c_str());
        }
    }
    return 1;
}

// CSV, in: the user first says what the columns mean

static std::string PreviewOf(const std::string& cell)
{
    constexpr int kLongest = 49;                // characters that are shown
    const char* end = cell.c_str();
    for (int count = 0; count < kLongest && chUTF8Word(end); ++count) {
    }
    return {cell.c_str(), end};
}

static TMPL_loop* GetRecordLoop(const std::vector<CsvRow>& rows, size_t first, size_t columns)
{
    TMPL_loop* loop = nullptr;
    for (size_t row = first; row < rows.size(); ++row) {
        TMPL_loop* cells = nullptr;
        for (size_t column = 0; column < columns; ++column) {
            const std::string cell = column < rows[row].size() ? rows[row][column] : "";
            cells = AddRow(cells, {{"optionvalue", PreviewOf(cell)}});
        }
        TMPL_varlist* record = SetVariables(nullptr, {{"lineindex", int(row - first + 1)}});
        loop = TMPL_add_varlist(loop, TMPL_add_loop(record, "recordoptionloop", cells));
    }
    return loop;
}

int ContactsFileOperatorServlet::uploadCsv(HttpRequest* request, HttpResponse* response)
{
    const UploadedFile upload(request, "frameUploadCVSFile", "/tmp/CSVFile_XXXXXX");
    const std::optional<std::string> file = ReadWholeFile(upload.GetPath());
    m_rows.clear();
    ++m_upload;
    if (!file)
        return SetNoticePage(response, false, kContactsPage, "Get CSVFile data error!");
    if (!parseCSV(*file, m_rows))
        return SetNoticePage(response, false, kContactsPage, "Error:The file has too many columns or rows!");
    const char* title = request->getParameter("showtitle");
    const bool hasTitle = title && strcmp(title, "1") == 0 && !m_rows.empty();
    const size_t columns = m_rows.empty() ? 0 : m_rows[0].size();

    TMPL_loop *titles = nullptr, *names = nullptr, *meanings = nullptr;
    for (size_t column = 0; column < columns; ++column) {
        names = AddRow(names, {{"colname", "col" + std::to_string(column + 1)}});
        if (hasTitle)
            titles = AddRow(titles, {{"optionName", m_rows[0][column]}});
    }
    for (const auto& column : kColumns)
        meanings = AddRow(meanings, {{"index", column.id}, {"value", column.name}});
    TMPL_varlist* list = SetVariables(nullptr, {{"filename", upload.GetName()}, {"colcount", int(columns)},
                                                {"showtitle", hasTitle ? "1" : "0"}, {"upload", m_upload}});
    TMPL_add_loop(list, "titleloop", titles);
    TMPL_add_loop(list, "cvsoptionloop", names);
    TMPL_add_loop(list, "phoneoptionloop", meanings);
    TMPL_add_loop(list, "recordloop", GetRecordLoop(m_rows, hasTitle, columns));
    return ShowTemplate(request, response, list, GetName());
}

// The name under which the photo was stored, "" when it was not.
static std::string DecPhotoData2File(const std::string& text, std::string name, bool addsEnding)
{
    static constexpr const char* kEndings[] = {"", ".bmp", ".jpg", ".png"};
    std::string data(text.size() / 4 * 3 + 3, 0);
    auto* bytes = reinterpret_cast<unsigned char*>(data.data());
    const int length = Base64Dec(bytes, reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
    const int type = length > 0 ? GetImageTypeByData(bytes, length) : 0;
    if (addsEnding)
        name += kEndings[type];
    if (length <= 0 || (addsEnding && type == 0) || !IsPlainFileName(name))
        return "";
    char source[] = "/tmp/photo_XXXXXX";
    const int file = mkstemp(source);
    if (file < 0)
        return "";
    const bool isWritten = write(file, bytes, length) == length;
    close(file);
    const int result = ProcessUserPhoto(source, kPhotos + name, 126, 126, 5000000, true);
    return isWritten && result == 1 ? name : "";
}

static std::string PhotoOf(const std::string& photo, const std::string& data, const std::string& contact)
{
    std::string owner;
    const std::string name = GetRealRingName(photo.c_str(), &owner);
    if (!photo.empty() && owner != "Config")
        return photo;
    if (photo.empty() && data.empty())
        return "";
    if (!photo.empty() && data.empty())
        return IsPlainFileName(name) && GetFileSize((kPhotos + name).c_str()) >= 0 ? photo : "";
    const std::string stored =
        photo.empty() ? DecPhotoData2File(data, contact, true) : DecPhotoData2File(data, name, false);
    return stored.empty() ? "" : "Config:" + stored;
}

static void AddContact(pugi::xml_node root, const CsvRow& row, const std::vector<int>& meanings)
{
    std::string texts[std::size(kColumns)];
    for (size_t column = 0; column < row.size() && column < meanings.size(); ++column)
        if (meanings[column] > CSV_IGNORE && meanings[column] <= CSV_PHOTO_DATA)
            texts[meanings[column]] = row[column];
    texts[CSV_PHOTO] = PhotoOf(texts[CSV_PHOTO], texts[CSV_PHOTO_DATA], texts[CSV_NAME]);
    pugi::xml_node contact = root.append_child("contact");
    for (int meaning = CSV_NAME; meaning <= CSV_PHOTO; ++meaning) {
        const bool isGiven = std::find(meanings.begin(), meanings.end(), meaning) != meanings.end();
        if (isGiven || !texts[meaning].empty())
            contact.append_attribute(NameOf(meaning)) = texts[meaning].c_str();
    }
}

int ContactsFileOperatorServlet::importCSV(HttpRequest* request, HttpResponse* response)
{
    VNList<std::string> columns;
    String2List(columns, FieldOf(request, "arrcol"), ',');
    std::vector<int> meanings;
    for (const std::string& column : columns)
        meanings.push_back(atoi(column.c_str()));
    if (std::find(meanings.begin(), meanings.end(), CSV_NAME) == meanings.end())
        return SetNoticePage(response, false, kContactsPage, "Error:No column holds the names. Nothing was changed.");

    if (const char* upload = request->getParameter("upload"); upload && atoi(upload) != m_upload)
        return SetNoticePage(response, false, kContactsPage,
                             "Error:Another file was chosen since. Nothing was changed.");
    if (m_rows.empty())                         // the user went back to the form
        return SetNoticePage(response, false, kContactsPage,
                             "Error:This file is already imported. To import it again, choose it again.");

    pugi::xml_document document = NewXmlFile();
    pugi::xml_node root = document.append_child("root_contact");
    for (size_t row = FieldOf(request, "showtitle") == "1"; row < m_rows.size(); ++row)
        AddContact(root, m_rows[row], meanings);
    if (!root.first_child() || !SaveXmlFile(document, kExchange))       // no contacts: only titles
        return SetUploadErrorNotice(response, 1);
    const std::optional<int> result = AskPhone(FieldOf(request, "delOld") == "1" ? XPORT_REPLACE : XPORT_ADD);
    remove(kExchange);
    if (result == 0)                            // otherwise the user may go back and try again
        m_rows.clear();
    return ShowImported(response, result, document);
}

extern "C" HttpServlet* createContactsFileOperatorServlet() { return new ContactsFileOperatorServlet; }
