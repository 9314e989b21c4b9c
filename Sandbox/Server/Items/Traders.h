// Traders are the merchants whose prices follow the trade: what is bought gets dearer and scarcer, and what
// is sold cheaper. Each game has its own market. Merchants.cpp has them all, and hears the players.
#pragma once

#include "Sandbox/Server/Items/Owner.h"
#include "Vq/Protocol/CharMerchantMsg.h"

// Adds both pages to the merchant's window.
void TraderOpen(CPlayer& player, uint32_t kind);
void TraderAnswer(CPlayer& player, const CharMsgQuoteRequest& request);
void TraderForget(CPlayer& player);
// Deals at the price of the quote, which that uses up.
Refusal TraderTransact(CPlayer& player, Belongings& mine, const CharMsgTransact& deal);
// Tells of a deal once it has been saved.
void TraderSettle(CPlayer& player, ECharTransaction service);
