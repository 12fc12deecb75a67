/*
 * Implements the line key, which stands for an account and shows its registration, calls,
 * forwarding and DND. The record names an account or leaves the choice automatic; m_iRealLineId
 * holds the account in effect, and number, label, status and lamp follow from it. For accounts
 * shared by appearances, the lamp and part of the key press depend on m_eSCAStatus, the reported
 * state of the shared line. A call bound to the key takes precedence over both.
 */
#include "DssKeyLine.h"
#include "AccountManager.h"
#include "KeypanelUI.h"
#include "Keys/DssKeyKinds.h"
#include "awaymode.h"
#include "callcore.h"
#include "sharedline.h"
#include "trace.h"

DssKeyKinds lineKeyKinds() { return {{DSSKEY_LINE, "", newDssKey<CDssKeyLine>}}; }

// Which account

void CDssKeyLine::InitDssKeyImpl(const DssKeyLogicData& record)
{
    CDssKeyBindSession::InitDssKeyImpl(record);
    // Comes after the base class has taken the record, since the choice reads the key's own data.
    CorrectRealBindAccount();
}

CAccount* CDssKeyLine::GetAccount() const
{
    return CAccountManager::GetInstance()->GetAccountByAccountId(m_iRealLineId);
}

void CDssKeyLine::CorrectRealBindAccount()
{
    CAccountManager* accounts = CAccountManager::GetInstance();
    const CAccount* account = IsAutomatic() ? accounts->GetUsableAccount(true)
                                            : accounts->GetAccountByAccountId(m_tRecord.iLineIndex);
    if (account)                                // else keep the former account, which may work again later
        m_iRealLineId = account->GetAccountId();
    app_log(MODULE_KEYS, 6, "line key %d stands for account %d\n", GetDsskeyID(), m_iRealLineId);
}

std::string CDssKeyLine::GetLabelFromAccount(const CAccount* account)
{
    if (!account)
        return "Line 1";
    if (account->GetAccountState() == LINE_DISABLED)
        return "Line " + std::to_string(account->GetAccountId() + 1);
    return account->GetLabel();
}

std::string CDssKeyLine::GetCallOutNumber() const
{
    const CAccount* account = GetAccount();
    // Only an account that shares one number has a number to call; for others the empty result
    // leaves the dialling to the user.
    return account && account->GetBLAType() == BLA_ONE_NUMBER ? account->GetBLANumber() : std::string();
}

bool CDssKeyLine::IsStatusCtrlByRemote() const
{
    const CAccount* account = GetAccount();
    return account && account->GetBLAType() == BLA_APPEARANCES;
}

// What the key shows

DssKeyLogicData CDssKeyLine::GetDataForUI()
{
    // Starts from the record and not from the base class, since the label comes from the account
    // and not from the key's own label or caption.
    DssKeyLogicData shown = m_tRecord;
    shown.strLabel = GetLabelOfRealAccount();
    shown.iLabelPrefixLen = 0;
    shown.iStatus = GetStatus();
    shown.listStatus = m_listLineStatus;
    return shown;
}

int CDssKeyLine::GetStatus() const
{
    const CAccount* account = GetAccount();
    if (!account)
        return LINE_KEY_NO_ACCOUNT;
    // LINE_BOUND is not read from the account; it is put in here so that a call hides the
    // registration state.
    return MapLineState(IsBound() ? LINE_BOUND : account->GetAccountState());
}

// Only a registered or default account gets past the switch. Forwarding is tested before DND, so
// it is shown when both are on.
int CDssKeyLine::MapLineState(LINE_STATE state) const
{
    switch (state) {
        case LINE_INEXISTENT:  return LINE_KEY_NO_ACCOUNT;
        case LINE_DISABLED:    return LINE_KEY_DISABLED;
        case LINE_REGISTERING: return LINE_KEY_REGISTERING;
        case LINE_BOUND:       return LINE_KEY_IN_CALL;
        case LINE_REGISTERED:
        case LINE_DEFAULT:     break;
        default:               return LINE_KEY_FAILED;
    }
    // Only this account's own forwarding and DND: the phone's are status items, which follow the default line.
    if ((fwd_IsCustomMode() || !fwd_IsForwardOn(-1, FORWARD_ANY)) && fwd_IsForwardOn(m_iRealLineId, FORWARD_ANY))
        return LINE_KEY_FORWARDING;
    // If DND is on for the whole phone and there is no custom mode, the key shows
    // LINE_KEY_REGISTERED even if its account reports DND.
    const bool isDnd = (dnd_IsCustomMode() || !dnd_IsDNDOn(-1)) && dnd_IsDNDOn(m_iRealLineId);
    return isDnd ? LINE_KEY_DND : LINE_KEY_REGISTERED;
}

