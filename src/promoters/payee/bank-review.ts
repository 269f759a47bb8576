// Promoters' bank details as a brand sees them.
import { pagedQuery } from "@/kernel/cache/queries";
import { apiClient } from "@/kernel/api/api-client";
import { flag, id, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { commissionPath } from "../commission-paths";

const PayeeBankAccount = record({
  recipientId: id,
  customerId: text,
  name: text,
  currency: text,
  display: text,
  bankCountryCode: text,
  /** How the details that these replace were shown. */
  changedFrom: text,
  trust: record({
    /** The pending action, which a decision uses up. */
    actionId: optional(number),
    state: text,
    readyAt: moment,
    canApprove: flag,
    cannotApproveReason: text,
  }),
  requestedAt: moment,
});
export type PayeeBankAccount = Infer<typeof PayeeBankAccount>;

/**
 * Further arguments become further path segments: none gives the brand's list, while a recipient's
 * id and "approve" give the address of that decision.
 */
export const recipientsPath = (brandId: string, ...rest: string[]): string =>
  commissionPath({ scope: "brand", id: brandId }, "recipients", ...rest);

export const bankReviewQuery = (brandId: string) => pagedQuery({ path: recipientsPath(brandId), of: PayeeBankAccount });

/**
 * `mode` doubles as the last segment of the request's path, so its values must stay equal to the
 * server's route names.
 */
export interface Decision {
  mode: "approve" | "reject";
  recipient: PayeeBankAccount;
}

/**
 * The action id ties the decision to the details that were on screen, so details replaced since
 * then aren't decided by mistake. A reason is sent with a rejection alone; for an approval the
 * spread of `false` adds no key.
 */
export const decideBankDetails = (
  brandId: string,
  { mode, recipient }: Decision,
  reason: string,
  headers: Record<string, string>,
) =>
  apiClient.post(
    recipientsPath(brandId, recipient.recipientId, mode),
    { action_id: recipient.trust.actionId, ...(mode === "reject" && { reason }) },
    { headers },
  );
