/*
 * Copies a page tag by tag and drops or disables the items that the user's mode does not permit.
 * Two trackers carry the state: while hidden is open nothing is copied, and while locked is open
 * form controls get the attribute "disabled". Each item's level is looked up by name in the page's
 * level list and judged by the ItemLevel functions.
 */
#include "PageItems.h"
#include <algorithm>
#include <optional>
#include "ItemLevel.h"
#include "trace.h"

// Tracks whether the current tag is still inside an element.
class Element {
public:
    bool IsOpen() const { return m_depth > 0; }
    void Open(const std::string& tag)
    {
        m_name = tag.substr(0, tag.find(' '));
        m_depth = 1;
    }
    // Call it only while the element is open: the name outlives the element, so a later tag of
    // that name would count again.
    void TrackTag(const std::string& tag)       // elements of the same name may be nested
    {
        if (tag.substr(0, tag.find(' ')) == m_name)
            ++m_depth;
        else if (tag == '/' + m_name)
            --m_depth;
    }

private:
    std::string m_name;
    int m_depth = 0;
};

static std::optional<std::string> LevelOf(const std::string& item, const std::string& levels)
{
    // The character before a match must be a separator: in "ab=1&b=2" the search for "b=" skips
    // the one inside "ab=" and returns "2". "b=" alone gives an empty level, which is not the same
    // as none.
    const std::string start = item + '=';
    for (size_t at = levels.find(start); at != std::string::npos; at = levels.find(start, at + 1))
        if (at == 0 || std::string("&;$").find(levels[at - 1]) != std::string::npos)           // ';' ends "&amp;"
            return levels.substr(at + start.size(), levels.find_first_of("&$", at) - at - start.size());
    log_log(MODULE_WEB, 3, "%s has no level on its page and is not shown\n", item.c_str());
    return std::nullopt;
}

static std::string Disabled(const std::string& tag)
{
    static constexpr const char* kControls[] = {"input", "select", "textarea", "button"};
    const bool isControl =
        std::find(std::begin(kControls), std::end(kControls), tag.substr(0, tag.find(' '))) != std::end(kControls);
    return isControl ? tag + " disabled" : tag;
}

std::string FilterByPermissions(const std::string& page, const std::string& levels, const std::string& identity)
{
    static const std::string kItem = " data-item=\"";
    const int mode = ItemLevel_ModeOf(identity);
    Element hidden, locked;
    std::string part;
    size_t at = 0;
    for (size_t open; (open = page.find('<', at)) != std::string::npos;) {
        const size_t close = page.find('>', open);
        // Leaves the loop before the text is copied, so the last line appends it together with the
        // unfinished tag.
        if (close == std::string::npos)
            break;
        if (!hidden.IsOpen())
            part.append(page, at, open - at);
        at = close + 1;
        const std::string tag = page.substr(open + 1, close - open - 1);
        if (hidden.IsOpen()) {
            hidden.TrackTag(tag);
            continue;
        }
        if (locked.IsOpen())
            locked.TrackTag(tag);
        if (const size_t item = tag.find(kItem); item != std::string::npos) {
            const size_t name = item + kItem.size();
            const std::optional<std::string> level = LevelOf(tag.substr(name, tag.find('"', name) - name), levels);
            if (!level || !ItemLevel_IsShown(*level, mode)) {
                hidden.Open(tag);
                // The start tag was already counted in locked, but hidden will swallow its end
                // tag. Without this step a hidden div in a locked div would leave the depth at 2
                // and disable fields after the outer one.
                if (locked.IsOpen())
                    locked.TrackTag('/' + tag.substr(0, tag.find(' ')));
                continue;
            }
            // An item inside a locked one stays locked, whatever its own level.
            if (!locked.IsOpen() && ItemLevel_IsReadOnly(*level, mode))
                locked.Open(tag);
        }
        part += '<' + (locked.IsOpen() ? Disabled(tag) : tag) + '>';
    }
    return hidden.IsOpen() ? part : part.append(page, at, std::string::npos);
}
