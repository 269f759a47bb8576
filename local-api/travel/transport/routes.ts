/*
 * Plans the ground transport of an event and keeps drivers informed. Planner routes show a day,
 * change pickups, record flight delays and write to drivers; the driver's page, opened by link,
 * shows a day and takes marks. Marks from both sides go through `mark`, which limits a driver to
 * their own trips. `tellDriver` notes in `toldTimes` what each number heard last, and the listener
 * on reservation changes reads that note to call people off with the time they know. Approved
 * replans pass through the same two steps: change the journey, then tell the new driver.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { AddRoutes, Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { clockAt } from "../../events/event-rules.ts";
import { sendMessage } from "../../outside/messages.ts";
import { headerOfLink, makeDemoLinks, openLink, type LinkRow } from "../../portals/links.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { toIso } from "../../times.ts";
import { seededDay } from "../../seed.ts";
import { table } from "../../table.ts";
import { announce, whenChanged } from "../../workspace/changes.ts";
import { amend } from "../../workspace/collection.ts";
import { onApproval } from "../../workspace/proposals.ts";
import type { UserRow, World } from "../../world.ts";
import { hasPickup, pickupTimeOf, travelReservations, untold, type JourneyRow } from "../reservations.ts";
import { shareLinkOf } from "../share-links.ts";
import { dropReplans, ELSEWHERE, followFlights, moveFlight, proposeReplan, trackSoon } from "./flights.ts";
import {
  drivingDays,
  groundDayOf,
  REPLAN,
  replansOn,
  runId,
  runs,
  runsOf,
  showPickup,
  warningsOn,
} from "./ground-day.ts";
import { addRosterRoutes, driversAt, shuttles, vehiclesAt } from "./roster.ts";

/**
 * `amend` and `whenChanged` have to be given the same kind, or the listener below would wait for
 * changes under another name.
 */
const KIND = "travel_reservation";

/**
 * For a shuttle, `subject_id` is the route and not the run; `starts_at` and `direction` pick the
 * run within it. `passengers` is read only when a shuttle departs.
 */
interface Mark {
  subject_kind: "pickup" | "shuttle_run";
  subject_id: number;
  action: string;
  starts_at?: string;
  direction?: string;
  passengers?: number | null;
}

/** What a driver or the team says of a trip. With `driverName`, only theirs are there. */
function mark(world: World, eventId: string, sent: Mark, driverName?: string | null): void {
  const { subject_kind, subject_id, action } = sent;
  // Without a name every trip passes, which is how the planner's route calls it. Drivers are
  // matched by name, not by id.
  const isTheirs = (name: string | null) => !driverName || name === driverName;
  if (subject_kind === "pickup") {
    const journey = travelReservations(world).find(subject_id);
    // A pickup of another event or another driver gets the same answer as one that doesn't exist.
    if (journey?.eventId !== eventId || !isTheirs(journey.pickup_driver_name))
      throw new Refusal(404, "This pickup is gone");
    // An action other than `picked_up` and `dropped_off` counts as an undo and goes back one step:
    // a completed pickup returns to `en_route`, one that is `en_route` returns to `assigned`.
    const back = journey.pickup_status === "completed" ? "en_route" : "assigned";
    const pickup_status = { picked_up: "en_route", dropped_off: "completed" }[action] ?? back;
    return amend<JourneyRow>(world, KIND, journey, { pickup_status });
  }
  const route = shuttles(world).find(subject_id);
  if (route?.eventId !== eventId || !isTheirs(route.driver_name)) throw new Refusal(404, "This shuttle is gone");
  const { starts_at = "", direction = "" } = sent;
  // Runs are worked out from the route for the day in the first ten characters of `starts_at`. If
  // the timetable has changed since the page was opened, no run has that start and direction, and
  // the mark is refused instead of landing on a different run.
  const run = runsOf(world, starts_at.slice(0, 10), route).find(
    (each) => each.starts_at === starts_at && each.direction === direction,
  );
  if (!run) throw new Refusal(409, "This run has another time now", { code: "version_conflict" });
  const id = runId(route.id, starts_at, direction);
  // Undo takes an arrived run back to `departed` and a departed one back to `planned`.
  const undone = run.status === "arrived" ? "departed" : "planned";
  const status = action === "undone" ? undone : action;
  // The head count is taken at departure, null if none was sent. Later marks carry on the count
  // that the run already has, so arriving doesn't lose it.
  const passengers = action === "departed" ? (sent.passengers ?? null) : run.passengers;
  // A planned run keeps no row, so undoing a departure removes it. The id is made of route, start
  // and direction, so departure and arrival are written under the same one.
  if (status === "planned") runs(world).remove(id);
  else runs(world).add({ ...run, id, status, passengers });
  // Whoever has the day open sees it.
  announce(world, "shuttle", { before: route, after: route });
}

