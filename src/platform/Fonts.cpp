/*
 * Turns a text format into a font and keeps one for each whole pixel size and style. The shipped
 * faces are registered once, when the first font is made.
 */
#include "platform/Fonts.h"

#include <QDir>
#include <QFont>
#include <QFontDatabase>
#include <map>

namespace {
struct Faces {
    QStringList regular {};
    QStringList bold {};
};

// The app ships one face, whatever name is asked for, and a bold one of like widths. Emoji follow second, or
// they would come out black; other scripts come from the machine.
Faces shippedFaces()
{
    Faces faces;
    const QDir folder(QStringLiteral(":/assets/fonts"));
    for (const QString& file : folder.entryList()) {
        const int id = QFontDatabase::addApplicationFont(folder.filePath(file));
        const QStringList families = QFontDatabase::applicationFontFamilies(id);
        // A file that is no font gives no families and is passed over.
        if (!families.isEmpty())
            (file.contains(QLatin1String("Bold")) ? faces.bold : faces.regular) << families.last();
    }
    const QString emoji = QStringLiteral("Noto Color Emoji");
    faces.regular << emoji;
    faces.bold << emoji;
    return faces;
}

QFont made(int pixels, bool bold, bool italic, bool underline)
{
    static const Faces faces = shippedFaces();
    QFont font;
    font.setFamilies(bold ? faces.bold : faces.regular);
    font.setPixelSize(pixels);
    font.setBold(bold);
    font.setItalic(italic);
    font.setUnderline(underline);
    // Hinting would pull the glyphs to the pixel grid, and so change widths from system to system.
    font.setHintingPreference(QFont::PreferNoHinting);
    font.setStyleStrategy(QFont::StyleStrategy(QFont::PreferAntialias | QFont::NoSubpixelAntialias));
    return font;
}
}

const QFont& Fonts::of(const TextFormat& format)
{
    // Nothing is ever erased, and a map leaves its entries in place, so the references handed out
    // stay valid.
    static auto* fonts = new std::map<int, QFont>;
    const int pixels = std::clamp(int(format.size), 1, 1000);
    // The lowest three bits hold the style: 12 pixels, bold and underlined, give 96 + 4 + 1 = 101.
    const int key = pixels * 8 + format.bold * 4 + format.italic * 2 + format.underline;
    auto found = fonts->find(key);
    if (found == fonts->end())
        found = fonts->emplace(key, made(pixels, format.bold, format.italic, format.underline)).first;
    return found->second;
}
