// Whoever works at an event already stands in a list: its crew, its volunteers, an act's travel party or its traders.
import { advances } from "../../artists/advances.ts";
import { artists } from "../../artists/artists.ts";
import type { World } from "../../world.ts";
import { isTrading, traders } from "../../site/traders.ts";
import { passes, type PassRow } from "../passes.ts";
import type { PersonRef } from "../person-ref.ts";
import { nameAndAddress, peopleAt, personOf } from "../person.ts";
import { holderOf } from "./issuing.ts";

/** The name that the person has by now in the list from which the pass was made. */
export function nameAtSource(world: World, pass: PassRow): string | undefined {
  if (pass.person_kind) return personOf(world, pass as PersonRef)?.name;
  const [advanceId = "", personId] = pass.party_person?.split("/") ?? [];
  return advances(world)
    .find(advanceId)
    ?.party.find(({ id }) => id === Number(personId))?.name;
}

export interface Listed {
  eventId: string;
  name: string;
  email: string | null;
}

/** Whose pass it is: by their record, where they have one. */
const namedOn = (world: World, pass: PassRow) => holderOf(world, pass) ?? { name: pass.person_name, email: pass.email };

const isTypedIn = ({ person_kind, party_person }: PassRow): boolean => !person_kind && !party_person;

/** Somebody whose pass was typed in has no link to their list. */
export function isTypedInFor(person: Listed): (pass: PassRow) => boolean {
  const theirs = nameAndAddress(person);
  return (pass) =>
    pass.eventId === person.eventId &&
    isTypedIn(pass) &&
    nameAndAddress({ name: pass.person_name, email: pass.email }) === theirs;
}

/** Everybody in those lists, with what a pass takes over from there. */
function listedAt(world: World, eventId: string) {
  const staff = peopleAt(world, eventId).flatMap(({ person_kind, person_id, name, role = null, email }) =>
    person_kind === "crew" || person_kind === "volunteer"
      ? {
          key: `${person_kind}/${person_id}`,
          source: person_kind as string,
          act: null,
          name,
          role,
          email,
          pass: { person_kind, person_id },
        }
      : [],
  );
  const parties = advances(world)
    .all((row) => row.eventId === eventId)
    .flatMap((row) => {
      const act = artists(world).find(row.talent_booking_id)?.display_name ?? null;
      return row.party.map(({ id, name, role, email }) => {
        const key = `${row.id}/${id}`;
        const more = { organisation: act, email: email || null, party_person: key };
        return { key, source: "travel_party", act, name, role: role || null, email: email || null, pass: more };
      });
    });
  const sellers = traders(world)
    .all((trader) => trader.eventId === eventId && isTrading(trader))
    .flatMap(({ id, contact_name: name, business_name: organisation, email, phone }) =>
      name
        ? {
            key: `trader/${id}`,
            source: "trader",
            act: null,
            name,
            role: organisation,
            email,
            pass: { role: null, organisation, email, phone },
          }
        : [],
    );
  return [...staff, ...parties, ...sellers];
}

/** Where somebody stands besides a record that has ended. */
export function otherRecordOf(world: World, person: Listed) {
  const theirs = nameAndAddress(person);
  return listedAt(world, person.eventId).find((each) => nameAndAddress(each) === theirs);
}

export const isHeld = ({ status }: PassRow): boolean => status === "waiting" || status === "issued";

/** Whether somebody gets in without this pass, or waits for another one as well. */
export function hasAnotherPass(world: World, pass: PassRow, person: Listed): boolean {
  const theirs = nameAndAddress(person);
  return passes(world)
    .all((each) => each !== pass && each.eventId === pass.eventId && isHeld(each))
    .filter(({ status }) => status === "issued" || status === pass.status)
    .some((each) => nameAndAddress(namedOn(world, each)) === theirs);
}

/** Those of them who have no pass, or none any more. Whoever is in two lists is there once. */
export function peopleWithoutPass(world: World, eventId: string) {
  const known = new Set<string>();
  for (const pass of passes(world).all((each) => each.eventId === eventId && isHeld(each))) {
    const { name, email } = namedOn(world, pass);
    known.add(pass.party_person ?? `${pass.person_kind}/${pass.person_id}`);
    if (email) known.add(nameAndAddress({ name: "", email }));
    // Only of a pass that was typed in does a name alone say whose it is.
    if (email || isTypedIn(pass)) known.add(nameAndAddress({ name, email }));
  }
  return listedAt(world, eventId).filter(({ key, source, name, email }) => {
    const own = nameAndAddress({ name, email });
    const ofTrader = [nameAndAddress({ name: "", email }), nameAndAddress({ name, email: null })];
    const isKnown = [key, own, ...(source === "trader" ? ofTrader : [])].some((mark) => known.has(mark));
    if (email) known.add(own);
    return !isKnown;
  });
}
