// What each of the event's further lists shows and asks for. Its texts are `eventManagement:lists`, by the list's name.
import type { StatusLooks } from "@/kit/badges/StatusBadge";
import type { IconName } from "@/kit/icons/Icon";
import type { PageWalkthrough } from "@/kit/walkthrough/walkthrough";
import * as tours from "@/kit/walkthrough/definitions/site";
import type { Collection, WorkspaceRecord } from "@/workspace/collection";
import type { SectionKey } from "@/workspace/sections";
import { accessibilityProvisions } from "../accessibility-provisions";
import { autographSessions, photoOpSessions, tastingFlights, type GuestSession } from "../bookable-sessions";
import { exhibitors } from "../exhibitors";
import { eventFilms, filmSubmissions, juryMembers } from "../films";
import { pressAccreditations } from "../press-accreditations";
import { SPONSOR_STATUSES, SPONSOR_TIERS, sponsors } from "../sponsors";
import { ALLOCATION_UNITS, vendorAllocations } from "./vendor-allocations";

/**
 * The values that a field's `as` can take. They say what a value means, not its type in the
 * record, so the compiler doesn't notice a kind that doesn't suit its field.
 */
type FieldKind =
  | "text"
  | "email"
  | "phone"
  /** A web address, which the record's menu opens. */
  | "web"
  | "notes"
  | "count"
  /** In minor units; `currency` names the field with its currency. */
  | "money"
  /** One of `options`, which `lists.words` names. */
  | "choice"
  | "flag"
  | "day"
  /** A time on the event's own clock. */
  | "clock"
  | "words"
  | "countries"
  /** One of the event's acts, whose name `guestName` takes. */
  | "act"
  /** An exhibitor's stand. */
  | "stand"
  /** The event, or one of its stages or programme items. */
  | "place";

/**
 * One field of a record as a form asks for it. `options` belongs to a choice and `currency` to an
 * amount of money, but the type doesn't tie them together, so whoever adds a field has to keep the
 * pairs complete.
 */
export interface ListField<Row> {
  /**
   * `keyof Row` lets only the record's own fields through, so a misspelt name fails to compile; `&
   * string` leaves out number and symbol keys.
   */
  name: keyof Row & string;
  as?: FieldKind;
  isRequired?: boolean;
  options?: readonly string[];
  /**
   * Another field of the same record, not a currency code: `amountCents` goes with
   * `amountCurrency`.
   */
  currency?: keyof Row & string;
}

/**
 * Describes one list as data: where its records come from, what its form asks and what its table
 * shows. `fields` is an array of lines, so `[[a, b], [c]]` puts two fields together and the third
 * below them. Order matters there, as the very first field names the record.
 */
export interface ListPlan<Row extends WorkspaceRecord> {
  of: Collection<Row>;
  section: SectionKey;
  icon: IconName;
  tour: PageWalkthrough<"header" | "add" | "list">;
  /** The form's, those of a line together. The first names the record. */
  fields: ListField<Row>[][];
  /** Stands under the name. */
  note?: keyof Row & string;
  /** After the name. Flags that belong together share a column, which says what is set. */
  columns: (keyof Row & string)[];
  /**
   * The flags that share a column, which stands in `columns` under one of them. Press has
   * `photoPermitted` as its column and lists photo, video and interview here; `embargoSigned` is
   * asked in the form but left out of both.
   */
  flags?: (keyof Row & string)[];
  /** Statuses whose usual colour says something else. */
  looks?: StatusLooks;
}

/**
 * A row whose further fields are unknown, for code that handles several lists alike. Code that
 * needs a field's real type has to cast or convert it, as `String(fullName)` does for press.
 */
export type AnyRow = WorkspaceRecord & Record<string, unknown>;
export type AnyPlan = ListPlan<AnyRow>;

/**
 * Checks a plan against its own record type, inferred from the collection, and only then widens it
 * to `AnyPlan`. Writing the plans as `AnyPlan` directly would accept any field name. The cast goes
 * through `unknown` and checks nothing, so the checking rests on the parameters.
 */
const plan = <Row extends WorkspaceRecord>(of: Collection<Row>, rest: Omit<ListPlan<Row>, "of">) =>
  ({ of, ...rest }) as unknown as AnyPlan;

// Fields that several lists have.
const flag = <Name extends string>(name: Name) => ({ name, as: "flag" as const });
/**
 * `as const` keeps "status" a literal; as a plain string it wouldn't fit `keyof Row`. The generic
 * `Name` does the same for `flag`. The options are the stored values, so they have to match what
 * the records hold.
 */
