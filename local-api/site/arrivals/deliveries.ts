// Vehicles come in arrival windows, which outside teams book. The gate checks them in and out.
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { movesWithEvent } from "../../artists/programme.ts";
import { DAY, MINUTE } from "../../clock.ts";
import { momentAt } from "../../events/event-rules.ts";
import { nameOf } from "../../names.ts";
import { sendMessage } from "../../outside/messages.ts";
import { organisations } from "../../people/organisations.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { venueTimeOf } from "../../sales/figures.ts";
import { fromApiTime, toApiDay, toApiTime, toIso } from "../../times.ts";
import {
  approvalOf,
  askForApproval,
  onApprovalSettled,
  reasonForTeam,
  retellApproval,
  withdrawApproval,
} from "../../workspace/approvals.ts";
import { announce, whenChanged } from "../../workspace/changes.ts";
import {
  addCollection,
  amend,
  enter,
  noNumber,
  noText,
  workspaceTable,
  type WorkspaceRow,
} from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import { isTrading, traders, vehiclesOf, type TraderRow } from "../traders.ts";
import { loadInSlotFields, loadInSlots, vehicleBookings, type TraderVehicleRow } from "../traders/load-in.ts";
import { seedDeliveries, seedDeliveryWindows } from "./seed-deliveries.ts";

export const deliveryWindowFields = {
  /** "YYYY-MM-DD" and "HH:mm", on the event's own clock. An end before the start is on the next morning. */
  day: "",
  start_time: "",
  end_time: "",
  /** Such as the gate. */
  label: noText,
};
export const deliveryWindows = workspaceTable(deliveryWindowFields, seedDeliveryWindows);
// Only the day shifts, as the two times are clock times at the venue. A load-in slot holds whole
// moments instead, so both of its ends go through `movedMoment`.
movesWithEvent("delivery_window", deliveryWindows, ({ day }, moved) => ({ day: moved(day) }));
movesWithEvent("load_in_slot", loadInSlots, ({ starts_at, ends_at }, _, movedMoment) => ({
  starts_at: movedMoment(starts_at),
  ends_at: movedMoment(ends_at),
}));
export type WindowRow = WorkspaceRow & typeof deliveryWindowFields;

export const bookingDetails = {
  vehicle: noText,
  vehicle_plate: noText,
  carrier: noText,
  driver_phone: noText,
  contents: noText,
};

interface HistoryEntry {
  kind: string;
  actor_kind: string;
  actor_name: string | null;
  note: string | null;
  created_at: string;
}

/**
 * A booking belongs either to an organisation or, through `sales_vendor_id`, to a trader. Its time
 * comes from `window_id` or `load_in_slot_id`; where both are set, `windowOf` takes the window.
 */
export const deliveryFields = {
  ...bookingDetails,
  organisation_id: noNumber,
  window_id: noNumber,
  /** Of a trader's vehicle, which comes at its load-in time. */
  trader_vehicle_id: noNumber,
  sales_vendor_id: noNumber,
  load_in_slot_id: noNumber,
  reference_code: "",
  /** "requested", "approved", "arrived", "departed", "not_arrived", "declined" or "cancelled". */
  status: "approved",
  status_reason: noText,
  /** What it was until it arrived. */
  status_before: noText,
  arrived_at: noText,
  departed_at: noText,
  /** With which the team has booked it, so that its page knows it again. */
  request_key: noText,
  history: [] as HistoryEntry[],
};
export const deliveryBookings = workspaceTable(deliveryFields, seedDeliveries);
export type BookingRow = WorkspaceRow & typeof deliveryFields;

/**
 * The text is the same for each refusal, so a page has to tell them apart by `code`. 409 is for a
 * state that doesn't allow the step, 422 for an id that doesn't fit the event.
 */
const refuse = (code: string, status: 409 | 422 = 409) => new Refusal(status, "This can't be done", { code });
/**
 * Anything but a string, and a string of spaces, becomes null; " Van " becomes "Van".
 */
