#pragma once

#include "platform/Picture.h"
#include "sys/assets/IconId.h"

class ImageBitmapData;

// One square tab of NewTabs, drawn into a single bitmap.
class TabsItemSmileSticker : public Picture {
public:
    // An icon of the app, or a picture that belongs to the caller; with neither the tab is plain.
    TabsItemSmileSticker(QString id, IconId icon, std::shared_ptr<ImageBitmapData> picture)
        : m_id(std::move(id))
        , m_icon(icon)
        , m_picture(std::move(picture))
    {
    }

    const QString& id() const { return m_id; }
    // These show at the next rebuild().
    bool selection = false;
    void setPicture(const std::shared_ptr<ImageBitmapData>& picture) { m_picture = picture; }
    void rebuild(int width, int height);

private:
    std::shared_ptr<ImageBitmapData> face(int height) const;

    QString m_id;
    IconId m_icon;
    std::shared_ptr<ImageBitmapData> m_picture;
};
