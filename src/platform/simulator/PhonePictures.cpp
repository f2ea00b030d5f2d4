/*
 * Plays the camera, the gallery and the file chooser behind PicturePicker. take() resets the
 * permissions and decides by platform which sources exist; after that the picker's requests end in
 * ask() or choose(). Both show a PhoneMenu and answer from its callback, except that a known
 * permission is answered at once and files come from a real dialog where there can be one. The
 * permissions are shared by all callers in one table, indexed by Source.
 */
#include "platform/simulator/PhonePictures.h"

#include "platform/Application.h"
#include "platform/Device.h"
#include "platform/simulator/Gallery.h"
#include "platform/simulator/PhoneMenu.h"

#include <QDir>
#include <QStandardPaths>
#include <QWindow>
#include <QtWidgets/QApplication>
#include <QtWidgets/QFileDialog>

namespace {
using Source = PicturePicker::Source;

constexpr const char* titles[] = {"Camera", "Photos", "Files"};
// Two are enough for three sources: Files starts as Allowed and is not reset, so ask() returns
// before it would look for a third.
constexpr const char* questions[] = {"May the app use the camera?", "May the app see your photos?"};

PhonePictures::Access accesses[] = {PhonePictures::NotAsked, PhonePictures::NotAsked, PhonePictures::Allowed};

// The result tells whether the URL was taken. "intent:#Intent;type=image/png" opens the gallery,
// "intent:#Intent;type=text/plain" does not.
bool openGallery(const QString& url)
{
    const bool isGallery = url.startsWith("intent:") && url.contains("type=image/");
    if (isGallery)
        PhonePictures::browse();
    return isGallery;
}

// Only an app with a user has such dialogs: a script can't use them.
bool hasDialogs() { return qobject_cast<QApplication*>(QCoreApplication::instance()); }

void openFileDialog(const Answer<QString>& answer)
{
    auto* const dialog
        = new QFileDialog(nullptr, {}, Device::facts().picturesFolder, QStringLiteral("Images (*.png *.jpg *.jpeg)"));
    dialog->setFileMode(QFileDialog::ExistingFile);
    // The dialog has no parent and nobody waits for it here, so it deletes itself once closed.
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    dialog->setWindowModality(Qt::ApplicationModal);
    // Comes for a cancelled dialog too, which answers with an empty path, as the menu's way out
    // does.
    QObject::connect(dialog, &QDialog::finished, dialog, [dialog, answer](int result) {
        Application::guarded(
            [&] { answer(result == QDialog::Accepted ? dialog->selectedFiles().value(0) : QString()); });
    });
    dialog->winId(); // makes the window, which is to stay above the app's
    dialog->windowHandle()->setTransientParent(QGuiApplication::focusWindow());
    dialog->show();
}

PicturePicker::Phone phoneWith(std::function<bool(Source)> isSupported)
{
    // askPermission passes on no result: its answer is empty whether the user allowed it or not,
    // and isAllowed tells which.
    return {.isSupported = std::move(isSupported),
        .isAllowed = [](Source source) { return accesses[source] == PhonePictures::Allowed; },
        .askPermission
        = [](Source source, const Answer<QString>& answer) { PhonePictures::ask(source, [answer] { answer({}); }); },
        .pick =
            [](Source source, const Answer<PicturePicker::Picked>& answer) {
                PhonePictures::choose(source, false, [answer](const QString& path) { answer({.path = path}); });
            },
        .index = &Gallery::add};
}
}

void PhonePictures::take(const QString& platform)
{
    const bool isDesktop = platform == QLatin1String("desktop");
    const QString pictures = QStandardPaths::writableLocation(QStandardPaths::PicturesLocation);
    // Without a pictures folder the dialog starts in the home folder.
    if (isDesktop && hasDialogs())
        Device::facts().picturesFolder = QDir(pictures).exists() ? pictures : QDir::homePath();
    accesses[PicturePicker::Camera] = accesses[PicturePicker::Gallery] = NotAsked;
    // The two sides must agree: a desktop supports Files and nothing else, a phone the camera and
    // the gallery but not Files.
    PicturePicker::provide(phoneWith([isDesktop](Source source) { return isDesktop == (source == Source::Files); }));
    Application::provideOpener(isDesktop ? nullptr : &openGallery);
}

PhonePictures::Access PhonePictures::access(Source source) { return accesses[source]; }

void PhonePictures::ask(Source source, const Answer<Access>& answer)
{
    // A refusal counts as an answer as well, so the user sees no second question until take()
    // starts a new phone. This answer comes before ask() returns, the menu's only later.
    if (accesses[source] != NotAsked)
        return answer(accesses[source]);
    PhoneMenu::open({
        .title = questions[source],
        .rows = {{"Allow"}},
        .wayOut = "Don't allow",
        .answer = [source, answer](int row) { answer(accesses[source] = row == PhoneMenu::none ? Refused : Allowed); },
    });
}

void PhonePictures::choose(Source source, bool includeVideo, const Answer<QString>& answer)
{
    // In a script, Files falls through to the menu with the gallery's pictures.
    if (source == Source::Files && hasDialogs())
        return openFileDialog(answer);
    // The callback keeps this very list, so the chosen row still means the same file if the
    // gallery changes while the menu is open.
    const QStringList files = Gallery::files(includeVideo);
    std::vector<PhoneMenu::Row> rows;
    // A video gets no thumb, just its name.
    for (const QString& path : files)
        rows.push_back({QFileInfo(path).fileName(), Gallery::isVideo(path) ? QString() : path});
    PhoneMenu::open({
        .title = titles[source],
        .rows = rows,
        .answer = [files, answer](int row) { answer(row == PhoneMenu::none ? QString() : files[row]); },
    });
}

void PhonePictures::browse()
{
    choose(PicturePicker::Gallery, true, [](const QString& path) {
        if (!path.isEmpty())
            Application::openUrl(path);
    });
}
