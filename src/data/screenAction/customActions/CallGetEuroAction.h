#pragma once

#include "data/screenAction/customActions/CallChatInfoAction.h"

// The same, from the row that tells what an answer may earn. Its additional data is the Entry of the promised tips.
class CallGetEuroAction : public CallChatInfoAction {};
