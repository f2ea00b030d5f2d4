/*
 * Passes calls to the source that provide() sets; without a reader or the owner's permission,
 * read() answers at once with an empty list.
 */
#include "platform/AddressBook.h"

namespace {
AddressBook::Source& source()
{
    static auto* one = new AddressBook::Source;
    return *one;
}
}

void AddressBook::provide(const Source& given) { source() = given; }

bool AddressBook::isSupported() { return bool(source().read); }

bool AddressBook::isAllowed() { return isSupported() && source().isAllowed(); }

void AddressBook::read(const Answer<Entries>& answer)
{
    if (isAllowed())
        source().read(answer);
    else
        answer({});
}
