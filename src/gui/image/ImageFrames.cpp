/*
 * Keeps a picture per name and swaps which one is visible. addFrame() stores a hidden snapshot,
 * and toFrame() hides the old frame and shows the new one by looking it up.
 */
#include "gui/image/ImageFrames.h"

#include "gui/lightbox/UI.h"

void ImageFrames::addFrame(const std::shared_ptr<Node>& object, const QString& name)
{
    const auto snapshot = UI::getSnapshot(object, QStringLiteral("ImageFrames.frame"));
    if (!snapshot)
        return;
    // A name that is already taken gets its old picture destroyed and replaced.
    auto& frame = m_frames[name];
    UI::destroy(frame);
    frame = make<Picture>(snapshot, true);
    frame->setVisible(false);
    addChild(frame);
    // Width and height grow separately: frames of 300 x 100 and 200 x 150 give 300 x 150.
    m_width = std::max(m_width, frame->width());
    m_height = std::max(m_height, frame->height());
}

void ImageFrames::toFrame(const QString& name)
{
    if (name == m_currentFrame)
        return;
    if (const auto old = m_frames.find(m_currentFrame); old != m_frames.end())
        old->second->setVisible(false);
    m_currentFrame = name;
    // Called for its side effect: the lookup makes the frame visible. An unknown name leaves
    // nothing shown.
    getCurrentBitmap();
}

std::shared_ptr<Picture> ImageFrames::getBitmapByName(const QString& name)
{
    const auto frame = m_frames.find(name);
    if (frame == m_frames.end())
        return nullptr;
    frame->second->setVisible(true);
    return frame->second;
}

void ImageFrames::dispose()
{
    for (const auto& [name, frame] : std::exchange(m_frames, {}))
        UI::destroy(frame);
}
