import { textOr } from "@/kernel/api/fallback-fields";
import { id, number, optional, pageList, record, text, type Infer } from "@/kernel/api/record";
import { deliveryDetailFields, deliveryTimeFields } from "@/site/delivery-times";

const ArrivalTime = record(deliveryTimeFields);
export type ArrivalTime = Infer<typeof ArrivalTime>;

const Delivery = record({
  ...deliveryDetailFields,
  id,
  /** What the driver says at the gate. */
  referenceCode: text,
  /** "requested", "approved", "arrived", "departed", "not_arrived", "declined" or "cancelled". */
  status: textOr("requested"),
  statusReason: optional(text),
  window: optional(ArrivalTime),
  /** With which this page has booked it. */
  requestKey: optional(text),
  version: number,
});
export type Delivery = Infer<typeof Delivery>;

export const DeliveriesData = record({
  /** Those that aren't over. */
  windows: pageList(ArrivalTime),
  bookings: pageList(Delivery),
});
export type DeliveriesData = Infer<typeof DeliveriesData>;

export const canChange = ({ status }: Delivery): boolean => status === "requested" || status === "approved";
