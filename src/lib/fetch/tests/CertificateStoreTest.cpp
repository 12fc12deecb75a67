/*
 * Installs, lists and deletes certificates through the public functions, then compares the return
 * codes and the files that result. The fixture empties the real folder /config/certs/ before each
 * test and points the library's options there, so the tests must run where that folder is
 * expendable. Install and InstallDevice write a text to a temporary file and hand its path to the
 * library, as an upload would.
 */
#include <gmock/gmock.h>
#include <climits>
#include <filesystem>
#include "FetchServers.h"
#include "TestCertificates.h"
#include "fetch.h"

namespace fs = std::filesystem;
using testing::StartsWith;
using testing::UnorderedElementsAre;

namespace {

const std::string kTrust = "/config/certs/";
const std::string kDevice = kTrust + "server/WebServer.pem";

class CertificateStore : public testing::Test {
protected:
    CertificateStore()
    {
        fs::remove_all(kTrust);
        dl_set_option(DL_OPTIONS_SSL_CA_TRUST_PATH, kTrust.c_str());
        // Options outlive a test, and the last test changes this one, so both are set anew each
        // time.
        dl_set_option(DL_OPTIONS_SSL_CA_SERVER_FILE, kDevice.c_str());
    }

    static int Install(const std::string& content)
    {
        WriteText("/tmp/upload.cer", content);
        return dl_install_ca("/tmp/upload.cer");
    }

    static int InstallDevice(const std::string& content)
    {
        WriteText("/tmp/upload.pem", content);
        return dl_install_ser_ca("/tmp/upload.pem");
    }

    // Lists folders and links, too, but does not descend. The order is unspecified, hence
    // UnorderedElementsAre in the tests.
    static std::vector<std::string> Names(const std::string& folder)
    {
        std::vector<std::string> names;
        for (const auto& entry : fs::directory_iterator(folder))
            names.push_back(entry.path().filename());
        return names;
    }
};

}

TEST_F(CertificateStore, A_PEM_or_DER_authority_is_stored_as_PEM_and_linked_by_its_hash)
{
    const TestCertificate first({"first"}), second({"second"});
    EXPECT_EQ(Install(first.Pem()), 0);
    EXPECT_EQ(Install(second.Der()), 0);
    // An installed authority has four names: the file itself, a ".0" link to it, and in "ca" one
    // link to each of these two. The second one was uploaded as DER, yet its file must equal the
    // PEM text.
    for (const TestCertificate* each : {&first, &second}) {
        const std::string file = kTrust + each->Hash(), all = kTrust + "ca/" + each->Hash();
        EXPECT_EQ(ReadText(file), each->Pem());
        EXPECT_EQ(fs::read_symlink(file + ".0"), file);
        EXPECT_EQ(fs::read_symlink(all), file);
        EXPECT_EQ(fs::read_symlink(all + ".0"), file + ".0");
    }
}

TEST_F(CertificateStore, Only_the_first_certificate_in_a_file_is_installed)
{
    const TestCertificate chosen({"chosen"}), other({"other"});
    EXPECT_EQ(Install(chosen.Pem() + other.Pem()), 0);
    EXPECT_EQ(ReadText(kTrust + chosen.Hash()), chosen.Pem());
}

TEST_F(CertificateStore, No_authority_is_installed_twice)
{
    const TestCertificate custom({"custom"}), factory({"factory"});
    EXPECT_EQ(Install(custom.Pem()), 0);
    WriteText(kTrust + "phoneca/factory.pem", factory.Pem());
    // The same certificate in the other format is still recognised. -2 stands for a copy among the
    // installed ones, -3 for one in "phoneca", and -1 for a file without a readable certificate.
    EXPECT_EQ(Install(custom.Der()), -2);
    EXPECT_EQ(Install(factory.Pem()), -3);
    EXPECT_EQ(Install("no certificate"), -1);
    EXPECT_EQ(dl_install_ca("/tmp"), -1);
    EXPECT_EQ(dl_install_ca("/tmp/missing"), -1);
    // The refused installations must leave nothing behind.
    EXPECT_THAT(Names(kTrust), UnorderedElementsAre("ca", "phoneca", custom.Hash(), custom.Hash() + ".0"));
}

