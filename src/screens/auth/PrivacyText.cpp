/*
 * Lays out the consent text with its marked parts styled as links, though a tap is taken by the
 * whole field.
 */
#include "screens/auth/PrivacyText.h"

#include "Config.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/theme/AppTheme.h"

void PrivacyText::construct()
{
    TextField::construct();
    setFormat({.size = Config::FINGER_SIZE() * 0.23, .align = Align::Center});
    setMultiline(true);
    setWordWrap(true);
    setAutoSize(AutoSize::Left);
}

void PrivacyText::draw(int width)
{
    // Drawn as runs: in markup, a "<" of a language pack would break the text.
    const QStringList pieces = Lang::txtPrivacyMV.text().split(QStringLiteral("[U]"));
    setWidth(width);
    // The text goes in without its marks before any styling, because the ranges below count
    // characters of this joined text.
    setText(pieces.join(QString()));
    TextFormat link = format();
    link.colour = AppTheme::RED_MEDIUM;
    link.underline = true;
    int from = 0;
    for (int i = 0; i < pieces.size(); ++i) {
        const int to = from + int(pieces[i].size());
        if (i % 2 == 1)
            setFormat(link, from, to);
        from = to;
    }
}

void PrivacyText::activate() { PointerManager::addTap(this, bind<&PrivacyText::onTap>(this)); }

void PrivacyText::deactivate() { PointerManager::removeTap(this, bind<&PrivacyText::onTap>(this)); }

void PrivacyText::onTap() { Application::openUrl(Config::URL_TERMS()); }
