// Keys for the call in focus, or for the calls to come.
#include "AccountManager.h"
#include "DssKeyKinds.h"
#include "DssKeyManager.h"
#include "InputHook.h"
#include "awaymode.h"
#include "callcore.h"
#include "threadTimer.h"

// Calls

template <TALK_ACTION_TYPE Action>
class CDssKeyAction : public CDssKey {          // does the same as a soft key of the talk screen
public:
    bool OnKeyPress() override { return talkLogic_Act(Action); }
};
using CDssKeyHold = CDssKeyAction<TALK_ACTION_HOLD_SWITCH>;
using CDssKeyPublicHold = CDssKeyAction<TALK_ACTION_PUBLIC_HOLD>;
using CDssKeyPrivateHold = CDssKeyAction<TALK_ACTION_PRIVATE_HOLD>;
using CDssKeyGroupListen = CDssKeyAction<TALK_ACTION_GROUP_LISTEN>;

class CDssKeyTransfer : public CDssKey {        // to the key's number, if it has one
public:
    bool OnKeyPress() override
    {
        // A number is first offered to the talk screen. If that does not take it, or the key has
        // none, the press acts like the transfer soft key.
        return (!GetValue().empty() && talkLogic_OfferKey(this)) || talkLogic_Act(TALK_ACTION_TRAN);
    }
};

class CDssKeyConf : public CDssKey {            // with the key's number, if it has one
public:
    bool OnKeyPress() override
    {
        if (GetValue().empty())
            return talkLogic_Act(TALK_ACTION_CONF);
        // If no call takes the key, its number is called directly. The transfer key differs here:
        // it falls back to the soft key's action.
        return talkLogic_OfferKey(this) || talkLogic_CallOut(GetValue(), "", -1, nullptr);
    }
};

class CDssKeyRecord : public CDssKey {
public:
    bool OnKeyPress() override { return talkLogic_Record(GetKeyInfo().GetAbsoluteIndex(), DSSKEY_RECORD); }
};

class CDssKeyCallReturn : public CDssKey {
public:
    bool OnKeyPress() override { return talkLogic_CallReturn(); }
};

class CDssKeyPrefix : public CDssKey {          // opens the dial screen and enters the first digits
public:
    DssKeyLogicData GetDataForUI() override
    {
        static const std::string kCaption = "Prefix:";
        DssKeyLogicData shown = CDssKey::GetDataForUI();
        // A label set by the user is shown unchanged. Without one, the value 12 gives "Prefix:12"
        // and a prefix length of 7, which marks where the caption ends.
        if (GetLabel().empty()) {
            shown.strLabel = kCaption + GetValue();
            shown.iLabelPrefixLen = kCaption.size();
        }
        return shown;
    }

    bool OnKeyPress() override
    {
        if (GetValue().empty())
            return false;
        // With a session, the press is left to that session and its answer is returned; the dial
        // screen opens only when there is none.
        if (talkLogic_SessionExist(false))
            return talkLogic_OfferKey(this);
        talkLogic_EnterDialUI(GetValue(), -1, CALLOUT_NORMAL);
        talkLogic_ShowCalls();
        return true;
    }
};

class CDssKeyRetrievePark : public CDssKey {
public:
    bool OnKeyPress() override
    {
        talkLogic_EnterRetrieveParkUI(GetValue().c_str(), m_tRecord.iLineIndex);
        return true;
    }
};

// Forwarding and do-not-disturb

enum : int { AWAY_UNAVAILABLE = 0, AWAY_DONE = 1 };             // results of a key press, see awaymode.h

class CDssKeyForward : public CDssKey {
public:
    DssKeyLogicData GetDataForUI() override     // sets the lamp as well
    {
        SetLight(fwd_IsForwardOn(-1, FORWARD_ANY) ? KEY_LIGHT_GREEN : KEY_LIGHT_OFF, kFeatureLevel);
        return CDssKey::GetDataForUI();
    }

    bool OnKeyPress() override
    {
        // During a call the press never switches forwarding. It is offered to the call if its
        // number is a permitted target. If that fails, the result is true only when forwarding is
        // not allowed, because the user has then already been told.
        if (talkLogic_SessionExist(false))
            return (fwd_BeAllowForwardTo(GetValue().c_str()) && talkLogic_OfferKey(this)) || !fwd_CheckAllowed();
        if (!fwd_CheckAllowed())
            return true;                        // the user has been told why
        const int done = fwd_OnDssKeyPress(GetKeyInfo(), GetValue().c_str());
        if (done == AWAY_UNAVAILABLE)
            return false;
        CDssKeyManager* keys = GetDsskeyManagerInstance();
        const bool on = fwd_IsForwardOn(CAccountManager::GetInstance()->GetDefaultAccountID(), FORWARD_ANY);
        // The key is remembered when forwarding is now on, or when the press did not finish the
        // change. Finished and off, an empty DSSKEYINFO clears the memory.
        keys->SetCurrentFWDKeyIndex(on || done != AWAY_DONE ? GetKeyInfo() : DSSKEYINFO());
        // The one case left out is an unfinished press with forwarding still off: the key is
        // remembered, but the lamps have nothing new to show.
        if (on || done == AWAY_DONE)
            keys->UpdateFWDLight();
        return true;
    }
};

