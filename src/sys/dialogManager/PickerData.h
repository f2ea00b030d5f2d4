#pragma once

#include "data/Country.h"
#include "sys/dialogManager/DialogData.h"
#include "type/RendererClass.h"

#include <QStringList>
#include <vector>

// A list to choose from, for ScreenLinksDialog, ScreenPayDialog, DialogDropDown and the select-item popup. Taps on
// a SectionTitle are ignored. Use pickerData() to make one.
class PickerData : public DialogData {
public:
    std::vector<std::shared_ptr<Object>> rows {};
    RendererClass renderer = nullptr;
    Answer<std::shared_ptr<Object>> onPicked {};
    QStringList fieldLinkNames {}; // of the rows' pictures
    bool listenScreenRotation = false;
};

template <class Row> struct Picker {
    QString title {};
    std::vector<std::shared_ptr<Row>> rows {};
    RendererClass renderer = nullptr;
    // The row tapped. The close button gives null, that of ScreenLinksDialog a LinkRow with the id -1, that of
    // DialogDropDown nothing; the back key never reports.
    Answer<std::shared_ptr<Row>> callback {};
    Answer<int> onIndex {}; // for the select-item popup: the row's index, or -1
    QStringList fieldLinkNames {};
    bool showFullTitle = false;
    bool listenScreenRotation = false; // ScreenLinksDialog turns with the phone
};

//     DialogManager::showDialog(Screens::ScreenLinksDialog, pickerData<LinkRow>({
//         .title = Lang::textMenu,
//         .rows = {make<LinkRow>(Lang::textCopy, 0)},
//         .renderer = rendererOf<ListLink>,
//         .callback = answerTo<&ChatScreen::onMenu>(this),
//     }));
template <class Row> std::shared_ptr<PickerData> pickerData(const Picker<Row>& picker)
{
    const auto data = make<PickerData>();
    data->title = picker.title;
    data->rows.assign(picker.rows.begin(), picker.rows.end());
    data->renderer = picker.renderer;
    data->onPicked = [callback = picker.callback](
                         const std::shared_ptr<Object>& row) { callback(std::dynamic_pointer_cast<Row>(row)); };
    data->callback = picker.onIndex;
    data->fieldLinkNames = picker.fieldLinkNames;
    data->showFullTitle = picker.showFullTitle;
    data->listenScreenRotation = picker.listenScreenRotation;
    return data;
}

class CountryPickerData : public ScreenData {
public:
    Answer<std::shared_ptr<Country>> onCountrySelected {};
};

class PhonePickerData : public ScreenData {
public:
    Answer<QString> onPhoneSelected {}; // "+" and digits
};
