// How an area takes part in a purchase at the shop.
import type { PricedLine } from "../sales/entries.ts";
import type { Attribution, Order } from "../sales/records.ts";
import type { OrderDraft } from "../sales/writes.ts";
import { table } from "../table.ts";
import type { TicketTypeRow } from "../tickets/inventory.ts";
import type { EventRow, World } from "../world.ts";

export const SHOP_PATH = "/_outside/shop";

export type Params = Record<string, string | undefined>;

export interface Shopping {
  event: EventRow;
  /** The alternative view of the event through which they came. */
  viewId?: string;
  /** The link's query; at the purchase also what was typed, the promo code as `promo`. */
  params: Params;
}

export type ShopDraft = Omit<OrderDraft, "tickets" | "addOns"> & { tickets: PricedLine[]; addOns: PricedLine[] };

/** Any of these may throw a `Refusal`, which the buyer reads. */
export interface CheckoutStep {
  /** What the visit and its order are credited to. */
  credit?: (shopping: Shopping) => Attribution | undefined;
  /** Whether the link opens a type that is hidden, or that only an alternative view sells. */
  unlocks?: (type: TicketTypeRow, shopping: Shopping) => boolean;
  /** The hold of this type that the link lets its visitor buy from. */
  holdIdOf?: (type: TicketTypeRow, shopping: Shopping) => string | undefined;
  /** How many seats of this type are kept for the link's visitor, also once the type is sold out. */
  keptSeatsOf?: (type: TicketTypeRow, shopping: Shopping) => number | undefined;
  /** Markup inside the form: a notice, or more fields. */
  show?: (shopping: Shopping) => unknown;
  /** Changes the order before it is placed: discounts, holds, seats, its status. */
  prepare?: (draft: ShopDraft, shopping: Shopping) => void;
  placed?: (order: Order, shopping: Shopping) => void;
}

export const checkoutSteps = table<CheckoutStep & { id: string }>();

export const joinCheckout = (world: World, step: CheckoutStep): void => void checkoutSteps(world).create(step);

/** An event's page at the shop, below the local API's address. */
export const shopPathOf = (event: EventRow, params: Record<string, string> = {}): string =>
  `${SHOP_PATH}/event/${event.slug}?${new URLSearchParams(params)}`.replace(/\?$/, "");
