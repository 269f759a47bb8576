import { useEffect, useState } from "react";
import { appConfig } from "@/kernel/config";
import { parsePipelineEvent, type PipelineEvent } from "./pipeline/pipeline-event";
import { whileInFront } from "./live/while-in-front";

const KEPT_EVENTS = 100;
const RETRY_MS = 5000;

/** Follows a brand's pipeline, newest step first. What happens while nobody follows it is never told again. */
export function usePipelineEvents(brandId?: string | number | null, { inBackground = false } = {}) {
  const [events, setEvents] = useState<PipelineEvent[]>([]);
  const [connected, setConnected] = useState(false);
  const [reconnects, setReconnects] = useState(0);
  const [followedId, setFollowedId] = useState(brandId);
  if (followedId !== brandId) {
    setFollowedId(brandId);
    setEvents([]);
  }

  useEffect(() => {
    if (!brandId) return undefined;
    const address = `${appConfig.API_BASE.replace(/\/+$/, "")}/api/brand/${brandId}/intelligence/pipeline/events`;
    function follow() {
      const stream = new EventSource(address, { withCredentials: true });
      stream.addEventListener("open", () => setConnected(true));
      const connectAnew = () => setReconnects((count) => count + 1);
      let retry: ReturnType<typeof setTimeout>;
      stream.addEventListener("error", () => {
        setConnected(false);
        // The browser itself tries again after a lost connection, but not after a refusal, as by a restarting server. What
        // lives only in front connects anew whenever its tab comes there.
        if (inBackground && stream.readyState === EventSource.CLOSED) retry = setTimeout(connectAnew, RETRY_MS);
      });
      stream.addEventListener("reconnect", connectAnew);
      stream.addEventListener("pipeline", ({ data }) => {
        const event = parsePipelineEvent(data);
        if (event) setEvents((before) => [event, ...before].slice(0, KEPT_EVENTS));
      });
      return () => {
        clearTimeout(retry);
        stream.close();
        setConnected(false);
      };
    }
    return inBackground ? follow() : whileInFront(follow);
  }, [brandId, reconnects, inBackground]);

  return { events, connected, clearEvents: () => setEvents([]) };
}
