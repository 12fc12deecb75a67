/*
 * Loads one certificate when constructed and answers questions about it from memory;
 * ConvertToPem() alone goes back to the disk. Names and dates are printed into a memory BIO and
 * copied out by TextIn(). The constructor reports no failure, so callers ask IsOpen() and
 * HasCertificate() first.
 */
#include "CertificateFile.h"
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <unistd.h>
#include <cerrno>
#include <cstdio>
#include "TransferResult.h"
#include "WholeFile.h"

using Bio = std::unique_ptr<BIO, FreeWith<BIO_free_all>>;

CCertificateFile::CCertificateFile(const std::string& path) : m_path(path)
{
    const Bio file(BIO_new_file(path.c_str(), "r"));
    if (!file)
        return;
    // Set before parsing, so that callers can tell a file that cannot be opened from one without a
    // certificate.
    m_opened = true;
    // The empty password keeps the library from asking for one on the terminal.
    m_certificate.reset(PEM_read_bio_X509(file.get(), nullptr, nullptr, const_cast<char*>("")));
    // The PEM attempt has moved the position, so DER parsing must start again from the beginning.
    if (!HasCertificate() && BIO_seek(file.get(), 0) == 0)
        m_certificate.reset(d2i_X509_bio(file.get(), nullptr));
}

bool CCertificateFile::HasSubject() const
{
    return X509_NAME_entry_count(X509_get_subject_name(m_certificate.get())) > 0;
}

uint32_t CCertificateFile::SubjectHash() const { return uint32_t(X509_subject_name_hash(m_certificate.get())); }

bool CCertificateFile::IsAuthority() const
{
    // The 0 skips verifying the signature. An error gives a negative result, hence the comparison
    // with 1.
    return X509_check_ca(m_certificate.get()) != 0 || X509_self_signed(m_certificate.get(), 0) == 1;
}

static std::string TextIn(const Bio& memory)
{
    char* text = nullptr;
    const long length = BIO_get_mem_data(memory.get(), &text);
    // The text belongs to the BIO and has no closing NUL, so it is copied by its length.
    return {text, size_t(length)};
}

static std::string FieldOf(const X509_NAME* name, int field)
{
    // Searching after -1 begins at the first entry; of several equal fields the first one counts.
    const int position = X509_NAME_get_index_by_NID(name, field, -1);
    if (position < 0)
        return {};
    const Bio text(BIO_new(BIO_s_mem()));
    ASN1_STRING_print_ex(text.get(), X509_NAME_ENTRY_get_data(X509_NAME_get_entry(name, position)),
                         ASN1_STRFLGS_UTF8_CONVERT | ASN1_STRFLGS_ESC_CTRL);
    return TextIn(text);
}

std::string CCertificateFile::CommonName() const
{
    return FieldOf(X509_get_subject_name(m_certificate.get()), NID_commonName);
}

std::string CCertificateFile::Issuer() const
{
    const X509_NAME* issuer = X509_get_issuer_name(m_certificate.get());
    const std::string organisation = FieldOf(issuer, NID_organizationName);
    return organisation.empty() ? FieldOf(issuer, NID_commonName) : organisation;
}

// "Mar  1 12:00:00 2030 GMT"
std::string CCertificateFile::Expiry() const
{
    const Bio text(BIO_new(BIO_s_mem()));
    if (ASN1_TIME_print(text.get(), X509_get0_notAfter(m_certificate.get())) == 1)
        return TextIn(text);
    libd_log(LIBD_COMMON, LIBD_ERROR, "Bad time value\n");
    return {};
}

void CCertificateFile::Describe(dl_cert_info& info) const
{
    CopyText(info.common_name, sizeof info.common_name, CommonName());
    // This is the organisation of the issuer, or its common name if it has none, not that of the
    // subject.
    CopyText(info.organisation, sizeof info.organisation, Issuer());
    CopyText(info.expiry, sizeof info.expiry, Expiry());
    info.hash = SubjectHash();
    CopyText(info.path, sizeof info.path, m_path);
}

bool CCertificateFile::ConvertToPem() const
{
    libd_log(LIBD_COMMON, LIBD_NOTICE, "convert to PEM code\n");
    const std::string pem = m_path + ".pem";
    Bio file(BIO_new_file(pem.c_str(), "w"));
    const bool written = file && PEM_write_bio_X509(file.get(), m_certificate.get()) == 1 && BIO_flush(file.get()) == 1;
    // Closes the new file before it takes the old one's place. Until then m_path keeps its former
    // content.
    file.reset();
    if (!written)
        libd_log(LIBD_COMMON, LIBD_ERROR, "open file err\n");
    else if (PutInPlace(pem, m_path))
        return true;
    else
        libd_log(LIBD_COMMON, LIBD_ERROR, "rename errno %d\n", errno);
    // Reached on failure only, and removes a half-written or unused copy.
    unlink(pem.c_str());
    return false;
}
