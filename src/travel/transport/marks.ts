/*
 * Builds the bodies that report a mark on a pickup or a shuttle run, and looks up a trip's status
 * in a day's data. The lookups let a caller compare what was on the screen with what holds now.
 * They give undefined where the trip isn't in that data.
 */
import type { Pickup, PickupMark, RunMark, Shuttle, ShuttleRoute, ShuttleRun } from "./ground-day";

export interface RunMarkInput {
  route: ShuttleRoute;
  run: ShuttleRun;
  mark: RunMark;
  passengers: number | null;
}

/** What is told of a trip, by the team and by drivers alike. */
export const pickupMarkBody = (pickupId: string, action: PickupMark) => ({
  subject_kind: "pickup",
  subject_id: Number(pickupId),
  action,
});

export const runMarkBody = ({ route, run, mark, passengers }: RunMarkInput) => ({
  subject_kind: "shuttle_run",
  subject_id: Number(route.id),
  action: mark,
  starts_at: run.startsAt,
  direction: run.direction,
  passengers,
});

/** What the team's page and a driver's page have in common. */
interface Trips {
  pickups: Pickup[];
  shuttles: Shuttle[];
}

export const pickupStatusIn = ({ pickups }: Pick<Trips, "pickups">, { id }: Pickup): string | undefined =>
  pickups.find((each) => each.id === id)?.status;

/**
 * A run has no id of its own, so the route, the start and the direction must all match.
 */
export const runStatusIn = ({ shuttles }: Pick<Trips, "shuttles">, { route, run }: RunMarkInput) =>
  shuttles
    .flatMap((each) => (each.route.id === route.id ? each.runs : []))
    .find(({ startsAt, direction }) => startsAt === run.startsAt && direction === run.direction)?.status;

/**
 * An undo goes back one step: from "arrived" to "departed", and from "departed" to "planned".
 */
export function nextRunStatus({ run, mark }: RunMarkInput): ShuttleRun["status"] {
  if (mark !== "undone") return mark;
  return run.status === "arrived" ? "departed" : "planned";
}
