import { id, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { showDayPath } from "../cues";

const ShowCaller = record({
  id,
  name: text,
  /** The one stage that they call; null for all. */
  stageId: optional(text),
  /** Their account, where the server tells it. */
  customerId: optional(text),
});
export type ShowCaller = Infer<typeof ShowCaller>;

export const showCallersQuery = (eventId: string) =>
  listQuery({ path: `${showDayPath(eventId)}/show-callers`, of: ShowCaller });
