// Messages that the platform itself acts on in phoneui.
#pragma once
void platform_RegisterHandlers();               // called by the application object
