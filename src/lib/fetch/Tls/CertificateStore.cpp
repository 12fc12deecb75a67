/*
 * Installs, lists and deletes trusted authorities, and installs and describes the device
 * certificate. Nothing is kept in memory: each call takes the paths from CurrentSettings() and
 * parses the files again. A new authority passes through ReadNewAuthority(), the search for
 * duplicates and StoreAuthority(), with the subject hash as its name throughout. A device
 * certificate is tested by CheckDeviceCertificate(), compared with the present ones and copied.
 * Negative results have their own meaning in each function.
 */
#include <sys/stat.h>
#include <unistd.h>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <optional>
#include <vector>
#include "CertificateFile.h"
#include "TransferResult.h"
#include "TransferSettings.h"
#include "WholeFile.h"

namespace fs = std::filesystem;

int dl_get_ca_info(const char* path, dl_cert_info* info)
{
    if (!path || !info)
        return Refuse(LIBD_COMMON, -1, "Invalid Parameter\n");
    // Comes before opening, since on Linux a folder can be opened for reading like a file.
    if (dl_path_is_directory(path))
        return Refuse(LIBD_COMMON, -2, "path is directory, ret\n");
    const CCertificateFile file(path);
    if (!file.IsOpen())
        return Refuse(LIBD_COMMON, -2, "Bio_new_file error filename\n");
    if (!file.HasCertificate())
        return Refuse(LIBD_COMMON, -2, "unable to load certificate filename\n");
    // Every refusal up to here leaves info untouched.
    if (!file.HasSubject())
        return Refuse(LIBD_COMMON, -2, "X509_get_issuer_name error\n");
    file.Describe(*info);
    return 0;
}

// The authorities of the store. Each lies in the trust folder under its hash; OpenSSL finds it through the link
// "HASH.0". The folder "ca" links to all that are trusted, "phoneca" holds the factory's.

static fs::path TrustFolder() { return CurrentSettings().trustPath; }

static std::string HashText(uint32_t hash)
{
    // Eight digits and the NUL. Leading zeros are kept, as OpenSSL looks for names of that length:
    // 0x1a2b3c becomes "001a2b3c".
    char text[9];
    snprintf(text, sizeof text, "%08x", hash);
    return text;
}

// The certificate files in a folder; nothing when it cannot be read.
static std::optional<std::vector<fs::path>> FilesIn(const fs::path& folder)
{
    std::vector<fs::path> files;
    // An error in the first ends the listing and makes the result nothing. The second takes the
    // outcome for a single entry, so a link without a target is merely skipped.
    std::error_code error, unknown;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        // Links must be told by their names, because is_regular_file() follows them; otherwise an
        // authority would be found twice, as "HASH" and as "HASH.0".
        const bool isLink = entry->path().filename().string().find(".0") != std::string::npos;
        if (!isLink && entry->is_regular_file(unknown))
            files.push_back(entry->path());
    }
    if (error)
        return std::nullopt;
    return files;
}

static void RemoveIfNoCertificate(const fs::path& path)
{
    const CCertificateFile file(path);
    // A file that cannot be opened stays, since its content is unknown.
    if (file.IsOpen() && !file.HasCertificate())
        unlink(path.c_str());
}

int dl_get_trust_ca_info(dl_trust_ca_list* list)
{
    if (!list)
        return -1;
    *list = {};
    // The names are collected before the loop, so deleting files in it does not disturb the
    // reading of the folder.
    const auto files = FilesIn(TrustFolder());
    if (!files)
        return -2;
    for (const fs::path& file : *files) {
        dl_cert_info info{};
        if (dl_get_ca_info(file.c_str(), &info) != 0) {
            // A certificate without a subject also fails above, but its file is kept.
            RemoveIfNoCertificate(file);
        } else if (size_t(list->count) == std::size(list->entries)) {
            // Reached when one more certificate turns up than the list can hold, so an exactly
            // full list logs nothing. The result is still 0.
            libd_log(LIBD_COMMON, LIBD_ERROR, "number of ca file is no less than 10!\n");
            break;
        } else {
            list->entries[list->count++] = info;
        }
    }
    return 0;
}

// Rewrites the caller's own file as PEM, even if the installation is refused later on.
static std::optional<uint32_t> ReadNewAuthority(const char* path)
{
    const CCertificateFile file(path);
    if (!file.IsOpen())
        Refuse(LIBD_COMMON, 0, "Bio_new_file error ca_file\n");
    else if (!file.HasCertificate())
        Refuse(LIBD_COMMON, 0, "unable to load certificate ca_file\n");
    else if (file.ConvertToPem()) // drops further certificates, which could not be deleted later
        return file.SubjectHash();
    return std::nullopt;
}

