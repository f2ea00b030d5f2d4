#pragma once

#include "gui/tabs/MainColors.h"
#include "platform/Sprite.h"
#include "shapes/SuperEllipse.h"
#include "sys/assets/IconId.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextFieldSettings.h"
#include "utils/TextLook.h"

class Picture;
class QJsonObject;

// --- What is to be drawn. Name the fields that differ: UI::renderText({.text = Lang::textOk, .fontSize = 20}). ---

// The copy below a text.
struct TextShadow {
    Rgb shadowColor = 0x000000; // of the text that is read! The copy has the look's textColor
    int shadowYOffset = 2;

    // For renderTextShadowedUnderline alone
    Rgb lineColor = MainColors::DARK_BLUE;
    int solid = 1; // the line's thickness
};

// The box below a label. The look's backgroundColor fills it; a transparent look has none.
struct TextPlane {
    Rgb borderColor = 0x686868;
    double borderRadius = 0; // of the corner's ellipse: twice the visible radius
    double borderThickness = 0;
    double paddingH = 10;
    double paddingV = 10;
    std::shared_ptr<Node> icon {};
    bool isIconCenter = false; // with a width of 1: as wide as the content
    double rightOffset = 0;
};

// What stands around a row's label.
struct RowFrame {
    double paddingH = 10;
    double paddingV = 10;
    std::shared_ptr<Node> icon {}; // at the left, at its own x
    std::shared_ptr<Node> icon2 {}; // at the right edge; for renderSettingsTextAdvanced alone
};

// A raised button: its face, and a strip of sideColor along the bottom.
struct ButtonLook {
    QString text = QStringLiteral("");
    double width = 100;
    double height = 40;
    Rgb textColor = 0x686868;
    Rgb fillColor = AppTheme::WHITE;
    Rgb sideColor = 0x686868;
    double borderRadius = 0; // of the corner's ellipse
    double sideHeight = 8;

    // For renderButtonWithIcon alone
    double fontSize = 20;
    std::shared_ptr<Node> icon {};
    double bottomOffset = 0; // the box grows downwards by it
    double horizontalPadding = 0;
    bool autoSize = false; // with an icon: as wide as the content
};

struct FlatButtonLook {
    QString text = QStringLiteral("");
    double width = 100;
    double height = 40;
    Rgb textColor = 0x686868;
    Rgb fillColor = AppTheme::WHITE;
    Rgb borderColor = 0x686868;
    double borderRadius = 0; // of the corner's ellipse
    Rgb triangleColor = 0x000000; // for renderDropdownButton alone
};

struct DialogButtonLook {
    QString text = QStringLiteral("");
    double width = 100;
    double height = 40;
    Rgb textColor = 0x686868;
    Rgb fillColor = AppTheme::WHITE;
    Rgb borderColor = 0x686868;
    double topLeftRadius = 0;
    double topRightRadius = 0;
    double bottomRightRadius = 0;
    double bottomLeftRadius = 0;
};

struct IconButtonLook {
    std::shared_ptr<Node> icon {};
    double width = 100;
    double height = 100;
    Rgb fillColor = AppTheme::WHITE;
    Rgb borderColor = 0x686868;
    double borderRadius = 0; // of the corner's ellipse
};

struct CheckBoxLook {
    bool check = false;
    int size = -1; // 0.6 finger sizes
    int borderSize = 2;
    Rgb backgroundColor = 0xEBEBEB;
    Rgb borderColor = 0x333333;
    double borderAlpha = 0.3;
    Rgb birdColor = 0xD23A2C; // the mark
};

struct SettingsRowLook {
    double width = 100;
    double height = 40;
    TextFieldSettings title {};
    std::optional<TextFieldSettings> subtitle {};
    std::optional<TextFieldSettings> rightText {};
    double iconPosition = 10; // the left icon's centre
    double textPosition = 30; // where the title begins
    std::shared_ptr<Node> iconLeft {};
    std::shared_ptr<Node> iconRight {};
};

// A rectangle with a radius for each corner.
struct RoundRect {
    Rgb color = 0;
    double width = 0;
    double height = 0;
    double topLeft = 0;
    double topRight = 0;
    double bottomLeft = 0;
    double bottomRight = 0;
    double thick = 0; // of the line around it
    Rgb borderColor = 0x000000;
    double opacity = 1;
};

// The bands behind a screen's top bar and bottom edge.
struct LayeredBackground {
    int width = 1;
    int height = 1; // without the bands
    int topOffset = 0;
    int bottomOffset = 0;
    Rgb baseColor = AppTheme::WHITE;
    Rgb topColor = AppTheme::WHITE;
    Rgb bottomColor = AppTheme::WHITE;
};

