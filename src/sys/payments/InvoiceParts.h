#pragma once

#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PaidMessage.h"

// What the files of InvoiceManager share.
struct InvoiceParts {
    // InvoiceManager.cpp: the task
    static const PaidMessage& message(); // of the one begun last
    static QString subjectOf(double messageId); // for SentPayments
    static bool staysWithoutPassword(); // the current task
    static QString errorTitle();
    static void tellOutcome(const QString& title, const QString& text, bool endsTask);
    static void openQuestionnaire();

    // InvoiceTransfers.cpp: the payments that have left
    static void forgetLatestTransfer(); // it will be begun anew
    static void abandonTransfers(); // their task has ended, they go on
    static void forgetTransfers(); // with the payments core
};