void CDssKeyLine::UpdateLineInfo()
{
    if (!IsBound())                             // a call keeps its account
        CorrectRealBindAccount();
    UpdateLineDsskeyStatus();
}

void CDssKeyLine::UpdateLineDsskeyStatus()
{
    const CAccount* account = GetAccount();
    UpdateLineStatus(account ? account->GetAccountState() : LINE_INEXISTENT);
}

void CDssKeyLine::UpdateLineStatus(LINE_STATE state)
{
    // The state is passed in by the caller, but a bound call overrides it as in GetStatus.
    const int status = MapLineState(IsBound() ? LINE_BOUND : state);
    UpdateStatus(status);
    ProcessSCALight();
}

void CDssKeyLine::LightCtrl(int light, bool pageFlash)
{
    SetLight(light);
    if (pageFlash)
        dsskeyUI_TurnOnPageBtnLight(GetKeyInfo(), DSS_KEY_COLOR_GREEN, DSS_KEY_FLUSH_3, 1);
    else
        dsskeyUI_TurnOffPageBtnLight(GetKeyInfo());
}

void CDssKeyLine::SetLightStatus(BLF_STATUS_CODE status, bool on)
{
    // The parked call and the shared line's state are stored apart, so that the end of one does
    // not erase the other. Switching off anything but a parked call sets the state to unknown,
    // whatever status was given.
    if (status == CN_BLF_STATUS_PARKED)
        m_hasParkedCall = on;
    else
        m_eSCAStatus = on ? status : CN_BLF_STATUS_SCA_UNKNOWN;
    ProcessSCALight();
}

void CDssKeyLine::ProcessSCALight()
{
    // The lamp is touched here only if neither the shared line nor an own call claims it. It then
    // flashes for a parked call or goes dark.
    const bool isFree = !IsStatusCtrlByRemote() || m_eSCAStatus == CN_BLF_STATUS_SCA_IDLE ||
                        m_eSCAStatus == CN_BLF_STATUS_SCA_UNKNOWN;
    if (isFree && !IsBound())
        LightCtrl(m_hasParkedCall ? KEY_LIGHT_RED_FLASH1 : KEY_LIGHT_OFF, false);
}

void CDssKeyLine::UpdateScaLight()
{
    if (IsStatusCtrlByRemote())
        bsSCA_UpdateLightInfo(m_iRealLineId);
}

void CDssKeyLine::ProcessUnbindDsskey()
{
    CDssKeyBindSession::ProcessUnbindDsskey();
    RemoveLineStatus();
    // Forgets the shared state before UpdateLineInfo, which may move the key to another account.
    // UpdateScaLight comes last because it asks for the state of the account chosen there.
    SetLightStatus(CN_BLF_STATUS_SCA_UNKNOWN, false);
    UpdateLineInfo();
    UpdateScaLight();                           // other phones may have calls on the line
}

// A press

bool CDssKeyLine::OnKeyPress()
{
    // With a call of its own the key skips the shared state. A call that is active or held on the
    // line is handled through its appearance; a free line goes on like a normal one.
    if (IsStatusCtrlByRemote() && !IsBound())
        switch (m_eSCAStatus) {
            case CN_BLF_STATUS_SCA_ACTIVE:
            case CN_BLF_STATUS_SCA_HELD:
            case CN_BLF_STATUS_SCA_BRIDGE_ACTIVE:
            case CN_BLF_STATUS_SCA_BRIDGE_HELD:
                return ProcessBSBlaKeyPress();
            case CN_BLF_STATUS_SCA_SEIZED:
            case CN_BLF_STATUS_SCA_PROGRESSING:
                return false;                   // another phone is dialling on this line
            default:
                break;
        }
    // During a session the key is offered to it; only without one does the press open the dial
    // screen.
    if (talkLogic_SessionExist(false))
        return talkLogic_OfferKey(this);
    talkLogic_EnterDialUI(this);
    talkLogic_ShowCalls();
    return true;
}

bool CDssKeyLine::ProcessBSBlaKeyPress()
{
    // Takes the first appearance of the line that is in the state shown on the key.
    return talkLogic_CallOutBySCALine(m_iRealLineId, bsSCA_GetFirstIndexByStatus(m_eSCAStatus, m_iRealLineId));
}