// Draws the views' texts, buttons and pictures into bitmaps, once; the views then show the bitmaps. Every bitmap is
// new and the caller's, who frees it. Icons come from makeIcon(), at the size they are shown. See UIText.cpp,
// UIButtons.cpp, UIShapes.cpp and UIIcons.cpp.
class UI {
public:
    // --- Texts. TextLook.h tells which to take. A null text gives null, an empty one a bitmap. ---
    static std::shared_ptr<ImageBitmapData> renderText(const TextLook& look);
    // At the largest size, from the look's own down, at which the text is no higher than the look.
    static std::shared_ptr<ImageBitmapData> renderTextByHeightWithMinMaxFontSize(
        const TextLook& look, double minFontSize);
    static std::shared_ptr<ImageBitmapData> renderTextShadowed(const TextLook& look, const TextShadow& shadow = {});
    static std::shared_ptr<ImageBitmapData> renderTextPlane(const TextLook& look, const TextPlane& plane = {});
    static std::shared_ptr<ImageBitmapData> renderTopBarTitle(const QString& value, double maxWidth);
    static std::shared_ptr<ImageBitmapData> renderTopBarDialogTitle(const QString& value, double maxWidth);
    // What the texts were laid out in, for who needs the last one's measures.
    static const std::shared_ptr<TextField>& getTextField();

    // --- Buttons, rows and check boxes ---
    static std::shared_ptr<ImageBitmapData> renderButton(const ButtonLook& look);
    static std::shared_ptr<ImageBitmapData> renderButtonWithIcon(const ButtonLook& look);
    static std::shared_ptr<ImageBitmapData> renderButtonOld(const FlatButtonLook& look);
    static std::shared_ptr<ImageBitmapData> renderDropdownButton(const FlatButtonLook& look);
    static std::shared_ptr<ImageBitmapData> renderDialogButton(const DialogButtonLook& look);
    static std::shared_ptr<ImageBitmapData> renderIconButton(const IconButtonLook& look);
    static std::shared_ptr<ImageBitmapData> renderLockButtonRound(double size, Rgb borderColor = AppTheme::WHITE);
    static std::shared_ptr<ImageBitmapData> renderCheckBox(const CheckBoxLook& look);
    static std::shared_ptr<ImageBitmapData> renderSettingsButtonCustomPositions(const SettingsRowLook& look);

    // --- Snapshots. They take the object's own place, scale and colours; what lies left of or above its parent's
    // origin is lost. Null gives null. ---
    static std::shared_ptr<ImageBitmapData> getSnapshot(const std::shared_ptr<Node>& object, const QString& name = {});

    // --- Fitting: the factor at which an image fits inside a box, or covers it. No side may be 0. ---
    static double getMinScale(double imageWidth, double imageHeight, double fitWidth, double fitHeight);
    static double getMaxScale(int imageWidth, int imageHeight, double fitWidth, double fitHeight);
    static std::shared_ptr<ImageBitmapData> scaleManual(
        const std::shared_ptr<ImageBitmapData>& source, double ratio, bool disposeSource = false);
    // Covers the area; the source stays.
    static std::shared_ptr<ImageBitmapData> drawAreaCentered(const Pixels& source, int width, int height);

    // --- Plain bitmaps, to be stretched by whoever shows them ---
    static std::shared_ptr<ImageBitmapData> getHorizontalLine(
        double lineThickness = 2, Rgb color = AppTheme::GREY_MEDIUM);
    static std::shared_ptr<ImageBitmapData> getColorTexture(Rgb color);
    static std::shared_ptr<ImageBitmapData> drawBitmapSqare(Rgb color, int width, int height);
    // A bar at the bottom with two end ticks.
    static std::shared_ptr<ImageBitmapData> drawInputUnderLine(
        Rgb color, int width, int height, double thickness = 1, double opacity = 1);
    // The red behind a top bar, 1 pixel wide.
    static std::shared_ptr<Sprite> getTopBarShape();

    // --- Shapes: each clears the drawing first ---
    static Graphics& drawRoundRect(Graphics& graphics, const RoundRect& shape);
    static void drawSegmentRoundRect(Graphics& graphics, Rgb color, double width, double height, double leftRadius,
        double rightRadius, double opacity = 1);
    // Superellipse corners; a radius of half the side gives the shape of all avatars.
    static void drawElipseSquare(Graphics& graphics, double size, double radius, const ShapeFill& fill);
    // Paints every pixel in the colour.
    static void colorize(Node& object, Rgb color);

