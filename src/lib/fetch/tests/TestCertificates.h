// Makes certificates for tests, with any names and dates.
#pragma once
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <string>
#include "Tls/Tls.h"

// A certificate with a new P-256 key of its own, built and signed in the constructor. The issuer
// is read only there and need not outlive it. The unique key makes objects movable but not
// copyable.
class TestCertificate {
public:
    // Tests fill this in by position, so a new member belongs at the end.
    struct Fields {
        std::string commonName;
        const char* otherNames = nullptr; // "DNS:phone.test"
        // Year, month, day, hour, minute and second, with Z for UTC.
        const char* expires = "20491231235959Z";
        // An empty text leaves the field out of the subject. It must not be null, as the
        // constructor reads its first character.
        const char* organisation = "Testers";
        bool signs = false; // may sign other certificates, as every self-signed one may
    };

    // Signed by the issuer, or by itself.
    explicit TestCertificate(const Fields& fields, const TestCertificate* issuer = nullptr)
        : m_key(EVP_EC_gen("P-256")), m_certificate(X509_new())
    {
        X509* certificate = m_certificate.get();
        // The value 2 stands for X.509 version 3, which extensions need.
        X509_set_version(certificate, 2);
        ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1 + (issuer != nullptr));
        X509_NAME* subject = X509_get_subject_name(certificate);
        if (*fields.organisation)
            Add(subject, "O", fields.organisation);
        Add(subject, "CN", fields.commonName);
        // The name is copied, so a self-signed certificate needs its complete subject before this
        // line.
        X509_set_issuer_name(certificate, issuer ? X509_get_subject_name(issuer->m_certificate.get()) : subject);
        ASN1_TIME_set_string(X509_getm_notBefore(certificate), "20010101000000Z");
        ASN1_TIME_set_string(X509_getm_notAfter(certificate), fields.expires);
        X509_set_pubkey(certificate, m_key.get());
        Extend(NID_basic_constraints, issuer && !fields.signs ? "CA:FALSE" : "CA:TRUE");
        if (fields.otherNames)
            Extend(NID_subject_alt_name, fields.otherNames);
        // Comes last, because the signature covers everything set above.
        X509_sign(certificate, (issuer ? issuer : this)->m_key.get(), EVP_sha256());
    }

    std::string Pem() const
    {
        return Written([&](BIO* out) { PEM_write_bio_X509(out, m_certificate.get()); });
    }
    std::string Der() const
    {
        return Written([&](BIO* out) { i2d_X509_bio(out, m_certificate.get()); });
    }
    std::string Key() const
    {
        return Written([&](BIO* out) {
            PEM_write_bio_PrivateKey(out, m_key.get(), nullptr, nullptr, 0, nullptr, nullptr);
        });
    }
    // OpenSSL finds an authority in a folder by this hash: eight hexadecimal digits, to which the
    // file name adds ".0".
    std::string Hash() const
    {
        char text[9];
        snprintf(text, sizeof text, "%08lx", X509_subject_name_hash(m_certificate.get()));
        return text;
    }

private:
    static void Add(X509_NAME* name, const char* field, const std::string& text)
    {
        // The explicit length keeps a NUL inside the name, which one of the TLS tests needs.
        X509_NAME_add_entry_by_txt(name, field, MBSTRING_UTF8, reinterpret_cast<const unsigned char*>(text.data()),
                                   int(text.size()), -1, 0);
    }

    void Extend(int extension, const char* value)
    {
        X509_EXTENSION* made = X509V3_EXT_conf_nid(nullptr, nullptr, extension, value);
        X509_add_ext(m_certificate.get(), made, -1);
        // X509_add_ext has added a copy, so this one is still ours to free.
        X509_EXTENSION_free(made);
    }

    template <typename Write>
    static std::string Written(Write write)
    {
        const std::unique_ptr<BIO, FreeWith<BIO_free_all>> memory(BIO_new(BIO_s_mem()));
        write(memory.get());
        char* text = nullptr;
        const long length = BIO_get_mem_data(memory.get(), &text);
        // The text belongs to the BIO, so it is copied before the BIO is freed on return.
        return {text, size_t(length)};
    }

    std::unique_ptr<EVP_PKEY, FreeWith<EVP_PKEY_free>> m_key;
    Certificate m_certificate;
};
