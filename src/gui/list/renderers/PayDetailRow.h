#pragma once

#include "gui/list/renderers/PayRow.h"

// The base of the rows that tell about one operation, wallet or card. `itype` of a record says which kind of row it is:
// "transaction", "title", "description", "wallet".
class PayDetailRow : public PayRow {
public:
    // Rows keep their heights while pages are added; who changes a record calls updateItem(), who changes the language
    // refresh(true).
    std::optional<std::size_t> heightKey(const ListItem&) const override { return 0; }

protected:
    struct Movement {
        QString type {}; // gives the picture
        QString label {};
        Amount amount {};
        std::optional<Amount> second {}; // on a line of its own
        double time = 0; // in seconds
        QString note {}; // under the label
        QString rate {};
        bool isNoteMeasured = false; // the row grows with it
    };
    int layOutMovement(const Movement& movement);
    void paintMovement(const QString& type);
    // A statement's or an operation's; the red is that of money that went out.
    static Movement movementOf(const PayRecord& record, Rgb red);
    int layOutTitle(const QString& text);
    // Across the bottom.
    void addSeparator();

    static QString kindOf(const ListItem& item);
    static int inset() { return Config::fingers(0.3); }
    static int iconSide() { return Config::fingers(0.4); }
    static int separator() { return Config::fingers(0.05); }
};
