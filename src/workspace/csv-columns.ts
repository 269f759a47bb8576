// The files in which the workspace's lists are downloaded, edited in a spreadsheet and imported again. The local server
// writes the same columns, so nothing is imported here.

/**
 * How a cell is read. A day or a figure that makes no sense counts as not given; "written" keeps the words as they are,
 * "planned" those that name no day, such as "TBC", and "time" those that aren't one time of day.
 */
type CellKind =
  | "name"
  | "text"
  | "written"
  | "phone"
  | "day"
  | "planned"
  | "time"
  | "minutes"
  | "count"
  | "id"
  | "figure"
  | "flag"
  | "choice"
  | "currency"
  | "minor"
  | "major";

export interface CsvColumn {
  heading: string;
  field: string;
  as: CellKind;
  /** What a new record gets where the cell gives nothing. */
  fallback: unknown;
  /** The texts of a choice, by their values. */
  labels?: Readonly<Record<string, string>>;
  /** Of an amount: the column with its currency. */
  currency?: string;
  /**
   * What doesn't hold for the next event, whose list last year's file may be imported into: when somebody stays or plays,
   * which tells of which event the row speaks, what was agreed for that time, or what they have worked.
   */
  of?: "stay" | "terms" | "work";
}

const column = (
  heading: string,
  field: string,
  as: CellKind,
  fallback: unknown,
  more?: Pick<CsvColumn, "currency" | "of">,
): CsvColumn => ({ heading, field, as, fallback, ...more });

const text = (heading: string, field: string) => column(heading, field, "text", null);
const phone = (heading: string, field: string) => column(heading, field, "phone", null);

/** The first of the texts is that of a new record, unless another is given. */
const choice = (
  heading: string,
  field: string,
  labels: Readonly<Record<string, string>>,
  fallback: string | null = Object.keys(labels)[0]!,
): CsvColumn => ({ heading, field, as: "choice", fallback, labels });

