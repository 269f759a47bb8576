/*
 * Builds the rows that a new local world starts from: users, permissions, workspace roles, tours,
 * brands and events. Rows refer to one another by fixed string ids, so a person, brand or event
 * renamed by id has to change in every list that names it. Constant tables hold the content, and
 * the seed functions turn them into rows on each call. Event dates aren't stored but worked out
 * from the moment passed in, so past and coming shows keep their distance from today. The same
 * moment must be passed again to find the same dates later.
 */
import { DAY, HOUR } from "./clock.ts";
import { slugOf } from "./names.ts";
import type { PermissionRow, Role, WorkspaceRoleRow } from "./teams.ts";
import { toApiTime } from "./times.ts";
import type { BrandRow, EventRow, TourRow, UserRow } from "./world.ts";
import { DEFAULT_LADDER } from "./marketing/rewards/default-ladder.ts";

/** The account that `npm start` prints. */
export const DEMO = { email: "mara@lanternhall.example", password: "lantern-hall" };

/**
 * Fills in a complete user row, then spreads the extra fields over it. The spread is shallow, so a
 * nested object is replaced and not merged: passing an empty clientRoles takes createTour away. A
 * field left out of the extras keeps its default, such as a verified state and the shared demo
 * password.
 */
const person = (
  id: string,
  firstName: string,
  lastName: string,
  email: string,
  more: Partial<UserRow> = {},
): UserRow => ({
  id,
  email,
  firstName,
  lastName,
  password: DEMO.password,
  locale: "en-GB",
  timeZone: "Europe/London",
  imageURL: null,
  createdAt: "2024-03-02 09:00:00",
  verifyInfo: { status: "verified" },
  clientRoles: { createTour: true },
  ksStaff: false,
  ksRole: null,
  isSuperAdmin: false,
  intelligenceFeatures: "all",
  flagEnablePasskeys: true,
  ...more,
});

const member = (id: string, firstName: string, lastName: string) =>
  person(id, firstName, lastName, `${firstName.toLowerCase()}@lanternhall.example`, { clientRoles: {} });

/**
 * The extras are spread after the two staff fields, so they can override those as well. Since
 * clientRoles isn't touched, staff keep createTour from the defaults unless the extras say
 * otherwise.
 */
const staffer = (id: string, firstName: string, lastName: string, ksRole: string, more: Partial<UserRow> = {}) =>
  person(id, firstName, lastName, `${firstName.toLowerCase()}@kestrune.example`, { ksStaff: true, ksRole, ...more });

/** Somebody for each role in the team of Lantern Hall, and for each of the platform's own. All have the demo password. */
export const USERS = {
  owner: person("1", "Mara", "Lindqvist", DEMO.email),
  admin: person("2", "Tobias", "Okafor", "tobias@lanternhall.example", { twoFactorCode: "246810" }),
  promoter: person("3", "Ines", "Ferreira", "ines@promoters.example", { verifyInfo: null, clientRoles: {} }),
  doorStaff: person("4", "Jonas", "Weber", "jonas@door.example", { clientRoles: {} }),
  producer: member("21", "Callum", "Reid"),
  stats: member("22", "Hana", "Sato"),
  limitedStats: member("23", "Luca", "Moretti"),
  curator: member("24", "Amara", "Diallo"),
  support: member("25", "Freya", "Holm"),
  limitedSupport: member("26", "Dev", "Patel"),
  onsite: member("27", "Rhys", "Morgan"),
  marketing: member("28", "Yasmin", "Haddad"),
  agent: member("29", "Felix", "Novak"),

  /** On the teams of two events only, with a role of their own in the workspace. */
  finance: member("51", "Marta", "Kowal"),
  crew: member("52", "Aidan", "Byrne"),
  artistRep: person("53", "Zofia", "Lang", "zofia@brightmast.example", { clientRoles: {} }),
  readOnly: member("54", "Henrik", "Dahl"),
  showCaller: member("55", "Talia", "Monroe"),

  /** They work on the social media too. */
  socialSupport: member("81", "Noor", "Rahman"),
  socialCurator: member("82", "Oskar", "Lind"),
  socialPromoter: member("83", "Pia", "Costa"),
  socialStats: member("84", "Quentin", "Marsh"),
  socialLimitedStats: member("85", "Rosa", "Villar"),

  /** Works for a lender, and is in nobody's team. */
  capitalProvider: person("41", "Beatrix", "Amsel", "beatrix@fernbank.example", {
    clientRoles: {},
    capitalProviderPortal: true,
  }),

  platformStaff: staffer("9", "Priya", "Nair", "ks_support_admin", { capabilities: ["event_status:reinstate"] }),
  platformSupport: staffer("31", "Owen", "Clarke", "ks_support"),
  platformClientSupport: staffer("32", "Lena", "Fischer", "ks_client_support"),
  platformClientAdmin: staffer("33", "Marco", "Silva", "ks_client_support_admin"),
  platformTeamSupport: staffer("34", "Nina", "Berg", "ksr_support"),
  platformAdvancedSupport: staffer("35", "Theo", "Marsh", "ksr_support_advanced"),
  platformTeam: staffer("36", "Greta", "Olsen", "ksr_team"),
  platformDeveloper: staffer("37", "Kofi", "Mensah", "ks_developer"),
  superAdmin: staffer("38", "Ada", "Whitlock", "ksr_team", { isSuperAdmin: true }),
};

