// Who works when. The team's dashboard, people's own pages and the desks all change the rota through these.
import { Refusal } from "../../answers.ts";
import { movesWithEvent, workDayOf } from "../../artists/programme.ts";
import { clockAt } from "../../events/event-rules.ts";
import { links, makeLink, stateOfLink } from "../../portals/links.ts";
import { groupBy } from "../../rows.ts";
import { fromApiTime, toApiTime, toIso } from "../../times.ts";
import { whenChanged } from "../../workspace/changes.ts";
import { amend, enter, type WorkspaceRow } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import type { UserRow, World } from "../../world.ts";
import { departmentMembers } from "../departments.ts";
import { shiftOffers } from "../offers.ts";
import type { PassRow } from "../passes.ts";
import { nameRef, type PersonRef } from "../person-ref.ts";
import { isOfPerson, personOf, whenLeaving } from "../person.ts";
import { isHeld, placeFields, placesOf, shiftPlaces } from "../shift-places.ts";
import { isOff, shifts, staffingOf, type ShiftRow } from "../shifts.ts";
import { missingFor } from "./documents.ts";

/** In hours. */
export const LONGEST_DAY = 12;
export const SHORTEST_REST = 8;

export type PlaceRow = WorkspaceRow & typeof placeFields;
type OfferRow = ReturnType<ReturnType<typeof shiftOffers>["all"]>[number];

const isSame = (one: PersonRef, other: PersonRef) => nameRef(one) === nameRef(other);

/** What the event's clocks show, as shifts are written. */
export const clockOf = (world: World, eventId: string): string => clockAt(world.events.find(eventId)!, world.now());

/** Where people answer offers, and say whether they still come. */
export function shiftsPageOf(world: World, eventId: string, person: PersonRef): string {
  const values = { kind: "my-shifts" as const, eventId, subjectId: nameRef(person) };
  const known = links(world).all(
    (link) => link.kind === values.kind && link.subjectId === values.subjectId && stateOfLink(world, link) === "active",
  );
  return `/${(known[0] ?? makeLink(world, { ...values, person: personOf(world, person)?.name ?? "" })).id}`;
}

/** Everybody who has the rota open sees who is on the shift now. */
function showShift(world: World, shiftId: number | string, user?: UserRow): void {
  const shift = shifts(world).find(shiftId);
  if (shift) amend<ShiftRow>(world, "shift", shift, {}, user);
}

/** Somebody who was taken off, or couldn't come, gets the same place back. */
export function putOnShift(
  world: World,
  shift: ShiftRow,
  { person_kind, person_id }: PersonRef,
  values: Partial<typeof placeFields> = {},
  user?: UserRow,
): PlaceRow {
  const shift_id = Number(shift.id);
  const known = placesOf(world, { person_kind, person_id }).find((place) => place.shift_id === shift_id);
  if (known && isHeld(known)) return known;
  const { is_known, moved_from, status } = known ?? placeFields;
  // Whoever was taken off by mistake still counts on it.
  const kept = status === "removed" ? { is_known, moved_from } : {};
  const fresh = { ...structuredClone(placeFields), ...kept, ...values, shift_id, person_kind, person_id };
  const at = toIso(world.now());
  const place = known
    ? Object.assign(known, fresh, { version: known.version + 1, updated_at: at })
    : shiftPlaces(world).create({ ...fresh, eventId: shift.eventId, version: 1, created_at: at, updated_at: at });
  showShift(world, shift.id, user);
  return place;
}

/** Its status, what somebody has said of it, or when they came and went. */
export function changePlace(
  world: World,
  place: PlaceRow,
  values: Partial<typeof placeFields>,
  user?: UserRow,
): PlaceRow {
  const is_known = place.is_known || place.status === "confirmed";
  Object.assign(place, { is_known, ...values, version: place.version + 1, updated_at: toIso(world.now()) });
  showShift(world, place.shift_id, user);
  return place;
}

/**
 * Who leaves the event leaves its shifts and departments too, and is offered no more. What they have worked stays, also
 * where nobody has entered their hours yet; of those who are deleted, only the crew's.
 */
