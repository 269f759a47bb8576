/**
 * Turns a path into the record it shows, the page within that record and a set of flags.
 * `getPageInfoData` takes id and page from `sectionOfPath`, which leaves the page's name to
 * `pageOf`, and works out the flags from the whole path. Nothing is stored, so the same path gives
 * the same answer.
 */
type SectionKind = "event" | "brand" | "tour";

// Pages below these count as the page itself.
const PAGES_WITH_SUBPAGES: Record<SectionKind, string[]> = {
  event: ["orders", "marketing-assets", "embeds", "accommodation", "site", "travel", "management"],
  brand: ["marketing-assets", "embeds", "ticket-designs", "customers", "banking/events", "banking/payment-batches"],
  tour: [],
};

/**
 * For an event, "v2/orders/17" first loses "v2/" and then shortens to "orders". The slash in the
 * comparison keeps a page such as "sitemap" from counting as "site".
 */
function pageOf(kind: SectionKind, rest: string): string {
  const page = kind === "event" ? rest.replace(/^v2\//, "") : rest;
  if (kind === "brand" && page.startsWith("intelligence/concierge")) return "intelligence/concierge/widgets";
  return PAGES_WITH_SUBPAGES[kind].find((parent) => page.startsWith(`${parent}/`)) ?? page;
}

/** The event, brand or tour that a path shows, and which of its pages. */
export function sectionOfPath(path: string): { kind: SectionKind; itemId: string; page: string } | null {
  // The leading slash yields an empty first piece, which is skipped. An address without an id, or
  // with "new" in its place, has no section.
  const [, first, itemId, ...rest] = path.split("/");
  const kind = (["event", "brand", "tour"] as const).find((each) => each === first);
  return kind && itemId && itemId !== "new" ? { kind, itemId, page: pageOf(kind, rest.join("/")) } : null;
}

export const isAtOrBelow = (path: string, base: string): boolean => path === base || path.startsWith(`${base}/`);

/** What the navigation knows of a path. */
export function getPageInfoData({ path }: { path: string }) {
  const { itemId = "", page = "" } = sectionOfPath(path) ?? {};
  // `isHome` is true when none of these flags is, so a flag added here also narrows `isHome`;
  // those added in the result below don't. Several can hold at once: "/brand/5/ads" is both a
  // brand page and an ads page.
  const areas = {
    isEventPage: isAtOrBelow(path, "/event"),
    isEventsPage: isAtOrBelow(path, "/events"),
    isBrandPage: isAtOrBelow(path, "/brand"),
    isBrandsPage: isAtOrBelow(path, "/brands"),
    isIntelligencePage: isAtOrBelow(path, "/intelligence"),
    isTeamPage: path.includes("/team"),
    isTourPage: path.includes("/tour"),
    isAccountPage: path.includes("/account"),
    isAdsPage: path.includes("/ads"),
    isReferralPage: path.includes("/referral"),
    isUsersPage: path === "/users",
    isDraftEventsPage: path === "/draft-events",
    isExperiencesPage: path === "/experiences",
  };
  return {
    itemId,
    page,
    ...areas,
    isHome: !Object.values(areas).includes(true),
    isNewEventPage: isAtOrBelow(path, "/events/new") || isAtOrBelow(path, "/events/new-online"),
    isNewBrandPage: path === "/brands/new" || path === "/brand/new",
    isToursPage: path === "/tours",
    isNewTourPage: path === "/tours/new",
  };
}

export type PageInfo = ReturnType<typeof getPageInfoData>;