/** Those who work on one tour or event only, or used to work here. */
const freelancers = [
  person("61", "Sasha", "Ivanova", "sasha@roadcrew.example"),
  person("62", "Ewan", "Price", "ewan@door.example"),
  person("63", "Tilda", "Brandt", "tilda@roadcrew.example"),
  person("901", "Nora", "Vance", "nora@pressoffice.example"),
  person("902", "Idris", "Bello", "idris@harbourguard.example"),
];

/**
 * The deep copy gives every caller rows of its own. Without it, a changed name or password in one
 * world would also change USERS and show up in the next world made in the same process.
 */
export const seedUsers = (): UserRow[] => structuredClone([...Object.values(USERS), ...freelancers]);

/**
 * The position in this list becomes the permission's id: the first row is "1" and the last of the
 * 23 is "23". Add new rows at the end, as one in the middle renumbers all that follow. A person
 * may appear once for each brand, with a different role in each, as the owner of brand 10 is an
 * admin in brand 11.
 */
const brandTeams: [brandId: string, user: UserRow, role: Role, worksOnSocial?: true][] = [
  ["10", USERS.owner, "owner"],
  ["10", USERS.admin, "admin"],
  ["10", USERS.producer, "producer"],
  ["10", USERS.stats, "stats"],
  ["10", USERS.limitedStats, "limited_stats"],
  ["10", USERS.promoter, "promoter"],
  ["10", USERS.curator, "curator"],
  ["10", USERS.support, "support"],
  ["10", USERS.limitedSupport, "limited_support"],
  ["10", USERS.doorStaff, "staff"],
  ["10", USERS.onsite, "onsite"],
  ["10", USERS.marketing, "marketing"],
  ["10", USERS.agent, "agent"],
  ["11", USERS.owner, "admin"],
  ["11", USERS.admin, "producer"],
  ["16", USERS.owner, "owner"],
  ["16", USERS.admin, "admin"],
  ["17", USERS.owner, "owner"],
  ["10", USERS.socialSupport, "support", true],
  ["10", USERS.socialCurator, "curator", true],
  ["10", USERS.socialPromoter, "promoter", true],
  ["10", USERS.socialStats, "stats", true],
  ["10", USERS.socialLimitedStats, "limited_stats", true],
];

/**
 * Each person carries two roles: the first goes into the event permission, the second into the
 * workspace row. They needn't match in name, as the artist_rep who is a curator on the event
 * shows.
 */
const workspaceTeam: [user: UserRow, role: Role, workspaceRole: WorkspaceRoleRow["role"]][] = [
  [USERS.finance, "stats", "finance"],
  [USERS.crew, "staff", "crew"],
  [USERS.artistRep, "curator", "artist_rep"],
  [USERS.readOnly, "limited_stats", "readonly"],
  [USERS.showCaller, "staff", "show_caller"],
];

