#pragma once

#include "platform/Sprite.h"

class TextField;

// One segment of FilterTabs.
class TabsItemRounded : public Sprite {
public:
    // Which end of the row it is, and so which corners are round.
    static constexpr const char* LEFT = "l";
    static constexpr const char* RIGHT = "r";

    TabsItemRounded(QString id, QString name, const QString& end);

    const QString& id() const { return m_id; }
    void setName(const QString& name); // these three show at the next rebuild()
    void setSelection(bool selected) { m_isSelected = selected; }
    void setTextScale(double scale) { m_textScale = scale; }
    // With which the name has room in that width; 1 at most.
    double fittingTextScale(int width);

    void rebuild(int width, int height, bool widthByText);
    double width() const override { return m_width; }

protected:
    void construct() override;

private:
    void drawText(double scale);

    QString m_id;
    QString m_name;
    bool m_isLeft;
    bool m_isRight;
    bool m_isSelected = false;
    double m_textScale = 1;
    int m_width = 0;
    std::shared_ptr<Sprite> m_face {};
    std::shared_ptr<TextField> m_text {};
};
