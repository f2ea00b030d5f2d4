#pragma once

#include "Gallery.h"
#include "screens/base/BaseScreen.h"

// A dialog or panel in an area of its own; none takes another one's place.
template <class Screen>
void open(GalleryBoard& board, const std::shared_ptr<ScreenData>& data, int height, int width = 0)
{
    if (width == 0)
        width = board.column();
    const auto screen = make<Screen>();
    screen->setInitialSize(width, height);
    screen->initScreen(data);
    screen->setWidthAndHeight(width, height);
    const auto area = make<Sprite>();
    area->setClip(QRectF(0, 0, width, height));
    area->graphics().beginFill(0x808080);
    area->graphics().drawRect(0, 0, width, height);
    area->addChild(screen->view());
    board.keep(screen);
    board.add(area, width, height);
    screen->activateScreen();
}
