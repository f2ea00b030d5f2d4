#include "gui/imagesUploaderStatus/ImagesUploaderStatus.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "sys/theme/AppTheme.h"

void ImagesUploaderStatus::construct()
{
    const int height = Config::FINGER_SIZE() - Config::DOUBLE_MARGIN();
    graphics().beginFill(0, 0.3);
    graphics().drawRoundRect(0, 0, Config::fingers(3), height, height);
    graphics().endFill();
    m_text = make<TextField>();
    m_text->setAutoSize(AutoSize::Left);
    m_text->setFormat({.size = Config::FINGER_SIZE() * 0.24, .colour = AppTheme::WHITE});
    addChild(m_text);
}

void ImagesUploaderStatus::update(const QString& status, const UploadProgress&)
{
    m_text->setText(status);
    m_text->setPosition(Config::DOUBLE_MARGIN(), int((measure(this).height() - m_text->height()) / 2));
}

void ImagesUploaderStatus::dispose()
{
    UI::destroy(m_text);
    graphics().clear();
    m_uploader = nullptr;
    removeFromParent();
}