/**
 * Crosses the two events with the five people, which makes ten places. The id joins event and
 * user, so "101" and "51" give "10151". Both seedWorkspaceRoles and seedPermissions read this
 * list, so a person's permission and workspace role for an event carry the same id.
 */
const workspacePlaces = ["101", "108"].flatMap((eventId) =>
  workspaceTeam.map(([{ id }, role, workspaceRole]) => ({
    id: eventId + id,
    eventId,
    userId: id,
    role,
    workspaceRole,
  })),
);

/**
 * Takes the workspace role under the name role and leaves the permission role of the same place
 * behind. Mixing up the two would put a value such as "stats" where "finance" belongs.
 */
export const seedWorkspaceRoles = (): WorkspaceRoleRow[] =>
  workspacePlaces.map(({ id, eventId, userId, workspaceRole: role }) => ({ id, eventId, userId, role, stageId: null }));

/**
 * Joins three sources whose ids mustn't meet: the brand teams count up from "1", the rows written
 * out here run from "101" to "107", and the workspace places have five digits. The brand list
 * therefore has to stay at 100 rows or fewer. User 63 has only rows that aren't enabled, which
 * makes a former colleague. A row's scopeId is a brand, tour or event id according to its scope.
 */
export const seedPermissions = (): PermissionRow[] => [
  ...brandTeams.map(
    ([scopeId, user, role, worksOnSocial], place) =>
      ({
        id: String(place + 1),
        userId: user.id,
        scope: "brand",
        scopeId,
        role,
        worksOnSocial,
        enabled: true,
      }) as const,
  ),
  { id: "101", userId: "61", scope: "tour", scopeId: "20", role: "admin", enabled: true },
  { id: "102", userId: USERS.producer.id, scope: "tour", scopeId: "20", role: "producer", enabled: true },
  { id: "103", userId: "62", scope: "event", scopeId: "102", role: "staff", enabled: true },
  { id: "104", userId: "63", scope: "tour", scopeId: "20", role: "stats", enabled: false },
  { id: "105", userId: "63", scope: "brand", scopeId: "10", role: "support", enabled: false },
  { id: "106", userId: "901", scope: "event", scopeId: "101", role: "onsite", enabled: true },
  { id: "107", userId: "902", scope: "event", scopeId: "101", role: "onsite", enabled: true },
  ...workspacePlaces.map(
    ({ id, eventId, userId, role }) => ({ id, userId, scope: "event", scopeId: eventId, role, enabled: true }) as const,
  ),
];

/**
 * The event ids must exist among the sketches below. The second tour lists its six by date, from
 * day -95 for event 110 to day 72 for event 109, not by number. Tour "20" is also the scope of
 * several permissions, so its id can't change alone.
 */
export const seedTours = (): TourRow[] => [
  { id: "20", displayName: "The Velvet Foxes on Tour", slug: "velvet-foxes", ownerId: "10", eventIds: ["102"] },
  {
    id: "21",
    displayName: "A Season of Lights",
    slug: "season-of-lights",
    description: "<p>Six evenings, from Bristol to Kyoto.</p>",
    ownerId: "10",
    eventIds: ["110", "107", "101", "103", "104", "109"],
  },
];

/**
 * Brands "10" and "11" own the events sketched below, while "16" and "17" have a team but no event
 * from this list. Optional fields and flags are left out where a brand doesn't have them, so a
 * reader of these rows must allow for undefined.
 */
