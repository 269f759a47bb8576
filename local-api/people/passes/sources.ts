// Whoever works at an event already stands in a list: its crew, its volunteers, an act's travel party or its traders.
import { advances } from "../../artists/advances.ts";
import { artists } from "../../artists/artists.ts";
import type { World } from "../../world.ts";
import { isTrading, traders } from "../../site/traders.ts";
import { passes, type PassRow } from "../passes.ts";
import type { PersonRef } from "../person-ref.ts";
import { peopleAt, personOf } from "../person.ts";

/** The name that the person has by now in the list from which the pass was made. */
export function nameAtSource(world: World, pass: PassRow): string | undefined {
  if (pass.person_kind) return personOf(world, pass as PersonRef)?.name;
  const [advanceId = "", personId] = pass.party_person?.split("/") ?? [];
  return advances(world)
    .find(advanceId)
    ?.party.find(({ id }) => id === Number(personId))?.name;
}

interface Listed {
  eventId: string;
  name: string;
  email: string | null;
}

/** Somebody whose pass was typed in has no link to their list. */
export const isTypedInFor =
  ({ eventId, name, email }: Listed) =>
  (pass: PassRow): boolean =>
    pass.eventId === eventId &&
    !pass.person_kind &&
    !pass.party_person &&
    pass.person_name === name &&
    pass.email === email;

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

export const isListed = (world: World, { eventId, name, email }: Listed): boolean =>
  listedAt(world, eventId).some((person) => person.name === name && person.email === email);

/** Those of them who have no pass, or none any more. */
export function peopleWithoutPass(world: World, eventId: string) {
  const own = passes(world).all((pass) => pass.eventId === eventId && /^(waiting|issued)$/.test(pass.status));
  const known = new Set(own.map((pass) => pass.party_person ?? `${pass.person_kind}/${pass.person_id}`));
  return listedAt(world, eventId).filter(({ key, source, name, email }) =>
    source === "trader"
      ? !own.some((pass) => pass.person_name === name || (!!email && pass.email === email))
      : !known.has(key) && !own.some(isTypedInFor({ eventId, name, email })),
  );
}
