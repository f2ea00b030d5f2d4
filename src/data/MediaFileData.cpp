/*
 * Cuts a picked file's name at its first dot and adds ".mp4": "a.b.mov" becomes "a.mp4".
 */
#include "data/MediaFileData.h"

void MediaFileData::setName(const QString& name)
{
    if (name.isNull())
        return;
    const QString start = name.section('.', 0, 0);
    m_name = start.isEmpty() ? name : start;
    if (!start.isEmpty() || !name.contains(".mp4"))
        m_name += ".mp4";
}
