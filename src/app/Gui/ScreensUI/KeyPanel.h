// Labels and lamps of all programmable keys, and which of them the line keys below the screen show now.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <utility>
#include "DssKeyTypes.h"
#include "LineKeyPanel.h"

class CKeyPanel {
public:
    static CKeyPanel* GetInstance();

    void Open();                                // reads all keys and shows them
    void ReadModules();                         // the keys of the expansion modules again
    void SetKey(const DssKeyLogicData& record); // its label and state
    void SetLamp(int expIndex, int keyIndex, int state);        // 0 off, else 1 + colour + 3 * flash
    void SetTips(bool on);                      // "More" flashes like a key on a hidden page
    void ShowLineKeys();                        // also when the length of labels has changed
    void TurnPage();
    void OnLongPress(int place);
    void HandleModuleKey(DSSKEYINFO place, bool pressed);       // place: on the page that the module shows
    DSSKEYINFO ModuleKeyAt(DSSKEYINFO place);   // invalid: this key switches pages

private:
    using KeyPlace = std::pair<int, int>;       // expansion module, -1 the phone itself; key index

    void StoreFace(const KeyPlace& key, const DssKeyLogicData& record);
    void ReadKeys(DSSKEY_MODULE_TYPE module, int expIndex, int count);
    int  KeyAt(int place) const;                // -1: this key switches pages
    static int CountPages();
    void ShowModuleKey(int expIndex, int keyIndex);
    void ShowModulePage(int expIndex, int page);
    void ShowModuleLamps(int expIndex);
    int  ModuleLamp(int expIndex, int place);
    int  PageTipLamp(int expIndex, const std::function<bool(int keyIndex)>& matches) const;    // a lamp's state, 0 none

    std::map<KeyPlace, LineKeyFace> m_faces;
    int m_page = 0;
    std::string m_recorded;
    std::map<int, int> m_modulePages;           // by module
    std::map<KeyPlace, int> m_moduleLamps;      // lamp states that the modules show now
    std::map<int, DSSKEYINFO> m_heldKeys;       // by the place where they were pressed last
    bool m_hasTips = false;
    bool m_isOpen = false;
};
