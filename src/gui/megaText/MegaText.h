#pragma once

#include "platform/Sprite.h"
#include "platform/TextField.h"
#include "sys/theme/AppTheme.h"

#include <limits>

struct MegaTextLook {
    int width = 100;
    QString text {};
    Rgb color = 0;
    int size = 12;
    Rgb smileColor = AppTheme::WHITE; // of the ground: a smile's place is a dash that must not be seen
    double smileSize = 1.5; // of the text's
    int wasSmile = 0; // 1 = the text has no smiles, 2 = it has, 0 = not looked yet
};

// A text of several lines in which smiles are pictures of the app's own.
//
//     const int height = m_text->setText({.width = width, .text = text, .wasSmile = message.wasSmile});
//     message.wasSmile = m_text->getWasSmile() ? 2 : 1;
//     m_text->render();
class MegaText : public Sprite {
public:
    // One for each 16-bit unit that is laid out.
    struct StockItem {
        char32_t charCode = 0;
        bool smile = false;
        std::shared_ptr<Node> smileBmp {}; // since render()
        QString hexCode() const { return QString::number(uint(charCode), 16); }
    };

    explicit MegaText(bool border = false)
        : m_hasBorder(border)
    {
    }

    // Gives the height.
    int setText(const MegaTextLook& look);
    // Lays the smiles over their places, as far down as the text is seen; measuring alone does without.
    void render(double seenHeight = std::numeric_limits<double>::infinity());
    bool getWasSmile() const { return m_hasSmiles; }

    const std::shared_ptr<TextField>& getTextField() const { return m_field; }
    const std::vector<StockItem>& getArray() const { return m_stock; }
    double tfTextWidth() const { return m_field->textWidth(); } // of the longest line
    double tfWidth() const { return m_field->width(); }

    void dispose();

protected:
    void construct() override;

private:
    void clear();
    QString scan(const QString& text);

    bool m_hasBorder;
    std::shared_ptr<TextField> m_field {};
    std::vector<StockItem> m_stock {};
    bool m_hasSmiles = false;
    bool m_isRendered = false;
    bool m_isDisposed = false;
};
