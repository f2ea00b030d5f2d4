#pragma once

#include "platform/WebView.h"

class Preloader;

// A web page that shows a spinner until it is there.
class WebPage : public WebView {
public:
    void setBox(const QRectF& box) override;

protected:
    void construct() override;

private:
    void onHere();

    std::shared_ptr<Preloader> m_spinner {};
};
