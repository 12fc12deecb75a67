#include <QLineEdit>
#include "BaseUI.h"
#include "Pages/DlgZeroNetwork.h"
#include "Pages/NetworkPage.h"
#include "ScreenTest.h"
#include "configParser.h"

class NetworkStep : public ScreenTest {
protected:
    void SetUp() override { m_step.Init(); }

    template <class Widget> Widget* Row(const char* label) const
    {
        for (const CNetworkPage* page : m_step.findChildren<CNetworkPage*>())
            for (const QWidgetPair& row : page->m_vecWidgetPair)
                if (row.label == label)
                    return qobject_cast<Widget*>(row.widget);
        return nullptr;
    }

    CDlgZeroNetwork m_step{GetMainWndInstance(), [] {}};
};

TEST_F(NetworkStep, Saves_only_what_is_valid_and_restarts_the_phone_only_for_a_change)
{
    EXPECT_TRUE(m_step.SaveNetworkData());
    EXPECT_FALSE(GetNetworkChangeObjectInstance()->GetNetworkChangeFlag());

    Row<QComboBox>("WAN Port VLAN")->setCurrentIndex(1);
    Row<QLineEdit>("VID Number")->setText("4095");
    EXPECT_FALSE(m_step.SaveNetworkData());
    EXPECT_EQ(configParser_GetConfigInt("VlanWanSwitch"), 0);

    Row<QLineEdit>("VID Number")->setText("12");
    EXPECT_TRUE(m_step.SaveNetworkData());
    EXPECT_TRUE(m_step.SaveNetworkData());      // nothing new, yet the phone has not started again
    EXPECT_EQ(configParser_GetConfigInt("VlanWanVid"), 12);
    EXPECT_TRUE(GetNetworkChangeObjectInstance()->GetNetworkChangeFlag());
}