whenLeaving((world, leaver, user) => {
  const isTheirs = (row: PersonRef) => isSame(row, leaver);
  const now = clockOf(world, leaver.eventId);
  const isWorked = ({ checked_in_at, shift_id }: PlaceRow) =>
    !!checked_in_at || (shifts(world).find(shift_id)?.ends_at ?? now) < now;
  for (const { id } of departmentMembers(world).all(isTheirs)) departmentMembers(world).remove(id);
  if (!leaver.isDeleted) {
    for (const place of placesOf(world, leaver))
      if (/^(invited|confirmed)$/.test(place.status) && !isWorked(place))
        changePlace(world, place, { status: "removed", status_before: place.status }, user);
    for (const offer of shiftOffers(world).all((row) => row.status === "offered" && isTheirs(row)))
      changeOffer(world, offer, "withdrawn");
    return;
  }
  const places = shiftPlaces(world).all(
    (place) => isTheirs(place) && !(leaver.person_kind === "crew" && isWorked(place)),
  );
  const offers = shiftOffers(world).all(isTheirs);
  for (const { id } of places) shiftPlaces(world).remove(id);
  for (const { id } of offers) shiftOffers(world).remove(id);
  for (const { shift_id } of [...places, ...offers]) showShift(world, shift_id, user);
});

/** Whoever has no record but their pass gets back what is still free of their shifts once its decline is undone. */
whenChanged<PassRow>("pass", (world, { before, after }, user) => {
  if (before?.status !== "declined" || after?.status !== "waiting") return;
  for (const place of placesOf(world, { person_kind: "pass", person_id: Number(after.id) })) {
    const { status, status_before } = place;
    const shift = shifts(world).find(place.shift_id);
    if (status === "removed" && status_before && shift && staffingOf(world, shift).open_places)
      changePlace(world, place, { status: status_before, status_before: null }, user);
  }
});

movesWithEvent(
  "shift",
  shifts,
  ({ starts_at, ends_at }, moved) => ({ starts_at: moved(starts_at), ends_at: moved(ends_at, starts_at) }),
  (world, { id }) =>
    shiftPlaces(world)
      .with("shift_id", Number(id))
      .some(({ checked_in_at }) => checked_in_at),
);

/** Whoever agreed to these times agrees to most of the shift, and not to another day or to hours that hardly touch them. */
function isAsAgreed(world: World, agreed: Times, shift: ShiftRow): boolean {
  const [was, is] = [agreed, shift].map(({ starts_at }) => workDayOf(world, shift.eventId, starts_at));
  const middle = toApiTime((fromApiTime(shift.starts_at) + fromApiTime(shift.ends_at)) / 2);
  return was === is && isAtSameTime(agreed, { starts_at: middle, ends_at: middle });
}

/** Until somebody has agreed to the new day or was sent it, they count on the old one. */
function keepOldDay(world: World, place: PlaceRow, before: ShiftRow, after: ShiftRow): void {
  const { status, is_known, moved_from } = place;
  const known = status === "confirmed" || (is_known && !moved_from) ? before.starts_at : moved_from;
  const dayOf = (time: string) => workDayOf(world, after.eventId, time);
  place.moved_from = known && dayOf(known) !== dayOf(after.starts_at) ? known : null;
}

/**
 * Nobody has agreed yet to other times, or to what was called off. Whoever was put elsewhere meanwhile stays there when
 * it is on again.
 */
whenChanged<ShiftRow>("shift", (world, { before, after }, user) => {
  if (!before || !after) return;
  const isOnAgain = before.cancelled && !after.cancelled;
  if (isAsAgreed(world, before, after) && !isOnAgain) return;
  for (const place of shiftPlaces(world).with("shift_id", Number(after.id))) {
    keepOldDay(world, place, before, after);
    if (isOnAgain && /^(invited|confirmed)$/.test(place.status) && isBusy(world, place, after))
      changePlace(world, place, { status: "removed" }, user);
    else if (place.status === "confirmed" || (place.status === "invited" && place.still_coming.asked_at))
      changePlace(world, place, { status: "invited", still_coming: { asked_at: null, answer: null } }, user);
  }
});

