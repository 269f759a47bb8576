/*
 * Lists a brand's statement exports, brings unfinished ones up to date and downloads finished
 * ones. A page load first reads the list, then asks again for each row still preparing and puts
 * the fresh copies in their places. Those rereads don't prompt for the security check; if one is
 * cancelled, the page is marked with `needsVerification` instead. `checkStatementProgress` takes
 * the check through one direct read and then refreshes the list, so that the rereads can go by the
 * token already held.
 */
import { apiClient } from "@/kernel/api/api-client";
import { isAtWork } from "@/kernel/api/at-work";
import { readText } from "@/kernel/api/loose-values";
import { field, id, moment, oneOf, parse, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import type { PagedQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { saveDownload } from "@/kernel/downloads/save-file";
import { RequestCancelledError } from "../../banking-errors";
import { vaultPaymentsKeys } from "../../banking-keys";
import { bankingPagedQuery } from "../../requests/banking-lists";
import { bankingGet, bankingPath, refreshBanking } from "../../requests/banking-reads";
import { withScaRetry } from "../../sca";

export const EXPORTS_PATH = "statement-exports";

const status = oneOf("ready", "preparing", "failed", "expired");
/**
 * A lone currency such as "EUR" becomes ["EUR"], a list stays flat, and codes that can't be read
 * drop out. The server's words for work in progress are folded into "preparing" before the status
 * is held against the four known ones, so the rest of the code tests for one word only.
 */
const StatementExport = record(
  {
    exportId: id,
    kind: oneOf("statement", "activity"),
    fromDate: moment,
    toDate: moment,
    /** None for all of them. One may come without a list. */
    currencies: field((value) => [value].flat().flatMap((code) => readText(code) || [])),
    format: oneOf("pdf", "csv"),
    status: field((value) => (isAtWork(String(value)) ? "preparing" : parse(status, value))),
    requestedBy: record({ name: text }),
    expiresAt: moment,
  },
  { otherNames: { currencies: "currency" } },
);
export type StatementExport = Infer<typeof StatementExport>;

type ExportsPage = Awaited<ReturnType<PagedQuery<StatementExport>["fetchPage"]>>;

export const isPreparing = ({ status }: StatementExport): boolean => status === "preparing";

const pathOf = ({ exportId }: StatementExport) => `${EXPORTS_PATH}/${encodeURIComponent(exportId)}`;

/** Without a prompt. */
async function reread(brandId: string, row: StatementExport, signal?: AbortSignal) {
  const answer = await withScaRetry(
    (headers) => apiClient.get(bankingPath(brandId, pathOf(row)), { headers, signal }),
    { signal, brandId, allowExistingToken: true, mayPrompt: false },
  );
  return readAnswer(record({ item: StatementExport }), answer).item;
}

/**
 * Copies are matched by `exportId`, so their order doesn't matter, and a row without a copy stays
 * as it was. The flag is written on both outcomes, which keeps an old `true` from outliving a
 * successful read.
 */
const withCopies = (page: ExportsPage, copies: StatementExport[], needsVerification: boolean): ExportsPage => ({
  ...page,
  rows: page.rows.map((row) => copies.find(({ exportId }) => exportId === row.exportId) ?? row),
  meta: { ...page.meta, needsVerification },
});

/** Where bringing a page up to date would take the security check, it stays as it is, with `meta.needsVerification`. */
export function statementsQuery(brandId: string): PagedQuery<StatementExport> {
  const key = vaultPaymentsKeys.statementList(brandId);
  const listed = bankingPagedQuery({ key, path: EXPORTS_PATH, of: StatementExport });
  return {
    ...listed,
    async fetchPage(request, signal) {
      // The page already in the cache for this same request, kept in case the list read itself is
      // cancelled.
      let page = queryClient.getQueryData<ExportsPage>([...key, request]);
      try {
        page = await listed.fetchPage(request, signal);
        const rereads = page.rows.filter(isPreparing).map((row) =>
          reread(brandId, row, signal).catch((failure: unknown) => {
            // A cancelled reread must reach the outer catch, which flags the whole page. Any other
            // failure costs only its own row the update.
            if (failure instanceof RequestCancelledError) throw failure;
            return row;
          }),
        );
        return withCopies(page, await Promise.all(rereads), false);
      } catch (failure) {
        // By now `page` is the new list if that was read, or else the cached one. With neither
        // there is nothing to show, so the cancellation goes on to the caller, as other failures
        // do.
        if (!page || !(failure instanceof RequestCancelledError)) throw failure;
        return withCopies(page, [], true);
      }
    },
  };
}

/** The first is read alone, so that one security check serves them all. The list may lack one that was just asked for. */
export async function checkStatementProgress(brandId: string, rows: StatementExport[]): Promise<void> {
  const first = rows.find(isPreparing);
  // The answer itself isn't used, since the refresh below reads the rows again. If this read
  // fails, the refresh doesn't run.
  if (first) await bankingGet(brandId, pathOf(first));
  await refreshBanking(vaultPaymentsKeys.statementsRoot(brandId));
}

export async function downloadStatement(brandId: string, row: StatementExport): Promise<void> {
  const answer = await bankingGet<Blob>(brandId, `${pathOf(row)}/download`, { responseType: "blob" });
  // An export for EUR and USD starts with "statement_EUR_USD_", followed by its first and last
  // day. One for all currencies has nothing between the kind and the first day.
  const name = [row.kind, ...row.currencies, row.fromDate.slice(0, 10), row.toDate.slice(0, 10)].join("_");
  saveDownload(answer, `${name}.${row.format}`);
}
