// The SNMP agent.
#pragma once

// Ends the SNMP agent, and starts it again when the settings want one.
void RestartSnmpAgent();
