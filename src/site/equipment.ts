// The kit that outside teams order from the event's own.
import { getI18n } from "react-i18next";
import { failureCode, failureDetails } from "@/kernel/api/failures";
import { textOr } from "@/kernel/api/fallback-fields";
import { toFiniteNumber } from "@/kernel/api/loose-values";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { describeSectionFailure } from "@/workspace/describe-failure";

export const EquipmentOrder = record({
  id,
  number: text,
  organisation: record({ name: text }),
  /** "requested" while it waits for a yes, then "approved" or another word for its end. */
  status: textOr("requested"),
  /** Of whoever else must agree: "pending" until they have answered. */
  approval: optional(record({ status: text })),
  totalCents: optional(number),
  currency: optional(text),
  invoice: optional(record({ status: text })),
  invoiceInProgress: flag,
  handedOutAt: optional(text),
  lines: list(record({ id, itemName: text, quantity: number, stillOut: number })),
  version: number,
});
export type EquipmentOrder = Infer<typeof EquipmentOrder>;

type Ruled = Pick<
  EquipmentOrder,
  "status" | "approval" | "totalCents" | "invoice" | "invoiceInProgress" | "handedOutAt"
> & { lines: Pick<EquipmentOrder["lines"][number], "stillOut">[] };

/** What can be done with an order now. */
export function equipmentOrderActions(order: Ruled) {
  const { status, approval, totalCents, invoice, invoiceInProgress, handedOutAt, lines } = order;
  const isRequested = status === "requested";
  const isApproved = status === "approved";
  return {
    approve: isRequested && approval?.status !== "pending",
    decline: isRequested,
    cancel: (isRequested || (isApproved && !handedOutAt)) && invoice?.status !== "paid",
    handOut: isApproved && !handedOutAt,
    takeBack: isApproved && !!handedOutAt && lines.some(({ stillOut }) => stillOut > 0),
    raiseInvoice: isApproved && (totalCents ?? 0) > 0 && (!invoice || invoice.status === "void") && !invoiceInProgress,
    sendInvoice: isApproved && invoice?.status === "draft",
  };
}

/** The refusals that tell how much there is, each with the name of that number. */
const COUNTED = new Map([
  ["not_enough_stock", "available"],
  ["over_limit", "limit"],
]);

/** Why a change of kit or an order was refused. */
export function equipmentErrorText(failure: unknown): string {
  const code = failureCode(failure) ?? "";
  const count = toFiniteNumber(failureDetails(failure)[COUNTED.get(code) ?? ""]);
  return count === null
    ? describeSectionFailure("eventEquipment", failure)
    : getI18n().t(`eventEquipment:errors.codes.${code}_count`, { count });
}
