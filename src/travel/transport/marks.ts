import type { PickupMark, RunMark, ShuttleRoute, ShuttleRun } from "./ground-day";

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
