#pragma once

#include "platform/Callback.h"
#include "platform/Graphics.h"
#include "platform/TextField.h"
#include "sys/imageManager/ImageSaves.h"
#include "sys/imageManager/ImageUse.h"

#include <numbers>

// Pictures by their addresses: from memory, from the disk or from the network; each is loaded once and shared. Who
// hears of a failure still waits: the picture comes when it can, unless the server refuses it or it is none.
//
//     void Row::setUser(const UserVO& user)
//     {
//         ImageManager::cancelLoad(m_url, bind<&Row::onAvatar>(this));
//         m_avatar.release();
//         m_url = user.getAvatarURL();
//         ImageManager::loadImage(m_url, bind<&Row::onAvatar>(this)); // may answer at once: it comes last
//     }
//     void Row::onAvatar(const QString& url, ImageUse& avatar, bool success)
//     {
//         if (url == m_url && success)
//             m_avatar = std::move(avatar); // what is not taken is given back
//     }
//
// "###questions" and "###secret" are the built-in avatars. The address of an enciphered picture ends in its key.
class ImageManager {
public:
    using Loaded = Callback<QString, ImageUse&, bool>; // address as asked for, picture, success

    static void init();

    // True when it has answered already or a new load will; false when there was no address (answered as a
    // failure), when it joined a running load (which will answer), or when fromLocalStoreOnly found nothing (no
    // answer will come).
    static bool loadImage(
        const QString& url, const Loaded& callback, bool saveToDisk = true, bool fromLocalStoreOnly = false);
    // For a picture that may still be on its way to the server: no refusal is the end. Until the server has all of it,
    // that may answer with a preview, which comes as a picture without success. The size is the picture's own; empty
    // when nobody knows it.
    static void awaitImage(const QString& url, QSize size, const Loaded& callback);
    // Ends the wait.
    static void cancelLoad(const QString& url, const Loaded& callback);
    // False also when it has ended without a picture.
    static bool isWaiting(const QString& url, const Loaded& callback);
    // The picture if it is in memory, else null. Keep it as an ImageUse.
    static std::shared_ptr<ImageBitmapData> getImageFromCache(const QString& url);
    // Gives back a use that no ImageUse holds, and ends the wait of all for the picture.
    static void unloadImage(const QString& url);

    // Drawings under a name of their own, which getImageFromCache knows until all of them go.
    static void cacheSticker(const QString& stickerId, const std::shared_ptr<ImageBitmapData>& sticker);
    static void disposeCurrentStickers();
    static void disposeNowAllImages(); // also those in use
    static int imageLoadersCount();

    static inline constinit Signal<QString> S_DECRYPT_START {"ImageManager.S_DECRYPT_START"};
    static inline constinit Signal<QString, int> S_LOAD_PROGRESS {"ImageManager.S_LOAD_PROGRESS"}; // address, percent
    // The picture's address once its write has ended, well or not.
    static constexpr Signal<QString>& S_IMAGE_SAVED = ImageSaves::S_IMAGE_SAVED;

    // --- Scaling and drawing: ImageDrawing.cpp ---
    enum Scale {
        SCALE_NONE = 0,
        SCALE_PORPORTIONAL = 1, // covers the box
        SCALE_EXACT_FIT = 2, // stretched
        SCALE_INNER_PROP = 3, // fits inside
    };
    static constexpr double ANGLE_90 = std::numbers::pi / 2;
    static constexpr double ANGLE_180 = std::numbers::pi;
    static constexpr double ANGLE_270 = 3 * std::numbers::pi / 2;

    struct Size {
        int width = 0;
        int height = 0;
        double scaleX = 0;
        double scaleY = 0;
        int x = 0; // centres it in the box
        int y = 0;
    };
    static Size getSize(int width, int height, int boxWidth, int boxHeight, Scale scale = SCALE_PORPORTIONAL);
    static Size thumbOf(QSize picture); // that is uploaded with it

    struct Resize {
        int width = 0;
        int height = 0;
        Scale scale = SCALE_INNER_PROP;
        bool crop = false; // exactly width x height, the picture in the middle
        bool clone = false; // keeps the source, which otherwise gives back one use
        QString customName {};
    };
    // A new bitmap, or the image itself when it has that size already.
    static std::shared_ptr<ImageBitmapData> resize(const std::shared_ptr<ImageBitmapData>& image, const Resize& to);
    // The image itself when no side is longer, else a smaller copy.
    static std::shared_ptr<ImageBitmapData> fitted(const std::shared_ptr<ImageBitmapData>& image, int longestSide);
    // A new bitmap; the source gives back one use.
    static std::shared_ptr<ImageBitmapData> rotate(const std::shared_ptr<ImageBitmapData>& source, double radians);
    static Size resizeBitmap(Node& picture, int width, int height, Scale scale);

    struct GraphicImage {
        QRectF box {};
        Scale scale = SCALE_PORPORTIONAL;
        std::optional<Rgb> bgColor {};
        bool crop = false; // no larger than the box; from the picture's top left
    };
    // Adds the picture to the drawing.
    static void drawGraphicImage(
        Graphics& graphics, const std::shared_ptr<ImageBitmapData>& bitmap, const GraphicImage& look);
    // These two clear the drawing first. The circle is the superellipse of all avatars, in a square from the origin.
    static void drawGraphicCircleImage(
        Graphics& graphics, double radius, const std::shared_ptr<ImageBitmapData>& bitmap);
    static void drawGraphicRectangleImage(
        Graphics& graphics, const QRectF& box, double radius, const std::shared_ptr<ImageBitmapData>& bitmap);

    // These draw at the target's top left.
    static void drawCircleImageToBitmap(
        ImageBitmapData& target, const std::shared_ptr<ImageBitmapData>& bitmap, double radius);
    static void drawRoundedRectImageToBitmap(ImageBitmapData& target, const std::shared_ptr<ImageBitmapData>& bitmap,
        double width, double height, double corner);

    // Wraps the text; the bitmap with it is the caller's to free.
    static std::shared_ptr<ImageBitmapData> drawTextFieldToGraphic(Graphics& graphics, QPointF at, const QString& text,
        double textWidth, const std::optional<TextFormat>& format = {});
    static void drawTextFieldToBitmapData(Pixels& target, QPointF at, const TextField& field);

    // From the box's top left on.
    static void drawImageToBitmap(const std::shared_ptr<ImageBitmapData>& target, const ImageBitmapData& bitmap,
        const QRectF& box, Scale scale, const std::optional<QRectF>& clip = {});
    // Then turned about the target's origin.
    static void drawImageToBitmapWithAngle(const std::shared_ptr<ImageBitmapData>& target,
        const ImageBitmapData& bitmap, const QRectF& box, Scale scale, const std::optional<QRectF>& clip = {},
        double radians = 0);
};
