/*
 * Shows a web page with a small card form over the lower part of a gallery page. Pressing the
 * form's button changes the page's location; the handler catches that change, closes the view and
 * writes the entered number on the board.
 */
#include "Gallery.h"
#include "MobileGui.h"
#include "platform/Settings.h"
#include "platform/Stage.h"
#include "platform/WebView.h"

#include <QUrlQuery>

namespace {
constexpr double top = 200;

const char* const form = R"(<body style='font-family: sans-serif'><h2>New card</h2>
<p><input id='number' placeholder='Card number'></p>
<p>Valid until <select><option>2027<option>2028<option>2029</select></p>
<p><button onclick='add()'>Add</button></p>
<script>function add() { location = 'https://localhost/?card=' + number.value + '&close-webview=1' }</script>)";

const GalleryPage page {"web", [](GalleryBoard& board) {
                            Settings::set("WEB_PROGRAM", WEB_PROGRAM);
                            board.row("Below the page");
                            const auto view = make<WebView>();
                            // The view owns this handler, so it holds the view weakly; a shared
                            // pointer here would keep the view alive through itself.
                            view->onChanging().add(
                                bound(&board, [&board, web = std::weak_ptr(view)](WebView::Change& change) {
                                    change.refuse();
                                    web.lock()->close();
                                    board.row("Added " + QUrlQuery(QUrl(change.url)).queryItemValue("card"));
                                }));
                            const QSize size = MobileGui::stage->size();
                            // Full width from 200 down: a stage 800 high leaves a view of 600.
                            view->setBox({0, top, double(size.width()), size.height() - top});
                            MobileGui::stage->addChild(view);
                            view->loadText(form);
                        }};
}