const status = (...options: string[]) => ({ name: "status" as const, as: "choice" as const, options });
/**
 * The first is the field's name and the second its kind. The same object is used in several plans,
 * and `as const` makes its properties readonly to the compiler.
 */
const notes = { name: "notes", as: "notes" } as const;
/**
 * The amount is in minor units, so 12.50 is held as 1250, and its currency is read from
 * `priceCurrency`.
 */
const price = { name: "priceCents", as: "money", currency: "priceCurrency" } as const;

/**
 * Lines shared by the guest sessions and the tasting flights. `when` and `place` are readonly
 * through `as const`, while a plan wants mutable arrays, so they are spread into new ones where
 * they are used. `price` is an ordinary array and goes in as it is, which means the plans share
 * it.
 */
const session = {
  when: [
    { name: "startAt", as: "clock" },
    { name: "durationMinutes", as: "count" },
  ] as const,
  place: [{ name: "location" }, { name: "capacity", as: "count" }] as const,
  price: [price, status("scheduled", "sold_out", "completed", "cancelled")],
};

/**
 * What photo sessions and autograph sessions have in common. The three omitted keys are the ones
 * that differ: `LIST_PLANS` spreads this and adds section and icon, and `plan` supplies the
 * collection. A change to the fields or columns here reaches both lists.
 */
const guestSessions: Omit<ListPlan<GuestSession>, "of" | "section" | "icon"> = {
  tour: tours.guestSessionsWalkthrough,
  fields: [
    [
      { name: "guestName", isRequired: true },
      { name: "talentBookingId", as: "act" },
    ],
    [...session.when],
    [...session.place],
    session.price,
    [notes],
  ],
  columns: ["startAt", "location", "capacity", "priceCents", "status"],
};

/**
 * The plans by list name. These keys are what `EventList` gets as `list` and what the texts are
 * filed under, so renaming one means changing both. `satisfies` checks that each entry is a plan
 * but keeps the exact keys; a `Record<string, AnyPlan>` annotation would reduce them to string.
 * Some plans share a tour, so changing it affects more than one list. In a new plan, put the
 * naming field first in the first line and choose columns from the record's own fields.
 */
