#pragma once

#include "data/screenAction/IScreenAction.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/signals/Signal.h"

#include <QSize>

class IContentProvider;
class Sprite;
class Stage;

// The one full-screen picture viewer: callers queue pictures by address and open it at one of them.
class LightBox {
public:
    static void setStage(Stage* stage, const std::shared_ptr<Sprite>& layer);

    struct Item {
        QString url {}; // may end in the picture's key
        bool crypt = false; // a chat's picture: nobody is told that it is missing, since it may still come
        QSize size {}; // its own, as far as its message says
        QString name {};
        Callback<> onOk {};
        Callback<> onCancel {};
        QString smallPreview {}; // shown meanwhile if it is in memory
        std::vector<std::shared_ptr<IScreenAction>> imageActions {};
    };
    static void add(const Item& item);
    static void remove(const QString& url);
    static void disposeVOs();
    static void show(const QString& url, const QString& title = {}, bool followRotation = false,
        const std::shared_ptr<IContentProvider>& more = nullptr);
    // The bitmap stays the caller's. The back key closes without either callback.
    static void previewBitmap(
        const std::shared_ptr<ImageBitmapData>& bitmap, const Callback<>& onOk, const Callback<>& onCancel);
    static void showCommunityLink(const QString& userOrbifynName);
    static void showLink(const QString& link, const QString& text);

    static bool isShowing();
    static void close();
    static void activate();
    static void deactivate();

    static inline constinit Signal<> S_LIGHTBOX_OPENED {"LightBox.S_LIGHTBOX_OPENED"};
    static inline constinit Signal<> S_LIGHTBOX_CLOSED {"LightBox.S_LIGHTBOX_CLOSED"}; // once it has faded out
};
