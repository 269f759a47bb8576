import { tasks } from "../../workspace/tasks.ts";
import type { World } from "../../world.ts";

/** What an email or a call asks somebody to do. */
export interface FollowUp {
  id: string;
  title: string;
  suggested_due_date?: string | null;
}

const ASKS = /^(could|can|would) you( please)?\s+|^please\s+/i;

/** The sentences that ask for something. `known` counts those of the emails before. */
export const followUpsIn = (text: string, known = 0): FollowUp[] =>
  text
    .split(/(?<=[.!?])\s+/)
    .filter((sentence) => ASKS.test(sentence))
    .map((sentence, place) => {
      const title = sentence.replace(ASKS, "").replace(/[.!?]+$/, "");
      return { id: String(known + place + 1), title: title.charAt(0).toUpperCase() + title.slice(1) };
    });

/** The task that somebody has made of it. */
export const acceptedTaskOf = (world: World, kind: string, sourceId: string, { id }: { id: string }): number | null => {
  const [task] = tasks(world).all(
    (each) =>
      each.suggestion_status === "accepted" &&
      each.source_entity_kind === kind &&
      each.source_entity_id === sourceId &&
      each.source_entity_child_id === id,
  );
  return task ? Number(task.id) : null;
};
