import { list, record, text, type Infer } from "@/kernel/api/record";
import { queueStore, type KeptRecord, type QueueStore } from "./queue-store";

/** What a desk does, as the server takes it. */
export interface DeskAction {
  /** The attempt's own, by which the server carries it out once. */
  request_key: string;
  action: "hand_over" | "give_meal" | "undo_meal";
  /** Either the pass or, where it couldn't be looked up, what was scanned. */
  pass_id?: string;
  code?: string;
  /** Of the card that the desk acted on. */
  expected_version?: number;
  collected_by_name?: string;
  override_reason?: string;
  reason?: string;
}

export interface DeskQueueRecord extends DeskAction, KeptRecord {
  state: "waiting" | "refused";
  /** The person, or the code that was scanned. */
  label: string;
  /** Why the server didn't record it. */
  refusal?: string;
}

export type LabelledAction = DeskAction & Pick<DeskQueueRecord, "label">;

export const deskQueueStore = queueStore<DeskQueueRecord>("desk-queue", "request_key");

const DeskSyncResult = record({ requestKey: text, status: text, code: text, pass: record({ personName: text }) });
export const DeskSyncAnswer = record({ results: list(DeskSyncResult) });
export type DeskSyncAnswer = Infer<typeof DeskSyncAnswer>;
type Result = DeskSyncAnswer["results"][number];

/** One action of a batch; `at` tells the server when it was done. */
export type DeskSyncItem = DeskAction & Pick<DeskQueueRecord, "at">;

/**
 * Sends all that waits at once. The server answers each action by itself: what is done goes, what is refused stays to be
 * read, and all else waits on. Answers nothing where nothing waits.
 */
export async function flushDeskQueue(
  store: QueueStore<DeskQueueRecord>,
  queue: string,
  send: (items: DeskSyncItem[]) => Promise<DeskSyncAnswer>,
) {
  const waiting = (await store.all(queue)).filter(({ state }) => state === "waiting");
  if (!waiting.length) return null;
  const { results } = await send(waiting.map(({ queue: _queue, state: _state, label: _label, ...item }) => item));
  const unanswered = new Set(waiting.map(({ request_key }) => request_key));
  const tally = { done: [] as Result[], refused: [] as Result[], retry: 0 };
  for (const result of results) {
    const { requestKey, status, code, pass } = result;
    if (!unanswered.delete(requestKey)) continue;
    if (status === "done") {
      await store.remove(requestKey);
      tally.done.push(result);
    } else if (status === "refused") {
      await store.change(requestKey, (kept) => ({
        ...kept,
        state: "refused",
        refusal: code,
        label: pass.personName || kept.label,
      }));
      tally.refused.push(result);
    } else tally.retry += 1;
  }
  tally.retry += unanswered.size;
  return tally;
}
