// Commands that come by HTTP (action URIs). The web pages have checked log-in and address.
#pragma once

void ActionURI_Start();
void ActionURI_Stop();
