/*
 * Reads and writes the capital repayment agreements of a brand and keeps their cached lists in
 * step. Lists load by cursor and are polled at a pace set by their catch-ups. A decision on an
 * agreement checks the receipt, writes it into the cached detail and lists, and then marks them
 * for a new read, so the screen can change at once and the server still has the last word.
 */
import type { QueryKey } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { onlyTrue } from "@/kernel/api/fallback-fields";
import { readPage, type Page } from "@/kernel/api/page";
import { moment, optional, readAnswer, record, type Infer } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { recordQuery } from "@/kernel/cache/queries";
import { timeOf } from "@/kernel/format/dates";
import { bankingErrorText } from "../banking-errors";
import { beneficiaryKeys } from "../banking-keys";
import { bankingGet, bankingListQuery, bankingPath } from "../requests/banking-reads";
import { useBankingWrite } from "../useBankingWrite";
import { CapitalAdvance, capitalId, CapitalRepaymentAgreement } from "./capital-records";
import { useCursorPages, type CursorPages } from "./cursor-pages";

type Agreement = CapitalRepaymentAgreement;
type Headers = Record<string, string>;

export const SHORT_POLL_MS = 3000;
/**
 * Ceiling for the wait until a retry: 15 × 60,000 = 900,000 ms, a quarter of an hour.
 */
export const LONG_POLL_MS = 15 * 60_000;

const CapitalConfig = record({
  capitalCatchUpEnabled: onlyTrue,
  capitalVaultDepositFundingEnabled: onlyTrue,
  capitalAllEventsEnabled: onlyTrue,
  capitalProviderBeneficiaryTemplatesEnabled: onlyTrue,
  capitalCatchUpHistoryStart: moment,
});
export type CapitalConfig = Infer<typeof CapitalConfig>;

/** Under a key of its own, for the consents read the same path as another record. */
export function capitalConfigQuery() {
  const query = recordQuery({ path: "banking/config", of: CapitalConfig });
  // The suffix is added at the end, so invalidating the plain config key still reaches this query
  // by prefix.
  return { ...query, queryKey: [...query.queryKey, "capital"] as QueryKey };
}

/**
 * Steps become path segments: 12 and "approve" give `capital/agreements/12/approve`, and no steps
 * give the collection itself.
 */
const agreementsPath = (brandId: string, ...steps: (string | number)[]) =>
  bankingPath(brandId, ["capital/agreements", ...steps].join("/"));

export const CapitalAgreementService = {
  create: async (brandId: string, body: object, headers: Headers) =>
    readAnswer(CapitalRepaymentAgreement, await apiClient.post(agreementsPath(brandId), body, { headers })),
  decideCapitalRepaymentAgreement: async (
    brandId: string,
    agreementId: number,
    action: Decision["action"],
    reason: string,
    headers: Headers,
  ) =>
    readAnswer(
      CapitalRepaymentAgreement,
      await apiClient.post(agreementsPath(brandId, agreementId, action), { reason }, { headers }),
    ),
  /** Gives the id of the recipient's materialization. */
  async reconcileRecipient(brandId: string, body: object, headers: Headers): Promise<number> {
    const answer = await apiClient.post(bankingPath(brandId, "capital/recipients/reconcile"), body, { headers });
    const { materializationId } = readAnswer(record({ materializationId: optional(capitalId) }), answer);
    if (!materializationId)
      throw new Error("Capital recipient reconciliation returned invalid materialization evidence.");
    return materializationId;
  },
  // Unlike `create`, the advance calls pass on the answer without reading it into a record.
  recordAdvance: (brandId: string, agreementId: number, body: object, headers: Headers) =>
    apiClient.post(agreementsPath(brandId, agreementId, "advances"), body, { headers }),
  reverseAdvance: (brandId: string, agreementId: number, entryId: number, body: object, headers: Headers) =>
    apiClient.post(agreementsPath(brandId, agreementId, "advances", entryId, "reverse"), body, { headers }),
};

export const advancesQuery = (brandId: string, agreementId: number) =>
  bankingListQuery({
    key: beneficiaryKeys.capitalAgreement(brandId, agreementId, "advances"),
    path: `capital/agreements/${agreementId}/advances`,
    of: CapitalAdvance,
  });

/** How long until a list of agreements is read again for the sake of a catch-up. */
export function capitalCatchUpInterval(pages: { rows: Pick<Agreement, "catchUp">[] }[], now: number): number | false {
  // One wait per agreement that needs following, in milliseconds. With one retry 10 s away and
  // another in two hours the waits are 11,000 and 900,000, so the result is 11,000.
  const waits = pages
    .flatMap(({ rows }) => rows)
    .flatMap(({ catchUp }) => {
      // Work under way asks for the earliest read; the floor below turns this 0 into 3,000 ms.
      if (catchUp?.state === "pending" || catchUp?.state === "processing") return 0;
      const left = catchUp?.state === "attention_required" ? timeOf(catchUp.retryAt) - now : Number.NaN;
      // The extra second puts the read after the retry, not on it. A retry already past gives a
      // wait under a second or a negative one, which the floor raises to 3,000 ms. `NaN` stands
      // for a catch-up without a retry to wait for.
      return Number.isNaN(left) ? [] : Math.min(left + 1000, LONG_POLL_MS);
    });
  // The soonest need sets the pace for the whole list; with no waits the result is `false` and not
  // a number.
  return waits.length > 0 && Math.max(Math.min(...waits), SHORT_POLL_MS);
}

