// The kit that outside teams order from the event's own.
import { getI18n } from "react-i18next";
import { failureCode, failureDetails } from "@/kernel/api/failures";
import { textOr } from "@/kernel/api/fallback-fields";
import { toFiniteNumber } from "@/kernel/api/loose-values";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { collection } from "@/workspace/collection";
import { describeSectionFailure } from "@/workspace/describe-failure";

const Line = record({
  id,
  itemName: text,
  quantity: number,
  /** What one of them costs the team. */
  priceCents: optional(number),
  /** Handed out, and neither back nor given up. */
  stillOut: number,
});

export const EquipmentOrder = record({
  id,
  number: text,
  organisation: record({ name: text, kind: text }),
  /** "requested" while it waits for a yes, then "approved" or another word for its end. */
  status: textOr("requested"),
  /** The same in finer steps: an approved order is also "handed_out" and "returned". */
  progress: text,
  /** Of whoever else must agree: "pending" until they have answered. */
  approval: optional(record({ status: text })),
  totalCents: optional(number),
  currency: optional(text),
  invoice: optional(record({ status: text })),
  invoiceInProgress: flag,
  /** Days at the event. */
  neededFrom: optional(text),
  neededUntil: optional(text),
  deliveryLocation: optional(text),
  note: optional(text),
  createdAt: text,
  handedOutAt: optional(text),
  lines: list(Line),
  history: list(
    record({ kind: text, actorKind: text, actorName: optional(text), note: optional(text), createdAt: text }),
  ),
  version: number,
});
export type EquipmentOrder = Infer<typeof EquipmentOrder>;

export const progressOf = ({ progress, status }: Pick<EquipmentOrder, "progress" | "status">): string =>
  progress || status;

/** What outside teams have ordered. Orders are changed by `useEquipmentOrderActions` only. */
export const equipmentOrders = collection({
  path: "equipment/orders",
  kind: "equipment_order",
  isAlwaysLive: true,
  of: EquipmentOrder,
  label: "eventManagement:records.equipmentOrder",
  errors: "eventEquipment",
  nameOf: ({ number: orderNumber, organisation }) => `${orderNumber} ${organisation.name}`,
});

/** A kind of thing on the event's kit list, and what it costs outside teams. */
export const PriceListItem = record({
  id,
  name: text,
  quantity: number,
  /** Neither out nor held for an approved order. */
  available: number,
  /** Null while it isn't on offer. */
  priceCents: optional(number),
  currency: text,
  /** The most that one team can order. */
  limit: optional(number),
  version: number,
});
export type PriceListItem = Infer<typeof PriceListItem>;

/** The paths below which an event's kit is read: a write names those that it changes in `refreshes`. */
export const equipmentKeys = (eventId: string) => ({
  /** Orders, price list and pick list. */
  equipment: `event/${eventId}/equipment`,
  kit: `event/${eventId}/kit`,
  hireGoods: `event/${eventId}/hire-goods`,
});

export const priceListQuery = (eventId: string) => ({
  ...listQuery({ path: `${equipmentKeys(eventId).equipment}/price-list`, of: PriceListItem }),
  meta: { follows: ["kit_item", "equipment_order"] },
});

type Ruled = Pick<
  EquipmentOrder,
  "status" | "approval" | "totalCents" | "invoice" | "invoiceInProgress" | "handedOutAt"
> & { lines: Pick<EquipmentOrder["lines"][number], "stillOut">[] };

export const canCancelOrder = ({ status, invoice, handedOutAt }: Pick<Ruled, "status" | "invoice" | "handedOutAt">) =>
  (status === "requested" || (status === "approved" && !handedOutAt)) && invoice?.status !== "paid";

/** What can be done with an order now. */
export function equipmentOrderActions(order: Ruled) {
  const { status, approval, totalCents, invoice, invoiceInProgress, handedOutAt, lines } = order;
  const isRequested = status === "requested";
  const isApproved = status === "approved";
  return {
    approve: isRequested && approval?.status !== "pending",
    decline: isRequested,
    cancel: canCancelOrder(order),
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
