// A file with a certificate in PEM or DER form.
#pragma once
#include <cstdint>
#include <string>
#include "Tls.h"
#include "fetch.h"

class CCertificateFile {
public:
    explicit CCertificateFile(const std::string& path);

    bool IsOpen() const { return m_opened; } // false: the file could not be opened
    bool HasCertificate() const { return m_certificate != nullptr; }

    // These need a certificate.
    bool HasSubject() const;
    uint32_t SubjectHash() const;
    bool IsAuthority() const; // it may sign others, or has signed itself
    void Describe(dl_cert_info& info) const;
    bool ConvertToPem() const; // rewrites the file, with this certificate alone

private:
    std::string CommonName() const;
    std::string Issuer() const;
    std::string Expiry() const;

    std::string m_path;
    bool m_opened = false;
    Certificate m_certificate;
};