const textOrNull = (sent: unknown) => (typeof sent === "string" && sent.trim()) || null;

/** A trader's time to set up, as the gate sees it. */
function loadInWindow(world: World, slotId: number | null): WindowRow | undefined {
  const slot = loadInSlots(world).find(slotId ?? "");
  if (!slot) return undefined;
  // The moments become venue time as text, from which the slices below cut the day and "HH:mm".
  // The day is that of the start, so a slot from 22:00 to 01:00 gets an end before its start,
  // which `momentsOf` reads as the next morning.
  const [from, until] = [slot.starts_at, slot.ends_at].map((at) =>
    venueTimeOf(eventOf(world, slot), fromApiTime(at)),
  ) as [string, string];
  // Below zero, for delivery windows have the same numbers.
  return {
    ...slot,
    id: `-${slot.id}`,
    day: from.slice(0, 10),
    start_time: from.slice(11, 16),
    end_time: until.slice(11, 16),
  };
}

/**
 * The window has to come first: a trader's vehicle that the team has moved keeps a load-in slot
 * beside its `window_id`.
 */
export const windowOf = (world: World, { window_id, load_in_slot_id }: BookingRow) =>
  deliveryWindows(world).find(window_id ?? "") ?? loadInWindow(world, load_in_slot_id);

/**
 * Gives traders and organisations one shape, with `contact_email` as the address that `writeTo`
 * uses. A trader wins where both are found.
 */
function teamOf(world: World, { organisation_id, sales_vendor_id }: BookingRow) {
  const trader = traders(world).find(sales_vendor_id ?? "");
  if (trader) return { id: trader.id, name: trader.business_name, contact_email: trader.email };
  return organisations(world).find(organisation_id ?? "");
}
const eventOf = (world: World, { eventId }: WorkspaceRow) => world.events.find(eventId)!;
const subjectOf = ({ id }: BookingRow) => ({ subject_kind: "delivery", subject_id: Number(id) });

/**
 * Who did it follows from the type of `by`: null is the system, a string is a contact's name, and
 * a row is a signed-in user.
 */
function told(world: World, kind: string, by: UserRow | string | null, note: string | null = null): HistoryEntry {
  const actor_kind = by === null ? "system" : typeof by === "string" ? "contact" : "user";
  const actor_name = by && typeof by !== "string" ? nameOf(by) : by;
  return { kind, actor_kind, actor_name, note, created_at: toIso(world.now()) };
}

function momentsOf(world: World, window: WindowRow): [from: number, until: number] {
  const { day, start_time, end_time } = window;
  // "HH:mm" texts compare like times. From 22:00 to 01:00 on the 14th, "01:00" is less than
  // "22:00", so the end falls on the 15th.
  const lastDay = end_time < start_time ? toApiDay(Date.parse(day) + DAY) : day;
  const at = (time: string) => +momentAt(eventOf(world, window), `${time}:00`);
  return [at(`${day} ${start_time}`), at(`${lastDay} ${end_time}`)];
}

/** How many minutes a moment lies before its window, or (negative) after it; 0 within. */
function minutesOff(world: World, window: WindowRow, at: number): number {
  const [from, until] = momentsOf(world, window);
  if (at < from) return (from - at) / MINUTE;
  // For a window from 10:00 to 12:00, 09:15 gives 45 and 12:20 gives -20. At 11:00 there are 60
  // minutes left, which the minimum turns into 0.
  return Math.min(0, (until - at) / MINUTE);
}

/** One that goes on after midnight is of today until it is over. */
const isOtherDay = (world: World, window: WindowRow): boolean =>
  window.day !== venueTimeOf(eventOf(world, window), +world.now()).slice(0, 10) &&
  minutesOff(world, window, +world.now()) !== 0;

