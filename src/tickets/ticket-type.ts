// Amounts are whole minor units of their currency, as the API sends and takes them.
// Dates are the venue's wall clock, "YYYY-MM-DD HH:mm:ss", like the event's own.

export type TicketKind = "ticket" | "table";

/** A price in one of the event's additional currencies. */
export interface CurrencyPrice {
  currency: string;
  faceValue: number;
  guestPrice?: number | null;
}

/** Tickets kept off sale for somebody. */
export interface TicketHold {
  id?: string;
  description: string;
  quantity: number;
  sales?: number;
  bulkInvoiceId?: string | null;
}

export interface ScanRule {
  period: string;
  quantity: number;
}

export type DepositDeadlineMode = "none" | "after_start" | "before_end" | "specific_time";

/** What an organiser sets on a ticket type or a table type. */
export interface TicketSettings {
  displayName: string;
  active: boolean;
  /** The price that the organiser set, before fees. */
  faceValue: number;
  currencies: CurrencyPrice[];
  /** What is left to sell. Only events in stock mode save it. */
  stock: number | null;
  /** The type's full inventory, sold tickets included. */
  maxInventory: number | null;
  quantityIncrement: number;
  maxQuantity: number | null;
  waitingListMaxQuantity: number | null;
  maxQuantityPerAccount: number | null;

  guestPrice: number | null;
  minGuests: number | null;
  maxGuests: number | null;
  depositPercent: number | null;
  seats: number | null;

  description: string;
  ticketText: string;
  flagHideDate: boolean;
  tags: string[];
  badgeText: string;
  ticketScanRules: ScanRule[];

  flagHidden: boolean;
  hideUnhideDate: string | null;
  hidingOption: string | null;
  hidingOptionDate: string | null;
  hideUnhideLocation: string[] | null;
  ticketHolds: TicketHold[];
  checkInStart: string | null;
  checkInEnd: string | null;
  flagNftOwnershipRequired: boolean;
  nftContracts: { ethereum?: string[]; polygon?: string[] };
  nftLists: { "solana-mainnet"?: string[] };
  externalRedirect: string | null;
  venueName: string | null;
  city: string | null;
  disableResale: boolean;

  flagRefundedUponCheckIn: boolean;
  flagRefundedUponCheckInDeadline: string | null;
  flagRefundedUponCheckInDeadlineMode: DepositDeadlineMode;
  flagRefundedUponCheckInDeadlineOffsetMinutes: number | null;
  fundlarkConfirmed: boolean;
  fundlarkConfigurationHash: string | null;

  /** Off for a type that goes on sale only once the one before it is gone. */
  flagAlwaysAvailable: boolean;
  salesStart: string | null;
  salesEnd: string | null;

  flagSlidingScale: boolean;
  flagAvailableAfterRegistration: boolean;
  finalPrice: number | null;
  minPrice: number | null;
  fundraisingGoal: number | null;
  slidingScaleStartDate: string | null;
  slidingScaleEndDate: string | null;
  priceRanges: { from: number; to: number }[];

  flagTicketHasTimeSlots: boolean;
  slotGroupName: string | null;
  nestedGroups: string[];
}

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
export interface TicketFigures {
  currency: string;
  /** What a buyer pays, fees included. */
  price: number;
  cost: number;
  feeBreakdown: { label: string; amount: number }[];
  /** The tickets that are still available. */
  realStock: number;
  flagSoldOut: boolean;
  /** Of an event with a seat map: it is also sold without a seat. */
  allowDirectPurchaseForSeatMap: boolean;
  slotStartDate: string | null;
  slotEndDate: string | null;
}

type SentAttributes = Omit<TicketAttributes, "timeSlots"> & Partial<TicketFigures>;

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
  const sent = resource.attributes ?? {};
  return {
    ...sent,
    id: String(resource.id),
    type: resource.type ?? "ticket",
    active: sent.active ?? sent.enabled,
    feeBreakdown: sent.feeBreakdown ?? undefined,
    name: sent.name ?? sent.displayName ?? sent.display_name ?? "",
    displayName: sent.displayName ?? sent.display_name ?? sent.name ?? "",
    slotGroupName: sent.slotGroupName ?? sent.slot_group_name ?? null,
    slotGroupId: sent.slotGroupId ?? sent.slot_group_id ?? null,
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

const numberOrZero = (value: unknown): number => (Number.isFinite(Number(value)) ? Number(value) : 0);

export function toTableType(resource: TicketResource): TableType {
  const table = toTicketType({ type: "table", ...resource });
  return {
    ...table,
    price: numberOrZero(table.price),
    cost: numberOrZero(table.faceValue ?? table.price),
    guestPrice: numberOrZero(table.guestPrice),
    minGuests: numberOrZero(table.minGuests),
    maxGuests: numberOrZero(table.maxGuests),
    depositPercent: numberOrZero(table.depositPercent),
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
