/*
 * Reads a brand's wallet balances and keeps asking while the server is still refreshing them. Each
 * answer is parsed into a `WalletBalance` together with a count of the refreshing answers in a
 * row, and that count lives in the query cache, where it sets the pace of the next poll. The hook
 * turns the query's state into flags for display, with a cancelled request kept apart from a real
 * error.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { readRecord, readText, toFiniteNumber } from "@/kernel/api/loose-values";
import { field, flag, list, moment, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { readMoney } from "./amounts";
import { bankingErrorText, RequestCancelledError } from "../banking-errors";
import { bankingKeys } from "../banking-keys";
import { bankingGet, refreshBanking } from "../requests/banking-reads";

const QUICK_POLLS = 12;
const ALL_POLLS = 24;

/**
 * Each amount is read with the balance's own currency, from a key built of the part's name:
 * "pending" reads `pending_amount`.
 */
export const Balance = field((value) => {
  const { currency, estimated_amount, ...amounts } = readRecord(value);
  const amountOf = (part: string) => readMoney(amounts[`${part}_amount`], currency);
  return {
    currency: readText(currency)?.toUpperCase() ?? "",
    available: amountOf("available"),
    pending: amountOf("pending"),
    reserved: amountOf("reserved"),
    prepayment: amountOf("prepayment"),
    total: amountOf("total"),
    /** The total in the brand's main currency, by which balances compare. */
    estimate: toFiniteNumber(estimated_amount),
  };
});
export type Balance = Infer<typeof Balance>;

const WalletBalance = record({
  balance: list(Balance),
  coreCurrency: text,
  /** When the estimates were made. */
  orderedAt: moment,
  refreshing: flag,
  refreshFailed: flag,
});
export type WalletBalance = Infer<typeof WalletBalance> & {
  /** How many answers in a row have said that the server is still asking the bank. */
  refreshingAnswers: number;
};

function pollingInterval(refreshingAnswers: number): number | false {
  // Counts 1 to 11 wait 5 seconds each and 12 to 23 wait 30 seconds, so polling ends at the 24th
  // answer, after about 7 minutes plus the time of the requests.
  if (refreshingAnswers === 0 || refreshingAnswers >= ALL_POLLS) return false;
  return refreshingAnswers < QUICK_POLLS ? 5000 : 30_000;
}

/** The server answers at once with the last figures it knows; they are read again while it says that it is refreshing. */
export function useWalletBalance(brandId: string, enabled = true) {
  const { t } = useTranslation("banking");
  const queryClient = useQueryClient();
  const queryKey = bankingKeys.walletBalance(brandId);
  const { data, error, isFetching } = useQuery({
    queryKey,
    async queryFn({ signal, client }): Promise<WalletBalance> {
      const known = client.getQueryState<WalletBalance>(queryKey);
      // An invalidated query counts from zero, so a new refresh gets the quick polls again even
      // after the old run had reached its end.
      const before = known?.isInvalidated ? 0 : (known?.data?.refreshingAnswers ?? 0);
      const params = { projection: "async_v1" };
      const wallet = readAnswer(
        WalletBalance,
        await bankingGet(brandId, "wallet/balance", { params, signal, queryKey }),
      );
      return { ...wallet, refreshingAnswers: wallet.refreshing ? before + 1 : 0 };
    },
    enabled: enabled && !!brandId,
    // An interval from `looksAgainAfter` goes first. After an error the balance's own polling
    // stops, although older data may still say that it is refreshing.
    refetchInterval: (query) =>
      looksAgainAfter(query) || (!query.state.error && pollingInterval(query.state.data?.refreshingAnswers ?? 0)),
  });
  useEffect(() => {
    // Only queries that no enabled observer uses are cancelled, so another component that shows
    // the same balance keeps its request.
    if (!enabled) void queryClient.cancelQueries({ queryKey: bankingKeys.walletBalance(brandId), type: "inactive" });
  }, [enabled, brandId, queryClient]);

  const cancelled = error instanceof RequestCancelledError;
  // Waiting is given up for display at the 12th refreshing answer, while slower polls go on up to
  // the 24th. A later answer that isn't refreshing sets the count to 0 and clears this.
  const timedOut = (data?.refreshingAnswers ?? 0) >= QUICK_POLLS;
  return {
    balanceData: data ?? null,
    loading: enabled && !data && isFetching,
    fetching: isFetching,
    refreshing: !!data?.refreshing && !timedOut && !error,
    timedOut,
    cancelled,
    error: error && !cancelled ? bankingErrorText(error, t("errors.loadWalletBalance")) : null,
    refresh: () => refreshBanking(queryKey),
  };
}
