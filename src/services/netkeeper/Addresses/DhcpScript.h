// The DHCP clients run this program again for each event, with what they learnt in the environment. These handlers
// apply it, store it in the shared record and tell all threads. The exit status of the program.
#pragma once

enum DHCP_REASON { DHCP_DECONFIG, DHCP_LEASEFAIL, DHCP_RENEW, DHCP_BOUND };

int OnDHCPCommand(int reason);
int OnDhcpIPv6Command(); // 2: the event lacks what it needs