/** For a swap that the team has approved. `wished` has the times at which the shift was asked for. */
export function moveToShift(world: World, place: PlaceRow, to: ShiftRow, wished: Times, user?: UserRow): PlaceRow {
  changePlace(world, place, { status: "removed" }, user);
  return putOnShift(world, to, place, { status: isAsAgreed(world, wished, to) ? "confirmed" : "invited" }, user);
}

/** Who says no gives the place back. */
export const answerStillComing = (world: World, place: PlaceRow, answer: "yes" | "no"): PlaceRow =>
  changePlace(world, place, {
    still_coming: { ...place.still_coming, answer },
    status: answer === "yes" ? "confirmed" : "declined",
  });

export const offersOn = (world: World, shift: ShiftRow): OfferRow[] =>
  shiftOffers(world).all(({ shift_id }) => shift_id === Number(shift.id));

/**
 * Nobody takes a shift that has ended, or that is called off for now. During one, others take the places of those who
 * didn't come.
 */
export function statusOfOffer(world: World, { status, shift_id, eventId }: OfferRow): string {
  const shift = shifts(world).find(shift_id);
  if (status !== "offered") return status;
  if (!shift || shift.ends_at <= clockOf(world, eventId)) return "expired";
  return isOff(world, shift) ? "withdrawn" : status;
}

/** Once its places are filled, in whatever way, a shift is offered to nobody. */
whenChanged<ShiftRow>("shift", (world, { after }) => {
  if (!after || staffingOf(world, after).open_places) return;
  for (const offer of offersOn(world, after)) if (offer.status === "offered") changeOffer(world, offer, "filled");
});

function changeOffer(world: World, offer: OfferRow, status: string): void {
  Object.assign(offer, { status, version: offer.version + 1, updated_at: toIso(world.now()) });
}

/** The places of all records of somebody, who may be in the crew and a volunteer, too. */
export const allPlacesOf = (world: World, eventId: string, person: PersonRef): PlaceRow[] =>
  shiftPlaces(world).all(isOfPerson(world, { ...person, eventId }));

/** The other shifts that somebody is on, by the places that are theirs. */
export const otherShiftsOf = (
  world: World,
  person: PersonRef,
  shift: Pick<ShiftRow, "id">,
  places = placesOf(world, person),
): ShiftRow[] =>
  places
    .filter((place) => isHeld(place) && place.shift_id !== Number(shift.id))
    .flatMap(({ shift_id }) => shifts(world).find(shift_id) ?? [])
    .filter((other) => !isOff(world, other));

export type Times = Pick<ShiftRow, "starts_at" | "ends_at">;
export const isAtSameTime = (one: Times, other: Times): boolean =>
  one.starts_at < other.ends_at && one.ends_at > other.starts_at;

const isBusy = (world: World, person: PersonRef, shift: ShiftRow) =>
  otherShiftsOf(world, person, shift, allPlacesOf(world, shift.eventId, person)).some((other) =>
    isAtSameTime(other, shift),
  );

/** Why somebody gets no offer of a shift; nothing where they can. */
export function refusalOfOffer(world: World, shift: ShiftRow, person: PersonRef): string | undefined {
  if (placesOf(world, person).some((place) => isHeld(place) && place.shift_id === Number(shift.id))) return "on_shift";
  if (offersOn(world, shift).some((offer) => offer.status === "offered" && isSame(offer, person)))
    return "already_offered";
  if (!personOf(world, person)?.email) return "no_email";
  if (isBusy(world, person, shift)) return "busy";
  return missingFor(world, shift, person).length ? "missing_documents" : undefined;
}

