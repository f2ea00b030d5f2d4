/*
 * Shows an upload's state as a short text on a half-transparent rounded bar. The bar is drawn once
 * in construct(), and each update() turns status and progress into a text and sets it only if it
 * is new.
 */
#include "gui/imagesUploaderStatus/ImagesUploaderStatus.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "gui/lightbox/UIFactory.h"
#include "sys/theme/AppTheme.h"

namespace {
struct UploadText {
    const char* status;
    const char* text;
};

// The first row is for an upload that has not begun. Progress has no row, since its text needs a
// number.
constexpr UploadText texts[] {
    {"", "waiting"},
    {FileUploader::STATUS_START, "crypting"},
    {FileUploader::STATUS_START_UPLOAD, "uploading: 0%"},
    {FileUploader::STATUS_COMPLETED, "uploaded"},
    {FileUploader::STATUS_ERROR, "error"},
};

QString textOf(const QString& status, const UploadProgress& progress)
{
    // Whole percents, rounded down: 250 of 1000 gives 25. A total of 0 gives 0 instead of a
    // division by zero.
    if (status == FileUploader::STATUS_PROGRESS)
        return QStringLiteral("uploading: %1%").arg(progress.total > 0 ? progress.sent * 100 / progress.total : 0);
    const auto known
        = std::ranges::find_if(texts, [&](const UploadText& each) { return status == QLatin1String(each.status); });
    return known == std::end(texts) ? QString() : QString::fromLatin1(known->text);
}

int barHeight() { return Config::FINGER_SIZE() - Config::DOUBLE_MARGIN(); }
}

void ImagesUploaderStatus::construct()
{
    graphics().beginFill(0, 0.3);
    graphics().drawRoundRect(0, 0, Config::fingers(3), barHeight(), barHeight());
    graphics().endFill();
    m_text = UIFactory::createLabel(0.24, AppTheme::WHITE);
    addChild(m_text);
}

void ImagesUploaderStatus::update(const QString& status, const UploadProgress& progress)
{
    const QString text = textOf(status, progress);
    // A null text means an unknown status, and the last text stays. Progress within the same
    // percent changes nothing either.
    if (text.isNull() || text == m_text->text())
        return;
    m_text->setText(text);
    // The height is known only once the text is set, so the centring follows it.
    m_text->setPosition(Config::DOUBLE_MARGIN(), int((barHeight() - m_text->height()) / 2));
}

void ImagesUploaderStatus::dispose()
{
    UI::destroy(m_text);
    graphics().clear();
    m_uploader = nullptr;
    removeFromParent();
}
