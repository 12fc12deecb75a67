/*
 * Tests the network step of the wizard as a user would work with it: rows are found by their
 * label, changed, and saved through SaveNetworkData. The tests then look at the result, the error
 * text, the stored configuration and the flag for a pending restart.
 */
#include <QLineEdit>
#include "BaseUI.h"
#include "Language.h"
#include "Pages/DlgZeroNetwork.h"
#include "Pages/NetworkPage.h"
#include "ScreenTest.h"
#include "configParser.h"

class NetworkStep : public ScreenTest {
protected:
    void SetUp() override { m_step.Init(); }

    // Searches the rows that the pages list at this moment, so a field can be found only after the
    // choice that brings it up. The result is null if no page lists the label or the widget has
    // another type.
    template <class Widget> Widget* Row(const char* label) const
    {
        for (const CNetworkPage* page : m_step.findChildren<CNetworkPage*>())
            for (const QWidgetPair& row : page->m_vecWidgetPair)
                if (row.label == GetLanguageHelper()->TranslateText(label))
                    return qobject_cast<Widget*>(row.widget);
        return nullptr;
    }

    CDlgZeroNetwork m_step{GetMainWndInstance(), [] {}};
};

TEST_F(NetworkStep, Shows_the_stored_settings_and_requires_a_valid_static_address)
{
    configParser_SetConfigInt("NetworkIPAddressMode", 1);       // not the mode in use
    // SetUp has already loaded the step, so it is loaded again to pick up the changed setting.
    m_step.Init();
    EXPECT_EQ(Row<QComboBox>("IP Mode")->currentData(), 1);

    Row<QComboBox>("IP Mode")->setCurrentIndex(0);
    Row<QComboBox>("IPv4 WAN Type")->setCurrentIndex(2);
    // An unset address is shown as an empty field. The zeros entered next have the right format
    // but must still be refused.
    EXPECT_EQ(Row<QLineEdit>("IPv4 IP")->text(), "");
    Row<QLineEdit>("IPv4 IP")->setText("0.0.0.0");
    Row<QLineEdit>("IPv4 Gateway")->setText("10.0.0.1");
    EXPECT_FALSE(m_step.SaveNetworkData());

    Row<QComboBox>("IP Mode")->setCurrentIndex(1);
    Row<QComboBox>("IPv6 WAN Type")->setCurrentIndex(1);
    Row<QLineEdit>("IPv6 IP")->setText("2001:db8::5");
    // One above the highest prefix length.
    Row<QLineEdit>("IPv6 IP Prefix")->setText("129");
    QString error;
    // The callback is registered before the save, since it reads the message while SaveNetworkData
    // is running.
    Meanwhile([&] { error = BoxText(); });
    EXPECT_FALSE(m_step.SaveNetworkData());
    EXPECT_EQ(error, "Enter an IPv6 prefix of 1 to 128.");
    // The setting lives outside the fixture and would carry over to later tests.
    configParser_SetConfigInt("NetworkIPAddressMode", 0);
}

TEST_F(NetworkStep, Saves_only_valid_settings_and_restarts_the_phone_only_after_a_change)
{
    // Saving untouched pages succeeds without asking for a restart.
    EXPECT_TRUE(m_step.SaveNetworkData());
    EXPECT_FALSE(GetNetworkChangeObjectInstance()->GetNetworkChangeFlag());

    Row<QComboBox>("WAN Port VLAN")->setCurrentIndex(1);
    // One above the highest number. The refused save must not leave the switch turned on in the
    // configuration.
    Row<QLineEdit>("VID Number")->setText("4095");
    EXPECT_FALSE(m_step.SaveNetworkData());
    EXPECT_EQ(configParser_GetConfigInt("VlanWanSwitch"), 0);

    Row<QLineEdit>("VID Number")->setText("12");
    EXPECT_TRUE(m_step.SaveNetworkData());
    EXPECT_TRUE(m_step.SaveNetworkData());      // no further change, but the restart is still pending
    EXPECT_EQ(configParser_GetConfigInt("VlanWanVid"), 12);
    EXPECT_TRUE(GetNetworkChangeObjectInstance()->GetNetworkChangeFlag());
}