function isLate(world: World, row: BookingRow): boolean {
  const window = windowOf(world, row);
  if (!window || !/^(approved|arrived|departed)$/.test(row.status)) return false;
  // Once a vehicle has arrived, its arrival counts and not the present time. One that came at
  // 11:50 for a window until 12:00 doesn't turn late afterwards, and one that came at 12:20 stays
  // late after it has left.
  return minutesOff(world, window, row.arrived_at ? Date.parse(row.arrived_at) : +world.now()) < 0;
}

/** Why the gate shouldn't simply let a vehicle in now. */
function refusalAtGate(world: World, row: BookingRow): string | undefined {
  // The order decides which code the gate sees: a missing approval comes before any question of
  // time, and the wrong day before "early" or "late". Undefined means that nothing speaks against
  // letting it in.
  if (row.status === "requested") return "not_approved";
  const window = windowOf(world, row);
  if (!window) return undefined;
  if (isOtherDay(world, window)) return "other_day";
  const off = minutesOff(world, window, +world.now());
  // Up to 30 minutes early is let through: for 10:00, a vehicle at 09:30 passes and one at 09:29
  // is "early". There is no such allowance after the end.
  return off < 0 ? "late" : off > 30 ? "early" : undefined;
}

/**
 * Gives text such as "Gate A · <day>, 08:00–10:00". A missing label is left out along with its
 * separator.
 */
const describe = (window: WindowRow | undefined) =>
  window ? [window.label, `${window.day}, ${window.start_time}–${window.end_time}`].filter(Boolean).join(" · ") : "";

/** A team may have several deliveries, so each message says which one it means. */
function writeTo(world: World, row: BookingRow, subject: string, text: string): void {
  // A team without an address gets no message, and the caller isn't told.
  const to = teamOf(world, row)?.contact_email;
  const which = [row.reference_code, row.contents, row.vehicle].filter(Boolean).join(" · ");
  if (to) sendMessage(world, { to, subject, text: `${text}\n\n${which}` });
}

/** What a delivery is again that wasn't let in after all. Whoever was to decide about it is asked again. */
function statusWithoutArrival(world: World, row: BookingRow): string {
  // A delivery that was "not_arrived" before it came goes back to that, and one with nothing noted
  // counts as approved. Only a "requested" one goes on to the lines below, because its arrival has
  // withdrawn the approval.
  if (row.status_before !== "requested") return row.status_before ?? "approved";
  // The last contact in the history made the latest request, so the new one is made in their name.
  const asker = row.history.findLast(({ actor_kind }) => actor_kind === "contact")?.actor_name;
  return askFor(world, row, windowOf(world, row)!, asker ?? "") ? "requested" : "approved";
}

/**
 * Needs the row's id, so it can be set only after `enter`: id 1 gives D-4107 and id 2 gives
 * D-4114. The seeded bookings follow the same sequence.
 */
const referenceOf = ({ id }: BookingRow) => `D-${4100 + Number(id) * 7}`;

export type DeliveryWish = Partial<typeof bookingDetails> & {
  organisation_id?: number;
  window_id?: number;
  request_key?: string;
};

/** Asks whomever the event's rules name to decide about a contact's wish; false where they name nobody. */
const askFor = (world: World, row: BookingRow, window: WindowRow, by: string): boolean =>
  !!askForApproval(world, row.eventId, {
    ...subjectOf(row),
    subject: { name: teamOf(world, row)?.name ?? "", detail: describe(window) },
    requested_by: by,
    about: { organisation_id: row.organisation_id ?? undefined },
  });

/**
 * Books a delivery, whoever enters it: the organiser's own stand at once, and those of a contact wait where the event's
 * rules name somebody to decide.
 */
