import { queryOptions, useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { failureCode, failureStatus, isPassingFailure } from "@/kernel/api/failures";
import { refresh } from "@/kernel/cache/refresh";
import { useAskOnReload } from "@/kit/form/useAskOnReload";
import {
  captureQueueOf,
  detailsOf,
  isAlike,
  leadCaptureStore,
  withDetails,
  type KeptCapture,
  type LeadCaptureRecord,
  type LeadDetails,
} from "./lead-capture-store";
import { leadScannerApi, scannerLeads } from "./lead-scanner";

const SEND_EVERY_MS = 15_000;

export const keptCapturesQuery = (token: string, store = leadCaptureStore) =>
  queryOptions({
    queryKey: ["lead-captures", captureQueueOf(token)],
    queryFn: () => store.all(captureQueueOf(token)),
    gcTime: 0,
    retry: false,
  });

const isWaiting = ({ state }: LeadCaptureRecord) => state === "waiting";

/** The device has no room left, or refuses to store anything. `describeSectionFailure` has the words for it. */
const notKept = (cause: unknown) =>
  Object.assign(new Error("The capture couldn't be kept.", { cause }), { response: { data: { code: "not_kept" } } });

/** The badges that were scanned without a connection: they wait on the device until they are sent. */
export function useLeadCaptureQueue(token: string, store = leadCaptureStore) {
  const api = leadScannerApi(token);
  const queue = captureQueueOf(token);
  const query = keptCapturesQuery(token, store);
  const { data: scans = [] } = useQuery(query);
  const reload = () => refresh({ queryKey: query.queryKey });

  const [online, setOnline] = useState(navigator.onLine);
  const [sending, setSending] = useState(false);
  const [failure, setFailure] = useState<unknown>();
  const isRunning = useRef(false);
  /** What became of the captures that were sent from here: one may still be open, to be noted more about. */
  const recorded = useRef(new Map<string, Pick<LeadCaptureRecord, "lead_id" | "sent">>());

  /** Removes what is recorded with these details. What was noted meanwhile still waits, as a change of the lead. */
  async function settle(key: string, lead_id: string | undefined, sent: LeadDetails): Promise<void> {
    recorded.current.set(key, { lead_id, sent });
    await store.change(key, (kept) => (isAlike(kept, sent) ? undefined : { ...kept, lead_id, sent }));
  }

  const refuse = (key: string, refusal: string | undefined) =>
    store.change(key, (kept) => ({ ...kept, state: "refused", refusal }));

  /** A capture always goes out as it first did, since its answer may have been lost. */
  async function sendCaptures(): Promise<void> {
    const captures = (await store.all(queue))
      .filter((kept) => isWaiting(kept) && !kept.lead_id)
      .map((kept) => ({ ...kept, sent: kept.sent ?? detailsOf(kept) }));
    if (!captures.length) return;
    for (const { capture_uuid, sent } of captures) await store.change(capture_uuid, (kept) => ({ ...kept, sent }));
    for (const { requestKey, status, code, leadId } of await api.sync(captures)) {
      const capture = captures.find(({ capture_uuid }) => capture_uuid === requestKey);
      if (capture && status === "done") await settle(requestKey, leadId ?? undefined, capture.sent);
      if (capture && status === "refused") await refuse(requestKey, code);
    }
  }

  async function sendChanges(): Promise<void> {
    const changes = (await store.all(queue)).filter((kept) => isWaiting(kept) && kept.lead_id);
    for (const { capture_uuid, lead_id, sent = {}, locale, ...kept } of changes) {
      const { rating = null, notes = null, contact = "allowed" } = kept;
      const changed = {
        ...(kept.rating !== sent.rating && { rating }),
        ...(kept.notes !== sent.notes && { notes }),
        ...(kept.contact !== sent.contact && { contact, locale }),
      };
      try {
        await api.qualify(lead_id!, changed);
        await settle(capture_uuid, lead_id, detailsOf(kept));
      } catch (cause) {
        if (![404, 422].includes(failureStatus(cause) ?? 0)) throw cause;
        await refuse(capture_uuid, failureCode(cause));
      }
    }
  }

  async function send(): Promise<void> {
    if (isRunning.current) return;
    isRunning.current = true;
    try {
      // Nothing waits where the browser stores nothing, and the connection may be fine.
      const kept = await store.all(queue).catch(() => []);
      if (!kept.some(isWaiting)) return;
      setSending(true);
      await sendCaptures();
      await sendChanges();
      setOnline(true);
      setFailure(undefined);
      void refresh({ queryKey: scannerLeads(token).queryKey });
    } catch (cause) {
      if (!failureStatus(cause)) setOnline(false);
      else if (!isPassingFailure(cause)) setFailure(cause);
    } finally {
      isRunning.current = false;
      setSending(false);
      await reload();
    }
  }

  const sendNow = useEffectEvent(() => void send());
  useEffect(() => {
    const follow = () => {
      setOnline(navigator.onLine);
      if (navigator.onLine) sendNow();
    };
    // What an earlier visit has left.
    const first = setTimeout(sendNow);
    addEventListener("online", follow);
    addEventListener("offline", follow);
    return () => {
      clearTimeout(first);
      removeEventListener("online", follow);
      removeEventListener("offline", follow);
    };
  }, []);

  const waiting = scans.filter(isWaiting).length;
  const isAnyWaiting = waiting > 0;
  useAskOnReload(isAnyWaiting);
  useEffect(() => {
    if (!isAnyWaiting) return undefined;
    const timer = setInterval(sendNow, SEND_EVERY_MS);
    return () => clearInterval(timer);
  }, [isAnyWaiting]);

  return {
    scans,
    waiting,
    online,
    sending,
    /** The server takes nothing more from this scanner, and says why. */
    failure,
    setOnline,
    send,
    recordedAs: (captureId: string) => recorded.current.get(captureId),
    /** Stores a capture, or what was noted about it since. Rejects where the device can't. */
    async keep(capture: KeptCapture): Promise<void> {
      const { capture_uuid, at = new Date().toISOString() } = capture;
      let isThere = false;
      try {
        await store.change(capture_uuid, (kept) => {
          isThere = true;
          return { ...withDetails(kept, capture), state: "waiting" };
        });
        if (!isThere)
          await store.put({ ...capture, at, ...recorded.current.get(capture_uuid), queue, state: "waiting" });
      } catch (cause) {
        throw notKept(cause);
      }
      await reload();
    },
    async dismiss(captureId: string): Promise<void> {
      await store.remove(captureId);
      await reload();
    },
  };
}
export type LeadCaptureQueue = ReturnType<typeof useLeadCaptureQueue>;
