import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { eventFor } from "../../rights.ts";
import type { World } from "../../world.ts";
import { enter } from "../collection.ts";
import { taskFields, tasks } from "../tasks.ts";

/** An email thread or a meeting, with what it asks people to do. */
interface TaskSource {
  id: string;
  label: string;
  subject_kind?: string;
  subject_id?: string | null;
  items: { id: string; title: string; description?: string; module?: string; priority?: string; due_date?: string }[];
}

/** By the word for the source: those who keep emails and meetings say where one is found. */
export const taskSources = new Map<string, (world: World, eventId: string, id: string) => TaskSource | undefined>();

/** The assistant suggests the follow-ups of an email or a meeting, each once. */
export function suggestTasks(
  world: World,
  eventId: string,
  kind: "email_thread" | "meeting",
  source: TaskSource,
): void {
  const { id, label, subject_kind = "event", subject_id = null, items } = source;
  const isKnown = (itemId: string) =>
    tasks(world).all((task) => task.source_entity_id === id && task.source_entity_child_id === itemId).length > 0;
  for (const { id: itemId, description = null, ...item } of items)
    if (!isKnown(itemId))
      enter(world, "task", tasks, {
        ...structuredClone(taskFields),
        ...item,
        description_md: description,
        eventId,
        subject_kind,
        subject_id,
        source_kind: kind === "meeting" ? "meeting" : "email",
        source_entity_kind: kind,
        source_entity_id: id,
        source_entity_child_id: itemId,
        source_entity_label: label,
        suggestion_status: "suggested",
        created_by_kind: "orin",
      });
}

export function addTaskSuggestionRoutes({ app, world }: Api): void {
  app.post("/api/event/:eventId/tasks/suggestions", async (c) => {
    const event = eventFor(c, "event.workspace");
    const sent = await readAttributes<{
      source_entity_kind: "email_thread" | "meeting";
      source_entity_id: string;
      /** All of them, unless given. */
      source_entity_child_ids?: string[];
    }>(c);
    const { source_entity_kind: kind, source_entity_id: id, source_entity_child_ids: meant } = sent;
    const source = taskSources.get(kind)?.(world, event.id, String(id));
    const items = source?.items.filter((item) => !meant || meant.includes(item.id));
    if (source && items) suggestTasks(world, event.id, kind, { ...source, items });
    return c.json({ data: {} }, 202);
  });
}