export function bookDelivery(world: World, eventId: string, by: UserRow | string, sent: DeliveryWish): BookingRow {
  const team = organisations(world).find(sent.organisation_id ?? "");
  const window = deliveryWindows(world).find(sent.window_id ?? "");
  // An unknown id leaves `team` undefined, which differs from `eventId` too, so this one test
  // refuses both a missing team and one of another event. The window is tested likewise.
  if (team?.eventId !== eventId) throw refuse("unknown_organisation", 422);
  if (window?.eventId !== eventId) throw refuse("unknown_window", 422);
  // Only the names in `bookingDetails` are copied, so a status or history in the request doesn't
  // reach the row.
  const details = Object.keys(bookingDetails).map((name) => [
    name,
    textOrNull(sent[name as keyof typeof bookingDetails]),
  ]);
  // The later entries overwrite the defaults, so their order matters. The defaults are cloned so
  // that rows don't share the objects in `deliveryFields`. The status starts as "approved".
  const row = enter(world, "delivery", deliveryBookings, {
    ...structuredClone(deliveryFields),
    ...Object.fromEntries(details),
    eventId,
    organisation_id: Number(team.id),
    window_id: Number(window.id),
    request_key: sent.request_key ?? null,
    history: [told(world, "requested", by)],
  });
  // Asking needs the id of the entered row, hence the second step. For a user the first half is
  // false, nobody is asked, and the spread below adds no status.
  const waits = typeof by === "string" && askFor(world, row, window, by);
  const values = { reference_code: referenceOf(row), ...(waits && { status: "requested" }) };
  amend<BookingRow>(world, "delivery", row, values);
  return row;
}

/** The gate expects a trader's vehicle at the time that they have chosen for it. */
export function expectVehicle(world: World, vehicle: TraderVehicleRow): void {
  const { id, eventId, plate: vehicle_plate, load_in_slot_id, sales_vendor_id, driver_phone } = vehicle;
  // A vehicle without a time isn't expected at the gate yet; `moveVehicle` calls again once it has
  // one.
  if (!load_in_slot_id) return;
  // Nobody is asked to approve this one: it keeps the default status "approved", with the trader's
  // name as the contact in its history.
  const row = enter(world, "delivery", deliveryBookings, {
    ...structuredClone(deliveryFields),
    eventId,
    vehicle_plate,
    load_in_slot_id,
    sales_vendor_id,
    driver_phone,
    trader_vehicle_id: Number(id),
    vehicle: vehicle.vehicle,
    history: [told(world, "requested", traders(world).find(sales_vendor_id)?.business_name ?? "")],
  });
  amend<BookingRow>(world, "delivery", row, { reference_code: referenceOf(row) });
}

/** It comes at another time. */
export function moveVehicle(world: World, vehicle: TraderVehicleRow, load_in_slot_id: number): void {
  // Has to be read before the next line, which gives the vehicle a slot and so hides whether it
  // had one.
  const isExpected = vehicle.load_in_slot_id !== null;
  amend(world, "trader_vehicle", vehicle, { load_in_slot_id });
  if (!isExpected) expectVehicle(world, vehicle);
  // Vehicles that have arrived keep the time they came for. For the others `window_id` is cleared,
  // or `windowOf` would go on finding the old window instead of the new slot.
  for (const row of deliveryBookings(world).all(({ trader_vehicle_id: id }) => id === Number(vehicle.id)))
    if (!row.arrived_at) amend<BookingRow>(world, "delivery", row, { load_in_slot_id, window_id: null });
}

const vehicleOf = (world: World, { trader_vehicle_id }: BookingRow) =>
  vehicleBookings(world).find(trader_vehicle_id ?? "");

