/*
 * Works out what the promotion screens show from stored data: a code's public link, a promotion's
 * status, the wording of a discount and the partner's settings.
 */
import type { TFunction } from "i18next";
import { buildPublicEventUrl, type Event } from "@/kernel/events/event";
import { hasPassed } from "@/kernel/events/event-time";
import { fillPlaceholders } from "@/kernel/format/text";
import type { Format } from "@/kernel/format/useFormat";
import { getPathConfig } from "@/kernel/frame/path-config";
import type { Discount } from "./promotion-form";
import type { Promotion } from "../promotion-service";

/** What a partner's domain has set for the page. */
export function getPromotionConfig() {
  const page = getPathConfig(location.pathname);
  // Without a `Promotion` child, the settings are read from the page itself.
  const { appearance, children } = page.children?.Promotion ?? page;
  return { canExport: !!appearance?.showExportPromoButton, urlTemplate: children?.TagsField?.messages?.promotionUrl };
}

/** The event's page with the code filled in. A template takes the event's slug, then the code. */
export function promotionUrlOf(event: Event, code: string, template?: string): string {
  const { slug, externalEventPartnerDomain: partner } = event;
  // Encoded before either branch, since a code may hold letters such as É.
  const promo = encodeURIComponent(code);
  if (template) return fillPlaceholders(template, [slug, promo]);
  const page = buildPublicEventUrl(partner ? { consumerSite: `${partner}/events/${slug}` } : event);
  // An address that already has a query gets `&promo=`, any other `?promo=`.
  return `${page}${page.includes("?") ? "&" : "?"}promo=${promo}`;
}

export function statusOf({ startDate, endDate }: Promotion, timezone: string | undefined, now: number) {
  // Tested first, because a promotion past its end is usually past its start too and would
  // otherwise pass for live.
  if (hasPassed(endDate, timezone, now)) return "ended";
  return startDate && !hasPassed(startDate, timezone, now) ? "scheduled" : "live";
}

/** One line, or one for each currency of an amount. */
export function formatDiscountValue(
  discount: Discount,
  format: Format,
  t: TFunction<"events", "promotions">,
): string[] {
  const { discountType, percentage, amounts } = discount;
  if (discountType === "none") return [t("types.none")];
  if (discountType === "percentage")
    return [t("off", { value: format.percent(percentage ?? 0, { maximumFractionDigits: 2 }) })];
  // A null amount becomes an empty array and disappears: GBP filled in and JPY null give one line,
  // and all null give none.
  return Object.entries(amounts).flatMap(([currency, amount]) =>
    amount === null ? [] : t(discountType === "price" ? "setPrice" : "off", { value: format.money(amount, currency) }),
  );
}
