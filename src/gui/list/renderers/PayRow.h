#pragma once

#include "Config.h"
#include "gui/list/renderers/IListRenderer.h"
#include "platform/Sprite.h"
#include "platform/TextField.h"
#include "sys/assets/IconId.h"
#include "sys/theme/AppTheme.h"

class PayRecord;

// The base of rows that show money. What a row shows and how high it is follow from its record and the width alone:
// one function lays out the texts, to measure a row as well as to draw it.
class PayRow : public IListRenderer {
public:
    static constexpr Rgb GROUND = 0xF4F4F4; // of all payments screens

    int getHeight(ListItem& item, int width) override;
    std::shared_ptr<Node> getView(ListItem& item, int height, int width, bool highlight = false) override;
    bool isTransparent() const override { return true; }
    void dispose() override { m_view->removeChildren(); }

    // "05/03/2017 09:07:02"
    static QString createDateString(double secondsSince1970);

protected:
    struct Label {
        QString text {};
        double x = 0;
        double y = 0;
        double room = 0; // the width at which it wraps; 0 = one line
        double size = 0.28; // in fingers
        Rgb colour = AppTheme::GREY_DARK;
        bool isBold = false;
        bool isItalic = false;
    };
    // "-12.50" "EUR" as a large -12, a small .50 and the currency; "12.5" and "12" get their cents.
    struct Amount {
        QString whole {};
        QString fraction {};
        QString currency {};
        Rgb colour = AppTheme::GREY_DARK;
        bool isBold = false;

        static Amount of(const QString& amount, const QString& currency, Rgb colour);
    };
    struct AmountTexts {
        std::shared_ptr<TextField> whole {};
        std::shared_ptr<TextField> fraction {};
        std::shared_ptr<TextField> currency {};

        void centreAt(double y) const;
        // The large part's top; the others are centred on it.
        void placeAt(double top) const;
    };

    void construct() override { m_view = make<Sprite>(); }
    // Adds the texts; gives the height that the row needs.
    virtual int layOut(ListItem& item) = 0;
    // The rest, once the height is known: ground, pictures and lines.
    virtual void paint(const ListItem&) {}

    int width() const { return m_width; }
    int height() const { return m_height; } // while painting
    bool isPressed() const { return m_isPressed; }

    std::shared_ptr<TextField> addText(const Label& label);
    // Ends at the row's right margin.
    AmountTexts addAmount(const Amount& amount);
    void add(const std::shared_ptr<Node>& node) { m_view->addChild(node); }
    // In the middle of a square at x, and of the row unless y is given.
    void addIcon(IconId icon, double x, int side, std::optional<Rgb> colour = {}, std::optional<double> y = {});
    void fillRow(Rgb colour) { m_view->graphics().fillRect(0, 0, m_width, m_height, colour); }
    void addBottomLine() { m_view->graphics().fillRect(0, m_height - 1, m_width, 1, AppTheme::BLACK, 0.2); }
    Graphics& graphics() { return m_view->graphics(); }

    static void centre(Node& node, double y) { node.setY(std::round(y - node.height() / 2)); }
    static double bottom(const Node& node) { return node.y() + node.height(); }

private:
    void begin(int width, bool isPressed);

    std::shared_ptr<Sprite> m_view {};
    int m_width = 0;
    int m_height = 0;
    bool m_isPressed = false;
};
