// Whom an organisation brings: its people are passes.
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { fileIn, keepFile } from "../../artists/document-files.ts";
import { DAY } from "../../clock.ts";
import { remember } from "../../people/organisations/history.ts";
import { groupsOf } from "../../people/organisations/routes.ts";
import { namedIn, type PassRow } from "../../people/passes.ts";
import { enterPass, review, stopReview } from "../../people/passes/approving.ts";
import { handOn, isGivenAway } from "../../people/passes/issuing.ts";
import { oncePerRequestKey, onceFor } from "../../request-keys.ts";
import { amend } from "../../workspace/collection.ts";
import { makeLink } from "../links.ts";
import { changeOrganisation, ORGANISATION_PAGE, openOrganisation, type OrganisationSection } from "./opened.ts";

/**
 * What the page gets to see of a pass. The photo is only told as there or not, without its
 * address.
 */
const showPerson = ({ id, person_name, email, role, vehicle_plate, photo_url }: PassRow) => ({
  id: Number(id),
  person_name,
  email,
  role,
  vehicle_plate,
  has_photo: !!photo_url,
});

export const peopleSection: OrganisationSection = {
  key: "people",
  dataOf: (world, organisation) => ({
    groups: groupsOf(world, organisation).map(({ id, name, quota, cutoff_at }) => ({
      group_id: Number(id),
      name,
      quota,
      cutoff_at,
      people: namedIn(world, id).map(showPerson),
    })),
  }),
};

/**
 * The fields that an organisation may write. Adding and changing both copy just these from the
 * body, so a sent status or group doesn't reach the pass.
 */
const DETAILS = ["person_name", "email", "role", "vehicle_plate"] as const;
type Details = Pick<PassRow, (typeof DETAILS)[number]>;

/**
 * Gives the trimmed text, or null for blank text and for what isn't text: "  " and 7 both become
 * null.
 */
const textIn = (value: unknown) => (typeof value === "string" && value.trim()) || null;

/** The parts of a name as they are written, by their headings in the interface's languages. Some have two surnames. */
const NAME_PARTS = [
  /^((first|given) ?names?|vornamen?|prénoms?|nombres?|fornavn|förnamn|etunimi|nama depan|имя|姓)$/i,
  /^((last|family|nach|familien)? ?name|surname|nom( de famille)?|(primer )?apellidos?( paterno)?|efternavn|etternavn|efternamn|sukunimi|nama belakang|фамилия|名)$/i,
  /^(segundo apellido|apellido materno)$/i,
];
const WHOLE_NAME =
  /^(full name|(vollständiger |vor und nach)name|nom complet|nom et prénom|prénom et nom|nombre completo|nombres? y apellidos?|(ful(de|d?t|lt) )?navn|(fullständigt )?namn|(koko )?nimi|nama( lengkap)?|фио|имя и фамилия|氏名|お?名前)$/i;

const isHeading = (text: string, names: RegExp[]) => {
  // Leaves only letters and spaces, so that "First name*:" is still known as a heading.
  const words = text.replaceAll(/[^\p{L} ]/gu, "").trim();
  return names.some((name) => name.test(words));
};

/** A sheet's lines, with the parts of a name in one cell also where it has a column for each. */
function withWholeNames(text: string): string[] {
  const lines = text.split(/\r?\n/);
  // Tried in this order and not by which comes first in the line: a heading line with both
  // semicolons and commas is split at the semicolons.
  const mark = ["\t", ";"].find((each) => lines[0]!.includes(each)) ?? ",";
  const headings = lines[0]!.split(mark);
  // The column of each part, or -1 where there is none: "First name;Last name;Email" gives 0, 1
  // and -1.
  const places = NAME_PARTS.map((part) => headings.findIndex((heading) => isHeading(heading, [part])));
  // Needs a column for the first name and one for the surname; the second surname may be missing.
  // Otherwise the lines go on as they are, with their headings.
  if (places.slice(0, 2).includes(-1)) return lines;
  return lines.slice(1).map((line) => {
    const cells = line.split(mark);
    // Follows the order of NAME_PARTS and not of the columns, so a sheet with the surname first
    // still gives "Ana Ruiz". A place of -1 finds no cell and adds nothing, just as an empty cell
    // does.
    const name = places.flatMap((place) => cells[place]?.trim() || []).join(" ");
    return [name, ...cells.filter((_, place) => !places.includes(place))].join("\t");
  });
}

/** One person a line, whose details are known by their look. What else is said in words stands beside the role. */
function readPeople(text: string): Details[] {
  return withWholeNames(text).flatMap((line) => {
    // Drops a bullet or number at the start, then splits at separators and at the spaces around an
    // email address. "1. Ana Ruiz, Driver, AB 123" becomes "Ana Ruiz", "Driver" and "AB 123".
    const parts = line
      .replace(/^\s*([-*•]|\d+[.)])\s*/, "")
      .split(/[,;|\t<>]|\s(?=\S+@)|(?<=@\S+)\s/)
      .map((part) => part.trim())
      .filter(Boolean);
    // Takes the first part that fits out of the list. The email and the plate must be taken before
    // the name is read, as the name is simply the first part left.
    const take = (pattern: RegExp) => {
      const at = parts.findIndex((part) => pattern.test(part));
      return at < 0 ? null : parts.splice(at, 1)[0]!;
    };
    const email = take(/^\S+@\S+\.\S+$/);
    // Three to eleven capitals, digits, spaces or hyphens, with at least one capital and one
    // digit: "AB 123" fits, "Driver" and "ab 123" don't.
    const vehicle_plate = take(/^(?=.*\d)(?=.*[A-Z])[A-Z\d][A-Z\d -]{2,10}$/);
    const [person_name, ...said] = parts;
    // Parts without a letter, such as a phone number, are dropped.
    const role = said.filter((part) => /\p{L}/u.test(part)).join(", ") || null;
    // Skips blank lines and a line of headings. With an email beside it, a name that looks like a
    // heading is kept as a person.
    if (!person_name || (!email && isHeading(person_name, [WHOLE_NAME, ...NAME_PARTS]))) return [];
    return [{ person_name, email, role, vehicle_plate }];
  });
}

