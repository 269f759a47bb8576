/*
 * Holds the card rows, the shape of their spending controls and the helpers that turn a row into
 * what callers may see. The table starts with a set of seeded cards, each made of common defaults
 * with its own differences laid over them. A card's number isn't stored but worked out from its id
 * whenever it is needed, so the masked answer and the full number agree as long as the id stays
 * the same.
 */
import { DAY } from "../../clock.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import { SEEDED } from "../account.ts";

export interface Limit {
  interval: "PER_TRANSACTION" | "DAILY" | "MONTHLY" | "ALL_TIME";
  /**
   * A decimal string in the currency of the transaction_limits around it, such as "500.00".
   */
  amount: string;
}

export interface Controls {
  allowed_transaction_count: "SINGLE" | "MULTIPLE";
  /**
   * Cash limits apply on top of the general ones: a cash withdrawal has to fit both.
   */
  transaction_limits: { currency: string; limits: Limit[]; cash_withdrawal_limits?: Limit[] };
  blocked_transaction_usages?: string[];
  allowed_merchant_categories?: string[];
  active_from?: string | null;
  active_to?: string | null;
}

/** In the form in which it is answered, but for its two ids. */
export interface CardRow {
  id: string;
  brandId: string;
  cardholder_id: string;
  /** "INACTIVE" is frozen; "PENDING" is a physical card that hasn't been activated. */
  card_status: "ACTIVE" | "INACTIVE" | "PENDING" | "CLOSED" | "LOST" | "EXPIRED";
  nick_name?: string;
  note?: string;
  purpose?: string;
  form_factor: string;
  brand: string;
  is_personalized: boolean;
  created_by: string;
  authorization_controls: Controls;
  /**
   * Copied to each payment when it is made, so a later change of the card's link leaves earlier
   * payments as they were.
   */
  metadata: { ks_event_id?: string };
  created_at: string;
}

/**
 * The extra controls are spread shallowly: passing transaction_limits or
 * blocked_transaction_usages replaces the default as a whole.
 */
const controls = (perPayment: string, monthly: string, more?: Partial<Controls>): Controls => ({
  allowed_transaction_count: "MULTIPLE",
  transaction_limits: {
    currency: "GBP",
    limits: [
      { interval: "PER_TRANSACTION", amount: perPayment },
      { interval: "MONTHLY", amount: monthly },
    ],
  },
  blocked_transaction_usages: ["ATM_WITHDRAWAL", "MAGSTRIPE"],
  ...more,
});

// prettier-ignore
const SEED: [name: string, holder: number, more?: Partial<CardRow>][] = [
  ["Bar stock", 1, { form_factor: "PHYSICAL", authorization_controls: controls("500.00", "15000.00") }],
  ["Van and crew meals", 3, { form_factor: "PHYSICAL" }],
  ["Travel", 2, { purpose: "TRAVEL_EXPENSES" }],
  ["Advertising", 4, { is_personalized: false, authorization_controls: controls("250.00", "3000.00", { allowed_merchant_categories: ["7311"] }) }],
  ["Show crew", 3, { metadata: { ks_event_id: "101" } }],
  ["Spare", 2, { card_status: "INACTIVE" }],
  ["Front of house", 2, { card_status: "PENDING", form_factor: "PHYSICAL" }],
  ["Old van card", 3, { card_status: "LOST", form_factor: "PHYSICAL" }],
  ["Summer season", 1, { card_status: "EXPIRED" }],
  ["Poster run", 1, { card_status: "CLOSED" }],
];

/**
 * Ids follow the order of SEED, from card_1 on, and the seeded payments refer to cards by these
 * numbers, so a new entry belongs at the end. Each card is made a millisecond before the previous
 * one, which keeps SEED's order in a list sorted newest first.
 */
export const cards = table<CardRow>((world) =>
  SEED.map(([name, holder, more], place) => ({
    id: `card_${place + 1}`,
    brandId: SEEDED.brandId,
    cardholder_id: `holder_${holder}`,
    card_status: "ACTIVE",
    nick_name: name,
    form_factor: "VIRTUAL",
    brand: "VISA",
    is_personalized: true,
    created_by: "Lantern Hall",
    authorization_controls: controls("300.00", "6000.00"),
    metadata: {},
    created_at: toIso(world.startedAt.getTime() - SEEDED.days * DAY - place),
    ...more,
  })),
);

/** Made up from the id; no card network has numbers that begin with zeros. */
export const numberOf = ({ id }: CardRow) =>
  `0000 1111 2222 ${String((Number(id.replace(/\D/g, "")) * 3571 + 811) % 10_000).padStart(4, "0")}`;

/** It works, or may work again. */
export const isOpen = ({ card_status }: CardRow): boolean => ["ACTIVE", "INACTIVE", "PENDING"].includes(card_status);

/**
 * Shows only the last four digits, padded to 16 characters: card_1 gives 1 × 3571 + 811 = 4382,
 * answered as twelve asterisks and 4382. The brand's id is left out.
 */
export function toCardAnswer(row: CardRow) {
  const { id, brandId: _brandId, ...card } = row;
  return { card_id: id, card_number: numberOf(row).slice(-4).padStart(16, "*"), ...card };
}
