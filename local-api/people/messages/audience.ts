// Who gets a message to the people at work: the groups that its sender has chosen, without those who are left out.
import { getCountryCallingCode, type CountryCode } from "libphonenumber-js/min";
import { countryTable } from "../../../src/kit/values/country-table.ts";
import { countriesByCode, isOneNumber, readTypedNumber } from "../../../src/kit/phone/phone-numbers.ts";
import { contactIn, contactOf } from "../../artists/advance-links.ts";
import { advances, setsOf } from "../../artists/advances.ts";
import { artists, type ArtistRow } from "../../artists/artists.ts";
import { placeOf, workDayOf } from "../../artists/programme.ts";
import { stages } from "../../artists/stages.ts";
import { askedIn, forms, submissionsOf } from "../../events/forms/records.ts";
import { textOf } from "../../events/forms/reports.ts";
import { groupBy } from "../../rows.ts";
import { pressAccreditations } from "../../site/press.ts";
import { sponsors } from "../../site/sponsors.ts";
import { traders } from "../../site/traders.ts";
import { table } from "../../table.ts";
import type { EventRow, World } from "../../world.ts";
import { crew } from "../crew.ts";
import { departmentMembers, departments } from "../departments.ts";
import type { PersonRef } from "../person-ref.ts";
import { personOf } from "../person.ts";
import { isHeld, shiftPlaces } from "../shift-places.ts";
import { shifts } from "../shifts.ts";
import { volunteers } from "../volunteers.ts";

/**
 * The source picks the entry in SOURCES, and each entry reads only the fields that it knows. Empty
 * or missing lists of statuses, roles, departments or answers set no limit, whereas a departments
 * group without ids reaches nobody.
 */
export interface AudienceGroup {
  source: string;
  ids?: number[];
  day?: string;
  departments?: string[];
  statuses?: string[];
  roles?: string[];
  form_id?: number;
  question?: string;
  answers?: string[];
}
/**
 * recipientsOf looks at the groups alone. The keys in exclude have the form of Recipient.key and
 * aren't applied there.
 */
export interface Audience {
  groups?: AudienceGroup[];
  /** The keys of people who are left out. */
  exclude?: string[];
}

/** Somebody with what a message can say of them, by the placeholders' names. */
interface Recipient {
  /**
   * The kind and the id, as in "crew/4". Entries with the same key are merged into one recipient,
   * so two sources that can find the same person have to build the same key.
   */
  key: string;
  name: string;
  email: string | null;
  phone: string | null;
  merge: Record<string, string | null | undefined>;
}

/** Numbers whose owners have replied STOP, which none of the organiser's texts reaches. */
const textOptOuts = table<{ id: string }>(() => [{ id: "+447700900202" }]);

/** With the dial code that people leave out at home; nothing where somebody wrote two numbers, or none. */
export function numberOf(phone: string, home: string): string {
  // The home country has to be a code that countriesByCode knows.
  const { national, number } = readTypedNumber(phone, countriesByCode.get(home)!);
  return isOneNumber(national, number) ? number : "";
}

/**
 * No choice means everybody, so an empty list lets all values through.
 */
const isIn = <Value>(chosen: Value[] | undefined, value: Value): boolean => !chosen?.length || chosen.includes(value);

/**
 * Gives a list of one or none, so that flatMap drops people who can't be found. What the caller
 * passes in merge wins over the person's own role: somebody on a shift is described by the role of
 * that shift.
 */
function atWork(world: World, ref: PersonRef, merge: Recipient["merge"] = {}): Recipient[] {
  const person = personOf(world, ref);
  if (!person) return [];
  const { name, email, phone, role } = person;
  return [{ key: `${ref.person_kind}/${ref.person_id}`, name, email, phone, merge: { role, ...merge } }];
}