export const LIST_PLANS = {
  exhibitors: plan(exhibitors, {
    section: "exhibitors",
    icon: "brands",
    tour: tours.exhibitorsWalkthrough,
    fields: [
      [{ name: "companyName", isRequired: true }, { name: "category" }],
      [
        { name: "tier", as: "choice", options: ["platinum", "gold", "silver", "startup"] },
        status("pending", "confirmed", "cancelled"),
      ],
      [
        { name: "boothNumber", as: "stand" },
        { name: "boothSqm", as: "count" },
      ],
      [{ name: "contactName" }, { name: "contactEmail", as: "email" }],
      [{ name: "website", as: "web" }],
      [flag("agreementSigned"), flag("setupConfirmed")],
    ],
    note: "category",
    columns: ["tier", "boothNumber", "contactName", "agreementSigned", "status"],
    flags: ["agreementSigned", "setupConfirmed"],
  }),
  press: plan(pressAccreditations, {
    section: "press",
    icon: "microphone-2",
    tour: tours.pressWalkthrough,
    fields: [
      [{ name: "fullName", isRequired: true }, { name: "outletName" }],
      [
        { name: "tier", as: "choice", options: ["general", "priority", "photo_pit", "vip"] },
        status("applied", "approved", "declined", "checked_in"),
      ],
      [
        { name: "email", as: "email" },
        { name: "phone", as: "phone" },
      ],
      [flag("photoPermitted"), flag("videoPermitted"), flag("interviewPermitted"), flag("embargoSigned")],
      [{ name: "badgeNumber" }],
    ],
    note: "outletName",
    columns: ["tier", "photoPermitted", "badgeNumber", "status"],
    flags: ["photoPermitted", "videoPermitted", "interviewPermitted"],
    looks: { checked_in: "success" },
  }),
  accessibility: plan(accessibilityProvisions, {
    section: "accessibility",
    icon: "support",
    tour: tours.accessibilityWalkthrough,
    fields: [
      [
        {
          name: "kind",
          as: "choice",
          isRequired: true,
          options: [
            "wheelchair_access",
            "viewing_platform",
            "accessible_toilet",
            "accessible_parking",
            "sign_language",
            "captioning",
            "audio_description",
            "hearing_loop",
            "quiet_space",
            "personal_assistance",
            "other",
          ],
        },
        { name: "entityKind", as: "place" },
      ],
      [{ name: "providerName" }, { name: "providerContactEmail", as: "email" }],
      [
        { name: "costCents", as: "money", currency: "costCurrency" },
        { name: "attendeeRequestCount", as: "count" },
      ],
      [{ name: "bookedAt", as: "day" }, status("planned", "booked", "in_place", "cancelled")],
      [notes],
    ],
    note: "notes",
    columns: ["entityKind", "providerName", "attendeeRequestCount", "costCents", "status"],
  }),
  sponsors: plan(sponsors, {
    section: "sponsors",
    icon: "star",
    tour: tours.sponsorsWalkthrough,
    // `SponsorForm` asks for more.
    fields: [
      [{ name: "sponsorName" }],
      [
        { name: "tier", as: "choice", options: SPONSOR_TIERS },
        { name: "amountCents", as: "money", currency: "amountCurrency" },
      ],
      [{ name: "primaryContactName" }, status(...SPONSOR_STATUSES)],
    ],
    note: "tier",
    columns: ["amountCents", "status"],
  }),
  films: plan(eventFilms, {
    section: "films",
    icon: "film",
    tour: tours.filmsWalkthrough,
    fields: [
      [{ name: "title", isRequired: true }, status("tentative", "confirmed", "cancelled")],
      [{ name: "directors", as: "words" }],
      [
        { name: "runtimeMinutes", as: "count" },
        { name: "productionYear", as: "count" },
      ],
      [{ name: "countries", as: "countries" }, { name: "language" }],
      [
        { name: "premiereStatus", as: "choice", options: ["none", "world", "international", "european"] },
        { name: "screeningCount", as: "count" },
      ],
      [{ name: "genres", as: "words" }],
      [
        { name: "format", as: "choice", options: ["dcp", "digital"] },
        { name: "audioFormat", as: "choice", options: ["stereo", "dolby_5_1", "atmos"] },
      ],
      [{ name: "aspectRatio" }, { name: "productionCompany" }],
      [flag("hasEnglishSubtitles"), flag("hasQa")],
      [{ name: "synopsis", as: "notes" }],
    ],
    columns: ["directors", "runtimeMinutes", "premiereStatus", "screeningCount", "status"],
  }),
  jury: plan(juryMembers, {
    section: "jury",
    icon: "gavel",
    tour: tours.filmsWalkthrough,
    fields: [
      [{ name: "name", isRequired: true }, { name: "juryRole" }],
      [{ name: "organisation" }, { name: "email", as: "email" }],
      [status("invited", "confirmed", "declined")],
      [{ name: "bio", as: "notes" }],
    ],
    note: "organisation",
    columns: ["juryRole", "email", "status"],
  }),
  submissions: plan(filmSubmissions, {
    section: "submissions",
    icon: "film",
    tour: tours.filmsWalkthrough,
    fields: [
      [{ name: "title", isRequired: true }, { name: "category" }],
      [{ name: "filmmakerName" }, { name: "filmmakerEmail", as: "email" }],
      [{ name: "runtimeMinutes", as: "count" }, status("submitted", "in_review", "accepted", "declined")],
      [{ name: "screenerUrl", as: "web" }],
      [notes],
    ],
    note: "category",
    columns: ["filmmakerName", "runtimeMinutes", "status"],
  }),
  photo_ops: plan(photoOpSessions, { ...guestSessions, section: "photo_ops", icon: "image" }),
  autographs: plan(autographSessions, { ...guestSessions, section: "autographs", icon: "edit" }),
  tasting_flights: plan(tastingFlights, {
    section: "tasting_flights",
    icon: "wine",
    tour: tours.tastingsWalkthrough,
    fields: [
      [{ name: "name", isRequired: true }],
      [{ name: "description", as: "notes" }],
      [...session.when],
      [...session.place],
      session.price,
      [notes],
    ],
    note: "description",
    columns: ["startAt", "location", "capacity", "priceCents", "status"],
  }),
  allocations: plan(vendorAllocations, {
    section: "allocations",
    icon: "beer",
    tour: tours.tastingsWalkthrough,
    // `VendorAllocationForm` asks for them.
    fields: [
      [{ name: "vendorName" }, { name: "productName" }],
      [
        { name: "allocatedAmount", as: "count" },
        { name: "unit", as: "choice", options: ALLOCATION_UNITS },
      ],
      [notes],
    ],
    note: "notes",
    columns: ["productName", "allocatedAmount", "unit"],
  }),
} satisfies Record<string, AnyPlan>;

/**
 * Taken from the keys above, so a new plan extends the type by itself, and using a name that has
 * no plan fails to compile.
 */
export type ListName = keyof typeof LIST_PLANS;
