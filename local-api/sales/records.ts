// Amounts are whole minor units of the order's currency; moments are milliseconds of the world's clock.

export interface Person {
  firstName: string;
  lastName: string;
  email: string;
  phone?: string;
}

export interface Place {
  city: string;
  region: string;
  country: string;
  countryCode: string;
  latitude: number;
  longitude: number;
}

/** One person across all brands. A brand's customers are those with an order at one of its events, and its subscribers. */
export interface CustomerRow extends Person {
  id: string;
  /** Set for somebody who also signs in to the dashboard. */
  userId?: string;
  age?: number;
  gender?: "female" | "male" | "other";
  place?: Place;
  /** The brands on whose pages they signed up without buying. */
  subscribedTo?: string[];
}

export type OrderStatus =
  | "Paid"
  | "For sale"
  | "Sale in progress"
  | "Sold"
  | "Refunded"
  | "Pending"
  | "Payment plan"
  | "Cancelled"
  | "Pending For Oxxo"
  | "Need Id Verification";

export type ItemStatus = "valid" | "checked in" | "pending" | "for sale" | "sold" | "refunded" | "cancelled";

/** What a buyer answered to the event's custom fields, by their labels. */
export type Answers = Record<string, string>;

/** One ticket, one table or one add-on. */
export interface Item {
  /** Also its hash and what its QR code says. */
  id: string;
  orderId: string;
  /** The ticket type, time slot or table type; of an add-on, the add-on or variant. */
  typeId: string;
  status: ItemStatus;
  /** The face value at the time of the purchase. */
  price: number;
  discount: number;
  /** The booking fee, which the buyer pays on top and the platform keeps. */
  fee: number;
  /** The booking fee where it comes out of the organiser's revenue. */
  ownFee?: number;
  refunded: number;
  /** The share of a table that is paid so far; absent where its order's own holds. */
  depositPercent?: number;
  /** It was cancelled before anybody had paid for it, or an event pass got its credit back. */
  isUnpaid?: boolean;
  holder: Person;
  /** The first admission. */
  checkIn?: Pick<Scan, "at" | "staff" | "zone">;
  seatName?: string;
  /** The one day of a season that the seat is for. */
  seatDayId?: string;
  tags?: string[];
  note?: string;
  answers?: Answers;
  /** The hold of its type that it came out of. */
  holdId?: string;
  /** Who sits at a table. */
  attendees?: Person[];
  /** The ticket that an add-on was issued to. */
  ticketId?: string;
}

/** Beside tickets and add-ons: a room, tax, a donation, postage; or the organiser's share of a resale. */
export interface Charge {
  id: string;
  type: "charge" | "resale_fee";
  name: string;
  amount: number;
  refunded: number;
}

export interface Refund {
  id: string;
  at: number;
  amount: number;
  /** Of charges too. */
  itemIds: string[];
  userId?: string;
  reason?: string;
}

/** How somebody came to an event's page. */
export interface Traffic {
  source: string;
  medium: string;
  campaign?: string;
  device: "mobile" | "desktop" | "tablet";
  system: string;
  browser: string;
}

/** What an order and a visit are credited to. */
export interface Attribution {
  /** Customers: the promoter whose link it was, and the buyer who told a friend. */
  promoterId?: string;
  referrerId?: string;
  trackingLinkId?: string;
  /** The link in a post, an automatic answer or a message to fans. */
  socialLinkId?: string;
  invitationId?: string;
  /** The alternative view that was open. */
  viewId?: string;
  /** The place of the variant that was shown, by experiment. */
  variants?: Record<string, number>;
}

export interface OrderDetails extends Attribution {
  status: OrderStatus;
  currency: string;
  channel: "online" | "boxOffice" | "guest";
  paymentMethod: string;
  /** An invoice that was paid past the platform. */
  isPaidToOrganiser?: boolean;
  /** The user who sold it at the box office, or issued it to a guest. */
  userId?: string;
  /** The delegation whose delegate issued it to a guest. */
  delegationId?: string;
  /** Whether the brand may send e-mails, and text messages. */
  optIn: boolean;
  smsOptIn: boolean;
  /** Which brand that was, once the event has gone to another one. */
  agreedWith?: string;
  traffic?: Traffic;
  promoCode?: string;
  promotionId?: string;
  /** The password that opened a hidden type. */
  accessPassword?: string;
  /** The share that is paid so far of a payment plan, which covers all items; absent when all is. */
  depositPercent?: number;
  guestCount?: number;
  answers?: Answers;
  charges: Omit<Charge, "id" | "refunded">[];
  notes: { id: string; text: string; at: number; userId: string }[];
  dispute?: "needs_response" | "under_review" | "won" | "lost";
  giftTo?: Person;
  resoldFromOrderId?: string;
  resoldToOrderId?: string;
  isResaleDisabled?: boolean;
}

export interface Order extends OrderDetails {
  id: string;
  eventId: string;
  customerId: string;
  /** As typed at the checkout; the account's address is the customer's. */
  billing: Person;
  placedAt: number;
  /** Tables too. */
  tickets: Item[];
  addOns: Item[];
  charges: Charge[];
  refunds: Refund[];
  /** The last of it was cancelled, and with it what its charges were for. */
  isCalledOff?: boolean;
}

export type ScanRefusal = "unknown_ticket" | "wrong_event" | "already_checked_in" | "not_valid";

export interface Scan {
  at: number;
  /** What was read: an item's id, unless it was refused as unknown. */
  code: string;
  /** The name of who scanned. */
  staff: string;
  zone: string;
  /** Absent when the holder was let in. */
  refusal?: ScanRefusal;
}

export interface Visit extends Attribution {
  id: string;
  at: number;
  traffic: Traffic;
  place?: Place;
  /** How far it got. */
  stage: "page" | "tickets" | "checkout" | "bought";
  orderId?: string;
  /** What was left at the checkout. */
  abandoned?: { customerId: string; typeId: string; quantity: number; isOrderStarted: boolean };
}

export interface WaitingEntry {
  id: string;
  at: number;
  customerId: string;
  typeId: string;
  quantity: number;
}

/** All that has happened at one event, the oldest first. */
export interface Sales {
  orders: Order[];
  scans: Scan[];
  waitingList: WaitingEntry[];
}
