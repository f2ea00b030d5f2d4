#include "sys/payments/PayNews.h"

void PayNews::poll() {}

void PayNews::stop() {}
