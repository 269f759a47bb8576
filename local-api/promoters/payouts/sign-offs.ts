import { HOUR } from "../../clock.ts";
import { momentAt } from "../../events/event-rules.ts";
import { table } from "../../table.ts";
import { toIsoOrNull } from "../../times.ts";
import { isDayUnknown } from "../../tickets/inventory.ts";
import type { EventRow, World } from "../../world.ts";
import type { Made } from "../commission/settings.ts";

/** One move of a sign-off or a statement. Without a name, the platform made it. */
export interface Step<State> extends Made {
  to: State;
  reason?: string;
}

export const toStepAnswer = ({ at, by, reason }: Step<string>) => ({
  created_at: toIsoOrNull(at),
  reason,
  actor: by ? { kind: "person", name: by } : { kind: "system" },
});

export function endOf(event: EventRow): number | undefined {
  const date = event.endDate ?? event.startDate;
  return date && !isDayUnknown(event) ? +momentAt(event, date) : undefined;
}

/** When and by whom something was done for a seeded event, some hours after its end. */
export const madeAfter = (world: World, eventId: string, hours: number): Made => ({
  at: Math.min(endOf(world.events.find(eventId)!)! + hours * HOUR, +world.startedAt),
  by: "Mara Lindqvist",
});

/** What is owed by one brand for one event, which may have gone to another brand since. */
interface Owed {
  brandId: string;
  eventId: string;
}
export const signOffId = ({ brandId, eventId }: Owed): string => `${brandId}/${eventId}`;

/** The steps are in the order of their making, and their number is the version. */
export const signOffs = table<{ id: string; steps: Step<"open" | "signed_off">[] }>((world) =>
  ["10/107", "11/108", "10/110"].map((id) => ({
    id,
    steps: [{ to: "signed_off", ...madeAfter(world, id.slice(3), 14) }],
  })),
);

export const signOffStepsOf = (world: World, owed: Owed) => signOffs(world).find(signOffId(owed))?.steps ?? [];

export const isSignedOff = (world: World, owed: Owed): boolean =>
  signOffStepsOf(world, owed).at(-1)?.to === "signed_off";
