/*
 * Opens the server-sent stream of one event and yields its frames as typed events.
 * `streamEventManagementEvents` checks the answer, calls `onOpen`, then hands each frame to
 * `mapStreamFrame`, which picks the shape by the server's type name and puts null or 0 where an
 * optional value has the wrong type. Frames that can't be used come back undefined and are
 * skipped, so the stream goes on after them. The generator doesn't reconnect: once it ends or
 * throws, the caller has to start a new one.
 */
import { buildApiAddress } from "@/kernel/api/address";
import { ClientError, dropEndedSession } from "@/kernel/api/api-client";
import { transportErrorDetails } from "@/kernel/api/failures";
import { dashboardHeaders } from "@/kernel/api/headers";
import { isObject, readRecord } from "@/kernel/api/loose-values";
import { optional, parse } from "@/kernel/api/record";
// oxlint-disable-next-line no-restricted-imports -- a stream has no end that `apiClient` could wait for
import { sendToApi } from "@/kernel/api/send";
import { readSseFrames } from "@/kernel/api/sse-frames";
import type { EmEntityChange } from "./live-changes";
import { EmAssignment, readViewers, type PresenceViewer } from "./people-records";

/** What happens in an event's workspace, whoever sets it off. */
export type OpsweaveStreamEvent =
  | { event: "em_presence_changed"; data: { viewers: PresenceViewer[] } }
  | {
      event: "em_assignment_changed";
      data: { entityKind: string; entityId: number; assignment: EmAssignment | null };
    }
  | {
      event: "document_analysed";
      data: {
        document_id: number;
        document_type: string | null;
        summary: string | null;
        extracted_field_count: number;
        analysed_at: string | null;
      };
    }
  | {
      event: "meeting_analysed";
      data: { meeting_id: number; action_item_count: number; analysed_at: string | null };
    }
  | { event: "action_run_started"; data: { run_id: number; kind: string } }
  | {
      event: "action_run_complete";
      data: {
        run_id: number;
        status: "succeeded" | "failed" | "cancelled";
        completed_at: string | null;
        output?: unknown;
        error_message?: string | null;
      };
    }
  | { event: "em_entity_change"; data: EmEntityChange };

/** What is looked for, by the server's tool. */
export const RESEARCH_KINDS: Record<string, string> = {
  research_hotels: "find_hotels",
  research_flights: "find_flights",
  search_local_vendors: "find_vendors",
};

const textOrNull = (value: unknown) => (typeof value === "string" ? value : null);
/**
 * A count that arrives as text isn't converted: "3" becomes 0, just like a missing one.
 */
const numberOrZero = (value: unknown) => (typeof value === "number" ? value : 0);
/** The server counts seconds; a text is taken as it is. */
const momentOf = (ts: unknown) => (typeof ts === "number" ? new Date(ts * 1000).toISOString() : textOrNull(ts));

