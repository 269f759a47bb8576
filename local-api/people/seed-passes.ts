/*
 * Makes the sample zones, pass types, organisations, pass groups and passes of two events. Nothing
 * is looked up between them: a reference is worked out from the event's id and a row's place in
 * its list, or repeats an organisation's id. Reordering a list therefore changes what other rows
 * point to. The organisations give rise to both the groups and one pass for each contact.
 */
import { slugOf } from "../names.ts";
import type { Seed } from "../workspace/collection.ts";
import type { organisationFields } from "./organisations.ts";
import type { passFields, passGroupFields, PassState, passTypeFields, zoneFields } from "./passes.ts";

const EVENTS = ["101", "108"];
/** The same rows for both events, with ids that begin with the event's. */
const forBoth = <Row>(rows: Row[]) =>
  EVENTS.flatMap((eventId) => rows.map((row, index) => ({ ...row, eventId, id: `${eventId}${index + 1}` })));
/**
 * The id that `forBoth` gives the row at this place, counted from 1, but as a number: the third
 * row of event 101 is "1013" there and 1013 here.
 */
const idOf = (eventId: string, place: number) => Number(`${eventId}${place}`);

export const seedZones: Seed<typeof zoneFields> = () =>
  forBoth([
    { name: "Backstage", colour: "purple" },
    { name: "On stage", colour: "red" },
    { name: "Production office", colour: "blue" },
    { name: "Catering", colour: "green" },
  ]);

/**
 * Zones are given by their place in `seedZones`, counted from 1, so Press gets Backstage alone.
 * The order of the types matters too: passes and groups below ask for credentials 1, 3 and 4 by
 * place.
 */
const TYPES: [name: string, zones: number[], meals: number][] = [
  ["Crew", [1, 2, 3, 4], 2],
  ["Artist", [1, 2, 4], 1],
  ["Volunteer", [4], 1],
  ["Press", [1], 0],
];

export const seedPassTypes: Seed<typeof passTypeFields> = () =>
  EVENTS.flatMap((eventId) =>
    TYPES.map(([name, zoneIds, meals_per_day], index) => ({
      // Other than its credential's, so that neither is taken for the other.
      id: `${eventId}0${index + 1}`,
      eventId,
      name,
      credential_id: idOf(eventId, index + 1),
      access: {
        ticket_type_id: null,
        zone_ids: zoneIds.map((zone) => idOf(eventId, zone)),
        valid_dates: [],
        valid_from_time: null,
        valid_until_time: null,
        includes_parking: name === "Crew",
        meals_per_day,
        prints_photo: name === "Crew",
      },
    })),
  );

const ORGANISATIONS = [
  { id: "1", eventId: "101", name: "Severn Gazette", kind: "press", contact_name: "Laila Prosser" },
  { id: "2", eventId: "101", name: "Quayside Security", kind: "contractor", contact_name: "Duncan Rhee" },
  { id: "3", eventId: "108", name: "Fellside Stewarding", kind: "contractor", contact_name: "Moira Tarn" },
  { id: "4", eventId: "101", name: "Harbour Sound & Light", kind: "supplier", contact_name: "Joss Talbot" },
  { id: "5", eventId: "101", name: "Fennel Audio", kind: "partner", contact_name: "Marta Lis" },
  { id: "6", eventId: "101", name: "Quayside Brewing", kind: "partner", contact_name: "Hugh Dale" },
];

export const seedOrganisations: Seed<typeof organisationFields> = () =>
  ORGANISATIONS.map((row) => ({
    ...row,
    contact_email: `${slugOf(row.contact_name).split("-")[0]}@${slugOf(row.name)}.example`,
  }));

/**
 * A group takes its organisation's id, which lets the passes below use that id as their
 * `group_id`. Press groups get the event's fourth credential, the others its first: 1014 for
 * organisation 1, 1081 for organisation 3.
 */
export const seedPassGroups: Seed<typeof passGroupFields> = () =>
  ORGANISATIONS.map(({ id, eventId, name, kind }) => ({
    id,
    eventId,
    name,
    organisation_id: Number(id),
    credential_id: idOf(eventId, kind === "press" ? 4 : 1),
    quota: kind === "press" ? 4 : 12,
  }));

const STEWARDS =
  "Ada Birch, Ben Carver, Cleo Dunn, Dev Ellery, Esme Frost, Femi Grant, Gus Harker, Hana Idris, Ivo Jessop, Jun Kerr";

/** Four of the crew have theirs; each organisation has named somebody, and the security firm its stewards too. */
export const seedPasses: Seed<typeof passFields & PassState> = () => {
  const crew = ["Aidan Byrne", "Rosa Lindgren", "Kit Adeyemi", "Paula Wren", "Stefan Gruber", "Imogen Tate"];
  // The last two have neither status nor code, because spreading `false` adds nothing.
  const ofCrew = crew.map((person_name, index) => ({
    id: String(index + 1),
    eventId: "101",
    person_name,
    person_kind: "crew" as const,
    person_id: index + 1,
    credential_id: idOf("101", 1),
    ...(index < 4 && { status: "issued", qr_code: `PASS-101-${index + 1}` }),
  }));
  // The pending approval hangs on the contact's name, so a new name in `ORGANISATIONS` has to be
  // changed here as well.
  const named = ORGANISATIONS.map(({ id, eventId, name, contact_name }) => ({
    id: `2${id}`,
    eventId,
    person_name: contact_name,
    organisation: name,
    group_id: Number(id),
    credential_id: idOf(eventId, 1),
    ...(contact_name === "Duncan Rhee" && { approval: { status: "pending" } }),
  }));
  // The group is written out as 2, the security firm's id. With its contact that makes eleven
  // passes in a group whose quota is 12.
  const stewards = STEWARDS.split(", ").map((person_name, index) => ({
    id: String(index + 31),
    eventId: "101",
    person_name,
    role: "Steward",
    organisation: "Quayside Security",
    group_id: 2,
    credential_id: idOf("101", 3),
    status: "issued",
    qr_code: `PASS-101-${index + 31}`,
  }));
  const volunteers = ["Ellie Marsden", "Kwame Boateng"].map((person_name, index) => ({
    id: String(index + 51),
    eventId: "101",
    person_name,
    person_kind: "volunteer" as const,
    person_id: index + 1,
    credential_id: idOf("101", 3),
    status: "issued",
    qr_code: `PASS-101-${index + 51}`,
  }));
  // Ids must differ across the four lists: crew have 1 to 6, contacts 21 to 26, stewards 31 to 40
  // and volunteers 51 and 52. More than twenty stewards would run into the volunteers.
  return [...ofCrew, ...named, ...stewards, ...volunteers];
};
