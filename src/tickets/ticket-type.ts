// Amounts are whole minor units of their currency, as the API sends and takes them.
// Dates are the venue's wall clock, "YYYY-MM-DD HH:mm:ss", like the event's own.
import {
  amount,
  flag,
  id,
  list,
  moment,
  number,
  oneOf,
  optional,
  parse,
  record,
  text,
  whereSent,
  type Infer,
} from "@/kernel/api/record";
import { NftContracts, NftLists, ScanRule, textOrNumber } from "@/kernel/events/event";

export type TicketKind = "ticket" | "table";

/** A price in one of the event's additional currencies. */
export const CurrencyPrice = record(
  {
    currency: text,
    faceValue: amount,
    ...whereSent({
      guestPrice: optional(amount),
    }),
  },
  { keepsOthers: true },
);
export type CurrencyPrice = Infer<typeof CurrencyPrice>;

/** Tickets kept off sale for somebody. */
export const TicketHold = record(
  {
    description: text,
    quantity: number,
    ...whereSent({
      id: text,
      sales: number,
      bulkInvoiceId: optional(text),
    }),
  },
  { keepsOthers: true },
);
export type TicketHold = Infer<typeof TicketHold>;

const DepositDeadlineMode = oneOf("none", "after_start", "before_end", "specific_time");
export type DepositDeadlineMode = Infer<typeof DepositDeadlineMode>;

/** What an organiser sets on a ticket type or a table type. */
export const TicketSettings = record({
  displayName: text,
  active: flag,
  /** The price that the organiser set, before fees. */
  faceValue: amount,
  currencies: list(CurrencyPrice),
  /** What is left to sell. Only events in stock mode save it. */
  stock: optional(number),
  /** The type's full inventory, sold tickets included. */
  maxInventory: optional(number),
  quantityIncrement: number,
  maxQuantity: optional(number),
  waitingListMaxQuantity: optional(number),
  maxQuantityPerAccount: optional(number),

  guestPrice: optional(amount),
  minGuests: optional(number),
  maxGuests: optional(number),
  depositPercent: optional(number),
  seats: optional(number),

  description: text,
  ticketText: text,
  flagHideDate: flag,
  tags: list(text),
  badgeText: text,
  ticketScanRules: list(ScanRule),

  flagHidden: flag,
  hideUnhideDate: optional(moment),
  hidingOption: optional(text),
  hidingOptionDate: optional(moment),
  hideUnhideLocation: optional(list(text)),
  ticketHolds: list(TicketHold),
  checkInStart: optional(moment),
  checkInEnd: optional(moment),
  flagNftOwnershipRequired: flag,
  nftContracts: NftContracts,
  nftLists: NftLists,
  externalRedirect: optional(text),
  venueName: optional(text),
  city: optional(text),
  disableResale: flag,
  categoryId: optional(text),
  flagRequireOrderApproval: flag,
  flagRequirePaymentApproval: flag,

  flagRefundedUponCheckIn: flag,
  flagRefundedUponCheckInDeadline: optional(moment),
  flagRefundedUponCheckInDeadlineMode: DepositDeadlineMode,
  flagRefundedUponCheckInDeadlineOffsetMinutes: optional(number),
  fundlarkConfirmed: flag,
  fundlarkConfigurationHash: optional(text),

  /** Off for a type that goes on sale only once the one before it is gone. */
  flagAlwaysAvailable: flag,
  salesStart: optional(moment),
  salesEnd: optional(moment),

  flagSlidingScale: flag,
  flagAvailableAfterRegistration: flag,
  finalPrice: optional(amount),
  minPrice: optional(amount),
  fundraisingGoal: optional(amount),
  slidingScaleStartDate: optional(moment),
  slidingScaleEndDate: optional(moment),
  priceRanges: list(record({ from: amount, to: amount })),

  flagTicketHasTimeSlots: flag,
  slotGroupName: optional(text),
  nestedGroups: list(text),
});
export type TicketSettings = Infer<typeof TicketSettings>;

/** One slot of a save that creates time slots. */
export interface TimeSlotAttributes extends Pick<
  TicketSettings,
  "active" | "displayName" | "description" | "flagAlwaysAvailable" | "flagHidden" | "maxInventory" | "quantityIncrement"
