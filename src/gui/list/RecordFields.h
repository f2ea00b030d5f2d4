#pragma once

#include <QString>

class Object;

// A text field of a record, read by its name: rows name the fields that hold the addresses of their pictures. Null
// when the record has no such field.
QString recordField(const Object& record, const QString& name);

// Whether both are rows for the same chat or person: some lists make their records anew with each news.
bool isSameRow(const Object& one, const Object& other);
