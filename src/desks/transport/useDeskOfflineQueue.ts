import { queryOptions, useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { failureStatus, isOutcomeUnknown, isPassingFailure } from "@/kernel/api/failures";
import { refresh } from "@/kernel/cache/refresh";
import { useIsOnline } from "@/kernel/cache/useIsOnline";
import { deskQueueStore, flushDeskQueue, type LabelledAction } from "./desk-queue";
import { passSearches, type DeskPassCard, type PassDeskKind } from "./desk-transport";
import { useDeskTransport } from "./useDeskTransport";

const OFFLINE_MARK_MS = 15_000;
const SEND_AGAIN_MS = 15_000;

export const keptActionsQuery = (queue: string, store = deskQueueStore) =>
  queryOptions({ queryKey: ["desk-queue", queue], queryFn: () => store.all(queue), gcTime: 0, retry: false });

/** The device has no room left, or refuses to store anything. `describeSectionFailure` has the words for it. */
const notKept = (cause: unknown) =>
  Object.assign(new Error("The action couldn't be kept.", { cause }), { response: { data: { code: "not_kept" } } });

/** What this desk has done without a connection: it waits on the device and is sent as soon as that works. */
export function useDeskOfflineQueue(eventId: string | undefined, kind: PassDeskKind) {
  const transport = useDeskTransport(eventId);
  const { queueStore: store } = transport;
  const queue = transport.queueName(kind);
  const query = keptActionsQuery(queue, store);
  const { data: kept = [] } = useQuery(query);
  const reload = () => refresh({ queryKey: query.queryKey });

  // A phone may think that it is connected when nothing gets through. A new mark starts its time anew.
  const [mark, setMark] = useState<object>();
  const online = useIsOnline() && !mark;
  const markOffline = () => setMark({});
  useEffect(() => {
    if (!mark) return undefined;
    const lift = () => setMark(undefined);
    const timer = setTimeout(lift, OFFLINE_MARK_MS);
    addEventListener("online", lift);
    return () => {
      clearTimeout(timer);
      removeEventListener("online", lift);
    };
  }, [mark]);

  const isRunning = useRef(false);
  const [sending, setSending] = useState(false);
  const [sent, setSent] = useState(0);
  const [failure, setFailure] = useState<unknown>();
  const [tried, setTried] = useState<ReadonlySet<string>>(new Set());
  const markTried = (keys: string[]) => setTried((before) => new Set([...before, ...keys]));

  async function send(): Promise<void> {
    if (isRunning.current) return;
    isRunning.current = true;
    setSending(true);
    let done = 0;
    const flush = () =>
      flushDeskQueue(store, queue, (items) => {
        markTried(items.map(({ request_key }) => request_key));
        return transport.sync(kind, items);
      });
    try {
      for (let tally = await flush(); tally?.done.length || tally?.refused.length; tally = await flush())
        done += tally.done.length;
      setFailure(undefined);
    } catch (cause) {
      if (isOutcomeUnknown(cause)) markOffline();
      else if (failureStatus(cause) && !isPassingFailure(cause)) setFailure(cause);
    }
    isRunning.current = false;
    setSending(false);
    await reload();
    if (!done) return;
    setSent((before) => before + done);
    await refresh({ path: passSearches(transport) });
  }

  const waiting = kept.filter(({ state }) => state === "waiting");
  const sendAgain = useEffectEvent(() => void send());
  useEffect(() => {
    if (!online || !waiting.length) return undefined;
    const [first, next] = [setTimeout(sendAgain), setInterval(sendAgain, SEND_AGAIN_MS)];
    return () => {
      clearTimeout(first);
      clearInterval(next);
    };
  }, [online, waiting.length]);

  /** Rejects where the device can't store it. */
  async function keep(action: LabelledAction): Promise<void> {
    try {
      await store.put({ ...action, queue, state: "waiting", at: new Date().toISOString() });
    } catch (cause) {
      throw notKept(cause);
    }
    await reload();
  }

  return {
    online,
    waiting,
    refused: kept.filter(({ state }) => state === "refused"),
    sending,
    /** The server lets this desk send nothing more, and says why. */
    failure,
    /** How many were accepted since this was last cleared. */
    sent,
    clearSent: () => setSent(0),
    keep,
    async dismiss(key: string) {
      await store.remove(key);
      await reload();
    },
    /** Not once it was sent: the server may have recorded it, though no answer came. */
    canTakeBack: (key: string) => !sending && !tried.has(key) && waiting.some(({ request_key }) => request_key === key),
    send,
    markOffline,
    /**
     * Acts now, or keeps the action under the same key where there is no connection; then it answers nothing. What
     * follows a kept action is kept too, so that a meal never arrives after its undoing.
     */
    async act(action: LabelledAction): Promise<DeskPassCard | undefined> {
      if (online && !waiting.length)
        try {
          return await transport.carryOut(kind, action);
        } catch (cause) {
          if (!isOutcomeUnknown(cause)) throw cause;
          markTried([action.request_key]);
          markOffline();
        }
      await keep(action);
      return undefined;
    },
  };
}
export type DeskOfflineQueue = ReturnType<typeof useDeskOfflineQueue>;