export const seedBrands = (): BrandRow[] => [
  {
    id: "10",
    displayName: "Lantern Hall",
    slug: "lantern-hall",
    taxId: "GB 123 4567 82",
    externalSupportEmail: "help@lanternhall.example",
    internalSupportEmail: "mara@lanternhall.example",
    country: "uk",
    currency: "GBP",
    imageURL: null,
    flagIsStripeConnectExistingEnabled: true,
    flagIsStripeConnectFullEnabled: true,
    flagEnableVaultActionCenter: true,
    isBankingEnabled: true,
  },
  {
    id: "11",
    displayName: "Northlight Festivals",
    slug: "northlight-festivals",
    taxId: "GB 987 6543 21",
    country: "uk",
    currency: "GBP",
    imageURL: null,
  },
  // Neither has a bank account yet. The first opens one through a financial profile, the second through the short form.
  {
    id: "16",
    displayName: "Riverside Sessions",
    slug: "riverside-sessions",
    country: "us",
    currency: "USD",
    imageURL: null,
    isBankingEnabled: true,
    flagEnableFinancialProfiles: true,
  },
  {
    id: "17",
    displayName: "Tidewater Theatre",
    slug: "tidewater-theatre",
    country: "uk",
    currency: "GBP",
    imageURL: null,
    isBankingEnabled: true,
  },
];

/**
 * One object serves each event that keeps the default currency, as seedEvents puts it in without
 * copying. Treat it as read-only, or a change for one event reaches the others.
 */
const pounds = { currency: "GBP", decimal_places: 2, symbol: "£" };
const euros = { currency: "EUR", decimal_places: 2, symbol: "€" };
/**
 * The yen has no smaller unit, hence no decimal places. Code that assumes two would show amounts
 * for the Kyoto event a hundred times too small.
 */
const yen = { currency: "JPY", decimal_places: 0, symbol: "¥" };

/**
 * The short form of an event. What is written here is only what differs between events; seedEvents
 * derives the dates and fills in the other fields.
 */
interface Sketch {
  /**
   * Tours, permissions and workspace places refer to this id. It also ends the preview key, as in
   * preview-101, and the id "104" alone switches on the fixed quota flag.
   */
  id: string;
  /**
   * Slug, short name and description are all derived from it, so a new name changes the event's
   * slug too.
   */
  name: string;
  /** Days from today to the start. */
  days: number;
  /**
   * Counted from midnight UTC on the day, so 20 means 20:00 UTC whatever time zone the event
   * names.
   */
  hour: number;
  /**
   * Length of the event. A festival's 60 hours from noon on Friday end at midnight as Sunday turns
   * to Monday.
   */
  hours: number;
  /** Days from the start of sales to the start; 60 where none is given. */
  salesDays?: number;
  /**
   * A brand id from seedBrands, not a user's id.
   */
  ownerId: string;
  /**
   * An event without one becomes "unpublished", as event 109 does.
   */
  status?: string;
  /**
   * Becomes the one key set to true in eventType. The exact value "festival" also moves the start
   * to a Friday; "foodFestival" doesn't.
   */
  type: string;
  /**
   * A tuple, so the order counts. The country may be left out and is then the United Kingdom.
   */
  place: [name: string, street: string, city: string, postalCode: string, country?: string];
  /**
   * Spread over the finished event last, so it wins over any derived or default field. Its
   * hasSales decides the waiting list flag as well.
   */
  more?: Partial<EventRow>;
}

/**
 * Looked up by the venue's exact display name. A name that isn't here yields undefined, which
 * spreads to nothing, so the venue simply has no coordinates. Renaming a venue in a sketch without
 * renaming its key loses the position silently.
 */
const POSITIONS: Record<string, { latitude: number; longitude: number } | undefined> = {
  "Lantern Hall": { latitude: 51.4559, longitude: -2.5953 },
  "The Cellar Bar": { latitude: 51.4542, longitude: -2.5945 },
  "Harbourside Sheds": { latitude: 51.4466, longitude: -2.5972 },
  "Hollow Farm": { latitude: 54.3452, longitude: -2.7318 },
  "Maruyama Pavilion": { latitude: 35.0036, longitude: 135.7809 },
};

const lanternHall: Sketch["place"] = ["Lantern Hall", "Quay Street", "Bristol", "BS1 4DA"];