TEST_F(CertificateStore, Lists_at_most_ten_authorities_and_deletes_invalid_files)
{
    dl_trust_ca_list list;
    // The store is still empty here, which is reported as an error and not as a list of length 0.
    EXPECT_EQ(dl_get_trust_ca_info(&list), -2);
    // Two more than `entries` can hold, so the count must stop at 10.
    for (int i = 0; i < 12; i++)
        ASSERT_EQ(Install(TestCertificate({"authority " + std::to_string(i)}).Pem()), 0);
    EXPECT_EQ(dl_get_trust_ca_info(&list), 0);
    EXPECT_EQ(list.count, 10);

    fs::remove_all(kTrust);
    const TestCertificate authority({"one / two", nullptr, "300301120000Z"});
    ASSERT_EQ(Install(authority.Pem()), 0);
    // Listing also cleans up: this file has to be gone afterwards, while the folder "server"
    // stays.
    WriteText(kTrust + "leftover", "no certificate");
    fs::create_directory(kTrust + "server");
    EXPECT_EQ(dl_get_trust_ca_info(&list), 0);
    ASSERT_EQ(list.count, 1);
    EXPECT_STREQ(list.entries[0].common_name, "one / two");
    EXPECT_STREQ(list.entries[0].organisation, "Testers");
    // The expiry given above reads as year 30, month 03, day 01, 12:00:00; a day of one digit is
    // padded with a blank.
    EXPECT_STREQ(list.entries[0].expiry, "Mar  1 12:00:00 2030 GMT");
    EXPECT_EQ(list.entries[0].path, kTrust + authority.Hash());
    EXPECT_THAT(Names(kTrust),
                UnorderedElementsAre("ca", "phoneca", "server", authority.Hash(), authority.Hash() + ".0"));
}

TEST_F(CertificateStore, Deletes_only_files_in_the_store)
{
    const TestCertificate authority({"authority"}), device({"device"});
    ASSERT_EQ(Install(authority.Pem()), 0);
    ASSERT_EQ(InstallDevice(device.Pem() + device.Key()), 0);
    WriteText("/config/user.cfg", "kept");
    // Empty, so that a plain remove() would succeed on it; the refusal has to come from the
    // library.
    fs::create_directory(kTrust + "empty");
    // The second path leads to the same file as the first, but begins with the store's folder, so
    // comparing the beginning alone would not do. The links in "ca" are refused as well: they go
    // only together with their authority.
    for (const std::string& path : {std::string("/config/user.cfg"), kTrust + "../user.cfg", kTrust + "empty", kTrust,
                                    kTrust + "ca/" + authority.Hash(), kTrust + std::string(300, 'x'), std::string()})
        EXPECT_EQ(dl_del_ca(path.c_str()), -1) << path;
    EXPECT_TRUE(Exists("/config/user.cfg") && Exists(kTrust + "empty") && Exists(kTrust + "ca/" + authority.Hash()));

    EXPECT_EQ(dl_del_ca((kTrust + authority.Hash()).c_str()), 0);
    // Deleting the file took its ".0" link along, and the next line expects the same of both links
    // in "ca".
    EXPECT_THAT(Names(kTrust), UnorderedElementsAre("ca", "phoneca", "server", "empty"));
    EXPECT_TRUE(Names(kTrust + "ca").empty());
    EXPECT_EQ(dl_del_ca(kDevice.c_str()), 0);
    EXPECT_FALSE(Exists(kDevice));
}

TEST_F(CertificateStore, The_device_certificate_needs_its_key_and_only_its_owner_can_read_it)
{
    const TestCertificate authority({"Authority", nullptr, "20491231235959Z", ""}), device({"device"}, &authority),
        other({"other"}), factory({"factory"});
    fs::create_directories(kTrust + "phonedev");
    WriteText(kTrust + "phonedev/WebServer.pem", factory.Key() + factory.Pem());
    const std::string complete = device.Key() + device.Pem();

    // The cases are a missing key, a key of another certificate, a key without a certificate, and
    // the certificate already present in "phonedev".
    EXPECT_EQ(InstallDevice(device.Pem()), -2);
    EXPECT_EQ(InstallDevice(device.Pem() + other.Key()), -4);
    EXPECT_EQ(InstallDevice(device.Key()), -5);
    EXPECT_EQ(InstallDevice(factory.Key() + factory.Pem()), -8);
    EXPECT_FALSE(Exists(kDevice));
    EXPECT_EQ(InstallDevice(complete), 0);
    EXPECT_EQ(InstallDevice(complete), -7);
    // The text is stored unchanged, including the private key, which is why the permissions must
    // be 0600.
    EXPECT_EQ(ReadText(kDevice), complete);
    EXPECT_EQ(fs::status(kDevice).permissions(), fs::perms::owner_read | fs::perms::owner_write);

    dl_cert_info info;
    EXPECT_EQ(dl_get_ser_ca_info(&info), 0);
    EXPECT_STREQ(info.common_name, "device");
    EXPECT_STREQ(info.organisation, "Authority");       // the issuer, which has no organisation
    // The option now holds a bare file name without a folder; the same certificate must still be
    // refused with -7 and not be stored again.
    dl_set_option(DL_OPTIONS_SSL_CA_SERVER_FILE, "WebServer.pem");
    EXPECT_EQ(InstallDevice(complete), -7);
}
