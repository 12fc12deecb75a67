// Owns the dialogs and knows their order. One is shown at a time: the top of the stack.
#pragma once
#include <map>
#include <string>
#include <vector>

class CBaseDialog;

class CDialogManager {
public:
    static CDialogManager* GetInstance();

    CBaseDialog* Create(const std::string& className, const std::string& dialogName);
    CBaseDialog* Find(const std::string& dialogName) const;
    bool Has(int windowType) const;             // on top or covered
    CBaseDialog* Top() const { return m_stack.empty() ? nullptr : m_stack.back(); }
    void BringUp(CBaseDialog* dialog);
    void PutBelowPages(CBaseDialog* dialog);    // above the idle or talk screen
    void Close(CBaseDialog* dialog);
    void ReturnToIdle();

    // Closed dialogs live on until the functions that were running when they were closed have returned.
    void DeleteClosedSoon();

private:
    bool IsOpen(const CBaseDialog* dialog) const;
    void TakeOff(CBaseDialog* dialog);
    void Bury(CBaseDialog* dialog);
    void Hide(CBaseDialog* dialog);
    void ShowTop();
    void TellWhoIsOnTop();
    void TellThatItGaveWay();
    void DeleteClosed();

    std::multimap<std::string, CBaseDialog*> m_dialogs;        // of several with one name the last counts
    std::vector<CBaseDialog*> m_stack;          // the shown and the covered ones
    std::vector<CBaseDialog*> m_closed;
    CBaseDialog* m_shown = nullptr;
    CBaseDialog* m_told = nullptr;              // the last one that heard OnFocusChanged(true)
};
