/*
 * Describes certificate types and issued certificates as they are read, names the requests that
 * read and change them, and turns the form's values into what is sent. Amounts are read and sent
 * in major units but typed in the user's locale, so on the way out they pass through minor units.
 */
import { apiClient } from "@/kernel/api/api-client";
import { amount, flag, id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { minorToDecimal } from "@/kernel/format/minor-units";
import { parseAmountToMinor } from "@/kernel/format/typed-amount";

/**
 * The record below has no field for the kind. A type with a `ticketGroupId` is one for tickets,
 * and code that reads types tells them apart by that.
 */
export const GiftCardKind = { TICKET: "ticket", AMOUNT: "amount" } as const;

/** Months. */
export const giftCardDurationOptions = Array.from({ length: 12 }, (_, place) => String(place + 1)).map((value) => ({
  value,
  label: value,
}));

const GiftCardType = record({
  id,
  /** In major units, unlike the item price. */
  amount: list(text),
  ticketGroupId: text,
  groupItemPrice: amount,
  duration: text,
  requiresShipping: flag,
  enabled: flag,
  isUsed: flag,
});
export type GiftCardType = Infer<typeof GiftCardType>;

/**
 * `giftCardId` points to the type. `quantity` may be missing, and the table then shows `amount` as
 * the worth.
 */
const IssuedGiftCard = record({
  id,
  giftCardId: text,
  firstName: text,
  lastName: text,
  email: text,
  code: text,
  amount: text,
  quantity: optional(number),
  note: text,
  createdAt: moment,
  expiresAt: moment,
});
export type IssuedGiftCard = Infer<typeof IssuedGiftCard>;

/** Both lists lie below it. */
export const giftCardsPath = (eventId: string) => `event/${eventId}/gift-cards/`;

export const giftCardTypesQuery = (eventId: string) => listQuery({ path: giftCardsPath(eventId), of: GiftCardType });
/**
 * For event 101 this reads "event/101/gift-cards/customers", which lies below the path of the
 * types.
 */
export const issuedGiftCardsQuery = (eventId: string) =>
  listQuery({
    path: `${giftCardsPath(eventId)}customers`,
    params: { type: "issued" },
    of: IssuedGiftCard,
    mayBeLeftOut: true,
  });

/**
 * The writes go to "gift-card", the lists lie below "gift-cards/". A write's own address therefore
 * doesn't cover the lists, and whoever sends one names `giftCardsPath` as what to refresh.
 */
export const ISSUE_GIFT_CARD = (eventId: string, attributes: object, attempt: Attempt) =>
  apiClient.post(`event/${eventId}/gift-card/issue`, { data: { attributes } }, attempt);
export const CREATE_GIFT_CARD = (eventId: string, attributes: object, attempt: Attempt) =>
  apiClient.post(`event/${eventId}/gift-card`, { data: { attributes } }, attempt);
/**
 * The id is spread in last, so it wins over an `id` among the attributes.
 */
export const UPDATE_GIFT_CARD = (eventId: string, giftCardId: string, attributes: object, attempt: Attempt) =>
  apiClient.patch(
    `event/${eventId}/gift-card/${giftCardId}`,
    { data: { attributes: { ...attributes, id: giftCardId } } },
    attempt,
  );
export const DELETE_GIFT_CARD = (eventId: string, giftCardId: string) =>
  apiClient.delete(`event/${eventId}/gift-card/${giftCardId}`);

/**
 * Holds the fields of both kinds side by side, so that switching the kind needn't clear anything.
 * `selectedFlag` decides what counts when they are sent.
 */
export interface GiftCardValues {
  selectedFlag: "" | (typeof GiftCardKind)[keyof typeof GiftCardKind];
  /** As they were typed. */
  amount: string[];
  ticketGroupId: string;
  /**
   * Null is an empty field and is sent as 0.
   */
  groupItemPrice: number | null;
  duration: string;
  requiresShipping: boolean;
  enabled: boolean;
}

/**
 * One shared object: copy it before changing a value, as its `amount` array is shared too.
 */
export const NEW_GIFT_CARD: GiftCardValues = {
  selectedFlag: "",
  amount: [],
  ticketGroupId: "",
  groupItemPrice: null,
  duration: "",
  requiresShipping: false,
  enabled: true,
};

/** What is left over in the fields of the other kind isn't sent. */
export function toGiftCardAttributes(values: GiftCardValues, currency: string, locale: string) {
  const { selectedFlag, duration, requiresShipping, enabled } = values;
  const isTicket = selectedFlag === GiftCardKind.TICKET;
  // "12.5" in GBP becomes 1250 minor units and then the number 12.5, and so does "12.50", which
  // lets the set below keep just one of them. Text that yields no amount counts as 0.
  const amounts = values.amount.map((typed) =>
    Number(minorToDecimal(parseAmountToMinor(typed, currency, locale) ?? 0, currency)),
  );
  return {
    imageUrl: null,
    amount: isTicket ? null : [...new Set(amounts)],
    ticketGroupId: isTicket ? values.ticketGroupId : null,
    groupItemPrice: (isTicket && values.groupItemPrice) || 0,
    duration,
    requiresShipping,
    enabled,
  };
}
