// The two kinds of guest list files: by a type's name, and by a time slot's group, day and time.
import type { TFunction } from "i18next";
import type { RecipientLayout } from "@/kernel/imports/recipient-file";
import { isValidEmail } from "@/kit/values/email-address";
import { groupBy } from "@/kit/values/group-by";
import { slotDayKey, slotsByGroup, slotTimeKey } from "@/tickets/slot-groups";
import { MOST_PER_GUEST, readTicketCount } from "../guest-upload";
import type { GuestRecipient } from "./guest-form";
import { addOnLabel, findTicketTypeIdByName, isSameName, typesOf, type GuestInventory } from "./guest-inventory";

/** A recipient, with the cells from which its type was looked up. */
export interface GuestRow extends GuestRecipient {
  ticketTypeName?: string;
  /**
   * Only the time slot layout fills in date and time.
   */
  date?: string;
  time?: string;
}

/**
 * Builds a layout for one event's inventory. The order of `columns` is the order in which `read`
 * takes the cells and the template lists them, so the three must change together. `check` answers
 * by column name, with a falsy value where nothing is wrong.
 */
export type GuestFileLayout = (
  inventory: GuestInventory,
  attendeeTags: string[],
  t: TFunction,
) => RecipientLayout<GuestRow>;

/**
 * One or more characters that are neither space nor separator. EMAIL joins such runs with single
 * dots, so two dots in a row before the @ fail unless that part is quoted, and so does a domain
 * without a dot.
 */
const RUN = String.raw`[^<>()[\]\\.,;:\s@"]+`;
const EMAIL = new RegExp(
  String.raw`^(${RUN}(\.${RUN})*|".+")@(\[\d{1,3}(\.\d{1,3}){3}\]|([a-zA-Z\d-]+\.)+[a-zA-Z]{2,})$`,
);

/** Each of the two numbers may be one or more. */
const partlyImported =
  (t: TFunction) =>
  ({ imported, failed }: { imported: number; failed: number }) => {
    // Names the number that needs a plural: 1 imported and 3 failed gives "failed_plural", 3 and 1
    // gives "imported_plural". Zero counts as plural; 1 and 1 takes the key without a suffix.
    const plural = imported === 1 ? "failed_plural" : failed === 1 ? "imported_plural" : "both_plural";
    const key = imported === 1 && failed === 1 ? "partialImportWarning" : `partialImportWarning_${plural}`;
    return t(`events:importGuests.${key}`, { imported, failed });
  };

const fileWords = (t: TFunction) => ({
  drop: t("events:importGuests.dropCsvHere"),
  browse: t("events:importGuests.orClickToBrowse"),
  template: t("events:importGuests.downloadTemplate"),
});

const rowKeys = {
  keyOf: ({ first_name, last_name, email }: GuestRecipient) => [first_name, last_name, email],
  typeOf: ({ ticketTypeID }: GuestRecipient) => ticketTypeID,
};

/**
 * Keeps the first of equal texts, in order; texts that differ in case both stay.
 */
const distinct = (texts: string[]) => [...new Set(texts)];

const notesColumn = (t: TFunction) => ({
  name: "notes",
  label: t("events:importGuests.columnNotes"),
  shortLabel: t("events:importGuests.fieldNotes"),
});

/**
 * These come last in both layouts, so `read` can collect them as the rest of the cells.
 */
const tagColumns = (attendeeTags: string[], t: TFunction) =>
  attendeeTags.length
    ? [
        { name: "tag1", label: t("events:importGuests.csvHeaderAttendeTag1") },
        { name: "tag2", label: t("events:importGuests.csvHeaderAttendeTag2") },
      ]
    : [];

const tagsIn = (cells: string[], attendeeTags: string[]) => (attendeeTags.length ? cells.filter(Boolean) : []);

function sampleRows([first = "", second = "", third = ""]: string[]): string[][] {
  const rows = [
    ["Alex", "Morgan", "", "2", "Crew", "Camping", "Stage Manager", first, second],
    ["Sam", "Okafor", "sam@example.com", "3", "Performer", "", "", first, third],
    ["Jo", "Lindqvist", "jo@example.com", "1", "Media", "Camping, VIP", "Artist Guest", second, third],
  ];
  // Without tags the layout has no tag columns, so the last two of the nine cells are cut off.
  return first ? rows : rows.map((row) => row.slice(0, 7));
}