/** The people of an act, and whom its booking names, unless taken off them: somebody else may have taken over there. */
function teamOf(world: World, act: ArtistRow): (Omit<Recipient, "merge"> & { role: string })[] {
  // Act ids are text and talent_booking_id is a number, so they match only after Number(). An act
  // may have no advance yet, and then nobody is named.
  const [advance] = advances(world).all(({ talent_booking_id }) => talent_booking_id === Number(act.id));
  const named = (advance?.collaborators ?? []).map(({ id, name, email, phone, role }) => {
    return { key: `collaborator/${advance!.id}/${id}`, name, email, phone, role };
  });
  const { primary_contact_name, primary_contact_email: email, primary_contact_phone: phone } = act;
  // The booking's contact is left out where people are named and the booking has no email, where
  // that email belongs to somebody taken off the team, or where the contact is already among the
  // named, who would otherwise appear twice. With nobody named the contact is returned even
  // without an email or phone, so that the act can be counted as one that can't be reached.
  if (named.length && (!email || advance!.former.includes(email) || contactIn(advance!, contactOf(act)))) return named;
  return [
    ...named,
    { key: `act/${act.id}`, name: primary_contact_name ?? act.display_name, email, phone, role: "agent" },
  ];
}

/**
 * Each source turns its own rows into recipients of the given event. The order in which it returns
 * them is kept when recipientsOf joins their values.
 */
const SOURCES: Record<string, (world: World, eventId: string, group: AudienceGroup) => Recipient[]> = {
  departments: (world, eventId, { ids = [] }) =>
    departmentMembers(world)
      .all((member) => member.eventId === eventId && ids.includes(member.department_id))
      .flatMap((member) => atWork(world, member, { department: departments(world).find(member.department_id)?.name })),

  // Sorted by start before the places are looked up, because recipientsOf joins times and days in
  // the order found. Comparing the starts as text works as they are written from year to minute.
  // From "2027-06-12 12:30:00" the slices take "2027-06-12" and "12:30". The choice of a day goes
  // by workDayOf, while shift_day is the date as written.
  shifts: (world, eventId, { day, departments: teams }) =>
    shifts(world)
      .all((shift) => shift.eventId === eventId && !shift.cancelled && isIn(teams, shift.department ?? ""))
      .filter(({ starts_at }) => !day || workDayOf(world, eventId, starts_at) === day)
      .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at))
      .flatMap(({ id, starts_at, department, role, stage_id }) =>
        shiftPlaces(world)
          .all((place) => place.shift_id === Number(id) && isHeld(place))
          .flatMap((place) =>
            atWork(world, place, {
              shift_day: starts_at.slice(0, 10),
              shift_time: starts_at.slice(11, 16),
              department,
              role,
              stage: stages(world).find(stage_id ?? "")?.name,
            }),
          ),
      ),

  crew: (world, eventId) =>
    crew(world)
      .all((row) => row.eventId === eventId)
      .flatMap(({ id }) => atWork(world, { person_kind: "crew", person_id: Number(id) })),

  volunteers: (world, eventId, { statuses }) =>
    volunteers(world)
      .all((row) => row.eventId === eventId && isIn(statuses, row.status))
      .flatMap(({ id }) => atWork(world, { person_kind: "volunteer", person_id: Number(id) })),

  collaborators: (world, eventId, { roles }) =>
    artists(world)
      .all((act) => act.eventId === eventId)
      .flatMap((act) => {
        const sets = setsOf(world, { eventId, talent_booking_id: Number(act.id) });
        // An act with two sets on one stage names it once; on two stages it reads like "Main Hall,
        // Quay Room". Without any stage this is an empty text, which recipientsOf leaves out.
        const stage = [...new Set(sets.map((set) => placeOf(world, set)))].filter(Boolean).join(", ");
        // The booking's contact has the role "agent" here, so choosing that role finds them too.
        const chosen = teamOf(world, act).filter(({ role }) => isIn(roles, role));
        return chosen.map(({ role, ...who }) => ({ ...who, merge: { role, performer: act.display_name, stage } }));
      }),

  traders: (world, eventId, { statuses }) =>
    traders(world)
      .all((row) => row.eventId === eventId && isIn(statuses, row.status))
      .map(({ id, contact_name, business_name, email, phone }) => {
        // The source in front keeps trader 4 and press person 4 apart. Without a contact's name
        // the business stands in, and first_name is then the first word of the business.
        return { key: `trader/${id}`, name: contact_name ?? business_name, email, phone, merge: {} };
      }),

  press: (world, eventId, { statuses }) =>
    pressAccreditations(world)
      .all((row) => row.eventId === eventId && isIn(statuses, row.status))
      .map(({ id, full_name: name, email, phone }) => ({ key: `press/${id}`, name, email, phone, merge: {} })),

  sponsors: (world, eventId, { statuses }) =>
    sponsors(world)
      .all((row) => row.eventId === eventId && isIn(statuses, row.status))
      .map(({ id, sponsor_name, primary_contact_name, primary_contact_email: email, primary_contact_phone: phone }) => {
        return { key: `sponsor/${id}`, name: primary_contact_name ?? sponsor_name, email, phone, merge: {} };
      }),

  forms: (world, eventId, { form_id, statuses, question, answers }) => {
    const form = forms(world).find(form_id);
    // Covers a form that doesn't exist as well as one that belongs to another event.
    if (form?.eventId !== eventId) return [];
    const asked = askedIn(form).find(({ name }) => name === question);
    // Several chosen options are stored as one text, so "bar,gate" is split and one match is
    // enough. With a question but no answers chosen, whoever has an answer to it stays in. The
    // merged answer is in the question's words, or the stored value if the form no longer asks it.
    return submissionsOf(world, form)
      .filter((row) => isIn(statuses, row.status))
      .filter((row) => !question || row.answers[question]?.split(",").some((answer) => isIn(answers, answer)))
      .map((row) => ({
        key: `form/${row.id}`,
        name: row.answers.full_name ?? row.answers.name ?? "",
        email: row.answers.email ?? null,
        phone: row.answers.phone ?? null,
        merge: { answer: asked ? textOf(asked, row) : question && row.answers[question] },
      }));
  },
};

