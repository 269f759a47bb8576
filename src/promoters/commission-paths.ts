/** Whose library of commission structures, and whose default, is meant. */
export interface CommissionTenant {
  scope: "brand" | "event";
  id: string;
}

/** Everything about commission is below this path, so that a write refreshes all of it with `{ path: COMMISSION }`. */
export const COMMISSION = "promoter-commission";

/** Such as "promoter-commission/brand/10/structures/4". */
export const commissionPath = ({ scope, id }: CommissionTenant, ...rest: (string | number)[]): string =>
  [COMMISSION, scope, ...[id, ...rest].map(encodeURIComponent)].join("/");

/** What belongs to the signed-in promoter. */
export const myCommissionPath = (...rest: (string | number)[]): string =>
  [COMMISSION, "me", ...rest.map(encodeURIComponent)].join("/");

/** The address of a team page's commission tab, or of a view below it. */
export const commissionAddress = ({ scope, id }: CommissionTenant, ...rest: (string | number)[]): string =>
  [`/${scope}/${id}/team/commission`, ...rest.map(encodeURIComponent)].join("/");