/** A year of nights in the brand's own rooms, all settled. */
const pastShows = (
  [
    ["111", "Brass Tides", -40],
    ["112", "Ottoline Grey", -131],
    ["113", "Summer Night on the Quay", -177],
    ["114", "Night Ferry", -238],
    ["115", "Spring Night on the Quay", -289],
    ["116", "Marlow & the Tides", -336],
  ] as const
).map(([id, name, days]): Sketch => ({
  id,
  name,
  days,
  hour: 20,
  hours: 3,
  ownerId: "10",
  status: "published",
  type: "concert",
  place: lanternHall,
  more: { hasSales: true, flagFundsRemitted: true },
}));

/**
 * Days may be negative for past shows. Of those in the past, event 110 alone lacks
 * flagFundsRemitted, so it is the one whose funds aren't marked as remitted. The past shows are
 * spread in when the module loads, so pastShows has to be declared above.
 */
const sketches: Sketch[] = [
  {
    id: "101",
    name: "Winter Lights: Opening Night",
    days: 9,
    hour: 19,
    hours: 4,
    ownerId: "10",
    status: "published",
    type: "concert",
    place: lanternHall,
    more: { hasSales: true, flagAllowGuestTicketsByOptIns: true },
  },
  {
    id: "102",
    name: "The Velvet Foxes",
    days: 23,
    hour: 20,
    hours: 3,
    ownerId: "10",
    status: "published",
    type: "concert",
    place: lanternHall,
    more: { hasSales: true },
  },
  {
    id: "103",
    name: "Sunday Comedy Cellar",
    days: 30,
    hour: 18,
    hours: 3,
    ownerId: "10",
    status: "unpublished",
    type: "comedyShow",
    place: ["The Cellar Bar", "Corn Street", "Bristol", "BS1 1JQ"],
  },
  {
    id: "104",
    name: "Makers' Market",
    days: 44,
    hour: 10,
    hours: 7,
    ownerId: "10",
    status: "scheduled",
    type: "communityEvent",
    place: ["Harbourside Sheds", "Wapping Road", "Bristol", "BS1 4RN"],
    more: { flagTimeSlotsEnabled: true },
  },
  {
    id: "105",
    name: "Northlight Festival 12",
    days: 196,
    salesDays: 300,
    hour: 12,
    hours: 60,
    ownerId: "11",
    status: "published",
    type: "festival",
    place: ["Hollow Farm", "Old Mill Lane", "Kendal", "LA8 9PX"],
    more: { hasSales: true, flagAllowGuestTicketsByOptIns: true },
  },
  {
    id: "106",
    name: "Songwriters' Round",
    days: 58,
    hour: 19,
    hours: 3,
    ownerId: "10",
    status: "draft",
    type: "concert",
    place: lanternHall,
    more: { flagDraft: true },
  },
  {
    id: "107",
    name: "Harvest Supper",
    days: -68,
    hour: 18,
    hours: 5,
    ownerId: "10",
    status: "published",
    type: "foodFestival",
    place: ["Harbourside Sheds", "Wapping Road", "Bristol", "BS1 4RN"],
    more: { hasSales: true, flagFundsRemitted: true },
  },
  {
    id: "108",
    name: "Northlight Festival 11",
    days: -170,
    salesDays: 300,
    hour: 12,
    hours: 60,
    ownerId: "11",
    status: "published",
    type: "festival",
    place: ["Hollow Farm", "Old Mill Lane", "Kendal", "LA8 9PX"],
    more: { hasSales: true, flagFundsRemitted: true, additionalCurrencies: { EUR: euros } },
  },
  {
    id: "109",
    name: "Live from the Lantern",
    days: 72,
    hour: 20,
    hours: 2,
    ownerId: "10",
    type: "concert",
    place: lanternHall,
    more: { isOnlineEvent: true, venue: null, hostingDetails: { provider: "youtube" } },
  },
  {
    id: "110",
    name: "Paper Garden, Kyoto",
    days: -95,
    hour: 18,
    hours: 3,
    ownerId: "10",
    status: "published",
    type: "communityEvent",
    place: ["Maruyama Pavilion", "Maruyamacho", "Kyoto", "605-0071", "Japan"],
    more: { hasSales: true, flagTimeSlotsEnabled: true, currency: yen, timezone: "Asia/Tokyo" },
  },
  ...pastShows,
];

