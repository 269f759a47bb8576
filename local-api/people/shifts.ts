import type { Api } from "../api.ts";
import { stages } from "../artists/stages.ts";
import { DAY } from "../clock.ts";
import { isCancelled, isDayUnknown } from "../tickets/inventory.ts";
import { fromApiTime } from "../times.ts";
import { addCollection, noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import { offerRegularly } from "../workspace/regular-lists.ts";
import type { EventRow, World } from "../world.ts";
import { personOf, workerNameOf } from "./person.ts";
import { seedShifts } from "./seed-rota.ts";
import { isHeld, placeFields, shiftPlaces } from "./shift-places.ts";

export const shiftFields = {
  /** On the event's own clock. */
  starts_at: "",
  ends_at: "",
  department: noText,
  role: noText,
  zone: noText,
  stage_id: noNumber,
  skill: noText,
  notes: noText,
  min_age: noNumber,
  organisation_id: noNumber,
  hourly_rate_cents: noNumber,
  hourly_rate_currency: noText,
  headcount_needed: 1,
};

export const shifts = workspaceTable({ ...shiftFields, cancelled: false }, seedShifts);

export type ShiftRow = WorkspaceRow & typeof shiftFields & { cancelled: boolean };

/** What the people on a shift read of it. They come to its stage, where it has one. */
export function shownToWorkers(world: World, shift: ShiftRow) {
  const { starts_at, ends_at, department, role, zone, stage_id, skill, notes } = shift;
  const places = new Set([zone, stages(world).find(stage_id ?? "")?.name].filter(Boolean));
  return { starts_at, ends_at, department, role, zone: [...places].join(", ") || null, skill, notes };
}

/** The people on a shift, and how far it is filled. */
export function staffingOf(world: World, { id, headcount_needed, cancelled }: ShiftRow) {
  const places = shiftPlaces(world).with("shift_id", Number(id));
  const held = places.filter(isHeld);
  const isConfirmed = held.every(({ status }) => status !== "invited");
  const open_places = Math.max(0, headcount_needed - held.length);
  const filledStatus = isConfirmed ? "confirmed" : "filled";
  return {
    assignments: places.map(({ id: placeId, eventId, ...place }) => ({
      ...place,
      assignment_id: Number(placeId),
      person_name: workerNameOf(world, { ...place, eventId }),
    })),
    filled: held.length,
    open_places,
    status: cancelled ? "cancelled" : open_places ? "open" : filledStatus,
  };
}

/** Clearing up after the old day of a postponed event, too, is closer to that than to the new one. */
function isForOldDay({ endDate = "", postponedStart }: EventRow, time: string): boolean {
  const end = fromApiTime(endDate);
  const next = postponedStart ? fromApiTime(postponedStart) : end + 4 * DAY;
  return fromApiTime(time) < Math.max(end, (end + next) / 2);
}

/** Whether it was called off, by itself or with its event, or was for the old day of one that has no new day yet. */
export function isOff(world: World, { cancelled, eventId, starts_at }: ShiftRow): boolean {
  const event = world.events.find(eventId);
  return cancelled || (!!event && (isCancelled(event) || (isDayUnknown(event) && isForOldDay(event, starts_at))));
}

/** Nobody is expected on a shift that was called off. Whoever had come before is still paid for it. */
export const isCalledOff = (
  world: World,
  { shift_id, checked_in_at }: Pick<typeof placeFields, "shift_id" | "checked_in_at">,
): boolean => !checked_in_at && !!shifts(world).find(shift_id)?.cancelled;

offerRegularly("rota", {
  name: "Rota",
  slug: "shifts",
  hasPeoplesNames: true,
  rowsOf: (world, eventId, withContacts) =>
    shifts(world)
      .all((shift) => shift.eventId === eventId && !isOff(world, shift))
      .flatMap((shift) => {
        const { assignments, open_places } = staffingOf(world, shift);
        const row = (Name: string, Status: string, person?: Partial<ReturnType<typeof personOf>>) => ({
          Team: shift.department,
          Role: shift.role,
          Place: shownToWorkers(world, shift).zone,
          Starts: shift.starts_at,
          Ends: shift.ends_at,
          Name,
          Status,
          ...(withContacts && { Phone: person?.phone, Email: person?.email }),
        });
        return [
          ...assignments.filter(isHeld).map((place) => row(place.person_name, place.status, personOf(world, place))),
          ...(open_places ? [row("", `${open_places} open`)] : []),
        ];
      }),
});

export const checkShift = ({ starts_at, ends_at, headcount_needed }: typeof shiftFields) => ({
  starts_at: Number.isNaN(fromApiTime(starts_at)) && "Required",
  ends_at: !(fromApiTime(ends_at) > fromApiTime(starts_at)) && "Must be after the start",
  headcount_needed: headcount_needed < 0 && "Must be at least 0",
});

export function addShiftRoutes(api: Api): void {
  const { addAction } = addCollection<ShiftRow>(api, {
    path: "shifts",
    kind: "shift",
    table: shifts,
    fields: shiftFields,
    refersTo: { stage: ["stage_id"], organisation: ["organisation_id"] },
    also: staffingOf,
    check: checkShift,
    // Whoever counts on it is still to hear that it is gone.
    onRemove({ id }) {
      for (const place of shiftPlaces(api.world).with("shift_id", Number(id)))
        if (place.status === "confirmed" || (place.is_known && /^(invited|removed)$/.test(place.status)))
          Object.assign(place, { status: "removed", is_known: true });
        else shiftPlaces(api.world).remove(place.id);
    },
  });
  addAction("cancel", () => ({ cancelled: true }));
  addAction("restore", () => ({ cancelled: false }));
}