/**
 * A number on the journey itself wins over the one in the roster, which is looked up by the
 * driver's name. There may be neither.
 */
const driversPhone = (world: World, { eventId, pickup_driver_name, pickup_driver_phone }: JourneyRow) =>
  pickup_driver_phone ?? driversAt(world, eventId).find(({ name }) => name === pickup_driver_name)?.phone;

/**
 * Cuts the time to the minute, as in "2031-05-04T14:30". Without a pickup time it is empty, and
 * `nameTrip` then leaves it out.
 */
const clockOf = (journey: JourneyRow) => pickupTimeOf(journey)?.slice(0, 16) ?? "";
/**
 * Passing undefined as `time` falls back to the journey's present time. The listener below relies
 * on this for numbers that have no told time.
 */
const nameTrip = (journey: JourneyRow, time = clockOf(journey)) =>
  [journey.traveler_name, time, journey.pickup_location].filter(Boolean).join(", ");

/** The time that somebody was told last, by the journey's id and their number. */
const toldTimes = table<{ id: string; time: string }>();

/** Answers whether anybody has a number. */
function tellDriver(world: World, journey: JourneyRow, user?: UserRow): boolean {
  const others = journey.pickup_notification_recipients.map(({ phone }) => phone);
  const numbers = [driversPhone(world, journey), ...others].filter((phone) => !!phone);
  // Nothing is sent or stamped without a number. The dispatch route turns this false into a
  // refusal, while an approved replan goes through regardless.
  if (!numbers.length) return false;
  for (const to of numbers) {
    const [id, time] = [`${journey.id} ${to}`, clockOf(journey)];
    // Has to be read before the new time is stored below. Someone told 14:30 who now hears 15:10
    // gets "(no longer 2031-05-04T14:30)"; on a first message, or with the time unchanged, nothing
    // is added.
    const before = toldTimes(world).find(id)?.time;
    const moved = before && before !== time ? ` (no longer ${before})` : "";
    sendMessage(world, { to: to!, subject: `Pickup: ${nameTrip(journey)}${moved}` });
    toldTimes(world).add({ id, time });
  }
  const at = toIso(world.now());
  const sent = { driver_dispatch_status: "sent", driver_dispatched_at: at, driver_last_notified_at: at };
  amend<JourneyRow>(world, KIND, journey, sent, user);
  return true;
}