static bool MakeFolder(const fs::path& folder)
{
    std::error_code error;
    fs::create_directories(folder, error);
    // Decides the result in place of the error above, so a folder that already exists is fine.
    return fs::is_directory(folder, error);
}

static bool HasAuthority(const fs::path& folder, uint32_t hash)
{
    for (const fs::path& path : FilesIn(folder).value_or(std::vector<fs::path>())) {
        const CCertificateFile file(path);
        // Compares subjects, not contents: a renewed certificate with the same subject counts as
        // present. A folder that cannot be read counts as empty.
        if (file.HasCertificate() && file.SubjectHash() == hash)
            return true;
    }
    return false;
}

static void RemoveAuthority(const fs::path& trust, const std::string& hash)
{
    // Names that do not exist are passed over, so this also clears up after an installation that
    // stopped halfway.
    for (const fs::path& path :
         {trust / "ca" / (hash + ".0"), trust / "ca" / hash, trust / (hash + ".0"), trust / hash})
        unlink(path.c_str());
}

static bool Link(const fs::path& link, const fs::path& target)
{
    // The target need not exist yet, which lets StoreAuthority() make the links before the file.
    // An existing link of the same name is an error.
    if (symlink(target.c_str(), link.c_str()) == 0)
        return true;
    libd_log(LIBD_COMMON, LIBD_ERROR, "Can't link %s, errno %d\n", link.c_str(), errno);
    return false;
}

// The file comes last, so that after a power cut each listed certificate is also trusted.
static bool StoreAuthority(const char* file, const fs::path& trust, const std::string& hash)
{
    RemoveAuthority(trust, hash); // leftover links
    // For the hash 1a2b3c4d, "ca/1a2b3c4d.0" leads to "1a2b3c4d.0" and that to "1a2b3c4d". If a
    // link in "ca" fails, it is only logged; the link in the trust folder and the copy decide the
    // result.
    Link(trust / "ca" / hash, trust / hash);
    Link(trust / "ca" / (hash + ".0"), trust / (hash + ".0"));
    if (Link(trust / (hash + ".0"), trust / hash) && dl_copy_file(file, (trust / hash).c_str()) == 0)
        return true;
    RemoveAuthority(trust, hash);
    return false;
}

int dl_install_ca(const char* file)
{
    const auto hash = file && !dl_path_is_directory(file) ? ReadNewAuthority(file) : std::nullopt;
    if (!hash)
        return -1;
    // Opens the file again, now in its converted form.
    if (!CCertificateFile(file).IsAuthority())
        return Refuse(LIBD_COMMON, -4, "the certificate signs no others\n");
    const fs::path trust = TrustFolder();
    if (!MakeFolder(trust))
        return Refuse(LIBD_COMMON, -1, "Can't open custom trust certs directory\n");
    // No reason to stop, just as the links in this folder may fail later.
    if (!MakeFolder(trust / "ca"))
        Refuse(LIBD_COMMON, -1, "Can't create directory all ca certs directory\n");
    // Must come before StoreAuthority(), which first removes whatever is stored under this hash.
    if (HasAuthority(trust, *hash))
        return Refuse(LIBD_COMMON, -2, "the ca file file has existed in custom certs directory\n");
    if (!MakeFolder(trust / "phoneca"))
        return Refuse(LIBD_COMMON, -1, "Can't open factory prefabrication directory\n");
    if (HasAuthority(trust / "phoneca", *hash))
        return Refuse(LIBD_COMMON, -3, "the ca file has existed by factory prefabrication\n");
    return StoreAuthority(file, trust, HashText(*hash)) ? 0 : -1;
}

static int RemoveFromTrust(const fs::path& trust, const fs::path& path)
{
    // Parsed before the file is deleted, because its hash is needed afterwards to find the links.
    const CCertificateFile file(path);
    if (dl_path_is_directory(path.c_str()) || !RemoveFile(path))
        return -1;
    // A file without a certificate has no hash, so it goes alone.
    if (file.HasCertificate()) {
        libd_log(LIBD_COMMON, LIBD_INFO, "hash:%x\n", file.SubjectHash());
        RemoveAuthority(trust, HashText(file.SubjectHash()));
    }
    return 0;
}