export const guestFile: GuestFileLayout = (inventory, attendeeTags, t) => {
  const types = typesOf(inventory);
  const required = t("events:importGuests.validationRequired");
  const invalid = t("events:importGuests.validationInvalid");
  const names = distinct(types.map(({ displayName }) => displayName));

  /** "" stands for a name that isn't one add-on's. */
  function addOnIdsIn(cell: string): string[] {
    // Takes "Group - Name" or the bare name, in any case. A bare name that two groups share finds
    // two add-ons and so gives "".
    const idOf = (name: string) => {
      const found = inventory.addOns.filter(
        (each) => isSameName(addOnLabel(each), name) || isSameName(each.name, name),
      );
      return found.length === 1 ? found[0]!.id : "";
    };
    // The whole cell is tried first, since an add-on's name may itself contain a comma. Otherwise
    // "Camping, VIP" becomes two names. Blank parts are dropped before the lookup, so a "" among
    // the ids always means an unknown or ambiguous name.
    const parts = idOf(cell) ? [cell] : cell.split(",").map((part) => part.trim());
    return distinct(parts.filter(Boolean).map(idOf));
  }

  // Called only when no type id was found, so a name that does match here must belong to several
  // types.
  function typeProblem(name: string): string {
    if (!name) return required;
    return names.some((each) => isSameName(each, name)) ? t("events:importGuests.ambiguousType") : invalid;
  }

  return {
    columns: [
      { name: "first_name", label: t("events:importGuests.columnFirstName") },
      { name: "last_name", label: t("events:importGuests.columnLastName") },
      {
        name: "email",
        label: t("events:importGuests.columnEmailAddress"),
        shortLabel: t("events:importGuests.fieldEmail"),
      },
      {
        name: "quantity",
        label: t("events:importGuests.columnNumberOfTickets"),
        shortLabel: t("events:importGuests.fieldNumberOfTickets"),
      },
      {
        name: "ticketTypeName",
        label: t("events:importGuests.columnTicketType"),
        shortLabel: t("events:importGuests.fieldTicketType"),
        options: names.filter((name) => findTicketTypeIdByName(name, types)),
      },
      {
        name: "ticketAddOns",
        label: t("events:importGuests.columnAddOns"),
        shortLabel: t("events:importGuests.fieldAddOns"),
      },
      notesColumn(t),
      ...tagColumns(attendeeTags, t),
    ],
    // A count beyond the limits is moved to the nearest one instead of being reported: 0 becomes
    // 1. NaN would pass through both Math calls, and `check` then reports it.
    read: ([first_name = "", last_name = "", email = "", count = "", name = "", addOns = "", notes = "", ...tags]) => ({
      first_name,
      last_name,
      email,
      quantity: Math.min(Math.max(readTicketCount(count), 1), MOST_PER_GUEST),
      ticketTypeName: name,
      ticketTypeID: findTicketTypeIdByName(name, types) ?? "",
      ticketAddOns: addOnIdsIn(addOns),
      notes,
      tags: tagsIn(tags, attendeeTags),
    }),
    check: ({ ticketTypeName = "", ...row }) => ({
      first_name: !row.first_name && required,
      last_name: !row.last_name && required,
      email: row.email ? !EMAIL.test(row.email) && invalid : required,
      quantity: !row.quantity && required,
      ticketTypeName: !row.ticketTypeID && typeProblem(ticketTypeName),
      ticketAddOns: row.ticketAddOns.includes("") && invalid,
    }),
    ...rowKeys,
    partly: partlyImported(t),
    words: fileWords(t),
    template: { fileName: "import-guest-tickets-template.csv", rows: sampleRows(attendeeTags) },
  };
};

/** The one of the days that a cell means. Day and month may come in either order, unless both readings are days. */
function dayIn(cell: string, days: string[]): string | undefined {
  // "3/4/2025" becomes 03, 04 and 2025, read as 2025-04-03 and 2025-03-04. If just one of them is
  // among the days, it is taken; if both are, the cell stays undecided. The days must be distinct,
  // or a repeated day would look like a second reading.
  const [a = "", b = "", c = ""] = cell.split(/[-/.]/).map((part) => part.padStart(2, "0"));
  const readings = a.length === 4 ? [`${a}-${b}-${c}`] : [`${c}-${b}-${a}`, `${c}-${a}-${b}`];
  const [only, another] = days.filter((day) => readings.includes(day));
  return another ? undefined : only;
}

/** "14:00" of "14:00:00", "14.00" and "2 pm". */
function timeIn(cell: string): string | undefined {
  // A cell that doesn't fit leaves `hours` undefined, and so the result too. Hours aren't checked
  // for range: "25:00" comes back as it is.
  const [, hours, minutes = "00", half] =
    /^(\d\d?)(?:[:.](\d\d))?(?::\d\d)?\s*([ap]m)?$/.exec(cell.toLowerCase()) ?? [];
  // The remainder turns 12 into 0 before pm adds 12: "12 am" gives 00, "12 pm" gives 12 and "2 pm"
  // gives 14.
  const hour = half ? (Number(hours) % 12) + (half === "pm" ? 12 : 0) : Number(hours);
  return hours && `${String(hour).padStart(2, "0")}:${minutes}`;
}

