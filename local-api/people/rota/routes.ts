/*
 * Serves the organisers' side of an event's rota: adding shifts, offering and filling places,
 * asking who still comes, and sending each person their day. Handlers find the event through
 * eventFor, which names the right they need: "event.workspace" to look, "event.edit" to change.
 * Most writes that send or add something run inside oncePerRequestKey, with the work in a function
 * so that nothing happens before the key is seen. Shifts and places are shared rows that are
 * changed where they stand, so an answer built afterwards with `show` carries the change.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { eventDayAt, eventDayOf, workDayOf } from "../../artists/programme.ts";
import { DAY } from "../../clock.ts";
import { holderOf } from "../../desks/pass-card.ts";
import { pageOf } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, may, userFor } from "../../rights.ts";
import { groupBy, sum } from "../../rows.ts";
import { insideNow } from "../../site/desks/on-site.ts";
import { fromApiTime, nameDay, toApiTime } from "../../times.ts";
import { deletedFrom, showRecord } from "../../workspace/changes.ts";
import { enter } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import { addTile } from "../../workspace/tiles.ts";
import type { EventRow, UserRow, World } from "../../world.ts";
import { shiftOffers } from "../offers.ts";
import { passes } from "../passes.ts";
import { nameRef, type PersonRef } from "../person-ref.ts";
import { groupByPerson, isOfPerson, personOf } from "../person.ts";
import { isHeld, shiftPlaces } from "../shift-places.ts";
import {
  checkShift,
  isCalledOff,
  isOff,
  shiftFields,
  shifts,
  shownToWorkers,
  staffingOf,
  type ShiftRow,
} from "../shifts.ts";
import { candidatesFor } from "./candidates.ts";
import { missingFor } from "./documents.ts";
import { forecastFor } from "./forecast.ts";
import { addShiftImportRoutes } from "./imports.ts";
import { addMyShiftsPage } from "./my-shifts-page.ts";
import {
  askStillComing,
  changePlace,
  clockOf,
  declineOffer,
  dueToAsk,
  offersOn,
  offerShift,
  type PlaceRow,
  putOnShift,
  shiftsPageOf,
  statusOfOffer,
} from "./staffing.ts";

/**
 * Cancelled shifts are among these; callers that don't want them have to leave them out.
 */
const shiftsAt = (world: World, eventId: string) => shifts(world).all((shift) => shift.eventId === eventId);

addTile("rota", (world, eventId) => {
  const now = clockOf(world, eventId);
  // Both are text in the same form, so the window of fourteen days can be compared without reading
  // the times back.
  const soon = toApiTime(fromApiTime(now) + 14 * DAY);
  const known = shiftsAt(world, eventId);
  const planned = known
    .filter((shift) => !isOff(world, shift))
    .map((shift) => ({ ...shift, ...staffingOf(world, shift) }));
  // What was called off needs nobody, and still has people to tell.
  if (!planned.length) return { count: known.length };
  // Filled places are capped shift by shift, so spare people on one don't hide a gap on another.
  // Two shifts that need 4 and have 5 and 1 give 4 + 1 = 5 done of 8, not 6.
  return {
    total: sum(planned, ({ headcount_needed }) => headcount_needed),
    done: sum(planned, ({ filled, headcount_needed }) => Math.min(filled, headcount_needed)),
    needsAttention: planned.filter(({ open_places, starts_at }) => open_places && starts_at > now && starts_at < soon)
      .length,
  };
});

/**
 * Whom each person's shifts of a day are sent to, and as what. Whoever was on one that is cancelled or deleted, or was
 * taken off one that they know of, doesn't come for nothing. Whoever is in two lists has a page for each, and reads of
 * all their shifts with either.
 */
