// What the trade window says of an offer. On the interactive thread.
//
//     const CodedString warning = TradeFormatWarning(TradeCliGetPartnerOffer());
//     if (!warning.IsEmpty()) Ask(warning);
#pragma once

#include "Engine/Text/CodedString.h"
#include "Vq/Trade/Cli/TradeCli.h"

// Its items and gold. Empty when it has neither.
CodedString TradeFormatOffer(const TradeOffer& offer);
// What the player may regret to have traded for, and whether he wants it all the same. Empty when there is
// nothing of the kind.
CodedString TradeFormatWarning(const TradeOffer& offer);