/** The event of one frame; nothing for a frame that isn't whole or that nobody here knows. */
export function mapStreamFrame(payload: unknown): OpsweaveStreamEvent | undefined {
  const { event_type: type, resource_id: id, data: sent, ts } = readRecord(payload);
  const data = readRecord(sent);
  // A `ts` of 60 becomes "1970-01-01T00:01:00.000Z", since `Date` counts in milliseconds; a
  // missing one becomes null.
  const at = momentOf(ts);

  if (type === "em_presence.changed")
    return { event: "em_presence_changed", data: { viewers: readViewers(data.viewers) } };
  if (type === "em_assignment.changed") {
    const { entity_kind: entityKind, entity_id: entityId } = data;
    // Both parts are needed to find the record, so a frame with an empty kind or an id sent as
    // text is dropped whole.
    if (typeof entityId !== "number" || typeof entityKind !== "string" || !entityKind) return undefined;
    // Anything but an object counts as no assignment. The event still goes out with null, so that
    // a listener can tell that nobody looks after the record now.
    const assignment = isObject(data.assignment) ? parse(optional(EmAssignment), data.assignment) : null;
    return { event: "em_assignment_changed", data: { entityKind, entityId, assignment } };
  }
  // Presence and assignments were answered above because they don't use `resource_id`. Each type
  // below needs it as a number, so a new type without one belongs before this check.
  if (typeof id !== "number") return undefined;
  switch (type) {
    case "document.analyzed":
      return {
        event: "document_analysed",
        data: {
          document_id: id,
          document_type: textOrNull(data.document_type),
          summary: textOrNull(data.summary),
          extracted_field_count: numberOrZero(data.extracted_field_count),
          analysed_at: at,
        },
      };
    case "meeting.analyzed":
      return {
        event: "meeting_analysed",
        data: { meeting_id: id, action_item_count: numberOrZero(data.action_item_count), analysed_at: at },
      };
    case "action_run.running": {
      const tool = textOrNull(data.tool) ?? "";
      // "research_hotels" is told as "find_hotels"; a tool that isn't in the table keeps its own
      // name, and a missing one gives an empty kind.
      return { event: "action_run_started", data: { run_id: id, kind: RESEARCH_KINDS[tool] ?? tool } };
    }
    case "action_run.succeeded":
      return {
        event: "action_run_complete",
        data: { run_id: id, status: "succeeded", completed_at: at, output: data.result },
      };
    case "action_run.failed":
      return {
        event: "action_run_complete",
        data: { run_id: id, status: "failed", completed_at: at, error_message: textOrNull(data.error) },
      };
    case "action_run.cancelled":
      return { event: "action_run_complete", data: { run_id: id, status: "cancelled", completed_at: at } };
    // The three types share one path, because `entityChangeOf` takes the operation from the data
    // and not from the type's ending.
    case "em_entity.created":
    case "em_entity.updated":
    case "em_entity.deleted":
      return entityChangeOf(id, data);
    default:
      return undefined;
  }
}

function entityChangeOf(entityId: number, data: Record<string, unknown>): OpsweaveStreamEvent | undefined {
  const { entity_kind: entityKind, operation, actor_customer_id: actor, payload } = data;
  if (typeof entityKind !== "string") return undefined;
  // Comparing with each literal also narrows the unknown value to the union that `EmEntityChange`
  // asks for. A frame without one of these three is dropped, even if its type says "created".
  if (operation !== "create" && operation !== "update" && operation !== "delete") return undefined;
  // A gap doesn't stop the change: version and change id fall back to 0, the payload to null.
  // `applyLiveEntityChange` then still has the followers read again, but puts no row into a list.
  return {
    event: "em_entity_change",
    data: {
      entityKind,
      entityId,
      operation,
      changeId: numberOrZero(data.change_id),
      version: numberOrZero(data.version),
      actorCustomerId: typeof actor === "number" ? actor : null,
      payload: isObject(payload) ? payload : null,
    },
  };
}

/** Yields what happens until the server ends the stream or the signal does; `onOpen` is called once it listens. */
export async function* streamEventManagementEvents(
  eventId: string,
  signal: AbortSignal,
  onOpen?: () => void,
): AsyncGenerator<OpsweaveStreamEvent> {
  const headers = dashboardHeaders({ Accept: "text/event-stream", "Cache-Control": "no-cache" });
  // The request carries no body, so there is no content whose type could be named.
  headers.delete("Content-Type");
  const address = buildApiAddress(`/api/event/${eventId}/intelligence/stream`);
  const answer = await sendToApi(address, { headers, signal }).catch((cause: unknown) => {
    // An abort is passed on as it came, so that the caller can tell its own stopping from a
    // request that failed.
    throw signal.aborted ? cause : new ClientError(transportErrorDetails.request_failed, undefined, { cause });
  });
  if (!answer.ok || !answer.body) {
    // The session is dealt with before the error is thrown, and with the very headers that were
    // refused.
    if (answer.status === 401) await dropEndedSession(headers);
    const { status } = answer;
    // A body that can't be read becomes an empty text; otherwise its failure would hide the status
    // from the caller.
    const data = await answer.text().catch(() => "");
    throw new ClientError(transportErrorDetails.unexpected, { data, status, headers: answer.headers });
  }
  onOpen?.();
  const reader = answer.body.getReader();
  // Cancelling settles a read that is still waiting, so the loop doesn't hang on a silent server.
  // The empty catch keeps a failed cancel from turning into an unhandled rejection.
  signal.addEventListener("abort", () => void reader.cancel().catch(() => {}));
  for await (const { data } of readSseFrames(reader)) {
    const event = mapStreamFrame(data);
    if (event) yield event;
  }
}