/** A trader's page names load-in times only, so a vehicle that the team moves to another time has one like it. */
function tellTrader(world: World, row: BookingRow, window: WindowRow): void {
  const vehicle = vehicleOf(world, row);
  if (!vehicle) return;
  const [starts_at, ends_at] = momentsOf(world, window).map(toApiTime) as [string, string];
  const values = { label: window.label, starts_at, ends_at };
  // A trader's booking that has a window got its slot from an earlier move through this function,
  // so that slot can be rewritten in place. Without a window it may still be at a slot that other
  // traders share, so a new one is entered below.
  const own = row.window_id === null ? undefined : loadInSlots(world).find(row.load_in_slot_id ?? "");
  if (own) return void amend(world, "load_in_slot", own, values);
  const { eventId } = row;
  const slot = enter(world, "load_in_slot", loadInSlots, { ...loadInSlotFields, ...values, eventId });
  moveVehicle(world, vehicle, Number(slot.id));
  const trader = traders(world).find(vehicle.sales_vendor_id)!;
  // The trader's own time follows only if none of their vehicles comes at another slot. When one
  // of two vans is moved, it stays as it was.
  if (vehiclesOf(world, trader).every(({ load_in_slot_id }) => load_in_slot_id === Number(slot.id)))
    amend<TraderRow>(world, "sales_vendor", trader, { load_in_slot_id: Number(slot.id) });
}

export function cancelVehicle(world: World, { id }: TraderVehicleRow): void {
  vehicleBookings(world).remove(id);
  // These bookings are removed, not marked "cancelled", so they leave no history. The change is
  // announced by hand with only `before`, and the approval listener below skips it for want of an
  // `after`.
  for (const row of deliveryBookings(world).all(({ trader_vehicle_id }) => trader_vehicle_id === Number(id))) {
    deliveryBookings(world).remove(row.id);
    announce(world, "delivery", { before: row });
  }
}

/** The gate waits for no trader who doesn't come after all. */
whenChanged<TraderRow>("sales_vendor", (world, { before, after }) => {
  // Acts only on the step from trading to not trading. A new trader has no `before`; a removed one
  // has no `after` and counts as having stopped.
  if (!before || !isTrading(before) || (after && isTrading(after))) return;
  for (const vehicle of vehiclesOf(world, before)) cancelVehicle(world, vehicle);
});

/**
 * An approval holds the window's description as text, so it has to be told again when the window
 * or the booking changes.
 */
const retell = (world: World, row: BookingRow): void =>
  retellApproval(world, row.eventId, subjectOf(row), describe(windowOf(world, row)));

// For a removed window `after` is missing and the number becomes NaN, which equals no `window_id`,
// so nothing is retold.
whenChanged<WindowRow>("delivery_window", (world, { after }) =>
  deliveryBookings(world)
    .all(({ window_id }) => window_id === Number(after?.id))
    .forEach((row) => retell(world, row)),
);
whenChanged<BookingRow>("delivery", (world, { after }) => after && retell(world, after));

/** The times that aren't over yet. */
export const windowsToCome = (world: World, eventId: string): WindowRow[] =>
  deliveryWindows(world).all((window) => window.eventId === eventId && minutesOff(world, window, +world.now()) >= 0);

const refuseUnless = (isPossible: boolean) => {
  if (!isPossible) throw refuse("version_conflict");
};

/** What a delivery's move to another time changes in it. The time that a contact chooses waits for a yes again. */
export function movedTo(world: World, row: BookingRow, windowId: unknown, by: UserRow | string): Partial<BookingRow> {
  // Writes nothing to the row itself: the caller has to apply the returned values. An approval may
  // already have been asked for by then, so the checks come first.
  refuseUnless(/^(requested|approved|not_arrived)$/.test(row.status));
  const window = deliveryWindows(world).find(String(windowId));
  if (window?.eventId !== row.eventId) throw refuse("unknown_window", 422);
  // A vehicle that missed its time is expected again at the new one. When the team moves a
  // delivery that still waits for a decision, it goes on waiting.
  const status = row.status === "not_arrived" ? "approved" : row.status;
  return {
    window_id: Number(window.id),
    history: [...row.history, told(world, "moved", by, describe(window))],
    status: typeof by === "string" ? (askFor(world, row, window, by) ? "requested" : "approved") : status,
  };
}