/** Offers a shift's open places. Who can't work it is left out, with the reason. */
export function offerShift(world: World, shift: ShiftRow, people: PersonRef[], source = "team", user?: UserRow) {
  if (shift.cancelled || !staffingOf(world, shift).open_places)
    throw new Refusal(409, "This shift has no open place", { code: "no_open_places" });
  const skipped: { name: string; reason: string }[] = [];
  let offered = 0;
  for (const { person_kind, person_id } of people) {
    const person = { person_kind, person_id };
    const { name = "", email } = personOf(world, person) ?? {};
    const reason = refusalOfOffer(world, shift, person);
    if (reason || !email) {
      skipped.push({ name, reason: reason ?? "no_email" });
      continue;
    }
    offered += 1;
    const offer = { ...person, eventId: shift.eventId, shift_id: Number(shift.id), status: "offered", source };
    enter(world, "shift_offer", shiftOffers, offer, user);
    sendEventEmail(world, shift.eventId, {
      to: email,
      subject: `A shift for you: ${shift.role ?? shift.department ?? "at the event"}`,
      text: `Hi ${name.split(" ")[0]},\n\nCan you work from ${shift.starts_at.slice(0, 16)} to ${shift.ends_at.slice(11, 16)}? The first person to accept gets the place.`,
      link: { label: "See the shift", path: shiftsPageOf(world, shift.eventId, person) },
    });
  }
  showShift(world, shift.id, user);
  return { offered, skipped };
}

/** The first to accept gets the place. */
export function acceptOffer(world: World, offer: OfferRow, { isAgeConfirmed = false } = {}): PlaceRow {
  const shift = shifts(world).find(offer.shift_id);
  const status = statusOfOffer(world, offer);
  if (status === "filled" || (shift && status === "offered" && !staffingOf(world, shift).open_places))
    throw new Refusal(409, "Somebody else took this shift", { code: "place_taken" });
  if (!shift || status !== "offered")
    throw new Refusal(409, "This shift is no longer offered", { code: "offer_closed" });
  if (isBusy(world, offer, shift))
    throw new Refusal(409, "You are on another shift at this time", { code: "already_working" });
  if (missingFor(world, shift, offer).length)
    throw new Refusal(409, "You lack a document for this shift", { code: "missing_documents" });
  if (shift.min_age && !isAgeConfirmed)
    throw new Refusal(422, `This shift is for people who are ${shift.min_age} or older`, {
      code: "age_not_confirmed",
      beside: { min_age: shift.min_age },
    });
  changeOffer(world, offer, "accepted");
  return putOnShift(world, shift, offer, { status: "confirmed" });
}

export function declineOffer(world: World, offer: OfferRow, status: "declined" | "withdrawn" = "declined"): void {
  if (offer.status !== "offered")
    throw new Refusal(409, "This offer has been answered", { code: "offer_closed", data: offer });
  changeOffer(world, offer, status);
  showShift(world, offer.shift_id);
}

/** Places whose person can be asked now: their shift is still to come, and nobody has asked them yet. */
export function dueToAsk(world: World, eventId: string): PlaceRow[] {
  const now = clockOf(world, eventId);
  return shiftPlaces(world).all((place) => {
    const shift = shifts(world).find(place.shift_id);
    const isAsked = place.eventId === eventId && /^(invited|confirmed)$/.test(place.status);
    if (!isAsked || place.still_coming.asked_at || !shift || isOff(world, shift)) return false;
    return shift.starts_at > now && !!personOf(world, place)?.email;
  });
}

/** Somebody with several shifts gets one email. */
export function askStillComing(world: World, eventId: string, user?: UserRow): { asked: number } {
  const people = groupBy(dueToAsk(world, eventId), nameRef);
  for (const places of people.values()) {
    const { name = "", email } = personOf(world, places[0]!) ?? {};
    for (const place of places)
      changePlace(world, place, { still_coming: { asked_at: toApiTime(world.now()), answer: null } }, user);
    sendEventEmail(world, eventId, {
      to: email!,
      subject: "Are you still coming?",
      text: `Hi ${name.split(" ")[0]},\n\nLet us know whether you can still work your shifts.`,
      link: { label: "Answer", path: shiftsPageOf(world, eventId, places[0]!) },
    });
  }
  return { asked: people.size };
}
