// What the lists of the demonstration start with, as the server would give it.
import { EMAIL_THREADS, MEETINGS, SUGGESTED_TASKS } from "./conversations";
import { day, moment } from "./days";
import { VENDOR_THREADS } from "./vendors";
import { exhibitorsFor, filmsFor, participantsFor, proposalsFor } from "./vertical-seeds";

/**
 * Starts from a verified document and spreads `more` last, so an entry can replace `status` and
 * `verifiedAt` as well as add fields. The one under review, for example, sets `verifiedAt` back to
 * null.
 */
const licence = (id: string, entityId: string, documentKind: string, more: object) => ({
  id,
  entityKind: "sales_vendor",
  entityId,
  documentKind,
  status: "verified",
  verifiedAt: "2026-05-04T10:00:00Z",
  createdAt: "2026-04-12T08:00:00Z",
  updatedAt: "2026-05-04T10:00:00Z",
  ...more,
});

/**
 * The `entityId` values point at the ids that `sales_vendor` builds below. Dates and
 * `daysUntilExpiry` are written by hand and not worked out from today, so a changed `expiresAt`
 * needs its count of days changed with it.
 */
const LICENCES = [
  licence("licence-1", "trader-1", "liquor_license", {
    documentNumber: "LL-48120",
    issuingAuthority: "State Beverage Board",
    jurisdiction: "US-CA",
    issuedAt: "2026-01-10",
    expiresAt: "2028-01-10",
    daysUntilExpiry: 670,
  }),
  licence("licence-2", "trader-2", "insurance_certificate", {
    documentNumber: "IC-20977",
    issuingAuthority: "Fairholm Mutual",
    issuedAt: "2025-06-20",
    expiresAt: "2026-06-20",
    daysUntilExpiry: 36,
    status: "expiring_soon",
    notes: "The renewal has been asked for",
  }),
  licence("licence-3", "trader-2", "food_handler_permit", {
    documentNumber: "FH-1183",
    issuingAuthority: "County Health Department",
    jurisdiction: "US-CA-LA",
    issuedAt: "2026-01-02",
    expiresAt: "2027-01-02",
    daysUntilExpiry: 231,
  }),
  licence("licence-4", "trader-3", "servsafe_certification", {
    documentNumber: "SC-66012",
    issuingAuthority: "Food Safety Institute",
    issuedAt: "2025-08-01",
    expiresAt: "2027-08-01",
    daysUntilExpiry: 442,
  }),
  licence("licence-5", "trader-3", "business_license", {
    documentNumber: "PENDING",
    issuingAuthority: "City Clerk",
    status: "pending_review",
    verifiedAt: null,
    notes: "Waiting for the trader's copy",
  }),
  licence("licence-6", "trader-4", "business_license", {
    documentNumber: "BL-9041",
    issuingAuthority: "City Clerk",
    jurisdiction: "US-NV",
    expiresAt: "2026-06-06",
    daysUntilExpiry: 22,
    status: "rejected",
    verifiedAt: null,
    rejectionReason: "Made out for another state",
  }),
];

/**
 * Takes the fee in whole pounds and gives cents. Deposit and balance are half each, so they add up
 * to the fee: 4000 becomes 400000, split into 200000 and 200000. The `setTime` is plain text and
 * has to agree with the artist's entry under `programming_item`.
 */
const artist = (id: number, displayName: string, stage: string, setTime: string, fee: number) => ({
  id,
  displayName,
  performanceType: "Live band",
  performanceDate: day(30),
  venueName: stage,
  setTime,
  setDurationMinutes: 60,
  feeAmountCents: fee * 100,
  feeCurrency: "GBP",
  depositAmountCents: fee * 50,
  depositDueDate: day(7),
  balanceAmountCents: fee * 50,
  balanceDueDate: day(31),
  travelPartySize: 5,
  guestListCount: 4,
});

/**
 * Ties an artist to a stage by their ids. The stage's id is passed as text here, though the stage
 * itself has a number. Start and end share one date, so a set can't run past midnight.
 */
const set = (id: number, venueId: string, talentBookingId: number, start: string, end: string) => ({
  id,
  venueId,
  startAt: `${day(30)} ${start}:00`,
  endAt: `${day(30)} ${end}:00`,
  participants: [{ talentBookingId }],
});

/**
 * `days` is handed to `day` for the due date; the tasks share one time of creation. A task without
 * a `status` is still to do.
 */
const task = (id: number, title: string, module: string, priority: string, days: number, status = "todo") => ({
  id,
  title,
  module,
  priority,
  status,
  dueDate: day(days),
  createdAt: moment(-10, "09:00"),
});

