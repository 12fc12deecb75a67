// The log of the transfers: system log, console and a callback.
#pragma once
#include <cstdarg>

enum LIBD_MODULE {
    LIBD_ANY = 0,
    LIBD_MEMORY = 1,
    LIBD_COMMON = 2, // connections, URLs, TLS, certificates, files
    LIBD_HTTP = 3,
    LIBD_TFTP = 4,
    LIBD_FTP = 5,
    LIBD_DLNC = 6,
};

// The numbers are those of the syslog priorities LOG_ERR to LOG_DEBUG; a smaller number is more
// severe.
enum LIBD_LEVEL { LIBD_ERROR = 3, LIBD_WARNING = 4, LIBD_NOTICE = 5, LIBD_INFO = 6, LIBD_DEBUG = 7 };

// Distinct bits, to be combined with "|": system log with time is 1 | 4 = 5.
enum LIBD_SINK { LIBD_SYSLOG = 1, LIBD_CONSOLE = 2, LIBD_TIME = 4 };

using libd_log_callback = void (*)(const char* record, int length);

int libd_log_init(const char* tag, unsigned flags, libd_log_callback callback);
int libd_log_set(unsigned module, int level);
int libd_log_set2(const char* name, int level);
// The attribute makes the compiler check the arguments from the fourth on against the format,
// which is the third.
void libd_log(int module, int level, const char* format, ...) __attribute__((format(printf, 3, 4)));
// The caller starts `arguments` and ends it with va_end; it must not read from it after this call.
void libd_vlog(int module, int level, const char* format, va_list arguments);

int dl_log_init(unsigned flags, libd_log_callback callback);
int dl_set_log_module_level(unsigned module, int level);

// ---- Not called in this phone

void libd_log_exit();
int libd_log_get(unsigned module);
const char* libd_log_name(unsigned module);
void dl_set_log_level(unsigned level);
void dl_set_log_callback(libd_log_callback callback);
void dl_set_log_cb_printf(int (*print)(const char* format, ...));