/** A driver who was told of a pickup doesn't come for nothing, nor does anybody wait for it. */
whenChanged<JourneyRow>(KIND, (world, { before, after }) => {
  // Only a pickup that hasn't begun calls anybody off. A new reservation has no `before`, and from
  // `en_route` on the trip is left alone.
  if (!before || !hasPickup(before) || !/^(needed|assigned)$/.test(before.pickup_status)) return;
  const pickupAt = pickupTimeOf(before);
  // Compares with the event's own clock, so tidying up past pickups sends nothing. A pickup
  // without a time isn't held to be past.
  if (pickupAt && pickupAt < clockAt(world.events.find(before.eventId)!, world.now())) return;
  const isWanted = after && hasPickup(after) && after.pickup_status !== "cancelled";
  const [was, is] = [before, after].map((journey) => journey && driversPhone(world, journey));
  // The same name or the same number means the same driver, so correcting somebody's number
  // doesn't take the trip from them.
  const isSame = was === is || before.pickup_driver_name === after?.pickup_driver_name;
  // Ends in the former driver's number, or in something falsy if they need no message: they were
  // never dispatched, the pickup wasn't assigned, or it is still theirs.
  const drove = before.driver_dispatched_at && before.pickup_status === "assigned" && !(isWanted && isSame) && was;
  // The other recipients hear of it only if the pickup is off altogether, and of these only the
  // ones with a told time. A change of driver doesn't concern them.
  const waited = isWanted ? [] : before.pickup_notification_recipients.map(({ phone }) => phone);
  const told = waited.filter((phone) => toldTimes(world).find(`${before.id} ${phone}`));
  // The set gives one message to a number that is both driver and recipient; an absent driver
  // becomes an empty list and drops out in `flat`.
  for (const to of new Set([drove || [], told].flat())) {
    const id = `${before.id} ${to}`;
    // Names the trip by the time this person was told, which may differ from the one in the
    // journey.
    const trip = nameTrip(before, toldTimes(world).find(id)?.time);
    sendMessage(world, { to, subject: `${isWanted ? "No longer yours" : "Cancelled"}: ${trip}` });
    // Forgotten, so that a later message for the same journey starts afresh without "no longer".
    toldTimes(world).remove(id);
  }
});

onApproval(REPLAN, (world, { eventId, payload }) => {
  const journey = travelReservations(world).find(payload.reservation_id as number);
  // The proposal holds only while pickup time and driver are those it was made for. Otherwise the
  // journey stays untouched and the reason is returned.
  const isAsBefore =
    !!journey && pickupTimeOf(journey) === payload.pickup_at && journey.pickup_driver_name === payload.instead_of;
  if (journey?.eventId !== eventId || !isAsBefore) return "plan_changed_since";
  // Whoever drove so far may know of it from their link alone.
  journey.driver_dispatched_at ??= toIso(world.now());
  const driver = driversAt(world, eventId).find(({ name }) => name === payload.driver);
  const changes = {
    pickup_driver_name: payload.driver as string,
    pickup_driver_phone: driver?.phone ?? null,
    pickup_vehicle: payload.vehicle as string | null,
    pickup_status: "assigned",
  };
  // The dispatch stamp above has to be set before this, because the listener writes to a former
  // driver only if there is one. The new driver is told afterwards, from the changed journey.
  amend<JourneyRow>(world, KIND, journey, { ...changes, ...untold(journey, changes) });
  tellDriver(world, journey);
  return undefined;
});

