import { useQuery } from "@tanstack/react-query";
import { required } from "@/kernel/api/fallback-fields";
import { list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { timeOf } from "@/kernel/format/dates";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { moneyIn, toWireAmount } from "./amounts";
import { vaultMoneyKeys } from "../banking-keys";
import { bankingQuery } from "../requests/banking-reads";

const TYPING_PAUSE_MS = 400;

const SupportedCurrencies = record({
  currencies: record({ conversion: record({ sellCurrencies: list(text), buyCurrencies: list(text) }) }),
});

/** What the brand can convert from (`sell`) and into (`buy`). */
export const useFxCurrencies = (brandId: string, enabled = true) =>
  useQuery({
    ...bankingQuery({
      key: vaultMoneyKeys.fxCurrencies(brandId),
      path: "reference/supported-currencies",
      of: SupportedCurrencies,
    }),
    select: ({ currencies: { conversion } }) => ({ sell: conversion.sellCurrencies, buy: conversion.buyCurrencies }),
    enabled: enabled && !!brandId,
    staleTime: 10 * 60_000,
    retry: false,
  });

const fxQuoteOf = (sellCurrency: string, buyCurrency: string) =>
  record({
    quoteId: text,
    sell: required(moneyIn(sellCurrency)),
    buy: moneyIn(buyCurrency),
    /** What one unit sold buys, with the fee in it. */
    rate: optional(number),
    midRate: optional(number),
    feePercent: optional(number),
    /** The hold lasts from the one to the other, on the bank's clock. */
    createdAt: moment,
    expiresAt: moment,
    settlesOn: moment,
  });
export type FxQuote = Infer<ReturnType<typeof fxQuoteOf>>;

/** What the user agrees to. Not every quote has an id, or what it buys. */
const rateOf = ({ quoteId, sell, buy, rate, expiresAt }: FxQuote) =>
  JSON.stringify([quoteId, sell, buy, rate, expiresAt]);
export const isSameRate = (one: FxQuote, other?: FxQuote): boolean => !!other && rateOf(one) === rateOf(other);

export interface FxQuoteRequest {
  sellCurrency: string;
  buyCurrency: string;
  /** The side whose amount was typed. */
  side: "sell" | "buy";
  amount: string;
}

/** The rate for what is being typed, once that is an amount between two currencies. `quote` is never an earlier amount's. */
export function useFxQuote(brandId: string, { sellCurrency, buyCurrency, side, amount: typed }: FxQuoteRequest) {
  const isPair = !!sellCurrency && !!buyCurrency && sellCurrency !== buyCurrency;
  const amount = isPair ? toWireAmount(typed, side === "sell" ? sellCurrency : buyCurrency) : null;
  const isTyping = useDebouncedValue(amount, TYPING_PAUSE_MS) !== amount;
  const {
    data: quote,
    dataUpdatedAt,
    error,
    isFetching,
    refetch,
  } = useQuery({
    ...bankingQuery({
      key: vaultMoneyKeys.fxQuote(brandId),
      path: "fx/quote",
      params: { sell_currency: sellCurrency, buy_currency: buyCurrency, side, amount },
      of: fxQuoteOf(sellCurrency, buyCurrency),
    }),
    enabled: !!amount && !isTyping,
    gcTime: 0,
  });
  const holdsFor = quote ? timeOf(quote.expiresAt) - timeOf(quote.createdAt) : Number.NaN;
  return {
    quote,
    /** When the rate runs out, on this machine's clock, which may differ from the bank's. */
    heldUntil: (quote && (dataUpdatedAt + holdsFor || timeOf(quote.expiresAt))) || null,
    isLoading: !!amount && (isTyping || isFetching),
    error,
    renew: () => void (amount && refetch()),
  };
}
