// From a key press to the repainted screen, in the list of a phonebook with 1,000 contacts, compared with Qt's list.
#include <benchmark/benchmark.h>
#include <QKeyEvent>
#include <QListWidget>
#include <filesystem>
#include <fstream>
#include "BaseUI.h"
#include "FeatureUI.h"
#include "InputHook.h"
#include "MainWnd.h"
#include "StyleUI.h"
#include "UIKernel.h"
#include "contacts.h"

// Has to run before Directory_PreLoadConfigureFile, so that the contacts are there when the
// directory is loaded. The folder is made first because ofstream does not create one.
static void WritePhonebook()
{
    std::filesystem::create_directories("/config/data");
    std::ofstream file("/config/data/contact_list.xml");
    file << "<root_contact>";
    for (int i = 0; i < 1000; ++i)
        file << "<contact display_name=\"Person " << i << "\" office_number=\"" << i << "\" group_id_name=\"2\"/>";
    file << "</root_contact>";
}

// After each key the whole window is drawn into an image, in place of a monitor.
static void PressInContacts(benchmark::State& state, std::initializer_list<int> keys)
{
    BaseUI_CreateSubPage("local_directory", 0);
    // Lets the events of opening the page run before the clock starts.
    QCoreApplication::processEvents();
    QImage screen(GetMainWndInstance()->size(), QImage::Format_RGB32);
    for (auto _ : state)
        for (int key : keys) {
            inputHook_SendKey(key, true);
            GetMainWndInstance()->render(&screen);
            // Handles what the key has left in the queue, so that it counts for this key and not
            // for the next.
            QCoreApplication::processEvents();
        }
    // A round presses all the keys: 100 rounds of Search are 200 items, 100 of Cursor are 100.
    state.SetItemsProcessed(state.iterations() * int64_t(keys.size()));
    inputHook_SendKey(PHONE_KEY_CANCEL, true);
}

static void Cursor(benchmark::State& state) { PressInContacts(state, {PHONE_KEY_DOWN}); }
BENCHMARK(Cursor)->Unit(benchmark::kMillisecond);

// Uses the size of the phone's window and as many rows, so that both lists draw a similar picture.
static void Cursor_Qt(benchmark::State& state)
{
    QListWidget list;
    list.resize(GetMainWndInstance()->size());
    for (int i = 0; i < 1000; ++i)
        list.addItem(QString("Person %1").arg(i));
    list.show();
    QImage screen(list.size(), QImage::Format_RGB32);
    for (auto _ : state) {
        QKeyEvent down(QEvent::KeyPress, Qt::Key_Down, Qt::NoModifier);
        QCoreApplication::sendEvent(&list, &down);
        list.render(&screen);
        QCoreApplication::processEvents();
    }
}
BENCHMARK(Cursor_Qt)->Unit(benchmark::kMillisecond);

// The backspace takes the digit away again, so that each round starts with the same search text.
static void Search(benchmark::State& state) { PressInContacts(state, {'9', PHONE_KEY_BACKSPACE}); }
BENCHMARK(Search)->Unit(benchmark::kMillisecond);

int main(int argc, char** argv)
{
    // Must be set before the application is made, which picks its platform then.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    WritePhonebook();
    // The application takes ownership of the style, so it is not deleted here.
    QApplication::setStyle(new qM5XStyle);
    QDSKApplication application(argc, argv);
    SettingUI_RegisterDlgClass();
    Directory_PreLoadConfigureFile();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
