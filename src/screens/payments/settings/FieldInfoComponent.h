#pragma once

#include "langs/LangText.h"
#include "platform/Sprite.h"

class Picture;

// A value to read, in large type, with its caption below.
class FieldInfoComponent : public Sprite {
public:
    FieldInfoComponent(LangText label, const QString& value)
        : m_label(label)
        , m_value(value)
    {
    }

    void draw(int width); // also after a change of language
    void dispose();

protected:
    void construct() override;

private:
    LangText m_label;
    QString m_value;
    std::shared_ptr<Picture> m_valuePicture {};
    std::shared_ptr<Picture> m_labelPicture {};
};