class CDssKeyDND : public CDssKey {
public:
    DssKeyLogicData GetDataForUI() override     // sets the lamp as well
    {
        SetLight(dnd_IsDNDOn(-1) ? KEY_LIGHT_GREEN : KEY_LIGHT_OFF, kFeatureLevel);
        return CDssKey::GetDataForUI();
    }

    bool OnKeyPress() override
    {
        // Unlike the forward key, this one does not look for a session first, so a press also
        // works during a call.
        if (!dnd_CheckAllowed())
            return true;                        // the user has been told why
        const int done = dnd_OnDssKeyPress(GetDsskeyID());
        CDssKeyManager* keys = GetDsskeyManagerInstance();
        // As with forwarding, the key is forgotten only when the change is done and the feature is
        // off. This must precede UpdateDNDLight, which follows in every case.
        keys->SetCurrentDNDKeyIndex(dnd_IsDNDOn(-1) || done != AWAY_DONE ? GetKeyInfo() : DSSKEYINFO());
        keys->UpdateDNDLight();
        return true;
    }
};

// Digits

class CDssKeyCustom : public CDssKey {          // types its value into the call, one digit every 180 ms
public:
    bool OnKeyPress() override
    {
        // State 0 refuses the press. Any other is kept for comparison, so that the rest of the
        // digits cannot end up in a call that has moved on.
        m_callState = talkLogic_GetDigitState();
        if (GetValue().empty() || m_callState == 0)
            return false;
        talkLogic_ShowCalls();                  // otherwise a page in front would get the digits
        // Nothing is sent yet: the first digit follows after 180 ms, from OnTimer.
        m_nextDigit.Start(180);
        return true;
    }

    bool OnTimer(uintptr_t timer) override
    {
        if (!m_nextDigit.Is(timer))
            return false;
        // Other characters are skipped without a pause of their own. For "1-2" the first tick
        // sends 1 and leaves m_next at 1, the second finds 2 at position 2, and the third finds
        // nothing and ends.
        m_next = GetValue().find_first_of("0123456789*#ABCD", m_next);
        if (m_next == std::string::npos || talkLogic_GetDigitState() != m_callState) {
            // The timer would go on repeating, so it is cancelled here; m_next returns to 0 so
            // that the next press starts with the first digit.
            m_nextDigit.Cancel();
            m_next = 0;
            return true;
        }
        inputHook_SendKey(GetValue()[m_next++], true);
        return true;
    }

private:
    size_t m_next = 0;                          // digit of the value
    int m_callState = 0;                        // at the start; sending stops when it changes
    IntervalTimer m_nextDigit;
};

DssKeyKinds callFeatureKeyKinds()
{
    return {
        {DSSKEY_HOLD,         "Hold",            newDssKey<CDssKeyHold>},
        {DSSKEY_PUBLICHOLD,   "Public Hold",     newDssKey<CDssKeyPublicHold>},
        {DSSKEY_PRIVATEHOLD,  "Private Hold",    newDssKey<CDssKeyPrivateHold>},
        {DSSKEY_GROUPLISTEN,  "Group Listening", newDssKey<CDssKeyGroupListen>},
        {DSSKEY_TRANSFER,     "Transfer",        newDssKey<CDssKeyTransfer>},
        {DSSKEY_CONFERENCE,   "Conference",      newDssKey<CDssKeyConf>},
        {DSSKEY_RECORD,       "Record",          newDssKey<CDssKeyRecord>},
        {DSSKEY_FORWARD,      "Forward",         newDssKey<CDssKeyForward>},
        {DSSKEY_DND,          "DND",             newDssKey<CDssKeyDND>},
        {DSSKEY_CALLRETURN,   "Call Return",     newDssKey<CDssKeyCallReturn>},
        {DSSKEY_PREFIX,       "",                newDssKey<CDssKeyPrefix>},
        {DSSKEY_RETRIEVEPARK, "RetrievePark",    newDssKey<CDssKeyRetrievePark>},
        {DSSKEY_DTMF,         "DTMF",            newDssKey<CDssKeyCustom>},
    };
}
