/*
 * Issues a batch of cards in one request and tracks what became of each. Every entry gets a
 * request id that is kept in memory and in the pending-request store until its outcome is decided,
 * so a repeat after an unclear answer carries the same id. A second, brand-wide marker records
 * that a batch was left open. Answers and failures both pass through `report`, which updates ids,
 * marker and results together.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient, ClientError } from "@/kernel/api/api-client";
import { failureDetails } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { refresh } from "@/kernel/cache/refresh";
import { isRetryableFailure } from "../banking-errors";
import { vaultPaymentsKeys } from "../banking-keys";
import { bankingPath } from "../requests/banking-reads";
import {
  clearPendingRequest,
  digestOf,
  hasPendingRequest,
  loadPendingRequest,
  reuseOrNewRequest,
  savePendingRequest,
} from "../requests/request-ids";
import { useBankingWrite } from "../useBankingWrite";
import { bulkIssueOutcomes, type BulkCardEntry, type BulkCardOutcome } from "./card-requests";

type BulkResult = BulkCardOutcome & { entry: BulkCardEntry };

const isDecided = ({ outcome }: BulkCardOutcome) => outcome === "issued" || outcome === "failed";

/** Each card keeps its own request id, over a reload too, until the bank has said what became of it. */
export function useBulkIssueCards(brandId: string) {
  const { t } = useTranslation("vaultCards");
  const [results, setResults] = useState(new Map<string, BulkResult>());
  // This Map is changed in place and its setter is never taken: it must survive renders but
  // needn't cause one.
  const [unanswered] = useState(new Map<string, string>());
  const openKey = `bulk-card.${brandId}`;
  // Read once on mount, so it tells of an earlier batch and isn't affected by the marker this one
  // saves.
  const [wasLeftUnclear] = useState(() => hasPendingRequest(openKey));
  // The key follows the entry's content: editing an entry makes it a different request with its
  // own id.
  const keyOf = (entry: BulkCardEntry) => `${openKey}.${digestOf(JSON.stringify(entry))}`;

  function withRequestId(entry: BulkCardEntry) {
    const [key, fingerprint] = [keyOf(entry), JSON.stringify(entry)];
    const requestId =
      unanswered.get(key) ?? reuseOrNewRequest(loadPendingRequest(key, fingerprint), fingerprint, "vcard").requestId;
    unanswered.set(key, requestId);
    savePendingRequest(key, { fingerprint, requestId });
    return { ...entry, request_id: requestId };
  }

  function report(entries: BulkCardEntry[], items: unknown) {
    // Outcomes are matched to entries by position, so `entries` must be in the order in which they
    // were sent.
    const news = bulkIssueOutcomes(entries.length, items).map((each, index) => ({ ...each, entry: entries[index]! }));
    for (const { entry } of news.filter(isDecided)) {
      // Both copies of the id go, so retrying a failed card starts a new request, while a waiting
      // one keeps its id.
      unanswered.delete(keyOf(entry));
      clearPendingRequest(keyOf(entry));
    }
    if (!news.some(({ outcome }) => outcome === "waiting")) clearPendingRequest(openKey);
    // Keyed by cardholder, so a retry replaces that holder's earlier outcome and leaves the others
    // standing.
    setResults((known) => new Map([...known, ...news.map((each) => [each.entry.cardholder_id, each] as const)]));
  }

  const issue = useBankingWrite({
    brandId,
    async write(entries: BulkCardEntry[], attempt) {
      try {
        const body = { cards: entries.map(withRequestId) };
        // Saved before the request goes out, so a reload in the middle still finds the marker. The
        // batch must hold at least one entry.
        savePendingRequest(openKey, { fingerprint: "", requestId: body.cards[0]!.request_id });
        const { data } = await apiClient.post(bankingPath(brandId, "cards/bulk"), body, {
          ...attempt,
          deadline: 120_000,
        });
        report(entries, readRecord(data).items);
      } catch (failure) {
        const { items } = failureDetails(failure);
        // Here some cards may have been made, so outcomes are recorded and the card list is read
        // again. Any other failure clears the marker, but only when no earlier batch or result
        // could still depend on it.
        if (items || (failure instanceof ClientError && isRetryableFailure(failure))) {
          report(entries, items);
          void refresh({ queryKey: vaultPaymentsKeys.cardsRoot(brandId) });
        } else if (!wasLeftUnclear && !results.size) clearPendingRequest(openKey);
        throw failure;
      }
    },
    summary: (entries) => ({ kind: "createCards", cardCount: entries.length }),
    failure: t("bulk.failed"),
  });

  const all = [...results.values()];
  // An unconfirmed card may exist, so it is never asked for again.
  const toRetry = all.filter(({ outcome }) => outcome === "failed" || outcome === "waiting").map(({ entry }) => entry);
  return { issue, results: all, toRetry, wasLeftUnclear };
}
