import { TZDate } from "@date-fns/tz";
import { nameOf } from "../names.ts";
import { toIso } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { isCurrent, venueHolds, type HoldEntry, type HoldRow } from "./holds.ts";
import { venueSpaces } from "./spaces.ts";

/** The other current holds of the space on any of its dates. */
export const rivalsOf = (world: World, hold: HoldRow): HoldRow[] =>
  venueHolds(world)
    .with("space_id", hold.space_id)
    .filter(
      (other) =>
        other.id !== hold.id && isCurrent(other) && other.starts_on <= hold.ends_on && hold.starts_on <= other.ends_on,
    );

/** A confirmed booking goes first, and the others stand behind it. */
const turnOf = ({ status, turn }: HoldRow) => (status === "confirmed" ? -1 : turn);

const rankOf = (world: World, hold: HoldRow): number =>
  1 + rivalsOf(world, hold).filter((other) => turnOf(other) < turnOf(hold)).length;

/** Without a user, it came by itself. */
export function note(
  world: World,
  hold: HoldRow,
  kind: HoldEntry["kind"],
  user?: UserRow,
  rank: number | null = null,
): void {
  const actor = { actor_kind: user ? "person" : "system", actor_name: user ? nameOf(user) : null };
  hold.history = [...hold.history, { id: hold.history.length + 1, kind, rank, at: toIso(world.now()), ...actor }];
}

function closeUp(world: World, spaceId: number, user?: UserRow): void {
  for (const hold of venueHolds(world).with("space_id", spaceId).filter(isCurrent)) {
    const rank = rankOf(world, hold);
    if (rank < hold.rank) note(world, hold, "moved", user, rank);
    hold.rank = rank;
  }
}

/** Puts a new hold behind all others on its dates. */
export function queueUp(world: World, hold: HoldRow, user: UserRow): void {
  hold.turn = Number(hold.id);
  hold.rank = rankOf(world, hold);
  note(world, hold, "placed", user, hold.rank);
}

function endChallenge(world: World, hold: HoldRow, user?: UserRow): void {
  Object.assign(hold, { status: "hold", challenger_id: null, respond_by: null, version: hold.version + 1 });
  note(world, hold, "hold", user);
}

/** Whoever has what it asked for, or has gone, challenges nobody any more. */
function endChallengesBy(world: World, { id }: HoldRow, user?: UserRow): void {
  for (const hold of venueHolds(world).all(({ challenger_id }) => String(challenger_id) === id))
    endChallenge(world, hold, user);
}

export function confirmHold(world: World, hold: HoldRow, user: UserRow): void {
  Object.assign(hold, { status: "confirmed", challenger_id: null, respond_by: null });
  note(world, hold, "confirmed", user);
  endChallengesBy(world, hold, user);
  // Nobody else can confirm these dates now, and so has nothing to answer.
  for (const rival of rivalsOf(world, hold)) if (rival.status === "challenged") endChallenge(world, rival, user);
  closeUp(world, hold.space_id, user);
}

/** A challenger takes the place that is left, but passes nobody who holds only other dates than those. */
function turnAfter(world: World, hold: HoldRow, challenger: HoldRow): number {
  const queue = rivalsOf(world, hold);
  const stay = rivalsOf(world, challenger).filter(
    (other) => other !== hold && other.turn < challenger.turn && !queue.includes(other),
  );
  return Math.max(hold.turn, ...stay.map(({ turn }) => turn + 0.5));
}

/** Takes a hold out of the queue. One that was challenged leaves its place to the challenger. */
export function leaveQueue(world: World, hold: HoldRow, status: "released" | "expired", user?: UserRow): void {
  const challenger = hold.challenger_id && venueHolds(world).find(hold.challenger_id);
  if (challenger) challenger.turn = turnAfter(world, hold, challenger);
  Object.assign(hold, { status, challenger_id: null, respond_by: null });
  note(world, hold, status, user);
  endChallengesBy(world, hold, user);
  closeUp(world, hold.space_id, user);
}

/** The moment at which a day is over at a space. */
export function endOfDayAt(world: World, spaceId: number, day: string): number {
  const [year = 0, month = 1, date = 1] = day.split("-").map(Number);
  return +new TZDate(year, month - 1, date + 1, venueSpaces(world).find(spaceId)?.timezone ?? "UTC");
}

/** The dates that it holds are over at the space. */
export const isPast = (world: World, { space_id, ends_on }: Pick<HoldRow, "space_id" | "ends_on">): boolean =>
  endOfDayAt(world, space_id, ends_on) <= +world.now();

/** Lets go of the holds whose last day is over. */
export function lapseHolds(world: World): void {
  for (const hold of venueHolds(world).all(({ status, expires_on }) => status === "hold" && !!expires_on)) {
    if (endOfDayAt(world, hold.space_id, hold.expires_on!) > +world.now()) continue;
    leaveQueue(world, hold, "expired");
    hold.version += 1;
  }
}