/** By the lists' names in downloads. A row without its first column is no record. */
export const CSV_COLUMNS: Record<string, readonly CsvColumn[]> = {
  volunteers: [
    column("Full name", "fullName", "name", ""),
    text("Role", "role"),
    {
      ...choice("Status", "status", {
        applied: "Applied",
        shortlisted: "Shortlisted",
        waitlisted: "Waiting list",
        confirmed: "Accepted",
        declined: "Declined",
        withdrew: "Withdrew",
        completed: "Completed",
        no_show: "Did not turn up",
      }),
      of: "work",
    },
    text("Email", "email"),
    phone("Phone", "phone"),
    choice("Compensation", "compensationKind", {
      experience_only: "Experience only",
      free_ticket: "Free ticket",
      meals: "Meals",
      expenses: "Expenses",
      paid: "Paid",
    }),
    column("Shifts planned", "shiftsPlannedCount", "count", 0, { of: "work" }),
    column("Shifts completed", "shiftsCompletedCount", "count", 0, { of: "work" }),
    column("Hours total", "hoursTotal", "figure", null, { of: "work" }),
    text("T-shirt", "tshirtSize"),
    text("Dietary", "dietaryRestrictions"),
    text("Emergency name", "emergencyContactName"),
    phone("Emergency phone", "emergencyContactPhone"),
  ],
  passes: [
    column("Name", "personName", "name", ""),
    text("Email", "email"),
    phone("Phone", "phone"),
    text("Role", "role"),
    text("Organisation", "organisation"),
    text("Number plate", "vehiclePlate"),
  ],
  press_accreditations: [
    column("Full name", "fullName", "name", ""),
    text("Outlet", "outletName"),
    choice("Tier", "tier", { general: "General", priority: "Priority", photo_pit: "Photo pit", vip: "VIP" }),
    choice("Status", "status", {
      applied: "Applied",
      approved: "Approved",
      declined: "Declined",
      checked_in: "Checked in",
    }),
    text("Email", "email"),
    phone("Phone", "phone"),
    column("Photo", "photoPermitted", "flag", false),
    column("Video", "videoPermitted", "flag", false),
    column("Interview", "interviewPermitted", "flag", false),
    column("Embargo signed", "embargoSigned", "flag", false),
    text("Badge #", "badgeNumber"),
  ],
  accessibility_provisions: [
    choice(
      "Kind",
      "kind",
      {
        wheelchair_access: "Wheelchair access",
        viewing_platform: "Viewing platform",
        accessible_toilet: "Accessible toilet",
        accessible_parking: "Accessible parking",
        sign_language: "Sign language",
        captioning: "Captioning",
        audio_description: "Audio description",
        hearing_loop: "Hearing loop",
        quiet_space: "Quiet space",
        personal_assistance: "Personal assistance",
        other: "Other",
      },
      null,
    ),
    choice("Scope", "entityKind", { event: "Event", stage: "Stage", programming_item: "Programme item" }),
    column("Entity ID", "entityId", "id", null),
    choice("Status", "status", {
      planned: "Planned",
      booked: "Booked",
      in_place: "In place",
      cancelled: "Cancelled",
    }),
    text("Provider", "providerName"),
    text("Provider email", "providerContactEmail"),
    column("Cost", "costCents", "minor", null, { currency: "Currency" }),
    column("Currency", "costCurrency", "currency", null),
    column("Attendee requests", "attendeeRequestCount", "count", null),
    column("Booked at", "bookedAt", "day", null),
    text("Notes", "notes"),
  ],
  sponsors: [
    column("Sponsor name", "sponsorName", "name", ""),
    text("Legal business name", "legalBusinessName"),
    choice(
      "Tier",
      "tier",
      {
        headline: "Headline sponsor",
        gold: "Gold sponsor",
        silver: "Silver sponsor",
        bronze: "Bronze sponsor",
        media: "Media partner",
        partner: "Partner",
        other: "Other",
      },
      "other",
    ),
    choice("Status", "status", {
      prospecting: "Prospecting",
      contacted: "Contacted",
      negotiating: "Negotiating",
      confirmed: "Confirmed",
      declined: "Declined",
    }),
    column("Cash amount", "amountCents", "minor", null, { currency: "Currency" }),
    column("In-kind value", "inKindValueCents", "minor", null, { currency: "Currency" }),
    column("Currency", "amountCurrency", "currency", null),
    text("Primary contact", "primaryContactName"),
    text("Email", "primaryContactEmail"),
    phone("Phone", "primaryContactPhone"),
  ],
  crew: [
    column("Name", "name", "name", ""),
    column("Role", "role", "written", ""),
    text("Email", "email"),
    phone("Phone", "phone"),
    column("Check-in date", "checkInDate", "day", null, { of: "stay" }),
    column("Check-out date", "checkOutDate", "day", null, { of: "stay" }),
    text("Transport notes", "transportNotes"),
  ],
  talent_bookings: [
    column("Name", "name", "name", ""),
    choice("Participant kind", "participantKind", {
      artist: "Artist",
      filmmaker: "Filmmaker",
      speaker: "Speaker",
      special_guest: "Special guest",
    }),
    column("Performance type", "performanceType", "written", ""),
    column("Date", "date", "planned", "", { of: "stay" }),
    column("Set time", "setTime", "time", "", { of: "terms" }),
    column("Set duration (min)", "setDuration", "minutes", "", { of: "terms" }),
    column("Fee currency", "performanceFeeCurrency", "currency", "GBP", { of: "terms" }),
    column("Fee amount", "performanceFeeAmount", "major", 0, { currency: "Fee currency", of: "terms" }),
    column("Deposit amount", "depositAmount", "major", 0, { currency: "Fee currency", of: "terms" }),
    column("Deposit due date", "depositDueDate", "planned", "", { of: "terms" }),
    column("Balance amount", "balanceAmount", "major", 0, { currency: "Fee currency", of: "terms" }),
    // Mostly the day of the show, which may have no date of its own yet.
    column("Balance due date", "balanceDueDate", "planned", "", { of: "stay" }),
    column("Travel party size", "travelPartySize", "count", 0),
    column("Guest list", "guestList", "count", 0),
    column("Accommodation requirements", "accommodationRequirements", "written", ""),
    text("Contact name", "primaryContactName"),
    text("Contact email", "primaryContactEmail"),
    phone("Contact phone", "primaryContactPhone"),
  ],
};

const TELLING = new Set(["email", "entityKind", "entityId", "providerName"]);
/** An act may play more than once: its sets are told apart by their times. */
export const TIMES = ["date", "setTime"];

/** The columns by which a row is known to be about a record that is in the list already. */
export const keyColumnsOf = (list: string): CsvColumn[] =>
  CSV_COLUMNS[list]!.filter(({ field }, at) => at === 0 || TELLING.has(field));