function summariesOf(world: World, eventId: string, day: string) {
  // Deleted shifts are fetched separately because shiftsAt no longer has them. The day is the
  // working day, which can differ from the date in `starts_at`.
  const shiftsOfDay = [...shiftsAt(world, eventId), ...deletedFrom<ShiftRow>(world, "shift", eventId)].filter(
    ({ starts_at }) => workDayOf(world, eventId, starts_at) === day,
  );
  // Keyed by the place itself and filled in order of start, an order that a Map keeps when its
  // keys are read.
  const linesOf = new Map<PlaceRow, string[]>();
  // Somebody taken off a shift hears of it if `is_known` says they were told they had it. Sending
  // sets that flag for held places and clears it for the others, so a removal is told once.
  const isTold = (place: PlaceRow) => isHeld(place) || (place.status === "removed" && place.is_known);
  for (const shift of shiftsOfDay.toSorted((one, other) => one.starts_at.localeCompare(other.starts_at)))
    for (const place of shiftPlaces(world).all((each) => each.shift_id === Number(shift.id) && isTold(each))) {
      const { department, role, zone } = shownToWorkers(world, shift);
      const where = [department, role, zone].filter(Boolean).join(", ");
      // Characters 11 to 16 are the hour and minute of a time that begins with its date.
      const [starts, ends] = [shift.starts_at.slice(11, 16), shift.ends_at.slice(11, 16)];
      // Of a night's shifts, some begin on the next day.
      const startDay = shift.starts_at.startsWith(day) ? "" : `${nameDay(shift.starts_at)}, `;
      // A shift from 22:00 to 04:00 reads "22:00 to 04:00 on" and the next day's name; one that
      // ends on the date it began gets no addition.
      const endDay = shift.ends_at.startsWith(shift.starts_at.slice(0, 10)) ? "" : ` on ${nameDay(shift.ends_at)}`;
      const oldDay = place.moved_from ? ` (no longer on ${nameDay(place.moved_from)})` : "";
      const times = `${startDay}${starts} to ${ends}${endDay}${oldDay}`;
      // Cancellation goes first: whoever was taken off a shift that was then called off reads
      // "Cancelled". Either way the notes are left out, since nobody needs them for a shift they
      // won't work.
      const off = isOff(world, shift) ? "Cancelled" : !isHeld(place) && "No longer yours";
      if (off) linesOf.set(place, [`${off}: ${times}, ${where}`]);
      else linesOf.set(place, [`${times}: ${where}`, ...(shift.notes ? [shift.notes] : [])]);
    }
  const event = world.events.find(eventId);
  const dayAndPlace = [nameDay(day), event?.venue?.displayName].filter(Boolean).join(", ");
  return groupByPerson(world, [...linesOf.keys()]).flatMap((own) => {
    // The lines are put together before the split by list, so both messages of somebody in two
    // lists tell the same. `places` holds just those of its own list, so sending marks no place
    // twice.
    const lines = [dayAndPlace, ...own.flatMap((place) => linesOf.get(place)!)].join("\n");
    return [...groupBy(own, nameRef).values()].map((places) => {
      const person: PersonRef = places[0]!;
      // Whoever can't be found has no email, and so is counted among those who can't be reached.
      const { name = "", email = null } = personOf(world, person) ?? {};
      const subject = `Your shifts on ${nameDay(day)} at ${event?.displayName}`;
      return { person, places, name, email, subject, body: `Hi ${name.split(" ")[0]},\n\n${lines}` };
    });
  });
}

/** Whom the staff gates have let in, with the event's day on which they came: many never scan out. */
const peopleOnSite = (world: World, event: EventRow) =>
  insideNow(world, event.id).flatMap(({ eventId, passId, at }) => {
    // Entries whose pass isn't found are skipped. The day comes from the time at the gate, not
    // from now.
    const pass = passes(world).find(passId);
    return pass ? { ...holderOf(pass), eventId, day: eventDayAt(world, event, new Date(at)) } : [];
  });

/**
 * Brings in the import routes and the workers' page too, so one call sets up the whole rota.
 */
