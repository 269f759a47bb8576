/*
 * Says what the capital portal reads from the API and where. Records describe the fields of each
 * answer, path helpers build addresses from ids, and the query builders join a path to a record
 * for the components to use. `refusalOf` sorts failures into the refusals the portal has its own
 * words for.
 */
import { failureStatus } from "@/kernel/api/failures";
import { field, flag, id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { CAPITAL_PORTAL_PATH, normaliseRepaymentStatus } from "@/kernel/roles/capital-portal-access";
import { CapitalAdvance, CapitalProvider, CapitalRepaymentAgreement, CapitalTotals } from "../capital-records";

/**
 * The value reads the answer and the type of the same name is inferred from it, so a field added
 * here reaches both.
 */
export const CurrencySummary = record({ ...CapitalTotals.fields, agreementCount: number, activeCount: number });
export type CurrencySummary = Infer<typeof CurrencySummary>;

const ProviderDetail = record({ ...CapitalProvider.fields, summaries: list(CurrencySummary) });

/**
 * `amount` stays text, which spares the decimal a trip through a floating-point number.
 */
const Repayment = record({ id, createdAt: moment, amount: text, status: field(normaliseRepaymentStatus) });
export type Repayment = Infer<typeof Repayment>;

const RecentExport = record({
  id,
  ready: flag,
  expired: flag,
  expiresAt: moment,
  startedAt: moment,
  status: text,
  progress: number,
  rows: optional(number),
});
export type RecentExport = Infer<typeof RecentExport>;

const PROVIDERS = "capital-portal/providers";
/**
 * Encoding keeps an id within one path segment: `a/b` becomes `a%2Fb`.
 */
const providerPath = (providerId: string) => `${PROVIDERS}/${encodeURIComponent(providerId)}`;
export const agreementPath = (providerId: string, agreementId: string): string =>
  `${providerPath(providerId)}/agreements/${encodeURIComponent(agreementId)}`;

/**
 * The address of a page, for links and redirects; `providerPath` is its counterpart for API calls.
 */
export const providerAddress = (providerId: string | number): string => `${CAPITAL_PORTAL_PATH}/${providerId}`;

export const providersQuery = () => pagedQuery({ path: PROVIDERS, of: CapitalProvider, paging: "cursor" });
export const providerQuery = (providerId: string) =>
  recordQuery({ path: providerPath(providerId), of: ProviderDetail });
export const agreementsQuery = (providerId: string) =>
  pagedQuery({ path: `${providerPath(providerId)}/agreements`, of: CapitalRepaymentAgreement });

/** `path`, here and below, is the agreement's. */
export const agreementQuery = (path: string) => recordQuery({ path, of: CapitalRepaymentAgreement });
export const advancesQuery = (path: string) => listQuery({ path: `${path}/advances`, of: CapitalAdvance });
export const repaymentsQuery = (path: string) => pagedQuery({ path: `${path}/repayments`, of: Repayment });
export const recentExportsQuery = (path: string) => listQuery({ path: `${path}/exports`, of: RecentExport });

export type Refusal = "notFound" | "notEntitled";

/**
 * Any status but 403 and 404 gives undefined, which `PortalLoadState` treats as a failure worth
 * retrying.
 */
export function refusalOf(failure: unknown): Refusal | undefined {
  const status = failureStatus(failure);
  if (status === 403) return "notEntitled";
  return status === 404 ? "notFound" : undefined;
}