    // --- Icons and avatars ---
    // 12 message, 14 business message, 15 plus, 16 OK, 17 edit, 19 cancel, 20 close.
    static std::shared_ptr<ImageBitmapData> getIconByFrame(
        int frame, double fitWidth = -1, double fitHeight = -1, const QString& customName = {});
    static std::shared_ptr<ImageBitmapData> getEmptyAvatarBitmapData(double fitWidth = -1, double fitHeight = -1);
    // Of a payment's kind, in any letter case; None for an unknown one.
    static IconId getIconByType(const QString& type);
    // Of a currency's upper-case code; the neutral flag for an unknown one.
    static IconId getFlagByCurrency(const QString& currency);
    // White letters on a superellipse, 2 * radius square.
    static std::shared_ptr<ImageBitmapData> renderLetterAvatar(
        const QString& text, double fontSize, double radius, Rgb backgroundColor);

    // --- Release; all take null ---
    // Takes the object from its parent, clears its drawing or text and frees its bitmap. Its children stay as they are.
    static void destroy(const std::shared_ptr<Node>& object);
    static void safeRemoveChild(const std::shared_ptr<Node>& object);
    static void disposeBMD(const std::shared_ptr<Pixels>& bitmap);
    // Frees the one that the picture has shown.
    static void replaceBitmap(Picture& picture, const std::shared_ptr<Pixels>& bitmap);

    // --- Texts ---
    static bool isEmpty(const QString& value); // white space alone is empty, too
    static QString trim(const QString& text); // blanks, tabs and line ends alone
    static QString trimRight(const QString& text);

    // --- Offered; the app does without them so far ---
    static std::shared_ptr<ImageBitmapData> renderHtmlTextShadowed(const TextLook& look, const TextShadow& shadow = {});
    static std::shared_ptr<ImageBitmapData> renderTextShadowedUnderline(
        const TextLook& look, const TextShadow& shadow = {});
    static std::shared_ptr<ImageBitmapData> renderSettingsText(const TextLook& look, const RowFrame& row = {});
    static std::shared_ptr<ImageBitmapData> renderSettingsTextAdvanced(const TextLook& look, const RowFrame& row = {});
    static std::shared_ptr<ImageBitmapData> renderLockButton(double fitWidth, double fitHeight);
    static std::shared_ptr<ImageBitmapData> renderUnlockButton(double fitWidth, double fitHeight);
    // A snapshot fitted into the box.
    static std::shared_ptr<ImageBitmapData> renderAsset(const std::shared_ptr<Node>& instance, double fitWidth,
        double fitHeight, bool destroyInstance = true, const QString& name = {});
    // The same, clipped to a superellipse.
    static std::shared_ptr<ImageBitmapData> drawAssetToRoundRect(
        const std::shared_ptr<Node>& instance, int sideSize, bool destroyInstance = true, const QString& name = {});
    static void scaleToFit(Node& object, double fitWidth, double fitHeight); // and puts it to the origin, upright
    static void fitAndCentrate(Node& object, double fitWidth, double fitHeight);
    static void fillAndCentrate(Node& object, double fitWidth, double fitHeight);
    static std::shared_ptr<ImageBitmapData> getVerticalLine(
        double lineThickness = 2, Rgb color = AppTheme::GREY_MEDIUM);
    static std::shared_ptr<ImageBitmapData> drawRoundedSqareBitmap(
        Rgb color, int width, int height, double radius = 0, double opacity = 1);
    // A bitmap repeated over the area; a scale of -1 leaves it as it is.
    static std::shared_ptr<ImageBitmapData> renderPlaneWidthLogo(
        int width, int height, const std::shared_ptr<Pixels>& logo, double scaleFactor = -1, double shiftX = 0);
    static std::shared_ptr<ImageBitmapData> getTopBarLayeredBitmapData(const LayeredBackground& look);
    static void drawRoundRectSuperEllipse(Graphics& graphics, const QRectF& box, double radius, const ShapeFill& fill);
    // renderLetterAvatar on a disc.
    static std::shared_ptr<ImageBitmapData> renderLetterAvatar2(
        const QString& text, double fontSize, double radius, Rgb backgroundColor);
    static QString trimLeft(const QString& text);
    static QString trimFront(const QString& text, const QString& character); // "007", "0" gives "7"
    static QString stringToCharacter(const QString& text);
    // A line for each property, for the log.
    static QString tracedObj(const QJsonObject& object);
};