export function addRotaRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/shifts";
  addShiftImportRoutes(api);
  addMyShiftsPage(api);

  const show = (shift: ShiftRow, user: UserRow) => showRecord(world, user, shift, "shift");
  // A shift of another event is refused just like one that doesn't exist. Callers hand in the id
  // from eventFor, which keeps a right to one event from reaching into the next.
  function shiftFor(eventId: string, id: string | number | undefined): ShiftRow {
    const shift = shifts(world).find(id);
    if (shift?.eventId !== eventId) throw new Refusal(404, "This shift doesn't exist any more");
    return shift;
  }

  // Works in three rounds: fill in, check, enter. Both the batch and the repeat route end here,
  // inside their request key.
  function addShifts(eventId: string, user: UserRow, sent: Partial<typeof shiftFields>[]) {
    const rows = sent.map((values) => {
      // Goes by the known names, so whatever else was sent, such as an `eventId`, is dropped. Null
      // or absent values take the default, while 0 and an empty text stay as sent.
      const known = Object.keys(shiftFields).map((name) => [
        name,
        values[name as keyof typeof shiftFields] ?? shiftFields[name as keyof typeof shiftFields],
      ]);
      return Object.fromEntries(known) as typeof shiftFields;
    });
    // The check has a loop of its own, ahead of the first entry. Joined with the next line, a bad
    // fifth shift would be refused with four already on the rota.
    for (const row of rows) refuseFields(checkShift(row));
    return rows.map((row) => show(enter(world, "shift", shifts, { ...row, eventId, cancelled: false }, user), user));
  }
  app.post(`${path}/batch`, async (c) => {
    const [event, user] = [eventFor(c, "event.edit"), userFor(c, "signedIn")];
    const sent = await readAttributes<{ shifts: Partial<typeof shiftFields>[] }>(c);
    return c.json({ data: oncePerRequestKey(c, world, () => addShifts(event.id, user, sent.shifts), sent) }, 201);
  });
  app.post(`${path}/repeat`, async (c) => {
    const [event, user] = [eventFor(c, "event.edit"), userFor(c, "signedIn")];
    const sent = await readAttributes<typeof shiftFields & { dates: string[]; start_time: string; end_time: string }>(
      c,
    );
    // What is left in `common` is the same on each date; the two clock times are joined to the
    // dates below.
    const { dates, start_time, end_time, ...common } = sent;
    // Has to come before `dates.map`, which needs a list.
    refuseFields({ dates: !dates?.length && "Required" });
    const ofDay = (day: string) => {
      // An end at or before the start belongs to the next day: 22:00 to 02:00 lasts four hours,
      // and equal times make a full 24. The comparison relies on hours written with two digits.
      const end = fromApiTime(`${day} ${end_time}:00`) + (end_time <= start_time ? DAY : 0);
      // A time that can't be read gives an empty end, which leaves it to checkShift to judge the
      // field instead of turning NaN into a time.
      return { ...common, starts_at: `${day} ${start_time}:00`, ends_at: Number.isNaN(end) ? "" : toApiTime(end) };
    };
    const add = () => addShifts(event.id, user, dates.map(ofDay));
    return c.json({ data: oncePerRequestKey(c, world, add, sent) }, 201);
  });

  app.get(`${path}/forecast`, (c) => {
    const { day = "", ...said } = c.req.query();
    return c.json({ data: forecastFor(world, eventFor(c, "event.workspace"), day, said) });
  });

  app.get(`${path}/summaries`, (c) => {
    // A look ahead that marks nothing as told. It counts messages, not people, so somebody in two
    // lists with an email counts twice.
    const people = summariesOf(world, eventFor(c, "event.edit").id, c.req.query("day") ?? "");
    const reached = people.filter(({ email }) => email);
    const [example] = reached.map(({ name, subject, body }) => ({ name, subject, body }));
    return c.json({
      data: { with_email: reached.length, without_email: people.length - reached.length, example: example ?? null },
    });
  });
  app.post(`${path}/summaries`, async (c) => {
    const event = eventFor(c, "event.edit");
    const sent = await readAttributes<{ day: string }>(c);
    function send() {
      // Put together again at the moment of sending, so changes since the preview are in it.
      const reached = summariesOf(world, event.id, sent.day).filter(({ email }) => email);
      for (const { email, subject, body, person, places } of reached) {
        sendEventEmail(world, event.id, {
          to: email!,
          subject,
          text: body,
          link: { label: "See your shifts", path: shiftsPageOf(world, event.id, person) },
        });
        // This records what the person now knows. A held place becomes known, so that a later
        // removal is told; a removed one stops being known, so that it isn't told again. The old
        // day is cleared, as the message has named it. Places of people without an email keep
        // their marks.
        for (const place of places) Object.assign(place, { is_known: isHeld(place), moved_from: null });
      }
      return { sent: reached.length };
    }
    return c.json({ data: oncePerRequestKey(c, world, send, sent) });
  });

  app.get(`${path}/still-coming`, (c) => {
    const { id } = eventFor(c, "event.workspace");
    // Whoever was taken off, or whose shift is called off, no longer counts, whatever they had
    // answered.
    const asked = shiftPlaces(world).all(
      (place) =>
        place.eventId === id &&
        !!place.still_coming.asked_at &&
        place.status !== "removed" &&
        !isCalledOff(world, place),
    );
    // An open question has null as its answer, so the three counts don't overlap: five asked, with
    // two "yes" and one "no", leaves two waiting.
    const said = (answer: string | null) => asked.filter((place) => place.still_coming.answer === answer).length;
    const answers = { yes: said("yes"), no: said("no"), waiting: said(null) };
    return c.json({ data: { due: dueToAsk(world, id).length, auto_send: false, answers } });
  });
  app.post(`${path}/still-coming`, async (c) => {
    const [event, user] = [eventFor(c, "event.edit"), userFor(c, "signedIn")];
    const sent = await readAttributes(c);
    return c.json({ data: oncePerRequestKey(c, world, () => askStillComing(world, event.id, user), sent) });
  });

  const offersShown = (shift: ShiftRow) =>
    offersOn(world, shift).map((offer) => ({
      id: Number(offer.id),
      person_name: personOf(world, offer)?.name ?? "",
      status: statusOfOffer(world, offer),
      source: offer.source,
    }));
  app.get(`${path}/offers`, (c) => {
    const event = eventFor(c, "event.workspace");
    const user = userFor(c, "signedIn");
    const now = clockOf(world, event.id);
    const ofEvent = shiftsAt(world, event.id).toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));
    // Judged by the end, so a shift that is under way and short of people still shows. Filtering
    // comes before paging, so a page of 20 holds open shifts alone.
    const open = ofEvent.filter(
      (shift) => !shift.cancelled && shift.ends_at > now && staffingOf(world, shift).open_places,
    );
    const page = pageOf(open, c.req.query(), 20);
    // Read once for the request, because cameFor goes through it for each place.
    const onSite = peopleOnSite(world, event);
    // The day has to match as well as the person. Somebody who came yesterday and never scanned
    // out would otherwise pass for present today.
    const cameFor = ({ eventId, starts_at }: ShiftRow, person: PersonRef) =>
      onSite.some(
        (each) => each.day === eventDayOf(world, eventId, starts_at) && isOfPerson(world, { ...person, eventId })(each),
      );
    // Looks at shifts under way now, and not just at those on the page. Places already checked in
    // or marked as a no-show are left out, since somebody has settled them.
    const notHere = ofEvent
      .filter((shift) => !isOff(world, shift) && shift.starts_at < now && shift.ends_at > now)
      .flatMap((shift) =>
        staffingOf(world, shift)
          .assignments.filter((place) => /^(invited|confirmed)$/.test(place.status) && !cameFor(shift, place))
          .map((place) => {
            // Laid over the place so that the row can be read without its shift.
            const { starts_at, ends_at, department, role, zone } = shift;
            return { ...place, starts_at, ends_at, department, role, zone };
          }),
      );
    return c.json({
      data: {
        shifts: page.rows.map((shift) => ({ ...show(shift, user), offers: offersShown(shift) })),
        not_here: notHere,
        meta: {
          can_manage: may(world, user, "event.edit", event.id),
          auto_send_offers: false,
          has_more: page.hasMore,
        },
      },
    });
  });
  app.post(`${path}/offers/:id/withdraw`, (c) => {
    const event = eventFor(c, "event.edit");
    const offer = shiftOffers(world).find(c.req.param("id"));
    // The optional chaining makes a missing offer fail the same test as one from another event.
    if (offer?.eventId !== event.id) throw new Refusal(404, "This offer doesn't exist any more");
    declineOffer(world, offer, "withdrawn");
    return c.json({ data: { id: Number(offer.id), status: offer.status } });
  });

  app.patch(`${path}/places/:id`, async (c) => {
    const [event, user] = [eventFor(c, "event.edit"), userFor(c, "signedIn")];
    const place = shiftPlaces(world).find(c.req.param("id"));
    if (place?.eventId !== event.id) throw new Refusal(404, "This place doesn't exist any more");
    const shift = shiftFor(event.id, place.shift_id);
    const sent = await readAttributes<{ status: string; expected_version?: number }>(c);
    // The version is optional: without it the change goes through unchecked. A refusal carries the
    // shift as it is now, so the page can show it without asking again.
    if (sent.expected_version && sent.expected_version !== place.version)
      throw new Refusal(409, "Somebody else has changed this place", { data: show(shift, user) });
    // Whoever comes back can be asked again.
    const again = sent.status === "invited" && { still_coming: { asked_at: null, answer: null } };
    // Other statuses, such as "confirmed", find nothing here and leave the arrival as it was. A
    // no-show clears a check-in made by mistake.
    const arrival = {
      checked_in: { checked_in_at: clockOf(world, event.id) },
      no_show: { checked_in_at: null },
    }[sent.status];
    // `again` is false and `arrival` undefined when they don't apply, and spreading either adds no
    // field.
    changePlace(world, place, { status: sent.status, ...again, ...arrival }, user);
    return c.json({ data: show(shift, user) });
  });

  app.get(`${path}/:id/candidates`, (c) =>
    c.json({ data: candidatesFor(world, shiftFor(eventFor(c, "event.edit").id, c.req.param("id"))) }),
  );
  app.get(`${path}/:id/offers`, (c) =>
    c.json({ data: offersShown(shiftFor(eventFor(c, "event.workspace").id, c.req.param("id"))) }),
  );
  app.post(`${path}/:id/offers`, async (c) => {
    const [event, user] = [eventFor(c, "event.edit"), userFor(c, "signedIn")];
    const shift = shiftFor(event.id, c.req.param("id"));
    const sent = await readAttributes<{ people: PersonRef[] }>(c);
    const offer = () => offerShift(world, shift, sent.people, "team", user);
    return c.json({ data: oncePerRequestKey(c, world, offer, sent) }, 201);
  });
  // People who lack a document are stopped, unless somebody gives a reason.
  app.post(`${path}/:id/places`, async (c) => {
    const [event, user] = [eventFor(c, "event.edit"), userFor(c, "signedIn")];
    const shift = shiftFor(event.id, c.req.param("id"));
    const sent = await readAttributes<{ people: PersonRef[]; reason?: string }>(c);
    function add() {
      // Everybody is looked at before anybody is put on, so one missing document without a reason
      // refuses the whole list and leaves the shift untouched.
      const people = sent.people.map((person) => ({ person, missing: missingFor(world, shift, person) }));
      const stopped = people.filter(({ missing }) => missing.length);
      // A reason of nothing but spaces counts as none.
      if (stopped.length && !sent.reason?.trim())
        throw new Refusal(422, "Somebody lacks a document for this shift", {
          code: "missing_documents",
          beside: {
            people: stopped.map(({ person, missing }) => ({
              person_name: personOf(world, person)?.name ?? "",
              missing,
            })),
          },
        });
      // The reason is kept with those who lack something. With ten people of whom two lack a
      // document, eight get null.
      for (const { person, missing } of people)
        putOnShift(world, shift, person, { missing_reason: missing.length ? sent.reason : null }, user);
      return show(shift, user);
    }
    return c.json({ data: oncePerRequestKey(c, world, add, sent) }, 201);
  });
}
