/*
 * Sets up the process for the tests and runs them, without a display and with storage in temporary
 * folders that live until the end of main().
 */
#include "platform/Device.h"
#include "platform/simulator/PlayedDevices.h"

#include <QGuiApplication>
#include <QStandardPaths>
#include <QTemporaryDir>

#include <gtest/gtest.h>

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    // The environment is set before QGuiApplication is constructed, which chooses its platform and
    // scaling then.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_ENABLE_HIGHDPI_SCALING", "0");
    const QTemporaryDir storage;
    qputenv("XDG_RUNTIME_DIR", storage.path().toUtf8());
    const QTemporaryDir leftovers; // of programs that a test kills
    qputenv("TMPDIR", leftovers.path().toUtf8());
    const QGuiApplication application(argc, argv);
    QStandardPaths::setTestModeEnabled(true);
    Device::facts().storageFolder = storage.path();
    Device::facts().languages = QStringList {QStringLiteral("en-US")};
    PlayedDevices::provide(true);
    return RUN_ALL_TESTS();
}