export function cancelled(world: World, row: BookingRow, by: UserRow | string, reason: string | null = null) {
  refuseUnless(/^(requested|approved|not_arrived)$/.test(row.status));
  // Withdrawn so that nobody is left to decide about a delivery that won't come. As in `movedTo`,
  // the caller applies the returned values.
  withdrawApproval(world, row.eventId, subjectOf(row));
  const history = [...row.history, told(world, "cancelled", by, reason)];
  return { status: "cancelled", status_reason: reason, history };
}

export function addDeliveryRoutes(api: Api): void {
  const { app, world } = api;

  const bookingsIn = ({ id }: WindowRow) => deliveryBookings(world).all(({ window_id }) => window_id === Number(id));
  addCollection<WindowRow>(api, {
    path: "deliveries/windows",
    kind: "delivery_window",
    table: deliveryWindows,
    fields: deliveryWindowFields,
    // An end before the start is allowed, as it means the next morning. An end equal to the start
    // is refused, because `momentsOf` would make it a window of no length.
    check: ({ day, start_time, end_time }) => ({
      day: !/^\d{4}-\d\d-\d\d$/.test(day) && "Required",
      start_time: !start_time && "Required",
      end_time: (!end_time || end_time === start_time) && "Must be after the start",
    }),
    onChange(window, { sent }) {
      for (const booking of bookingsIn(window)) {
        tellTrader(world, booking, window);
        // Only deliveries that are still to come are written to, and only if the request asks for
        // it; a trader's slot is brought into line either way.
        if (sent.notify && /^(requested|approved)$/.test(booking.status))
          writeTo(world, booking, "Your delivery's time has changed", `It is now ${describe(window)}.`);
        // No field of the booking changes here, but the window, `late` and `other_day` that `also`
        // sends with it may.
        amend(world, "delivery", booking, {});
      }
    },
    onRemove(window) {
      // Arrived, departed and missed deliveries hold the window as well as those to come, since
      // `windowOf` still reads it for them.
      if (bookingsIn(window).some(({ status }) => !/^(declined|cancelled)$/.test(status)))
        throw refuse("window_in_use");
    },
  });

  // Creating and deleting are left out: a booking is made by the POST route at the end, which sets
  // its code and history, and ends with the "cancel" action.
  const { addAction } = addCollection<BookingRow>(api, {
    path: "deliveries/bookings",
    kind: "delivery",
    section: "arrivals",
    table: deliveryBookings,
    only: ["list", "read", "change"],
    fields: bookingDetails,
    onChange(row) {
      const { vehicle, vehicle_plate: plate, driver_phone } = row;
      const own = vehicleOf(world, row);
      // A trader's vehicle keeps its name if the team clears it here, while a cleared plate or
      // phone number is cleared there too.
      if (own) amend(world, "trader_vehicle", own, { vehicle: vehicle ?? own.vehicle, plate, driver_phone });
    },
    also(_, row, user) {
      const { id, name = "" } = teamOf(world, row) ?? {};
      const window = windowOf(world, row);
      // These values are worked out on each read, as lateness changes with the clock. A load-in
      // time shows up with a negative id, such as -3 for slot 3, so it can't be taken for delivery
      // window 3.
      return {
        organisation: { id: Number(id), name },
        window: window && { ...window, id: Number(window.id) },
        late: isLate(world, row),
        other_day: !!window && isOtherDay(world, window),
        approval: approvalOf(world, row.eventId, subjectOf(row), user),
      };
    },
  });

  const notified = (row: BookingRow, { notify }: Record<string, unknown>, subject: string, text: string) =>
    notify && writeTo(world, row, subject, text);

  addAction("arrive", (row, { user, sent }) => {
    refuseUnless(/^(requested|approved|not_arrived)$/.test(row.status));
    const refusal = refusalAtGate(world, row);
    const reason = textOrNull(sent.override_reason);
    // Without a reason the gate gets the code, such as "late"; sent again with `override_reason`,
    // the vehicle is let in and the reason goes into the history.
    if (refusal && !reason) throw refuse(refusal);
    // Letting the vehicle in settles the matter, so an open request is withdrawn. `status_before`
    // below lets "undo" find out that there was one.
    withdrawApproval(world, row.eventId, subjectOf(row));
    const history = [...row.history, told(world, "arrived", user, reason)];
    return { status: "arrived", status_before: row.status, arrived_at: toIso(world.now()), history };
  });
  addAction("depart", (row, { user }) => {
    refuseUnless(row.status === "arrived");
    return {
      status: "departed",
      departed_at: toIso(world.now()),
      history: [...row.history, told(world, "departed", user)],
    };
  });
  addAction("no-show", (row, { user }) => {
    refuseUnless(row.status === "approved");
    return { status: "not_arrived", history: [...row.history, told(world, "not_arrived", user)] };
  });
  // Takes back one step at a time: a departed vehicle is on site again with its arrival time kept,
  // and a second undo takes back the arrival.
  addAction("undo", (row, { user }) => {
    refuseUnless(/^(arrived|departed|not_arrived)$/.test(row.status));
    const history = [...row.history, told(world, "undone", user)];
    if (row.status === "departed") return { status: "arrived", departed_at: null, history };
    const status = row.status === "arrived" ? statusWithoutArrival(world, row) : "approved";
    return { status, arrived_at: null, history };
  });
  addAction("move", (row, { user, sent }) => {
    // Comes first because it throws for a wrong status or window, before any message is sent or
    // slot changed.
    const changes = movedTo(world, row, sent.window_id, user);
    const window = deliveryWindows(world).find(changes.window_id!);
    notified(row, sent, "Your delivery is moved", `It is now ${describe(window)}.`);
    // Has to run before the changes are applied: it reads the old `window_id` to choose the slot,
    // and `moveVehicle` may set that field to null. The returned changes then put the new window
    // in.
    tellTrader(world, row, window!);
    return changes;
  });
  addAction("cancel", (row, { user, sent }) => {
    const reason = textOrNull(sent.reason);
    const changes = cancelled(world, row, user, reason);
    notified(row, sent, "Your delivery is cancelled", reason ?? "Ask the event team why.");
    // Removes only the vehicle. `cancelVehicle` would delete the booking too, which here stays on
    // the list as "cancelled".
    if (row.trader_vehicle_id) vehicleBookings(world).remove(String(row.trader_vehicle_id));
    return changes;
  });

  onApprovalSettled("delivery", (_, request) => {
    const { subject_id, status, decisions } = request;
    const row = deliveryBookings(world).find(subject_id ?? "");
    // A decision counts only while the delivery still waits; one that has since arrived or been
    // cancelled keeps its status.
    if (row?.status !== "requested") return;
    const { by, reason = null } = decisions.at(-1) ?? {};
    // `told` with null would name the system, so the actor is overwritten with whoever decided
    // last.
    const entry = { ...told(world, status, null, reason), actor_kind: "user", actor_name: by?.name ?? null };
    const status_reason = reasonForTeam(request);
    amend<BookingRow>(world, "delivery", row, { status, status_reason, history: [...row.history, entry] });
    const more = status === "declined" ? "Ask the event team why." : `Your code is ${row.reference_code}.`;
    // A reason for the team takes the place of the standard sentence, also on an approval, where
    // the code is then seen only in the line that `writeTo` adds.
    writeTo(world, row, `Your delivery is ${status}`, status_reason ?? more);
  });

  app.post("/api/event/:eventId/deliveries/bookings", async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    // Passing the user's row instead of a name makes `bookDelivery` approve the booking at once.
    const by = userFor(c, "signedIn");
    const sent = await readAttributes<DeliveryWish>(c);
    const row = oncePerRequestKey(c, world, () => bookDelivery(world, eventId, by, sent), sent);
    return c.json({ data: { id: Number(row.id), reference_code: row.reference_code } }, 201);
  });
}