function addPlannerRoutes({ app, world }: Api): void {
  const base = "/api/event/:eventId/ground-transport";

  app.get(base, (c) => {
    const event = eventFor(c, "event.workspace");
    // Without a day asked for, it is today by the event's clock, not the server's.
    const day = c.req.query("day") ?? clockAt(event, world.now()).slice(0, 10);
    return c.json({
      data: {
        ...groundDayOf(world, event.id, day),
        warnings: warningsOn(world, event.id, day),
        planner: {
          drivers: driversAt(world, event.id),
          vehicles: vehiclesAt(world, event.id).map((row) => ({ ...row, id: Number(row.id) })),
          replans: replansOn(world, event.id, day),
        },
      },
    });
  });

  app.post(`${base}/marks`, async (c) => {
    const event = eventFor(c, "event.edit");
    const sent = await readAttributes<Mark>(c);
    // Called without a driver's name, so the planner can mark any trip of this event.
    oncePerRequestKey(c, world, () => mark(world, event.id, sent), sent);
    return c.json({ data: null });
  });

  /** The journey of a pickup, as the sender knew it. */
  function journeyFor(eventId: string, id: string, version: unknown): JourneyRow {
    const journey = travelReservations(world).find(id);
    if (journey?.eventId !== eventId) throw new Refusal(404, "This pickup is gone");
    // Leaving out the version skips this check, as tracking and dispatch do. On a conflict the
    // current pickup goes along, so that the sender can see what has changed.
    if (version !== undefined && version !== journey.version)
      throw new Refusal(409, "Somebody else has changed this", { data: showPickup(world, journey) });
    return journey;
  }

  app.patch(`${base}/pickups/:id`, async (c) => {
    const event = eventFor(c, "event.edit", c.req.param("eventId"));
    const sent = await readAttributes<Record<string, number | string | boolean | null>>(c);
    const data = oncePerRequestKey(
      c,
      world,
      () => {
        const journey = journeyFor(event.id, c.req.param("id"), sent.expected_version);
        // A null or unknown id finds no driver, which takes the present one off and puts the
        // pickup back to `needed`.
        const driver = driversAt(world, event.id).find(({ id }) => id === sent.driver_id);
        // Vehicle ids are strings here but go out as numbers in the planner's day, hence the
        // conversion.
        const vehicle = vehiclesAt(world, event.id).find(({ id }) => id === String(sent.vehicle_id));
        // Only fields that were sent are changed: `bags` as null clears the count, `bags` left out
        // keeps it.
        const changes = {
          ...("driver_id" in sent && {
            pickup_driver_name: driver?.name ?? null,
            pickup_driver_phone: driver?.phone ?? null,
            // One that is under way or over stays so.
            ...(/^(needed|assigned)$/.test(journey.pickup_status ?? "needed") && {
              pickup_status: driver ? "assigned" : "needed",
            }),
          }),
          ...("vehicle_id" in sent && {
            pickup_vehicle: vehicle?.name ?? null,
          }),
          ...("drive_minutes" in sent && { pickup_drive_minutes: sent.drive_minutes as number | null }),
          ...("bags" in sent && { pickup_bags: sent.bags as number | null }),
          ...("pickup_at" in sent && { pickup_due_at: sent.pickup_at as string }),
        };
        // Warnings are worked out on a copy with the changes in it, before anything is saved, and
        // for the day the pickup would move to.
        const planned = { ...journey, ...changes };
        const day = pickupTimeOf(planned)?.slice(0, 10);
        const problems = day ? warningsOn(world, event.id, day, planned) : [];
        // Problems among other trips of that day don't hold up this one. Its own do, unless the
        // sender repeats the request with `allow_warnings`.
        const own = problems.filter(({ trip_keys }) => trip_keys.includes(journey.id));
        if (own.length && !sent.allow_warnings)
          throw new Refusal(422, "This plan has problems", { code: "plan_warnings", data: { warnings: own } });
        const all = { ...changes, ...untold(journey, changes) };
        amend<JourneyRow>(world, KIND, journey, all, userFor(c, "signedIn"));
        // A plan made by hand replaces what was proposed for this journey.
        dropReplans(world, journey);
        return showPickup(world, journey);
      },
      sent,
    );
    return c.json({ data });
  });

  app.post(`${base}/pickups/:id/flight-late`, async (c) => {
    const event = eventFor(c, "event.edit", c.req.param("eventId"));
    const sent = await readAttributes<{ minutes: number; expected_version: number }>(c);
    // Missing minutes and 0 are refused too, as the number itself closes the condition.
    refuseFields({ minutes: !(sent.minutes >= -180 && sent.minutes <= 720 && sent.minutes) && "Enter 1 to 720" });
    const data = oncePerRequestKey(
      c,
      world,
      () => {
        const journey = journeyFor(event.id, c.req.param("id"), sent.expected_version);
        const replan = moveFlight(world, journey, sent.minutes, userFor(c, "signedIn"));
        return { pickup: showPickup(world, journey), replan: replan ? { proposal_id: Number(replan.id) } : null };
      },
      sent,
    );
    return c.json({ data });
  });

  app.post(`${base}/replans`, async (c) => {
    const event = eventFor(c, "event.edit");
    const { day } = await readAttributes<{ day: string }>(c);
    const stuck = warningsOn(world, event.id, day).filter(({ code }) => ELSEWHERE.includes(code));
    // `map` runs through all the stuck trips before `find` picks, so several replans may be
    // proposed while the answer names the first.
    const proposal = stuck
      .map(({ trip_keys }) => proposeReplan(world, travelReservations(world).find(trip_keys[0])!))
      .find((each) => each);
    return c.json({ data: { proposal: proposal ? { id: Number(proposal.id) } : null } });
  });

  const journeys = "/api/event/:eventId/travel-reservations/:id";
  app.post(`${journeys}/refresh-tracking`, (c) => {
    const event = eventFor(c, "event.edit", c.req.param("eventId"));
    // The tracking isn't waited for, hence the 202 without data.
    trackSoon(world, journeyFor(event.id, c.req.param("id"), undefined));
    return c.json({ data: null }, 202);
  });
  app.post(`${journeys}/dispatch-driver`, (c) => {
    const event = eventFor(c, "event.edit", c.req.param("eventId"));
    const journey = journeyFor(event.id, c.req.param("id"), undefined);
    oncePerRequestKey(c, world, () => {
      if (!tellDriver(world, journey, userFor(c, "signedIn")))
        throw new Refusal(422, "Nobody has a number", { code: "no_recipients" });
    });
    return c.json({ data: null });
  });
  followFlights(world);
}

