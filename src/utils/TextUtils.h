#pragma once

#include "utils/TextLook.h"

#include <map>

class ImageBitmapData;
struct TextFieldSettings;

struct ButtonImage {
    Rgb backgroundColor = 0;
    double backgroundAlpha = 0.6;
    double sidePadding = -1;
    std::optional<Rgb> outlineColor {};
    double overridedWidth = -1;
    double verticalPadding = -1;
};

// An object for the log. Name nothing secret.
struct ObjectDescription {
    QString className {};
    std::map<QString, QString> values {};
    std::map<QString, ObjectDescription> objects {};
};

// Turns texts into bitmaps, shortens, rates and formats them.
class TextUtils {
public:
    // Stands for an empty first or last name wherever profiles travel.
    static constexpr QStringView NO_NAME = u"~!~";

    // As high as the text; a height other than 0, 1 and 10 counts instead. The metrics get the first line's ascent.
    static std::shared_ptr<ImageBitmapData> createTextFieldData(
        const TextLook& look, TextField::Line* textLineMetrics = nullptr);
    // A long text in pieces, from top to bottom.
    static std::vector<std::shared_ptr<ImageBitmapData>> createTextFieldImage(
        const TextLook& look, int maxHeight = 1500, bool needTrimming = true);
    // A pill with a text.
    static std::shared_ptr<ImageBitmapData> createbutton(const TextFieldSettings& text, const ButtonImage& look);
    // The shared field with this text; nothing carries over from the last one. With AutoSize::None it is as wide as the
    // look and as high as the text.
    static TextField& layOut(const TextLook& look);
    // A bitmap on the look's ground with what was laid out.
    static std::shared_ptr<ImageBitmapData> draw(
        const TextLook& look, const QString& name, double width, double height, QPointF at = {});
    // Makes the text fit the field's width, in one line, with "..." at its end. The field must not follow its text.
    static void truncate(TextField& field);
    // One field serves every rendering; it keeps the last text and its measures until the next one.
    static const std::shared_ptr<TextField>& getTextField();

    // The host of an address; "" without a scheme.
    static QString getServerName(const QString& url);
    static QString clearDelimeters(QString text);
    static int getPassStrenghtLevel(const QString& password); // 0 to 6
    // Letters and digits, fit for keys.
    static QString generateRandomString(int length);
    // Whether an avatar can show the letter.
    static bool isAvatarLetterSupported(QChar letter);
    // "user 12345678" becomes "user 12..78".
    static QString checkForNumber(const QString& name);
    static QString toReadbleFileSize(qint64 bytes); // "1.50 kb"
    static QString formatTime(double milliseconds); // "01:05", "01:00:00"
    // A page for the web view; the body is HTML.
    static QString getHTMLTemplate(QString body);
    static QString objectToString(const ObjectDescription& object, bool omitNull = true, int depth = 0, int indent = 0,
        const QString& prefix = {});
};
