#pragma once

#include "platform/Callback.h"

#include <QString>
#include <vector>

class ImageBitmapData;
class Pixels;

// The app's own text cipher, with the numbers in base 62 and the picture scramble that share its symbols.
//
// The cipher adds the code of the next unit of the key to each unit of the text and writes the sum in
// base 62.
class Crypter {
public:
    // The form of chat texts, titles and relayed packets. "NO KEY!" without a key, so that no text leaves
    // readable; callers that send look for the key first.
    static QString crypt(const QString& text, const QString& key);
    // Never fails: a wrong key gives wrong text.
    static QString decrypt(const QString& cipherText, const QString& key);

    // The form of request bodies: no marks for sums of one or three symbols, so pass ASCII text and a key of
    // letters and digits. 2 ms of each frame. Without a key the text itself comes back within the call.
    static void cryptAsync(const QString& text, const QString& key, const Answer<QString>& callback);

    // Phone numbers travel so.
    static QString getBaseNumber(double number);
    static double getNumberByBase(const QString& numeral);

    // Chat pictures travel cut into tiles: entry n names the scrambled tile that belongs at place n. No
    // tiles, and an error in the log, for a damaged key.
    static std::vector<int> parseImageKey(const QString& securityKey);
    static std::shared_ptr<ImageBitmapData> decryptImage(const Pixels& bitmap, const std::vector<int>& tiles);
    // Uses the bitmap up. 500 tiles a frame; no answer when there is nothing to scramble.
    static void cryptImage(const std::shared_ptr<ImageBitmapData>& bitmap, const std::vector<int>& tiles,
        const Answer<std::shared_ptr<ImageBitmapData>>& callback);

    // AES under a pass phrase, in Base64. A null text when it cannot be deciphered.
    static QString cryptAES(const QString& text, const QString& passPhrase);
    static QString decryptAES(const QString& cipherText, const QString& passPhrase);
};