/** By the kinds of the records. */
const SEEDS: Partial<Record<string, (verticals: string[]) => object[]>> = {
  // The artists' ids stay low because `participantsFor` adds people numbered from 9001 and 9101 to
  // the same list. The ids 1 to 3 are also what the sets and the travel reservation refer to.
  talent_booking: (verticals) => [
    artist(1, "Paper Lanterns", "Main Stage", "21:00 - 22:00", 4000),
    artist(2, "Mirrorball Tax", "Main Stage", "19:30 - 20:30", 2200),
    artist(3, "Ottoline", "Garden Stage", "20:30 - 21:30", 900),
    ...participantsFor(verticals),
  ],
  // The names must equal the `venueName` of the artists, and the ids the `venueId` of the sets.
  stage: () => [
    { id: 1, name: "Main Stage", capacity: 2500, color: "#8b8ff0" },
    { id: 2, name: "Garden Stage", capacity: 600, color: "#38b6a8" },
  ],
  // Uses the same `day(30)` as artists and sets, so that they land on one date. The hours have to
  // enclose the sets, which run from 19:30 to 22:00.
  event_day: () => [{ id: 1, date: day(30), startTime: "16:00", endTime: "23:00" }],
  // Sets on one stage must not overlap: the main stage has 19:30 to 20:30 and then 21:00 to 22:00.
  // The garden stage may run alongside.
  programming_item: () => [
    set(1, "1", 1, "21:00", "22:00"),
    set(2, "1", 2, "19:30", "20:30"),
    set(3, "2", 3, "20:30", "21:30"),
  ],
  accommodation: () => [{ id: 1, name: "Millhouse Hotel", address: "4 Mill Lane", type: "hotel" }],
  // `talentBookingId` 1 is Paper Lanterns, whose name is repeated here. The pickup uses offset 29,
  // one less than the performance's 30.
  travel_reservation: () => [
    {
      id: 1,
      subjectType: "talent_booking",
      talentBookingId: 1,
      travelerName: "Paper Lanterns",
      travelerCount: 4,
      pickupStatus: "needed",
      pickupDueAt: `${day(29)} 15:30:00`,
      pickupLocation: "Airport, arrivals",
      segments: [{ segmentOrder: 1, flightNumber: "NV212", originIata: "AMS", destinationIata: "BRS" }],
    },
  ],
  // Lena's `accommodationId` is the id of the hotel under `accommodation`.
  crew: () => [
    { id: 1, name: "Nia Okafor", role: "Production manager", email: "nia@crew.example", phone: "+44 7700 900410" },
    { id: 2, name: "Tom Brandt", role: "Site manager", email: "tom@crew.example", phone: "+44 7700 900411" },
    { id: 3, name: "Lena Fors", role: "Artist liaison", email: "lena@crew.example", accommodationId: 1 },
  ],
  volunteer: () => [
    { id: 1, fullName: "Ben Achterberg", role: "Steward", status: "confirmed", email: "ben@volunteers.example" },
    { id: 2, fullName: "Mila Costa", role: "Ticket scanner", status: "applied", email: "mila@volunteers.example" },
  ],
  // Amounts are in cents, so 1_200_000 is £12,000. The sponsor still negotiating has no amount at
  // all, which a reader of this list has to allow for.
  sponsor: () => [
    {
      id: 1,
      sponsorName: "Harrow Cider",
      tier: "headline",
      status: "confirmed",
      amountCents: 1_200_000,
      amountCurrency: "GBP",
    },
    { id: 2, sponsorName: "Radio Meridian", tier: "media", status: "negotiating" },
  ],
  // The ids come from the position: the first row is trader-1 with pitch T1. `LICENCES` refers to
  // these ids, so reordering the rows or putting one in between hands the documents to other
  // traders. New traders go at the end.
  sales_vendor: () =>
    [
      ["Copper Still Bar", "drink"],
      ["Smoke & Pickle", "food"],
      ["Dough Theory", "food"],
      ["Loom & Thread", "market"],
    ].map(([businessName, kind], place) => ({
      id: `trader-${place + 1}`,
      businessName,
      kind,
      status: "confirmed",
      pitchCode: `T${place + 1}`,
    })),
  // Gives the same array at each call, as do the threads and meetings below, while the lists
  // written out in this table are built anew. Changing a record taken from here would show in
  // later calls.
  compliance_document: () => LICENCES,
  nda_signature: () => [
    { id: 1, personName: "Priya Raman", organisation: "Radio Meridian", signedOn: day(-20), expiresOn: day(40) },
  ],
  press_accreditation: () => [
    { id: 1, fullName: "Jonas Feld", outletName: "The Evening Circular", tier: "general", photoPermitted: true },
  ],
  accessibility_provision: () => [
    {
      id: 1,
      kind: "viewing_platform",
      status: "booked",
      providerName: "Clear View Hire",
      costCents: 60_000,
      costCurrency: "GBP",
    },
    { id: 2, kind: "sign_language", status: "planned" },
  ],
  exhibitor: exhibitorsFor,
  film: filmsFor,
  conference_proposal: proposalsFor,
  // The suggestions come first, followed by tasks of our own; the last of these passes a `status`
  // to show work under way.
  task: () => [
    ...SUGGESTED_TASKS,
    task(1, "Send the site plan to the council", "other", "high", 4),
    task(2, "Order radios and chargers", "technical", "medium", 12),
    task(3, "Agree on the bar prices", "finance", "low", 20, "in_progress"),
  ],
  email_thread: () => EMAIL_THREADS,
  meeting: () => MEETINGS,
  vendor_thread: () => VENDOR_THREADS,
  note: () => [{ id: 1, body: "The neighbours have asked for quiet after 23:00.", createdAt: moment(-4, "11:20") }],
};

/** Nothing for lists without examples. */
export const demoRecords = (kind: string, verticals: string[]): object[] => SEEDS[kind]?.(verticals) ?? [];
