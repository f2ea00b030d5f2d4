#pragma once

#include "platform/Pixels.h"

#include <QString>
#include <memory>
#include <vector>

struct Smile {
    char32_t code = 0;
    QString text {}; // the one character, without a variation selector
    int uses = 0; // 0 until picked
};

using Smiles = std::vector<std::shared_ptr<Smile>>;

// The emoji: which the keyboard offers, which characters of a text count as one, their pictures, and which
// the user picked most. Whoever shows the recent ones loads them first and saves them at the end.
class RichTextSmilesCodes {
public:
    // Six, in the keyboard's order.
    static const std::vector<Smiles>& emojiCategories();
    // Most used first, at most 60.
    static const Smiles& recentSmiles();

    static bool checkSmile(char32_t code);
    // Takes the code point in hexadecimal; the grinning face stands in for what has no picture.
    static std::shared_ptr<Pixels> getSmileByCode(const QString& hex);
    // Empty for what the keyboard does not offer.
    static QString getSmileStringByCode(char32_t code);

    // Counts a pick.
    static void addSmileToRecent(const std::shared_ptr<Smile>& smile);
    static void saveRecentToStore();
    // Once in a session.
    static void loadRecentFromStore();
};
