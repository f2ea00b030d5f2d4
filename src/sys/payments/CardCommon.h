#pragma once

#include <QString>
#include <memory>

class ImageBitmapData;

// A card's scheme follows from its number as it stands: blanks count, asterisks are fine behind the first digits.
class CardCommon {
public:
    static constexpr const char* TYPE_VISA_ELECTRON = "visa-electron";
    static constexpr const char* TYPE_MAESTRO = "maestro";
    static constexpr const char* TYPE_MASTERCARD = "mastercard";
    static constexpr const char* TYPE_VISA = "visa";

    // "" for an unknown one.
    static QString getTypeCardByNumberCard(const QString& number);
    // Its mark, which all share; null for an unknown one.
    static std::shared_ptr<ImageBitmapData> getBitmapDataCardByNumberCard(const QString& number);
};