export function addPeopleRoutes({ app, world }: Api): void {
  const path = `${ORGANISATION_PAGE}/people`;

  // Searches only the groups of the link's organisation, so another organisation's pass is
  // answered like one that is gone. It goes through changeOrganisation, so each route that uses it
  // is refused on a closed page.
  function personFor(c: Context) {
    const { organisation, link } = changeOrganisation(c);
    const pass = groupsOf(world, organisation)
      .flatMap(({ id }) => namedIn(world, id))
      .find(({ id }) => id === c.req.param("id"));
    if (!pass) throw new Refusal(404, "This person is no longer on the list", { code: "person_gone" });
    return { pass, link };
  }

  app.post(`${path}/read`, async (c) => {
    // Reading a list stores nothing, so this also works on a closed page.
    openOrganisation(c);
    const { text = "" } = await readAttributes<{ text?: string }>(c);
    return c.json({ data: { people: readPeople(text) } });
  });

  app.post(path, async (c) => {
    const { organisation, link } = changeOrganisation(c);
    const sent = await readAttributes<{ group_id?: number; people?: (Details & { request_key: string })[] }>(c);
    const group = groupsOf(world, organisation).find(({ id }) => Number(id) === sent.group_id);
    if (!group) throw new Refusal(404, "These passes were taken back", { code: "passes_gone" });
    const added: PassRow[] = [];
    const refused: { request_key: string; error: string }[] = [];
    let count = 0;
    for (const person of sent.people ?? []) {
      function enter(): PassRow {
        if (!textIn(person.person_name)) throw new Refusal(422, "Required", { code: "name_required" });
        // Counted anew for each person, so a list can be taken in part: with a quota of 5 and four
        // named, the first of two is added and the second refused. A quota of null sets no limit.
        if (group!.quota !== null && namedIn(world, group!.id).length >= group!.quota)
          throw new Refusal(409, "Every pass has a name", { code: "quota_reached" });
        const { eventId, name } = organisation;
        const details = Object.fromEntries(DETAILS.map((field) => [field, textIn(person[field])])) as Details;
        const passes = { group_id: Number(group!.id), credential_id: group!.credential_id };
        // Raised in here, past the checks, so that the history below counts only people for whom
        // this code ran through.
        count += 1;
        return enterPass(world, { ...details, ...passes, eventId, organisation: name }, undefined, link.person);
      }
      try {
        // The link's id is part of the key, so two links that send the same request_key don't get
        // in each other's way.
        added.push(onceFor(world, `${link.id} person ${person.request_key}`, enter, person));
      } catch (refusal) {
        // A Refusal concerns this person only and the loop goes on; any other error ends the
        // request.
        if (!(refusal instanceof Refusal)) throw refusal;
        refused.push({ request_key: person.request_key, error: refusal.more.code ?? "generic" });
      }
    }
    if (count) remember(world, organisation.id, "people_named", link.person, count);
    return c.json({ data: { added: added.map(showPerson), refused } });
  });

  app.patch(`${path}/:id`, async (c) => {
    const { pass, link } = personFor(c);
    const sent = await readAttributes<Partial<Details>>(c);
    // A name may be left out of the change, but not emptied. The other details may be, and become
    // null.
    refuseFields({ person_name: "person_name" in sent && !textIn(sent.person_name) && "Required" });
    const changed = DETAILS.filter((field) => field in sent).map((field) => [field, textIn(sent[field])]);
    // The old values are copied first, because amend writes into this same pass and the
    // comparisons below need both.
    const before = { ...pass };
    amend(world, "pass", pass, Object.fromEntries(changed) as Partial<Details>);
    // Whoever has agreed has agreed to this person, also where the pass is issued already.
    if (pass.person_name !== before.person_name) amend(world, "pass", pass, review(world, pass, link.person));
    const isSomebodyElses = isGivenAway(before, pass);
    if (isSomebodyElses || pass.email !== before.email) handOn(world, pass, isSomebodyElses);
    return c.json({ data: showPerson(pass) });
  });

  app.delete(`${path}/:id`, (c) => {
    const { pass } = personFor(c);
    // Stops the review while the pass still has its approval, which the next line clears. The pass
    // stays as a revoked row.
    stopReview(world, pass);
    amend(world, "pass", pass, { status: "revoked", approval: null });
    return c.body(null, 204);
  });

  app.post(`${path}/:id/photo`, async (c) => {
    // The person is looked up before the file is read, so no file is kept for somebody who isn't
    // on the list.
    const { pass } = personFor(c);
    amend(world, "pass", pass, { photo_url: new URL(keepFile(world, await fileIn(c)), c.req.url).href });
    return c.json({ data: showPerson(pass) });
  });

  app.post(`${path}/:id/photo-link`, (c) => {
    const { pass } = personFor(c);
    const { id: subjectId, eventId, person_name: person } = pass;
    const url = oncePerRequestKey(c, world, () => {
      const endsAt = new Date(+world.now() + 14 * DAY);
      const link = makeLink(world, { kind: "pass-photo", eventId, subjectId, person, endsAt });
      // Built on the address of the page that asks, where the browser names it, and otherwise on
      // that of the API.
      return new URL(`/${link.id}`, c.req.header("Origin") ?? c.req.url).href;
    });
    return c.json({ data: { url } });
  });
}
