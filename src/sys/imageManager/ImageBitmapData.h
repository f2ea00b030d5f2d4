#pragma once

#include "platform/Pixels.h"

// A bitmap with a debug name and a count of the holders that share it; the last one to let go frees the pixels.
// An asset is never freed, and no bitmap before the disk writer has finished with it.
class ImageBitmapData : public Pixels {
public:
    ImageBitmapData(const QString& name, int width, int height, bool transparent = true, Argb fill = 0,
        bool asset = false, bool generic = true);
    // Takes the source's pixels over and frees the source.
    ImageBitmapData(const QString& name, const std::shared_ptr<Pixels>& source, bool generic = true);
    ~ImageBitmapData() override;

    void incUseCount(const QString& tag = {});
    void dispose() override;
    void disposeNow(); // whatever the count
    // Takes the source's pixels over and frees the source.
    void copyBitmapData(const std::shared_ptr<Pixels>& source);
    // Undoes the chat's tile scramble, once.
    void decrypt(const std::vector<int>& tiles);
    void setDecryptionStatus() { m_decrypted = true; }

    const QString& name() const { return m_name; }
    int useCount() const { return m_useCount; }
    bool isDisposed() const { return isFree(); }
    bool decrypted() const { return m_decrypted; }
    bool generic() const { return m_generic; } // false: read back from the disk cache
    bool isAsset() const { return m_asset; }
    void setIsAsset(bool asset) { m_asset = asset; }
    // Whether the disk writer holds it.
    bool saving() const { return m_saving; }
    void setSaving(bool saving);

    // A registry of all live bitmaps, for debugging alone.
    static bool isDebug;
    static void traceBitmaps();
    static qint64 totalBitmapsSize();
    static int getLoadedBitmaps();
    static void checkImages();
    static int assets();
    static int activeBitmaps();

private:
    void onImageSaved(const QString& url);
    void forget();

    QString m_name;
    int m_useCount = 0;
    bool m_saving = false;
    bool m_freePending = false;
    bool m_asset;
    bool m_decrypted;
    bool m_generic;
};