/** Everybody once, with what each of their groups says of them. */
export function recipientsOf(world: World, eventId: string, { groups = [] }: Audience): Recipient[] {
  // A source that SOURCES doesn't know adds nobody instead of failing.
  const found = groups.flatMap((group) => SOURCES[group.source]?.(world, eventId, group) ?? []);
  return [...groupBy(found, ({ key }) => key).values()].map((entries) => {
    const merge: Recipient["merge"] = { first_name: entries[0]!.name.split(" ")[0] };
    for (const field of new Set(entries.flatMap((entry) => Object.keys(entry.merge)))) {
      // Null, missing and empty values are left out here, so a group that knows nothing about a
      // field doesn't add a stray comma. With shifts at 12:30 and 18:00 on one day, the times
      // become "12:30, 18:00" and the day, the same twice, stays a single date.
      const said = entries.flatMap((entry) => entry.merge[field] || []);
      // In the same order, and repeated, so that the first time belongs to the first day.
      merge[field] = new Set(said).size > 1 ? said.join(", ") : said[0];
    }
    // Name, email and phone come from the first group that found the person; later groups add only
    // to merge.
    return { ...entries[0]!, merge };
  });
}

/**
 * sms is true only if both flags below it are false. The flags stay false where texts weren't
 * chosen or there is no single usable number, so they tell apart why a text that was wanted isn't
 * sent.
 */
interface Reach {
  email: boolean;
  sms: boolean;
  sms_opted_out: boolean;
  sms_blocked: boolean;
}

/** Whose numbers get texts without being asked for: the country that the event is in. */
export const homeCountryOf = ({ venue }: EventRow): string =>
  countryTable.find(([, name]) => name === venue?.country)?.[0] ?? "GB";

