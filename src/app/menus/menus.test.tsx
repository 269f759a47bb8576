/*
 * Checks the menus together with the real route table, the English texts and the role rules, with
 * no mocks, so a changed right or a renamed page shows up here. Small builders make a viewer with
 * a given role or brand standing; `offered` then reduces a menu to the pages that this viewer
 * would see. Most tests compare the titles of those pages.
 */
import { afterEach, expect, test } from "vitest";
import { normalizeEventResource, type Event } from "@/kernel/events/event";
import type { Brand } from "@/kernel/brands/brand";
import { appConfig } from "@/kernel/config";
import { pagesOf, titleKey, visibleItems, type NavItem } from "@/kernel/frame/navigation/nav-item";
import { sectionOfPath } from "@/kernel/frame/navigation/page-info";
import type { WhiteLabelEntry } from "@/kernel/frame/white-label";
import { pathGroups } from "@/kernel/roles/path-groups";
import { testUser } from "@/test/users";
import nav from "../../../locales/en-GB/nav.json";
import { routeAt, routes } from "../route-table";
import { buildBrandAdsGroup, buildBrandSocialGroup, getBrandMenuItems } from "./brand-menu";
import { getEventMenuItems } from "./event-menu";
import { buildTourMenuItems, getMainMenuItems } from "./main-menu";

const staff = testUser({ ksStaff: true, ksRole: "ks_support_admin" });

/**
 * Without a role, the user has no standing on the event, so whatever is offered comes from the
 * user's own roles.
 */
const eventWith = (role?: string): Event => ({
  ...normalizeEventResource({ type: "event", id: "7", attributes: {} }),
  self: { id: "1", role, workspaceRole: null },
});

/**
 * Filters twice, since a visible group can hold hidden pages. An entry without a group counts as
 * its own page, which is how Marketing Integrations gets into the lists below.
 */
const offered = (groups: NavItem[]) => visibleItems(groups).flatMap((group) => visibleItems(pagesOf(group)));

const eventPages = (role?: string, user = testUser(), configs?: WhiteLabelEntry, path = "/event/7") =>
  offered(getEventMenuItems({ viewer: { user, event: eventWith(role) }, itemId: "7", path, configs }));

/**
 * The id is set after the spread, so that no given standing can make it differ from `itemId`.
 */
const onBrand = (standing: Partial<Brand>, path = "/brand/7", user = testUser()) => ({
  viewer: { user, brand: { ...standing, id: "7" } as Brand },
  itemId: "7",
  path,
  isBankingActive: true,
});

const titles = (items: NavItem[] = []) => items.map(({ title }) => title);

// The configuration object is shared by all tests, so a flag switched off in one would otherwise
// stay off in the next.
afterEach(() => void (appConfig.ROLLOUT_FLAGS_OFF = ""));

test("every menu entry has a route and a text", () => {
  const inputs = { viewer: { user: staff, event: eventWith() }, itemId: "7", path: "/" };
  const entries = getMainMenuItems({
    ...inputs,
    eventGroups: getEventMenuItems(inputs),
    brandGroups: getBrandMenuItems(onBrand({}, "/", staff)),
  });
  // Hidden entries are checked as well, because nothing here filters by `visible`.
  const all = [...entries.flatMap((entry) => [entry, ...pagesOf(entry)]), ...buildTourMenuItems(inputs)];
  // Comparing the leftovers with an empty list makes a failure print the offending entries.
  expect(all.filter(({ href }) => !routeAt(href))).toEqual([]);
  const keys = Object.keys(nav.titles).map((key) => `titles.${key}`);
  // Entries with a `navKey` are exempt, as their text isn't looked up by title here.
  expect(titles(all.filter(({ title, navKey }) => !navKey && !keys.includes(titleKey(title))))).toEqual([]);
});

test("every page of an event, brand or tour names a right on it", () => {
  // A route such as `/event/:id/orders` must ask for a right starting with `event` or with
  // `staff`. Routes without a right, or whose section has no page, are passed over.
  const misnamed = routes.filter(({ path, right }) => {
    const section = sectionOfPath(path);
    return right && section?.page && !right.startsWith(section.kind) && !right.startsWith("staff");
  });
  expect(misnamed.map(({ path }) => path)).toEqual([]);
});

// The lists are exact and in menu order, so a page that is newly offered to a role fails here too.
// The role `staff` is one on the event; the user is an ordinary one.
test.each([
  ["support", ["Orders", "Check-in"]],
  ["promoter", ["Performance", "My Commission", "Check-in", "Marketing Assets"]],
  ["limited_support", ["Orders", "Check-in"]],
  ["staff", ["Check-in"]],
  ["curator", ["Invitations", "Guest Tickets", "Marketing Assets"]],
  ["producer", ["Performance", "Marketing Assets", "Workspace", "Hotels", "Flights", "Bookings"]],
  ["agent", ["Marketing Assets"]],
])("the pages of an event for the role %s", (role, pages) => expect(titles(eventPages(role))).toEqual(pages));

