import { performancePath, PromoCodeSalesRow } from "@/analytics/performance-service";
import { apiClient } from "@/kernel/api/api-client";
import { anything, numberOrNull, textOr } from "@/kernel/api/fallback-fields";
import { isObject, readRecord, readText } from "@/kernel/api/loose-values";
import {
  field,
  id,
  list,
  moment,
  number,
  optional,
  parse,
  readAnswer,
  record,
  text,
  whereSent,
  type Infer,
} from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { saveDownload } from "@/kernel/downloads/save-file";
import type { Attempt } from "@/kernel/form/useWrite";

/** A percentage, or an amount in major units. */

const PromotionDiscount = record({
  id: optional(text),
  ticketTypeID: text,
  ticketName: text,
  /** Any kind but "none" and "percentage" is an amount, held per currency. */
  discountType: textOr("none"),
  discountValue: numberOrNull,
  quantityLimit: optional(number),
  currencies: list(record({ currency: text, discountValue: numberOrNull })),
});
export type PromotionDiscount = Infer<typeof PromotionDiscount>;

const SentPromotion = record({
  id,
  name: text,
  codes: list(text),
  promoCodeTokens: anything,
  /** On the venue's clock. */
  startDate: moment,
  endDate: moment,
  sharedQuantityLimit: optional(number),
  autoApplyMinQuantity: optional(number),
  items: list(PromotionDiscount),
});

/**
 * The tokens of the codes' links, which come as pairs, in the codes' order or under the codes' names. A token without its
 * code may be that of any.
 */
function codeTokensIn(sent: unknown, codes: string[]) {
  const linkOf = (code: unknown, token: unknown) => ({ code: readText(code) ?? "", token: readText(token) ?? "" });
  if (!Array.isArray(sent)) return Object.entries(readRecord(sent)).map(([code, token]) => linkOf(code, token));
  if (sent.some(isObject)) return sent.map(readRecord).map(({ code, token }) => linkOf(code, token));
  return sent.map((token, place) => linkOf(sent.length === codes.length && codes[place], token));
}

export const Promotion = field((value) => {
  const { promoCodeTokens, ...promotion } = parse(SentPromotion, value);
  return { ...promotion, promoCodeTokens: codeTokensIn(promoCodeTokens, promotion.codes) };
});
export type Promotion = Infer<typeof Promotion>;

export const promotionsPath = (eventId: string) => `events/${eventId}/relationships/promotions`;

export const promotionsQuery = (eventId: string) => listQuery({ path: promotionsPath(eventId), of: Promotion });

/** What each code has sold; nothing where the platform doesn't tell it. */
export const redemptionsQuery = (eventId: string) =>
  recordQuery({
    path: performancePath(eventId),
    params: { section: "promo_code_sales" },
    of: record(whereSent({ promo_code_sales: list(PromoCodeSalesRow) })),
  });

const bodyOf = (eventId: string, fields: object) => ({
  data: { ...fields, type: "promotion", relationships: { event: { data: { type: "event", id: eventId } } } },
});

export const createPromotion = (eventId: string, payload: object, attempt: Attempt) =>
  apiClient.post("promotions", bodyOf(eventId, payload), attempt);

export const updatePromotion = (promotionId: string, eventId: string, payload: object, attempt: Attempt) =>
  apiClient.patch(`promotions/${promotionId}`, bodyOf(eventId, { ...payload, id: promotionId }), attempt);

/** The platform deletes no promotion: it is switched off for good. */
export const disablePromotion = (promotionId: string, eventId: string, payload: object, attempt: Attempt) =>
  updatePromotion(promotionId, eventId, { ...payload, enabled: false }, attempt);

/** A new token ends the code's last one. */
export async function generatePromotionToken(eventId: string, promotionId: string, code: string): Promise<string> {
  const path = `event/${eventId}/promotion/${promotionId}/generate-promotion-token/${encodeURIComponent(code)}`;
  return readAnswer(record({ token: id }), await apiClient.get(path)).token;
}

export async function exportPromotion(eventId: string, promotionId: string): Promise<void> {
  const file = await apiClient.get<Blob>(`event/${eventId}/promotions/${promotionId}/export`, { responseType: "blob" });
  saveDownload(file, `promotion_${promotionId}.csv`);
}
