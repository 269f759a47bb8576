// What is paid with the cards, and the controls' verdict on each payment.
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { HOUR } from "../../clock.ts";
import { toMoneyText } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { SEEDED } from "../account.ts";
import { addDeskForm, deskInput, deskSelect } from "../desk.ts";
import { balanceOf, movementsOf, post } from "../ledger.ts";
import { parseAmount, readMoney, type Money } from "../money.ts";
import { MERCHANTS } from "../seed-history.ts";
import { cards, numberOf, type CardRow, type Limit } from "./card-record.ts";

/** `amount` is above zero. */
export interface CardPaymentRow extends Money {
  id: string;
  brandId: string;
  cardId: string;
  merchant: string;
  category: string;
  at: number;
  status: "CLEARED" | "DECLINED" | "REVERSED";
  failureReason?: string;
  /**
   * Lets remainingOf count cash withdrawals apart from other payments.
   */
  isCash?: boolean;
  note?: string;
  eventId?: string;
  receipts?: { id: string; file: File }[];
  /** What a dispute has brought back. */
  wonBack?: number;
}

/**
 * What the payment has cost in the end: the whole amount until a dispute is won.
 */
export const keptOf = ({ amount, wonBack = 0 }: CardPaymentRow): number => amount - wonBack;

/**
 * The values are the numbers in the seeded cards' ids: 5541 is paid with card_2. A category used
 * by a seeded payment needs an entry here, or its card id would match no card.
 */
const CARD_BY_CATEGORY: Record<string, number> = { 5411: 1, 5251: 1, 5541: 2, 5812: 2, 4112: 3, 7011: 3, 7311: 4 };

export const cardPayments = table<CardPaymentRow>((world) => {
  const rowOf = (id: string, merchant: string, amount: number, at: number): CardPaymentRow => {
    const category = MERCHANTS.find(({ name }) => name === merchant)?.category ?? "";
    const cardId = `card_${CARD_BY_CATEGORY[category]}`;
    return { id, brandId: SEEDED.brandId, cardId, merchant, category, amount, currency: "GBP", at, status: "CLEARED" };
  };
  const start = world.startedAt.getTime();
  // Cleared payments are taken from the ledger's seeded card movements, with the sign turned, so
  // that both tell the same story. The two hotel rows are added by hand because they took no
  // money. At 640.00, the declined one is above the per-payment limit of every seeded card, 500.00
  // at most.
  return [
    ...movementsOf(world, SEEDED.brandId)
      .filter(({ type, sourceId }) => type === "card" && sourceId?.startsWith("txn_"))
      .map(({ sourceId, description, amount, at }) => rowOf(sourceId!, description, -amount, at)),
    { ...rowOf("txn_hold", "Anchor Hotel", 15_000, start - 50 * HOUR), status: "REVERSED" },
    {
      ...rowOf("txn_over", "Anchor Hotel", 64_000, start - 26 * HOUR),
      status: "DECLINED",
      failureReason: "LIMIT_EXCEEDED",
    },
  ];
});

/**
 * Declined and reversed payments use up no limit.
 */
const paidWith = (world: World, card: CardRow) =>
  cardPayments(world).all(({ cardId, status }) => cardId === card.id && status === "CLEARED");

/** How much of a moment's ISO text says whether it lies in the present interval. */
const SAME_START = { PER_TRANSACTION: 0, DAILY: 10, MONTHLY: 7, ALL_TIME: 0 };

/**
 * Adds up the cleared payments whose ISO time begins like the present one: ten characters for the
 * same day, seven for the same month, none for all time. A daily limit of 100.00 after payments of
 * 30.00 and 50.00 leaves 2,000 in minor units. A limit per payment ignores earlier spending and
 * leaves its full amount. Whole amounts are summed, so a won dispute gives nothing back to the
 * limit.
 */
export function remainingOf(world: World, card: CardRow, { interval, amount }: Limit, isCashOnly = false): number {
  const { currency } = card.authorization_controls.transaction_limits;
  const now = toIso(world.now()).slice(0, SAME_START[interval]);
  const spent = (interval === "PER_TRANSACTION" ? [] : paidWith(world, card))
    .filter((each) => each.currency === currency && toIso(each.at).startsWith(now) && (each.isCash || !isCashOnly))
    .reduce((sum, each) => sum + each.amount, 0);
  // Stops at zero when a limit has been lowered below what is already spent. An amount that can't
  // be read counts as zero and lets nothing through.
  return Math.max(0, (parseAmount(amount, currency) ?? 0) - spent);
}

const UNUSABLE = {
  ACTIVE: undefined,
  INACTIVE: "CARD_INACTIVE",
  PENDING: "CARD_NOT_ACTIVATED",
  CLOSED: "CARD_CLOSED",
  LOST: "CARD_LOST_STOLEN",
  EXPIRED: "INVALID_EXPIRY_DATE",
};

interface Attempt extends Pick<CardPaymentRow, "amount" | "merchant" | "category"> {
  usages: string[];
}

