/*
 * Holds one staff member's record, built from a JSON object. The constructor passes everything on
 * to setData(), after the defaults below have been set, so a field that setData() leaves alone
 * stays 0 or null.
 */
#pragma once

#include "platform/Object.h"

#include <QJsonObject>
#include <QString>

#include <vector>

// Just a shared_ptr to it is held here, so the name is enough.
class DepartmentVO;

// One of a company's staff.
class MemberVO : public Object {
public:
    explicit MemberVO(const QJsonObject& data) { setData(data); }
    void setData(const QJsonObject& data);

    qint32 memberID = 0;
    QString userUID {};
    quint32 orbifynID = 0;
    QString phone {}; // digits; null = unknown
    QString companyPhone {};
    qint32 depID = 0;
    QString name {};
    QString orbifynName {};
    QString avatar {};
    std::vector<int> points {}; // ids of the entry points that he serves
    QString city {};

    const QString& uid() const { return userUID; }
    QString avatarURL() const;
    std::shared_ptr<DepartmentVO> getDepartment();
    QString getEntryPointsShorts();

private:
    std::shared_ptr<DepartmentVO> m_department {};
    QString m_entryPointsShorts {};
};
