/*
 * Decides which tabs of the performance page a user gets on an event, and in what order. The title
 * map is the single source: its keys give the tab type and the order, and performanceTabs filters
 * them by the partner's appearance settings and the event's flags. Promoters skip that filter and
 * get a short list of their own.
 */
import type { Event } from "@/kernel/events/event";
import { commissionOf } from "@/kernel/roles/promoter-commission";

/** Each tab's path, in order, with its title's key below "performance.tabs". */
export const TAB_TITLES = {
  "ticket-sales": "title_sales",
  "sales-by-ticket-type": "title_releasebreakdown",
  "add-ons": "title_addons",
  "tickets-in-carts": "locked_tickets",
  "waiting-list": "title_waitinglist",
  "ticket-resale": "title_resale",
  "sales-by-promoter": "title_promoter",
  "pre-registration": "title_preregistration",
  "sales-by-promo-code": "title_discount",
  "payment-plans": "title_payment_plans",
  "box-office-sales": "title_boxofficesales",
  "additional-charges": "title_additionalcharges",
  "sales-by-password": "title_password",
  rsvp: "title_rsvp",
  "alternative-views": "title_alternative_views",
  "my-commission": "title_my_commission",
};

export type TabPath = keyof typeof TAB_TITLES;

/** The tabs that this user gets on this event; `appearance` is the white-label partner's. */
export function performanceTabs(event: Event, appearance: Record<string, unknown> = {}): TabPath[] {
  if (event.self?.role === "promoter")
    return [
      "ticket-sales",
      "sales-by-ticket-type",
      ...(commissionOf(event.owner).hasCommission ? ["my-commission" as const] : []),
    ];
  // Only an exact false hides a tab. A path that isn't listed, or a partner setting that is
  // missing, leaves it shown.
  const isShown: Partial<Record<TabPath, unknown>> = {
    "payment-plans": appearance.showPaymentPlans,
    "add-ons": appearance.showAddOns,
    "pre-registration": appearance.showPreregistration,
    "box-office-sales": appearance.showBoxOfficeSales,
    rsvp: appearance.showRSVP,
    "alternative-views": !!event.hasAlternativeViews,
    "waiting-list": !!(event.flagEnableWaitingList || event.flagEnableAddOnWaitingList),
    "ticket-resale": event.flagResaleEnabled,
    "my-commission": false,
  };
  // Object.keys returns plain strings, hence the cast; it keeps the order in which the titles are
  // written.
  return (Object.keys(TAB_TITLES) as TabPath[]).filter((path) => isShown[path] !== false);
}
