#pragma once

#include "gui/button/DrawnButton.h"

// A drop-down field with round corners, for the filters of a list. The face comes with the first size.
class DDButton : public DrawnButton {
public:
    explicit DDButton(const Callback<QString>& callback, const QString& label = {});

    void setText(const QString& text);
    // "Choose..." for an empty one.
    void updateDefaultLabel(const QString& label = {});

    void setSize(int width, int height); // below 1: ignored
    int viewWidth() const { return m_width; }
    void setViewWidth(int width) { resize(width, m_height); }
    double viewHeight() const override { return m_height; }
    void setViewHeight(double height) override { resize(m_width, height); }

private:
    void resize(int width, double height);
    void redraw();

    QString m_text;
    int m_width = 0;
    double m_height = 0;
};