function useAgreements(brandId: string, queryKey: QueryKey, filter: Record<string, string | undefined>) {
  return useCursorPages({
    queryKey,
    async read(signal, cursor) {
      const answer = await bankingGet(brandId, "capital/agreements", {
        params: { ...filter, cursor },
        signal,
        queryKey,
      });
      return readPage(CapitalRepaymentAgreement, answer.data);
    },
    // The clock is read at each call, since the wait until a retry shrinks as time passes.
    pollEvery: (pages) => capitalCatchUpInterval(pages, Date.now()),
  });
}

/** Those of one recipient; without one, all of the brand's. */
export const useCapitalAgreements = (brandId: string, beneficiaryId: string | null) =>
  useAgreements(brandId, beneficiaryKeys.capital(brandId, beneficiaryId), {
    beneficiary_id: beneficiaryId ?? undefined,
  });

export const usePendingCapitalAgreements = (brandId: string) =>
  useAgreements(brandId, beneficiaryKeys.capitalPending(brandId), { state: "pending" });

/**
 * Replaces the agreement where it is listed, puts it first if it is new, and takes it out when
 * `belongs` is false. The cached object is copied, not changed, and the cursors and counts of its
 * pages stay as they were.
 */
function withAgreement(cached: CursorPages<Agreement>, agreement: Agreement, belongs: boolean) {
  // Looked for on all loaded pages, so one found on page two is not also added to page one.
  const isListed = cached.pages.some(({ rows }) => rows.some(({ id }) => id === agreement.id));
  const own = belongs ? [agreement] : [];
  const pages = cached.pages.map((page, at) => ({
    ...page,
    rows: [...(at || isListed ? [] : own), ...page.rows.flatMap((row) => (row.id === agreement.id ? own : row))],
  }));
  return { ...cached, pages };
}

function capitalAgreementCache(brandId: string, beneficiaryId: string | null) {
  const ofRecipient = beneficiaryKeys.capital(brandId, beneficiaryId);
  const pending = beneficiaryKeys.capitalPending(brandId);
  return {
    update(agreement: Agreement): void {
      const meta = { permissions: { can_manage: true } };
      const page: Page<Agreement> = { rows: [], sent: 0, total: null, hasMore: false, nextCursor: null, meta };
      queryClient.setQueryData(beneficiaryKeys.capitalAgreement(brandId, agreement.id), agreement);
      if (agreement.beneficiaryId === beneficiaryId)
        queryClient.setQueryData<CursorPages<Agreement>>(ofRecipient, (cached) =>
          withAgreement(cached ?? { pages: [page], pageParams: [undefined] }, agreement, true),
        );
      // An uncached pending list stays uncached, as returning `undefined` leaves the query alone.
      // An agreement just approved or rejected drops out of the list.
      queryClient.setQueryData<CursorPages<Agreement>>(
        pending,
        (cached) => cached && withAgreement(cached, agreement, agreement.state === "pending"),
      );
    },
    invalidate(agreementId?: number): void {
      // An id adds the agreement's own entry. The failure path passes it; after a success `update`
      // has just put the receipt there.
      const roots = [beneficiaryKeys.listsRoot(brandId), beneficiaryKeys.detailsRoot(brandId)];
      const own = agreementId ? [beneficiaryKeys.capitalAgreement(brandId, agreementId)] : [];
      for (const queryKey of [...own, ofRecipient, beneficiaryKeys.capital(brandId, null), pending, ...roots])
        void queryClient.invalidateQueries({ queryKey });
    },
  };
}

export interface Decision {
  agreementId: number;
  action: "approve" | "reject";
  reason: string;
}

/**
 * Serves twice: as the state a receipt must carry, and as the name of the success text.
 */
const DECIDED = { approve: "approved", reject: "rejected" } as const;

export function useCapitalAgreementDecision(brandId: string, beneficiaryId: string | null, onDecided?: () => void) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalRepayment.toast" });
  const cache = capitalAgreementCache(brandId, beneficiaryId);
  return useBankingWrite({
    brandId,
    async write({ agreementId, action, reason }: Decision, { headers }) {
      const { decideCapitalRepaymentAgreement: decide } = CapitalAgreementService;
      const receipt = await decide(brandId, agreementId, action, reason, headers);
      // Keeps an answer about something else out of the cache: approving 12 must return 12, for
      // the same recipient, in state "approved". Otherwise the receipt is not passed on.
      if (receipt.id !== agreementId || receipt.beneficiaryId !== beneficiaryId || receipt.state !== DECIDED[action])
        throw new Error("Capital agreement decision returned an unexpected agreement receipt.");
      return receipt;
    },
    refreshes: undefined,
    onSuccess(receipt) {
      // The order matters: writing to the cache clears the invalidated mark, so the invalidation
      // has to come second to bring about a new read.
      cache.update(receipt);
      cache.invalidate();
      onDecided?.();
    },
    success: (_, { action }) => t(DECIDED[action]),
    failure(failure, { agreementId, action }) {
      cache.invalidate(agreementId);
      return bankingErrorText(failure, t(`${action}Failed`));
    },
  });
}
