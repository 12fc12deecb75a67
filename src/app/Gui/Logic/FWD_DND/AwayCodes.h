// The feature codes of a rule. One rule may hold for several accounts: each server has to get them once.
#pragma once
#include <array>
#include "FeatureCode.h"
#include "lines.h"

class CAwayCodes {
public:
    bool SetOnCode(const char* code)            // these two: true when it was another one
    {
        return ForAll([=](CCodeInfo& codes) { return codes.SetOnCode(code); });
    }
    bool SetOffCode(const char* code)
    {
        return ForAll([=](CCodeInfo& codes) { return codes.SetOffCode(code); });
    }
    void SetSendFlag(bool on)                   // the rule was switched
    {
        ForAll([=](CCodeInfo& codes) { return codes.SetSendFlag(on), true; });
    }
    void CleanSendFlag()                        // the servers know
    {
        ForAll([](CCodeInfo& codes) { return codes.CleanSendFlag(), true; });
    }
    const std::string& GetOnCode() const { return m_accounts[0].GetOnCode(); }
    const std::string& GetOffCode() const { return m_accounts[0].GetOffCode(); }

    CCodeInfo& Of(int account) { return m_accounts[account]; }

private:
    template <class Change>
    bool ForAll(Change change)
    {
        bool changed = false;
        for (CCodeInfo& codes : m_accounts)
            changed = change(codes) || changed;
        return changed;
    }

    std::array<CCodeInfo, SIP_LINES> m_accounts;
};