> {
  flagTicketHasTimeSlots: true;
  checkInStart: string;
  checkInEnd: string;
  /** In minutes. */
  duration: number;
  /** The slot's face value. */
  price: number;
}

/** The attributes of a save; an update names only what it changes. */
export interface TicketAttributes extends Partial<TicketSettings> {
  sortOrder?: number;
  seatMapId?: string | null;
  timeSlots?: TimeSlotAttributes[];
}

/** What the server works out. */
const TicketFigures = record({
  currency: text,
  /** What a buyer pays, fees included. */
  price: amount,
  cost: amount,
  feeBreakdown: list(record({ label: text, amount })),
  /** The tickets that are still available. */
  realStock: number,
  flagSoldOut: flag,
  /** Of an event with a seat map: it is also sold without a seat. */
  allowDirectPurchaseForSeatMap: flag,
  slotStartDate: optional(moment),
  slotEndDate: optional(moment),
});
export type TicketFigures = Infer<typeof TicketFigures>;

const SentAttributes = record(
  whereSent({ ...TicketSettings.fields, ...TicketFigures.fields, sortOrder: number, seatMapId: optional(text) }),
  { keepsOthers: true },
);
type SentAttributes = Infer<typeof SentAttributes>;

const OtherNames = record({ name: optional(text), enabled: optional(flag), slotGroupId: optional(textOrNumber) });

export interface TicketResource {
  id: string | number;
  type?: string;
  attributes?:
    | (SentAttributes & {
        name?: string | null;
        display_name?: string | null;
        /** Some time slots say this in place of `active`. */
        enabled?: boolean;
        slot_group_name?: string | null;
        slotGroupId?: string | number | null;
        slot_group_id?: string | number | null;
      })
    | null;
  relationships?: Record<string, unknown>;
  /** The slots of a time-slot group that came as one resource. */
  tickets?: TicketResource[];
}

export interface TicketType extends SentAttributes {
  id: string;
  type: string;
  name: string;
  displayName: string;
  /** Set on time slots only. */
  slotGroupName: string | null;
  slotGroupId: string | number | null;
  $original: TicketResource;
}

/** Table types share the ticket types' ids, settings and requests for switching, ordering and removal. */
export interface TableType extends TicketType {
  price: number;
  /** The table's face value. */
  cost: number;
  /** The price of each guest above the minimum. */
  guestPrice: number;
  minGuests: number;
  maxGuests: number;
  /** The share of the price that is paid online. */
  depositPercent: number;
}

export function toTicketType(resource: TicketResource): TicketType {
  const sent = parse(SentAttributes, resource.attributes);
  const { name, enabled, slotGroupId } = parse(OtherNames, resource.attributes);
  return {
    ...sent,
    id: parse(id, resource.id),
    type: resource.type ?? "ticket",
    active: sent.active ?? enabled ?? undefined,
    name: name ?? sent.displayName ?? "",
    displayName: sent.displayName ?? name ?? "",
    slotGroupName: sent.slotGroupName ?? null,
    slotGroupId,
    $original: resource,
  };
}

/** One record per ticket type and per time slot, also where a group's slots came nested in one resource. */
export const toTicketTypes = (resources: TicketResource[]): TicketType[] =>
  resources
    .flatMap(
      (resource) => resource.tickets?.map((slot) => ({ ...slot, relationships: resource.relationships })) ?? resource,
    )
    .map(toTicketType);

export function toTableType(resource: TicketResource): TableType {
  const table = toTicketType({ type: "table", ...resource });
  return {
    ...table,
    price: table.price ?? 0,
    cost: table.faceValue ?? table.price ?? 0,
    guestPrice: table.guestPrice ?? 0,
    minGuests: table.minGuests ?? 0,
    maxGuests: table.maxGuests ?? 0,
    depositPercent: table.depositPercent ?? 0,
  };
}

export const isTimeSlot = (type: Pick<TicketType, "slotGroupName">): boolean => !!type.slotGroupName;

/** The slots of one ticket type that is sold by time slots. */
export interface TimeSlotGroup {
  id: string;
  groupName: string;
  /** The days that have slots, "YYYY-MM-DD". */
  dates: string[];
}
