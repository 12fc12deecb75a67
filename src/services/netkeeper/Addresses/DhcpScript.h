// The DHCP clients run this program for each event and pass the lease in its environment. These handlers apply it,
// store it in the shared record and notify all threads. They return the program's exit status.
#pragma once

enum DHCP_REASON { DHCP_DECONFIG, DHCP_LEASEFAIL, DHCP_RENEW, DHCP_BOUND };

int OnDHCPCommand(int reason);
int OnDhcpIPv6Command(); // 2: the event lacks required values
