import { apiClient, linkClient, type ClientAnswer, type ClientOptions } from "@/kernel/api/api-client";
import { failureCode } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import { digestOf } from "@/kit/values/digest";
import { linkPath } from "@/portals/token-link";

/** The way in to an event's desks: signed in at the event, or by a link. Everything behind it is the same. */
export interface DeskDoor {
  /** All that desks read and write stands below it. */
  path: string;
  signedIn: boolean;
  /** Whether a refusal can be gone past with a reason. */
  canOverride: boolean;
  /** Who works here, as the names of kept actions tell it. */
  worker: string;
}

export const eventDoor = (eventId: string, userId: string): DeskDoor => ({
  path: `event/${eventId}/desk`,
  signedIn: true,
  canOverride: true,
  worker: `event-${eventId} user-${userId}`,
});

export const linkDoor = (token: string, canOverride = false): DeskDoor => ({
  path: linkPath("desk", token),
  signedIn: false,
  canOverride,
  worker: `link-${digestOf(token)}`,
});

/** A queue waits at the desk, so without an answer an action is kept rather than waited for. */
const PATIENCE_MS = 10_000;

export function deskClient({ path, signedIn }: DeskDoor) {
  const client = signedIn ? apiClient : linkClient;

  /** A link that has ended meanwhile shows so at once: its page is read again. */
  async function watched(request: Promise<ClientAnswer<unknown>>): Promise<ClientAnswer<unknown>> {
    try {
      return await request;
    } catch (failure) {
      if (!signedIn && failureCode(failure)?.startsWith("link_"))
        void queryClient.invalidateQueries({ queryKey: keyOfPath(path), exact: true });
      throw failure;
    }
  }
  return {
    get: (below: string, options?: ClientOptions) =>
      watched(client.get(`${path}/${below}`, { deadline: PATIENCE_MS, ...options })),
    post: (below: string, body?: object) => watched(client.post(`${path}/${below}`, body, { deadline: PATIENCE_MS })),
  };
}
