/*
 * Decides which ready-made prompts are offered on a page. The location is tested against an
 * ordered list of patterns, and the first match supplies the whole set; a page that matches none
 * gets the general set. A prompt holds no wording, only a key for its translations, an icon, and
 * marks that tell where it may be offered and whether files go with it.
 */
import type { IconName } from "@/kit/icons/Icon";

export interface QuickPrompt {
  /**
   * Picks the label and the prompt under `quickPrompts` in the translations. It is also the React
   * key, so it may stand only once in a page's list.
   */
  key: string;
  icon: IconName;
  /** It takes the composer's attachments along. */
  flyer?: boolean;
  /** It is offered only where the assistant may make changes. */
  writes?: boolean;
}

const chip = (key: string, icon: IconName, marks?: Pick<QuickPrompt, "flyer" | "writes">): QuickPrompt => ({
  key,
  icon,
  ...marks,
});

const FROM_FLYER = { flyer: true, writes: true };
const ENABLE_REFUNDS = chip("enableRefunds", "refund", { writes: true });

/**
 * Order matters. `/brand/12/customers` fits both brand patterns, so the narrower one stands first,
 * or the general brand prompts would win. Likewise `/event/12/orders?step=2` gets the orders
 * prompts, although the last pattern fits it too.
 */
const BY_PAGE: [RegExp, QuickPrompt[]][] = [
  [
    /^\/event\/\d+\/orders\b/,
    [
      chip("recentOrders", "orders-active"),
      chip("findOrder", "input-search"),
      chip("ticketsSold", "tickets-active"),
      chip("summarizeOrders", "info"),
    ],
  ],
  [
    /^\/event\/\d+\/details\b/,
    [
      chip("summarizeEvent", "events-active"),
      chip("ticketTypes", "tickets-active"),
      chip("eventReadyToPublish", "tick-circle"),
      ENABLE_REFUNDS,
    ],
  ],
  [
    /^\/event\/\d+\/tickets\b/,
    [chip("stockLeft", "tickets-active"), chip("listTicketPrices", "ticket"), chip("addOns", "plus")],
  ],
  [/^\/event\/\d+\/settings\b/, [chip("eventSettings", "settings"), ENABLE_REFUNDS]],
  [
    /^\/brand\/\d+\/customers\b/,
    [
      chip("findCustomerBrand", "input-search"),
      chip("topCustomers", "customers"),
      chip("mostRecentOrder", "orders-active"),
    ],
  ],
  [
    /^\/brand\/\d+/,
    [
      chip("createEventBrand", "events-active", { writes: true }),
      chip("createEventFromFlyerBrand", "events-active", FROM_FLYER),
      chip("analyseStatsBrand", "statistics-active"),
      chip("mostRecentEventBrand", "events-active"),
    ],
  ],
  [
    /^\/events?\/(new|create)\b|^\/events?\/.*step=/,
    [
      chip("createFromFlyerWizard", "events-active", FROM_FLYER),
      chip("requiredFields", "info"),
      chip("fillWizardStep", "intelligence-active"),
    ],
  ],
];

const ELSEWHERE = [
  chip("howDidItGo", "trophy"),
  chip("upcomingEvents", "events-active"),
  chip("salesChart", "statistics-active"),
  chip("whatCanYouDo", "question"),
];

/** For a path with its query. */
export const quickPromptsForPath = (location: string): QuickPrompt[] =>
  BY_PAGE.find(([page]) => page.test(location))?.[1] ?? ELSEWHERE;
