import { ipcRenderer } from "electron";
import type { StripEvents, TabEvents } from "../channels";

type Events = StripEvents & TabEvents;
type Listener<Payload> = (payload: Payload) => void;
/** Adds a listener; the answer removes it again. */
export type Subscribe<Channel extends keyof Events> = (listener: Listener<Events[Channel]>) => () => void;

/**
 * Hands a channel's messages to every listener. With `keepsEarly`, what arrives while nobody listens is kept for the
 * next one who does: the shell doesn't know when a page's own scripts are ready.
 */
export function subscription<Channel extends keyof Events>(
  channel: Channel,
  { keepsEarly = false } = {},
): Subscribe<Channel> {
  const listeners: Listener<Events[Channel]>[] = [];
  let early: Events[Channel][] = [];

  ipcRenderer.on(channel, (_event, payload: Events[Channel]) => {
    if (keepsEarly && listeners.length === 0) early.push(payload);
    for (const listener of listeners.slice()) listener(payload);
  });

  return (listener) => {
    listeners.push(listener);
    const kept = early;
    early = [];
    for (const payload of kept) listener(payload);
    let isSubscribed = true;
    return () => {
      if (isSubscribed) listeners.splice(listeners.indexOf(listener), 1);
      isSubscribed = false;
    };
  };
}