/** The phone page of a driver. */
function addDriverDayLink({ app, world }: Api): void {
  // The person has to be spelled as in the seeded drivers, since trips are matched to a link by
  // name.
  makeDemoLinks(world, {
    kind: "driver-day",
    eventId: "101",
    subjectId: "",
    person: "Donna Marsh",
    endsAt: new Date(seededDay(world, "101") + 14 * DAY),
  });

  /** None for a link to every driver's trips. */
  function driverOf(link: LinkRow): string | null {
    // A shared link names its driver or nobody; a link that wasn't shared belongs to its person.
    const shared = shareLinkOf(world, link);
    return shared ? shared.driver_name : link.person;
  }

  app.get("/api/links/driver-day/:token", (c) => {
    const link = openLink(c, "driver-day");
    const driverName = driverOf(link);
    const event = world.events.find(link.eventId)!;
    const today = clockAt(event, world.now()).slice(0, 10);
    // Contacts are shown unless a shared link leaves them out.
    const options = { driverName, withContacts: shareLinkOf(world, link)?.include_contacts ?? true };
    const days = drivingDays(world, event.id, driverName);
    // Opens on the day asked for, or else the first driving day from today on. With trips on the
    // 3rd and 5th, the 4th opens the 5th; after the last one it opens today.
    const day = c.req.query("day") ?? days.find((each) => each >= today) ?? today;
    return c.json({
      data: {
        ...headerOfLink(world, link),
        driver_name: driverName,
        days,
        ...groundDayOf(world, event.id, day, options),
      },
    });
  });

  app.post("/api/links/driver-day/:token/marks", async (c) => {
    const link = openLink(c, "driver-day");
    const sent = await readAttributes<Mark>(c);
    // The name comes from the link and not from what was sent, so a driver's link can't mark
    // somebody else's trip.
    oncePerRequestKey(c, world, () => mark(world, link.eventId, sent, driverOf(link)), sent);
    return c.json({ data: null });
  });
}

export const transportRoutes: AddRoutes[] = [addRosterRoutes, addPlannerRoutes, addDriverDayLink];