export const timeSlotFile: GuestFileLayout = ({ tickets }, attendeeTags, t) => {
  const required = t("common:required");
  const invalid = t("common:invalid");
  // Slots of one group for different people go by its name and theirs, in any language: "Dome show: Child".
  const groups = [...slotsByGroup(tickets)].flatMap(([group, types]) =>
    groupBy(types, ({ displayName }) => displayName).map(([displayName, slots], _, { length }) => ({
      name: length > 1 ? `${group}: ${displayName}` : group,
      displayName,
      slots: slots.map(({ id, slotStartDate }) => {
        // Five characters, to compare with the "14:00" form that timeIn returns.
        const start = slotStartDate ?? "";
        return { id, day: slotDayKey(start), time: slotTimeKey(start).slice(0, 5) };
      }),
    })),
  );
  const allSlots = groups.flatMap(({ slots }) => slots);

  // Shared by `read` and `check`, so the id stored and the problem shown rest on the same match.
  function lookUp(name: string, date: string, time: string) {
    const byGroup = groups.filter((group) => isSameName(group.name, name));
    // The type's own name counts only if no group's name fits. "Child" alone works while one group
    // has it; with two, `named` holds both and no slot is looked up.
    const named = byGroup.length ? byGroup : groups.filter(({ displayName }) => isSameName(displayName, name));
    const slots = named.length === 1 ? named[0]!.slots : [];
    // Only the named group's days are candidates, which can settle a day and month order that the
    // whole event's days would leave open.
    const day = dayIn(date, distinct(slots.map((slot) => slot.day)));
    return { named, day, slot: slots.find((slot) => slot.day === day && slot.time === timeIn(time)) };
  }

  return {
    columns: [
      { name: "first_name", label: t("events:importGuests.columnFirstName") },
      { name: "last_name", label: t("events:importGuests.columnLastName") },
      { name: "email", label: t("events:guestTickets.emailOptional") },
      { name: "quantity", label: t("events:guestTickets.columnNumberOfTickets") },
      {
        name: "ticketTypeName",
        label: t("events:guestTickets.columnTypeOfTicket"),
        options: groups.map(({ name }) => name),
      },
      {
        name: "date",
        label: t("events:guestTickets.ticketDay"),
        options: distinct(allSlots.map(({ day }) => day)).toSorted(),
      },
      {
        name: "time",
        label: t("events:guestTickets.ticketTime"),
        options: distinct(allSlots.map(({ time }) => time)).toSorted(),
      },
      notesColumn(t),
      ...tagColumns(attendeeTags, t),
    ],
    // The count isn't clamped here, so `check` can report one that is too high. Notes are the
    // first of the remaining cells, and tags follow.
    read: ([first_name = "", last_name = "", email = "", count = "", name = "", date = "", time = "", ...rest]) => ({
      first_name,
      last_name,
      email,
      quantity: readTicketCount(count || "0"),
      ticketTypeName: name,
      date,
      time,
      ticketTypeID: lookUp(name, date, time).slot?.id ?? "",
      ticketAddOns: [],
      notes: rest[0] ?? "",
      tags: tagsIn(rest.slice(1), attendeeTags),
    }),
    // Reports the first cause only: the date is judged once the type is found, and the time once
    // the day is. Blank cells are still reported as required. The e-mail may be blank, unlike in
    // guestFile.
    check({ first_name, email, quantity, ticketTypeName: name = "", date = "", time = "" }) {
      const { named, day, slot } = lookUp(name, date, time);
      const typeProblem = named.length > 1 ? t("events:importGuests.ambiguousType") : !named.length && invalid;
      return {
        first_name: !first_name && required,
        email: !!email && !isValidEmail(email) && t("common:invalidEmail"),
        quantity:
          quantity > 0 ? quantity > MOST_PER_GUEST && `>${MOST_PER_GUEST}` : quantity === 0 ? required : invalid,
        ticketTypeName: name ? typeProblem : required,
        date: date ? !typeProblem && !day && invalid : required,
        time: time ? !!day && !slot && invalid : required,
      };
    },
    ...rowKeys,
    partly: partlyImported(t),
    words: fileWords(t),
    template: {
      fileName: "import-time-slot-guest-tickets-template.csv",
      rows: groups.slice(0, 3).map(({ name, slots: [slot] }) => {
        // Uses the first slot of up to three groups, so the sample shows names, days and times
        // that this event has.
        return ["Sam", "Okafor", "sam@example.com", "2", name, slot?.day ?? "", slot?.time ?? "", ""];
      }),
    },
  };
};
