import { applyByForm } from "../../site/programme/apply.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { forms, type SubmissionRow } from "./records.ts";

interface RoutedPerson {
  /** That of the submission. */
  id: string;
  eventId: string;
  destination: string;
  advanceId?: string;
  details: Record<string, string | undefined>;
}

/** The people whom forms have handed to the workspace's lists. */
const routedPeople = table<RoutedPerson>();

export const hasWorkspace = (world: World, eventId: string): boolean =>
  !!world.brands.find(world.events.find(eventId)?.ownerId)?.flagEnableEventManagement;

export function route(world: World, { id, eventId, formId, answers }: SubmissionRow): SubmissionRow["routing"] {
  const routing = forms(world).find(formId)?.routing;
  if (!routing) return { status: "failed", error: "This form adds people to no list." };
  if (!hasWorkspace(world, eventId)) return { status: "failed", error: "The Opsweave is off for this event." };
  const details = Object.fromEntries(Object.entries(routing.details).map(([detail, name]) => [detail, answers[name]]));
  routedPeople(world).add({ ...routing, id, eventId, details });
  if (/^(act|talk)_application$/.test(routing.destination)) applyByForm(world, eventId, routing.destination, details);
  return { status: "routed" };
}
