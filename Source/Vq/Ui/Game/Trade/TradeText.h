// Texts about an offer in a trade. On the interactive thread.
//
//     const CodedString warning = TradeFormatWarning(TradeCliGetPartnerOffer());
//     if (!warning.IsEmpty()) Ask(warning);
#pragma once

#include "Engine/Text/CodedString.h"
#include "Vq/Trade/Cli/TradeCli.h"

// The offer's items and gold. Empty for an empty offer.
CodedString TradeFormatOffer(const TradeOffer& offer);
// A warning about items that the player may regret to have traded for, with the question whether he goes on.
// Empty when there is nothing to warn of.
CodedString TradeFormatWarning(const TradeOffer& offer);
