/*
 * Puts a captioned list on a gallery board and makes it as high as its content.
 */
#pragma once

#include "Gallery.h"
#include "gui/list/List.h"

#include <optional>

// A list as high as its rows; one of them may be pressed.
inline std::shared_ptr<List> showRows(GalleryBoard& board, const QString& caption, const List::Rows& rows,
    RendererClass renderer, int pressedRow = -1, std::optional<Rgb> ground = {})
{
    board.row(caption);
    const auto list = make<List>("gallery");
    if (ground) {
        list->setBackground(true);
        list->setBackgroundColor(*ground);
    }
    // The height of 10 is provisional: innerHeight() is asked for once the rows are set.
    list->setWidthAndHeight(board.column(), 10);
    list->setData(rows, renderer);
    list->setWidthAndHeight(list->width(), list->innerHeight());
    list->refresh();
    board.keep(list);
    board.add(list->view(), list->width(), list->height());
    // Drawn last, after the refresh; with the default of -1 no row is pressed.
    if (pressedRow >= 0)
        list->getItemByNum(pressedRow)->draw(list->width(), true);
    return list;
}
