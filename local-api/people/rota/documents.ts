// The certificates and licences that people need for their shifts, and whether they have them.
import { staffDocuments, staffRequirements } from "../../artists/requests/staff-documents.ts";
import { DAY } from "../../clock.ts";
import { groupBy } from "../../rows.ts";
import { fromApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { nameRef, type PersonRef } from "../person-ref.ts";
import { shifts } from "../shifts.ts";

interface Shift {
  id: string;
  eventId: string;
  department: string | null;
  role: string | null;
  ends_at: string;
}

const isSame = (one: string | null, other: string | null) => one?.toLowerCase() === other?.toLowerCase();

/** What the event asks of whoever works on this shift. */
const requiredFor = (world: World, { id, eventId, department, role }: Shift) =>
  staffRequirements(world).all(
    (row) =>
      row.eventId === eventId &&
      (row.scope === "everyone" ||
        (row.scope === "department" && isSame(row.scope_value, department)) ||
        (row.scope === "role" && isSame(row.scope_value, role)) ||
        (row.scope === "shift" && row.scope_value === id)),
  );

type Given = Pick<ReturnType<ReturnType<typeof staffDocuments>["all"]>[number], "status" | "expires_on">;

/** "valid", "not_checked", "missing", "expired" or "rejected". */
function stateAt({ ends_at }: Shift, { status, expires_on }: Given = { status: "missing", expires_on: null }): string {
  const isExpired = !!expires_on && Date.parse(expires_on) + DAY < fromApiTime(ends_at);
  return { received: "not_checked", accepted: isExpired ? "expired" : "valid" }[status] ?? status;
}

/** Each document that the shift needs. */
const needsOf = (world: World, shift: Shift, person: PersonRef) =>
  requiredFor(world, shift).map(({ id, title }) => {
    const document = staffDocuments(world)
      .all(
        (row) =>
          row.eventId === shift.eventId &&
          row.person_ref === nameRef(person) &&
          row.requirement_id === Number(id) &&
          row.status !== "removed",
      )
      .at(-1);
    return { requirement_id: Number(id), title, state: stateAt(shift, document), document };
  });

/** What somebody lacks for a shift. A document that waits for a look is no obstacle. */
export const missingFor = (world: World, shift: Shift, person: PersonRef) =>
  needsOf(world, shift, person)
    .filter(({ state }) => !["valid", "not_checked"].includes(state))
    .map(({ title, state }) => ({ title, state }));

/** What somebody must have for all their shifts. A document must still hold on the last of them. */
export function needsAt(world: World, places: (PersonRef & { shift_id: number })[]) {
  const needs = places.flatMap((place) => {
    const shift = shifts(world).find(place.shift_id);
    const day = shift?.starts_at.slice(0, 10) ?? "";
    return shift && !shift.cancelled ? needsOf(world, shift, place).map((need) => ({ ...need, day })) : [];
  });
  return [...groupBy(needs, ({ requirement_id }) => requirement_id)].map(([, same]) => {
    const inOrder = same.toSorted((one, other) => one.day.localeCompare(other.day));
    const { day: _, document, ...need } = inOrder.at(-1)!;
    return {
      ...need,
      first_day: inOrder[0]!.day,
      document: document ? { ...document, id: Number(document.id) } : null,
    };
  });
}

/**
 * What somebody has given without being asked for it: the team checks that, too. What volunteers add on their own page,
 * such as a background check, is for fewer eyes.
 */
export function givenUnasked(world: World, places: (PersonRef & { shift_id: number })[]) {
  const own = places
    .flatMap(({ shift_id }) => shifts(world).find(shift_id) ?? [])
    .filter(({ cancelled }) => !cancelled)
    .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));
  const last = own.at(-1);
  if (!last) return [];
  return staffDocuments(world)
    .all(
      ({ eventId, person_ref, requirement_id, kind, status }) =>
        eventId === last.eventId &&
        !kind &&
        person_ref === nameRef(places[0]!) &&
        !requirement_id &&
        /^(received|accepted)$/.test(status),
    )
    .map((document) => ({
      requirement_id: -Number(document.id),
      title: document.title || document.filename,
      state: stateAt(last, document),
      first_day: own[0]!.starts_at.slice(0, 10),
      document: { ...document, id: Number(document.id) },
    }));
}