// An unset flag counts as on, only false withdraws the page, and an owner isn't offered it even
// when the flag is true.
test.each([
  ["promoter", undefined, true],
  ["promoter", false, false],
  ["owner", true, false],
])(
  "a %s is offered their commission, which the brand pays (%s): %s",
  (role, flagEnablePromoterCommission, isOffered) => {
    const event = eventWith(role);
    // Copies the owner rather than changing the object that normalising returned.
    event.owner = { ...event.owner, flagEnablePromoterCommission };
    const groups = getEventMenuItems({ viewer: { user: testUser(), event }, itemId: "7", path: "/event/7" });
    expect(titles(offered(groups)).includes("My Commission")).toBe(isOffered);
  },
);

test("no role is offered an editing page that it would be refused", () => {
  // Runs eight combinations, since being platform staff may open pages that the event role alone
  // would not.
  for (const user of [testUser(), staff])
    for (const role of ["producer", "stats", "promoter", "onsite"])
      expect(eventPages(role, user).filter(({ href }) => pathGroups.isEditLevelPath(href))).toEqual([]);
});

test("what a flag holds back, only staff see, marked as such", () => {
  const experiments = (pages: NavItem[]) => pages.find(({ title }) => title === "Experiments");
  expect(experiments(eventPages("admin"))).toMatchObject({ staffOnly: false });
  expect(experiments(eventPages(undefined, staff))).toMatchObject({ staffOnly: false });
  // The flag is read whenever a menu is built, so the same two calls now give different results:
  // the admin loses the page, and staff keep it with the mark.
  appConfig.ROLLOUT_FLAGS_OFF = "experiments";
  expect(experiments(eventPages("admin"))).toBeUndefined();
  expect(experiments(eventPages(undefined, staff))).toMatchObject({ staffOnly: true });
});

test("a partner can hide the support contacts from admins, but not from support staff", () => {
  const configs = { appearance: { isSupportVisible: false } };
  expect(titles(eventPages("admin", testUser(), configs))).not.toContain("Contacts");
  expect(titles(eventPages(undefined, staff, configs))).toContain("Contacts");
});

test.each([
  ["/event/7/travel", "Hotels"],
  ["/event/7/v2/orders/17", "Orders"],
  ["/event/7/marketing-assets", "Marketing Assets"],
])("%s is the page %s", (path, title) => {
  // Expecting a list of one also catches a second entry being active for the same path.
  expect(titles(eventPages("owner", testUser(), undefined, path).filter(({ active }) => active))).toEqual([title]);
});

test("a brand's tab Email Templates leads on to the templates of its messages, and stays the current one", () => {
  // This path lies below Messaging as well, so the test fails if that entry isn't held back.
  const pages = offered(getBrandMenuItems(onBrand({ isMarketing: true }, "/brand/7/messaging/templates")));
  expect(titles(pages.filter(({ active }) => active))).toEqual(["Email Templates"]);
});

test.each<[string, Partial<Brand>, string[]]>([
  ["a member", {}, []],
  [
    "a marketer",
    { isMarketing: true },
    [
      "Messaging",
      "Email Templates",
      "Overview",
      "Campaigns",
      "Ad Accounts",
      "Facebook Ads",
      "Marketing Integrations",
      "Ticket Designs",
    ],
  ],
])("the pages of a brand for %s", (_, standing, more) => {
  // Offered to a plain member too. The banking pages are absent although `isBankingActive` is
  // true, because the brand itself isn't enabled for banking.
  const everybodys = ["Events", "Customers", "Demographics", "Geographics", "Marketing Assets"];
  const pages = titles(offered(getBrandMenuItems(onBrand(standing))));
  // Both sides are sorted, because a marketer's extra pages are scattered between the common ones
  // in the menu.
  expect(pages.toSorted()).toEqual([...everybodys, ...more].toSorted());
});

// The unknown role shows the fallback: the group is hidden and empty, yet its address is still a
// page of the brand.
test.each([
  ["limited_stats", true, "/brand/7/social/fans", ["Social Fans"]],
  ["unknown", false, "/brand/7/social/overview", []],
])("the social group of the role %s", (socialRole, visible, href, children) => {
  const group = buildBrandSocialGroup(onBrand({ socialRole, hasSocialAccess: true, flagEnableSocial: true }));
  expect({ ...group, children: titles(group.childGroup) }).toMatchObject({ visible, href, children });
});

test("an unknown page of the ads console counts as its overview", () => {
  // The group must be visible as well, since the active tab would otherwise be marked in a menu
  // nobody sees.
  const { visible, childGroup } = buildBrandAdsGroup(onBrand({ isMarketing: true }, "/brand/7/ads/unknown"));
  expect(visible).toBe(true);
  expect(titles(childGroup?.filter(({ active }) => active))).toEqual(["Overview"]);
});