/**
 * Builds every event anew from the sketches, relative to the given moment. Equal moments give
 * equal events, which seededDay depends on.
 */
export function seedEvents(now: Date): EventRow[] {
  // The Swedish locale writes dates as year-month-day, which Date.parse reads as midnight UTC. The
  // date is London's: at 23:30 UTC on 30 June it is already 1 July there, so today is 1 July.
  const today = Date.parse(now.toLocaleDateString("sv-SE", { timeZone: "Europe/London" }));
  return sketches.map((sketch) => {
    const { id, name, days, hour, hours, salesDays = 60, ownerId, status = "unpublished", type, place, more } = sketch;
    // Adding fixed lengths to a UTC midnight means no clock change can shift the hour. For
    // festivals the next step goes back to Friday: Friday is day 5 and (5 + 2) % 7 is 0, so it
    // stays, while Sunday, day 0, goes back 2 and Thursday goes back 6.
    const start = new Date(today + days * DAY + hour * HOUR);
    // Festivals last the weekend: from the Friday before.
    if (type === "festival") start.setUTCDate(start.getUTCDate() - ((start.getUTCDay() + 2) % 7));
    // Worked out after the move to Friday, so that a festival's end moves with its start. The
    // start of sales below also counts from the moved date: event 101 starts on day 9, and its
    // sales 60 days before, on day -51.
    const end = new Date(start.getTime() + hours * HOUR);
    const [displayName, street, city, postalCode, country = "United Kingdom"] = place;
    // The order of spreads matters: the reward defaults come first, then the sketch's own extras,
    // which is how event 109 loses its venue and event 110 gets yen and Tokyo time. The short name
    // takes at most 17 characters, ending before a space, a colon or the end, and drops a last
    // colon: "Winter Lights: Opening Night" becomes "Winter Lights". A first word longer than that
    // gives undefined.
    return {
      id,
      version: 1,
      ownerId,
      displayName: name,
      shortName: /^.{1,17}(?=[ :]|$)/.exec(name)?.[0].replace(/:$/, ""),
      slug: slugOf(name),
      status,
      previewKey: `preview-${id}`,
      startDate: toApiTime(start),
      endDate: toApiTime(end),
      salesStartDate: toApiTime(new Date(start.getTime() - salesDays * DAY)),
      salesEndDate: toApiTime(end),
      scheduledAt: status === "scheduled" ? toApiTime(new Date(now.getTime() + 5 * DAY)) : "",
      timezone: "Europe/London",
      currency: pounds,
      additionalCurrencies: {},
      isOnlineEvent: false,
      venue: { displayName, streetNumber: "", street, city, state: "", postalCode, country, ...POSITIONS[displayName] },
      descriptions: { en: `<p>${name} at ${displayName}, ${city}.</p>` },
      imageURLs: {},
      imageURL: null,
      eventType: { [type]: true },
      primaryEventType: "",
      minimumAge: 0,
      flagEnableWaitingList: !!more?.hasSales,
      flagIsStripeConnected: true,
      flagFundlarkPaymentsReady: true,
      flagIsStripePaymentMethod: true,
      flagIsFixedQuotaAvailable: id === "104",
      flagAuctionsEnabled: true,
      ...DEFAULT_LADDER,
      ...more,
    };
  });
}

/**
 * Midnight on a seeded event's first day, or so many days later, as its own clocks have it: for dates that are written
 * without a zone. Event 101 is nine days ahead, so today is its day -9.
 */
export function seededDay({ startedAt }: { startedAt: Date }, eventId: string, days = 0): number {
  // Rebuilds the events from the world's starting moment and not from the present, so the answer
  // stays put while the world's clock moves on.
  const event = seedEvents(startedAt).find(({ id }) => id === eventId);
  // Only the date part is kept, so the result is midnight UTC of that date, moved in steps of 24
  // hours.
  return Date.parse(event?.startDate?.slice(0, 10) ?? "") + days * DAY;
}
