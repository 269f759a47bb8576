import type { BrandRow, EventRow, UserRow } from "./world.ts";

/** The account that `npm start` prints. */
export const DEMO = { email: "mara@lanternhall.example", password: "lantern-hall" };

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

export const seedUsers = (): UserRow[] => [
  person("1", "Mara", "Lindqvist", DEMO.email),
  person("2", "Tobias", "Okafor", "tobias@lanternhall.example", { twoFactorCode: "246810" }),
  person("3", "Ines", "Ferreira", "ines@promoters.example", { verifyInfo: null, clientRoles: {} }),
  person("4", "Jonas", "Weber", "jonas@door.example", { clientRoles: {} }),
  person("9", "Priya", "Nair", "priya@kestrune.example", {
    ksStaff: true,
    ksRole: "ks_support_admin",
    capabilities: ["event_status:reinstate"],
  }),
];

export const seedBrands = (): BrandRow[] => [
  {
    id: "10",
    displayName: "Lantern Hall",
    slug: "lantern-hall",
    country: "uk",
    currency: "GBP",
    imageURL: null,
    flagIsStripeConnected: true,
    team: { "1": "owner", "2": "admin", "3": "promoter", "4": "staff" },
  },
  {
    id: "11",
    displayName: "Northlight Festivals",
    slug: "northlight-festivals",
    country: "uk",
    currency: "GBP",
    imageURL: null,
    flagIsStripeConnected: true,
    team: { "1": "admin", "2": "producer" },
  },
];

const pounds = { currency: "GBP", decimal_places: 2, symbol: "£" };

interface Sketch {
  id: string;
  name: string;
  /** Days from today to the start. */
  days: number;
  hour: number;
  hours: number;
  ownerId: string;
  status?: string;
  type: string;
  place: [name: string, street: string, city: string, postalCode: string];
  more?: Partial<EventRow>;
}

const lanternHall: Sketch["place"] = ["Lantern Hall", "Quay Street", "Bristol", "BS1 4DA"];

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
    more: { hasSales: true },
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
    name: "Northlight Festival 2027",
    days: 196,
    hour: 12,
    hours: 60,
    ownerId: "11",
    status: "published",
    type: "festival",
    place: ["Hollow Farm", "Old Mill Lane", "Kendal", "LA8 9PX"],
    more: { hasSales: true },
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
    name: "Northlight Festival 2026",
    days: -170,
    hour: 12,
    hours: 60,
    ownerId: "11",
    status: "published",
    type: "festival",
    place: ["Hollow Farm", "Old Mill Lane", "Kendal", "LA8 9PX"],
    more: { hasSales: true, flagFundsRemitted: true },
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
];

/** "YYYY-MM-DD HH:mm:ss", in UTC, as the API writes its moments. */
export const toApiTime = (date: Date): string => date.toISOString().slice(0, 19).replace("T", " ");

export const slugOf = (name: string): string =>
  name
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, "-")
    .replace(/^-|-$/g, "");

export function seedEvents(now: Date): EventRow[] {
  return sketches.map(({ id, name, days, hour, hours, ownerId, status = "unpublished", type, place, more }) => {
    const start = new Date(Date.UTC(now.getUTCFullYear(), now.getUTCMonth(), now.getUTCDate() + days, hour));
    const end = new Date(start.getTime() + hours * 3_600_000);
    const [displayName, street, city, postalCode] = place;
    return {
      id,
      version: 1,
      ownerId,
      team: {},
      displayName: name,
      shortName: /^.{1,17}(?=[ :]|$)/.exec(name)?.[0].replace(/:$/, ""),
      slug: slugOf(name),
      status,
      previewKey: `preview-${id}`,
      startDate: toApiTime(start),
      endDate: toApiTime(end),
      salesStartDate: toApiTime(new Date(start.getTime() - 60 * 86_400_000)),
      salesEndDate: toApiTime(end),
      scheduledAt: status === "scheduled" ? toApiTime(new Date(now.getTime() + 5 * 86_400_000)) : "",
      timezone: "Europe/London",
      currency: pounds,
      additionalCurrencies: {},
      isOnlineEvent: false,
      venue: { displayName, streetNumber: "", street, city, state: "", postalCode, country: "United Kingdom" },
      descriptions: { en: `<p>${name} at ${displayName}, ${city}.</p>` },
      imageURLs: {},
      imageURL: null,
      eventType: { [type]: true },
      primaryEventType: "",
      minimumAge: 0,
      flagIsStripeConnected: true,
      flagFundlarkPaymentsReady: true,
      referralTier1Sales: 3,
      referralTier1Percentage: 20,
      referralTier2Sales: 6,
      referralTier2Percentage: 50,
      referralTier3Sales: 10,
      referralTier3Percentage: 100,
      ...more,
    };
  });
}