/** Which of the channels reach somebody. Texts go to the numbers of these countries, the home first; to no premium ones. */
export function reachOf(world: World, { email, phone }: Recipient, channels: string[], countries: string[]): Reach {
  // The list of countries must not be empty: its first entry is the home whose dial code is added
  // to numbers written without one.
  const number = numberOf(phone ?? "", countries[0]!);
  const isWanted = channels.includes("sms") && !!number;
  const sms_opted_out = isWanted && !!textOptOuts(world).find(number);
  const codes = countries.flatMap((country) => dialCodeOf(country) ?? []);
  // Dial codes are compared, not countries: "+1" stands for the United States and Canada alike, so
  // allowing one allows the other. With "GB" alone a "+49" number is blocked, and "+449" needs its
  // own check because it begins with the allowed "+44".
  const sms_blocked = isWanted && (!codes.some((code) => number.startsWith(code)) || number.startsWith("+449"));
  return {
    email: channels.includes("email") && !!email,
    sms: isWanted && !sms_opted_out && !sms_blocked,
    sms_opted_out,
    sms_blocked,
  };
}

function dialCodeOf(country: string): string | undefined {
  try {
    return `+${getCountryCallingCode(country.toUpperCase() as CountryCode)}`;
  } catch {
    // The library throws for a country it doesn't know. Such a code then drops out of the list in
    // reachOf instead of stopping the whole message.
    return undefined;
  }
}

/** What can be chosen, with how many people each choice holds. */
export function audienceOptions(world: World, eventId: string) {
  // Counts through recipientsOf, so somebody in two shifts or departments counts once and the
  // number agrees with who the group would reach.
  const count = (group: AudienceGroup) => recipientsOf(world, eventId, { groups: [group] }).length;
  const of = <Row extends { eventId: string }>(rows: Row[]) => rows.filter((row) => row.eventId === eventId);
  // Offers only statuses that occur among this event's rows, so a choice never starts out with no
  // row behind it.
  const statuses = (source: string, rows: { eventId: string; status: string }[]) =>
    [...new Set(of(rows).map(({ status }) => status))].map((status) => {
      return { status, people: count({ source, statuses: [status] }) };
    });
  // Asks teamOf instead of reading the advances, so that "agent" is offered for contacts who are
  // known from the booking alone.
  const roles = new Set(of(artists(world).all()).flatMap((act) => teamOf(world, act).map(({ role }) => role)));
  // Cancelled shifts are left out and days go by workDayOf, both as in the shifts source, so that
  // a day offered here is one that the source can match. Nobody has to be on those shifts yet.
  const planned = of(shifts(world).all()).filter(({ cancelled }) => !cancelled);
  return {
    departments: of(departments(world).all()).map(({ id, name }) => {
      return { id: Number(id), name, people: count({ source: "departments", ids: [Number(id)] }) };
    }),
    shift_days: [...new Set(planned.map(({ starts_at }) => workDayOf(world, eventId, starts_at)))].toSorted(),
    crew: count({ source: "crew" }),
    volunteers: statuses("volunteers", volunteers(world).all()),
    traders: statuses("traders", traders(world).all()),
    press: statuses("press", pressAccreditations(world).all()),
    sponsors: statuses("sponsors", sponsors(world).all()),
    collaborator_roles: [...roles].map((role) => ({ role, people: count({ source: "collaborators", roles: [role] }) })),
    forms: of(forms(world).all()).map((form) => ({
      id: Number(form.id),
      title: form.title,
      people: count({ source: "forms", form_id: Number(form.id) }),
      questions: askedIn(form)
        .filter(({ options }) => options?.length)
        .map(({ name, label, options = [] }) => {
          // The value is what a group sends back in answers and what submissions are compared
          // with; the label is for showing. Questions without options aren't offered.
          return { name, label, options: options.map((each) => ({ value: each.value, label: each.name })) };
        }),
    })),
  };
}