// Deletes only the device certificate and files directly in the trust folder, since the name may come from a web page.
int dl_del_ca(const char* file)
{
    const TransferSettings settings = CurrentSettings();
    // Resolves ".." before the comparisons: with the trust folder "/data/trust", the name
    // "/data/trust/../x.pem" becomes "/data/x.pem" and is refused. A null name becomes an empty
    // path, which matches neither case.
    const fs::path path = fs::path(file ? file : "").lexically_normal();
    const fs::path trust = fs::path(settings.trustPath).lexically_normal();
    if (!path.empty() && path == fs::path(settings.serverFile).lexically_normal())
        return RemoveFile(path) ? 0 : -1;
    // Appending an empty name gives both sides a closing slash, so the setting may be written with
    // or without one. A file in "ca" has another parent and is refused.
    if (!trust.empty() && path.has_filename() && path.parent_path() / "" == trust / "")
        return RemoveFromTrust(trust, path);
    libd_log(LIBD_COMMON, LIBD_ERROR, "%s is no file of the store\n", path.c_str());
    return -1;
}

// The device certificate lies in a folder "server" beside the factory's "phonedev".

static int CheckDeviceCertificate(const char* file)
{
    const TlsContext context = NewTlsContext();
    if (!context)
        return Refuse(LIBD_COMMON, -5, "SSL_CTX_new error\n");
    // Also refuses a null file, as OpenSSL fails when it gets neither file nor folder.
    if (SSL_CTX_load_verify_locations(context.get(), file, nullptr) != 1)
        return Refuse(LIBD_COMMON, -5, "Can't open ca file ser_ca_file\n");
    // Loads the key first. After a certificate that does not match it, loading would fail, as for a missing key.
    const bool hasKey = SSL_CTX_use_PrivateKey_file(context.get(), file, SSL_FILETYPE_PEM) == 1;
    if (SSL_CTX_use_certificate_file(context.get(), file, SSL_FILETYPE_PEM) != 1)
        return Refuse(LIBD_COMMON, -3, "Can't load public key from ser_ca_file\n");
    // Reported only now, so that a file lacking both parts is refused for its certificate.
    if (!hasKey)
        return Refuse(LIBD_COMMON, -2, "Can't load private key from ser_ca_file");
    if (SSL_CTX_check_private_key(context.get()) != 1)
        return Refuse(LIBD_COMMON, -4, "Private key does not match the certificate public key\n");
    return 0;
}

static bool IsSameFile(const char* file, const fs::path& other)
{
    // An MD5 sum in hexadecimal is 32 digits and a NUL.
    char sum[33], otherSum[33];
    std::error_code error;
    // Any failure counts as a difference, so a missing or unreadable copy does not block the
    // installation.
    return fs::exists(other, error) && dl_get_file_md5(file, sum) == 0 &&
           dl_get_file_md5(other.c_str(), otherSum) == 0 && strcmp(sum, otherSum) == 0;
}

// Only the owner may read the copy, from its first byte on.
static bool CopyKey(const char* file, const fs::path& target)
{
    // Narrows the rights of an earlier copy; at the first installation there is none, and the
    // failure does not matter.
    chmod(target.c_str(), 0600);
    const std::optional<std::string> key = ReadWholeFile(file);
    return key && ReplaceFile(target, *key);
}

int dl_install_ser_ca(const char* file)
{
    if (OPENSSL_init_ssl(0, nullptr) != 1)
        return Refuse(LIBD_COMMON, -5, "SSL_library_init error\n");
    const TransferSettings settings = CurrentSettings();
    const fs::path target = settings.serverFile;
    // "/data/server/WebServer.pem" gives the folder "/data/server" and the base "/data". A path
    // like "server/WebServer.pem" leaves the base empty and is refused.
    const fs::path folder = target.parent_path(), base = folder.parent_path();
    if (base.empty())
        return Refuse(LIBD_COMMON, -7, "Wrong server ca path\n");
    if (!IsTlsMethod(int(settings.tlsMethod)))
        return Refuse(LIBD_COMMON, -7, "Wrong method");
    // Comes before the folders are made, so a refused file leaves nothing behind on the disk.
    if (const int fault = CheckDeviceCertificate(file))
        return fault;
    if (!MakeFolder(base))
        return Refuse(LIBD_COMMON, -6, "Can't open trust_path\n");
    if (!MakeFolder(folder))
        return Refuse(LIBD_COMMON, -6, "Can't open serverdir\n");
    if (IsSameFile(file, base / "server/WebServer.pem"))
        return Refuse(LIBD_COMMON, -7, "cert file same to custom device cert file\n");
    if (IsSameFile(file, base / "phonedev/WebServer.pem"))
        return Refuse(LIBD_COMMON, -8, "cert file same to factory prefabrication device cert flie\n");
    return CopyKey(file, target) ? 0 : Refuse(LIBD_COMMON, -6, "Can't store the device cert file\n");
}

int dl_get_ser_ca_info(dl_cert_info* info)
{
    if (!info)
        return -1;
    *info = {};
    // On failure the caller finds info cleared, not with old content.
    return dl_get_ca_info(CurrentSettings().serverFile.c_str(), info);
}
