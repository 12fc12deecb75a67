// utrac -s FILE: writes a JPEG of the phone's window, or of the whole X display when the phone shows none.
// Without a display it writes nothing. utrac -d: only checks whether there is one. utrac -o: denies it to all other
// users of the machine, who could press keys there.
#include <QImage>
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <optional>
#include <string>
#include <xcb/xcb.h>

struct Free { void operator()(void* reply) const { free(reply); } };
template <class T> using Reply = std::unique_ptr<T, Free>;

static bool IsPhone(xcb_connection_t* x, xcb_window_t window)
{
    const auto request = xcb_get_property(x, 0, window, XCB_ATOM_WM_CLASS, XCB_ATOM_STRING, 0, 64);
    const Reply<xcb_get_property_reply_t> name(xcb_get_property_reply(x, request, nullptr));
    if (!name)
        return false;
    const std::string text(static_cast<char*>(xcb_get_property_value(name.get())),
                           xcb_get_property_value_length(name.get()));
    return text.find("phoneui") != std::string::npos;
}

static bool IsVisible(xcb_connection_t* x, xcb_window_t window)
{
    const Reply<xcb_get_window_attributes_reply_t> attributes(
        xcb_get_window_attributes_reply(x, xcb_get_window_attributes(x, window), nullptr));
    return attributes && attributes->map_state == XCB_MAP_STATE_VIEWABLE;
}

static std::optional<xcb_window_t> FindPhone(xcb_connection_t* x, xcb_window_t window)
{
    if (IsPhone(x, window) && IsVisible(x, window))
        return window;
    const Reply<xcb_query_tree_reply_t> tree(xcb_query_tree_reply(x, xcb_query_tree(x, window), nullptr));
    const xcb_window_t* children = tree ? xcb_query_tree_children(tree.get()) : nullptr;
    for (int i = 0; children && i < xcb_query_tree_children_length(tree.get()); ++i)
        if (const auto phone = FindPhone(x, children[i]))
            return phone;
    return std::nullopt;
}

static bool Save(xcb_connection_t* x, xcb_window_t window, const char* file)
{
    const Reply<xcb_get_geometry_reply_t> size(xcb_get_geometry_reply(x, xcb_get_geometry(x, window), nullptr));
    if (!size)
        return false;
    const int width = size->width, height = size->height;
    const auto request = xcb_get_image(x, XCB_IMAGE_FORMAT_Z_PIXMAP, window, 0, 0, width, height, ~0u);
    const Reply<xcb_get_image_reply_t> pixels(xcb_get_image_reply(x, request, nullptr));
    if (!pixels || xcb_get_image_data_length(pixels.get()) < width * height * 4)
        return false;
    return QImage(xcb_get_image_data(pixels.get()), width, height, QImage::Format_RGB32).save(file, "JPEG", 90);
}

static bool RestrictToOwnUser(xcb_connection_t* x)
{
    constexpr uint8_t kLocalHost = 252;         // everybody on this machine
    constexpr char kOwnUser[] = "localuser\0#0";    // in the private root
    const auto* ownUser = reinterpret_cast<const uint8_t*>(kOwnUser);
    const auto requests = {
        xcb_change_hosts_checked(x, XCB_HOST_MODE_INSERT, XCB_FAMILY_SERVER_INTERPRETED, sizeof kOwnUser - 1, ownUser),
        xcb_change_hosts_checked(x, XCB_HOST_MODE_DELETE, kLocalHost, 0, nullptr)};
    return std::none_of(requests.begin(), requests.end(), [=](xcb_void_cookie_t request) {
        return Reply<xcb_generic_error_t>(xcb_request_check(x, request)) != nullptr;
    });
}

int main(int argc, char** argv)
{
    const bool onlyAsks = argc == 2 && strcmp(argv[1], "-d") == 0, closes = argc == 2 && strcmp(argv[1], "-o") == 0;
    if (!onlyAsks && !closes && (argc != 3 || strcmp(argv[1], "-s") != 0)) {
        fprintf(stderr, "utrac -s FILE writes a JPEG of the phone's screen\n"
                        "utrac -d      exit status 0 if there is a display\n"
                        "utrac -o      denies other users the display\n");
        return 2;
    }
    const std::unique_ptr<xcb_connection_t, void (*)(xcb_connection_t*)> x(xcb_connect(nullptr, nullptr),
                                                                           xcb_disconnect);
    if (xcb_connection_has_error(x.get())) {
        fprintf(stderr, "utrac: no X display\n");
        return 1;
    }
    if (onlyAsks)
        return 0;
    if (closes)
        return RestrictToOwnUser(x.get()) ? 0 : 1;
    const xcb_window_t display = xcb_setup_roots_iterator(xcb_get_setup(x.get())).data->root;
    if (Save(x.get(), FindPhone(x.get(), display).value_or(display), argv[2]))
        return 0;
    fprintf(stderr, "utrac: cannot write %s\n", argv[2]);
    return 1;
}
