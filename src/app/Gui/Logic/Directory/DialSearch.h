// Finds people while a number is being typed: by their number, and by the letters on the keys. The web page chooses the
// directories and their order. Nothing blocks: directories are searched on worker threads, and their hits are added as
// they arrive. GUI thread.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>
#include "DialTarget.h"
#include "jobrunner.h"

namespace NS_DIRECTORY {

class CDialSearch : public NS_TA::CTaskActionCallbackBase {
public:
    using Hits = std::vector<DialTarget>;

    explicit CDialSearch(std::function<void()> onHits) : m_onHits(std::move(onHits)) {}

    void Start(const std::string& text);        // ends the last search; "": recent calls, if enabled
    Hits GetHits() const;                       // each party once

    void OnTaskActionCallback(NS_TA::CTaskAction* action) override;

private:
    void Search(const std::string& directory);
    void SearchLdap();
    void Take(const std::string& directory, const Hits& hits);

    const std::function<void()> m_onHits;
    std::string m_text;
    std::vector<std::string> m_directories;     // that are searched; their hits are shown in this order
    std::map<std::string, Hits> m_found;        // by directory
    std::string m_ldapQuery;                    // text of the query that runs; "": none
};

}
