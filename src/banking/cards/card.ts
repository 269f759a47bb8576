/*
 * Describes an issued card and its queries, and reduces the different words banks use for a card's
 * status to a few states. Other code goes by the state and not by the raw status. Card numbers are
 * masked here for display, and ids are encoded before they enter a path.
 */
import { anyRecord } from "@/kernel/api/fallback-fields";
import { flag, id, list, moment, record, text, type Infer } from "@/kernel/api/record";
import { wordOf } from "@/kit/values/word-of";
import { vaultPaymentsKeys } from "../banking-keys";
import { bankingPagedQuery } from "../requests/banking-lists";
import { bankingQuery } from "../requests/banking-reads";
import { currenciesForCountry } from "../currencies";
import { CARD_CURRENCIES } from "./controls/card-controls";

export const MAX_CARD_NAME = 50;

/**
 * cardStatus and status are both plain text, so an unexpected word doesn't make the card
 * unreadable. stateOf sorts it out.
 */
export const IssuedCard = record({
  cardId: id,
  cardholderId: text,
  cardStatus: text,
  /** The same on banks that leave out `card_status`. */
  status: text,
  /** Masked. */
  cardNumber: text,
  nickName: text,
  note: text,
  purpose: text,
  formFactor: text,
  isPersonalized: flag,
  createdBy: text,
  createdAt: moment,
  authorizationControls: anyRecord,
  metadata: record({ ksEventId: text }),
});
export type IssuedCard = Infer<typeof IssuedCard>;

export const CardAnswer = record({ card: IssuedCard });

/**
 * Several words may lead to one state: INACTIVE and FROZEN are both frozen, CLOSED and CANCELLED
 * both cancelled.
 */
export const CARD_STATES = {
  ACTIVE: "active",
  INACTIVE: "frozen",
  PENDING: "pending",
  FROZEN: "frozen",
  CLOSED: "cancelled",
  CANCELLED: "cancelled",
  LOST: "lost",
  STOLEN: "stolen",
  BLOCKED: "blocked",
  EXPIRED: "expired",
  FAILED: "failed",
} as const;

/**
 * Compares through wordOf, so "Frozen" finds FROZEN. An empty cardStatus lets status decide, and a
 * word like ON_ITS_WAY gives "unknown", which isCardOpen still counts as open.
 */
export const stateOf = ({ cardStatus, status }: Pick<IssuedCard, "cardStatus" | "status">) =>
  Object.entries(CARD_STATES).find(([word]) => wordOf(word) === wordOf(cardStatus || status))?.[1] ?? "unknown";

/**
 * An empty number or "-" gives a dash. "****1234" gives "•••• 1234", while "**12" has too few
 * digits and shows dots alone.
 */
export function maskCardNumber(number: string): string {
  if (!number || number === "-") return "—";
  const digits = number.replaceAll(/\D/g, "");
  return digits.length < 4 ? "••••" : `•••• ${digits.slice(-4)}`;
}

/** The first is the default. */
export const cardCurrenciesOf = (country: string | undefined): string[] => [
  ...new Set([...currenciesForCountry(country), ...CARD_CURRENCIES]),
];

export const cardPath = (cardId: string) => `cards/${encodeURIComponent(cardId)}`;

/**
 * Counts its pages from zero. PaymentCard reads this list as a whole to find a card by its id.
 */
export const cardsQuery = (brandId: string) =>
  bankingPagedQuery({
    key: vaultPaymentsKeys.cardList(brandId),
    path: "cards",
    of: IssuedCard,
    paging: "pageFromZero",
  });

export const cardQuery = (brandId: string, cardId: string) =>
  bankingQuery({ key: vaultPaymentsKeys.card(brandId, cardId), path: cardPath(cardId), of: CardAnswer });

/**
 * What is left to spend per interval. The amounts are text in the one currency given beside them.
 */
const CardLimits = record({ currency: text, limits: list(record({ interval: text, remaining: text })) });

export const cardLimitsQuery = (brandId: string, cardId: string) =>
  bankingQuery({
    key: vaultPaymentsKeys.cardsRoot(brandId, "limits", cardId),
    path: `${cardPath(cardId)}/limits`,
    of: CardLimits,
  });

/** The card works, or may work again. */
export const isCardOpen = (card: IssuedCard): boolean =>
  ["active", "frozen", "pending", "unknown"].includes(stateOf(card));
