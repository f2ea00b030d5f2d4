/*
 * Opens the picture viewer over a gallery page, with three pictures from the image server and a
 * link below them. The network and native services are started first, then the viewer gets the
 * stage and a layer of its own, and the pictures are queued before it is shown.
 */
#include "Config.h"
#include "Gallery.h"
#include "MobileGui.h"
#include "gui/lightbox/LightBox.h"
#include "platform/Stage.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"

namespace {
// The pictures are the local server's: pass its settings.
const GalleryPage page {"viewer", [](GalleryBoard& board) {
                            NetworkManager::init();
                            NativeExtensionController::init();
                            const auto layer = make<Sprite>();
                            MobileGui::stage->addChild(layer);
                            board.row("Below the viewer");
                            LightBox::setStage(MobileGui::stage, layer);
                            QStringList urls;
                            for (const char* name : {"mountain", "lake", "town"})
                                urls += Config::URL_IMAGE() + "picture-" + name + "/1000-800_6/image.jpg";
                            for (const QString& url : urls)
                                LightBox::add({.url = url});
                            // Starts at index 1, the lake, so there is a picture to either side.
                            LightBox::show(urls[1], "A walk in the mountains, in three pictures", true);
                            LightBox::showLink("https://localhost/", "Open the article");
                        }};
}
