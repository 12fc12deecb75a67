// The talk screen.
#pragma once

void talkUI_UpdateChannelIcon();                // shows the channel that is in use now