/**
 * Gives the code of the first rule that the payment breaks, or undefined if it may go through.
 */
function declineReason(world: World, card: CardRow, { amount, category, usages }: Attempt): string | undefined {
  const controls = card.authorization_controls;
  const { currency, limits, cash_withdrawal_limits: cashLimits = [] } = controls.transaction_limits;
  const allowed = controls.allowed_merchant_categories ?? [];
  const now = world.now().getTime();
  // The order of the keys decides which reason is reported: a payment above both a limit and the
  // balance is LIMIT_EXCEEDED. A SINGLE card counts as closed once one payment has cleared;
  // declined tries don't use it up. A missing start or end parses to NaN, whose comparisons are
  // false, so that side stays open.
  const verdicts = {
    ACCOUNT_INVALID: !world.brands.find(card.brandId)?.isBankingEnabled,
    CARD_CLOSED: controls.allowed_transaction_count === "SINGLE" && paidWith(world, card).length > 0,
    OUT_OF_ALLOWED_TIME_RANGE:
      now < Date.parse(controls.active_from ?? "") || now > Date.parse(controls.active_to ?? ""),
    TRANSACTION_USAGE_DISABLED: usages.some((usage) => controls.blocked_transaction_usages?.includes(usage)),
    MERCHANT_CATEGORY_NOT_ALLOWED: allowed.length > 0 && !allowed.includes(category),
    LIMIT_EXCEEDED:
      limits.some((limit) => amount > remainingOf(world, card, limit)) ||
      (usages.includes("ATM_WITHDRAWAL") && cashLimits.some((limit) => amount > remainingOf(world, card, limit, true))),
    INSUFFICIENT_FUNDS: amount > balanceOf(world, card.brandId, currency),
  };
  // The card's own status goes before all other reasons. ACTIVE maps to undefined and so falls
  // through to the verdicts.
  return UNUSABLE[card.card_status] ?? Object.entries(verdicts).find(([, applies]) => applies)?.[0];
}

/** A payment in the card's own currency. It is recorded whether it goes through or not. */
export function payByCard(world: World, card: CardRow, attempt: Attempt): CardPaymentRow {
  const { usages, ...facts } = attempt;
  // Must be decided before the row is created, because a cleared row would count against the very
  // limits it is being tested on.
  const failureReason = declineReason(world, card, attempt);
  const row = cardPayments(world).create({
    ...facts,
    brandId: card.brandId,
    cardId: card.id,
    currency: card.authorization_controls.transaction_limits.currency,
    at: world.now().getTime(),
    status: failureReason ? "DECLINED" : "CLEARED",
    failureReason,
    isCash: usages.includes("ATM_WITHDRAWAL"),
    eventId: card.metadata.ks_event_id,
  });
  const { id: sourceId, merchant: description, amount, currency, eventId } = row;
  // Only a cleared payment moves money, and it is posted as a negative amount. The payment's id
  // goes along as sourceId, by which the movement is found again when the payment's event changes.
  if (!failureReason)
    post(world, card.brandId, { type: "card", amount: -amount, currency, description, sourceId, eventId });
  return row;
}

export function addCardDesk(api: Api): void {
  const { world } = api;
  addDeskForm(api, {
    name: "card-payment",
    title: "Pay by card",
    button: "Pay",
    // Cards of every status are offered, so a choice may be declined for its status alone.
    fields: () => [
      deskSelect(
        "Card",
        "cardId",
        cards(world)
          .all()
          .map((card) => [card.id, `${card.nick_name ?? "Card"} ${numberOf(card).slice(-4)}`]),
      ),
      deskSelect(
        "At",
        "merchant",
        MERCHANTS.map(({ name }) => [name, name]),
      ),
      deskInput("Price", "price", "20"),
      deskSelect("How", "usages", [
        ["CHIP", "Card reader"],
        ["CONTACTLESS", "Contactless"],
        ["ONLINE", "Online"],
        ["CHIP INTERNATIONAL", "Card reader, abroad"],
        ["ATM_WITHDRAWAL", "Cash machine"],
      ]),
    ],
    submit({ cardId, merchant: name, price, usages = "CHIP" }) {
      const card = cards(world).find(cardId);
      const merchant = MERCHANTS.find((each) => each.name === name);
      if (!card || !merchant) throw new Refusal(404, "There is no such card or business.");
      // The price is read in the card's currency, which is also the one that payByCard records.
      const { amount, currency } = readMoney(price, card.authorization_controls.transaction_limits.currency);
      // One choice can stand for several usages: "CHIP INTERNATIONAL" becomes two, and blocking
      // either is enough to decline the payment.
      const attempt = { amount, merchant: merchant.name, category: merchant.category, usages: usages.split(" ") };
      const { failureReason } = payByCard(world, card, attempt);
      // The declined payment has been recorded by now and stays in the list, although the form
      // answers with a refusal.
      if (failureReason) throw new Refusal(402, `Declined: ${failureReason}`);
      return `${toMoneyText(amount, currency)} was paid to ${merchant.name}.`;
    },
  });
}
