// Labels and lamps of all programmable keys, and which of them the line keys below the screen show now.
#pragma once
#include <map>
#include <set>
#include <string>
#include <utility>
#include "DssKeyTypes.h"

class CKeyPanel {
public:
    static CKeyPanel* GetInstance();

    void Open();                                // reads all keys and shows them
    void ReadModules();                         // the keys of the expansion modules again
    void SetKey(const DssKeyLogicData& record); // its label and state
    void SetLamp(int expIndex, int keyIndex, int state);        // 0 off, else 1 + colour + 3 * flash
    void TurnPage();
    void PressLong(int place);

private:
    using KeyPlace = std::pair<int, int>;       // expansion module, -1 the phone itself; key index

    void Keep(const KeyPlace& key, const DssKeyLogicData& record);
    void ReadKeys(DSSKEY_MODULE_TYPE module, int expIndex, int count);
    int  KeyAt(int place) const;                // -1: it turns the pages
    void ShowLineKeys();
    void ShowModuleKey(int expIndex, int keyIndex);

    std::map<KeyPlace, std::string> m_labels;
    std::set<KeyPlace> m_deadLines;             // keys of lines that cannot call now
    std::map<KeyPlace, int> m_lamps;
    int m_page = 0;
    bool m_isOpen = false;
};
