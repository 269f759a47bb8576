// What a bridge script finds under `require("electron")`, and how what it exposes reaches the page's own world.
// The functions of this file run in the page, as text: they can use nothing around them.
import { randomUUID } from "node:crypto";

/** The isolated world of the bridge script, and the function by which it talks to the shell. */
export const BRIDGE_WORLD = "bridge";
/**
 * Written into the bridge script as a bare name, so a function of this name must exist in that
 * world.
 */
export const BRIDGE_BINDING = "tellShell";
/** A page waits for an answer by a blocking request to this path, which its own scripts can't guess. */
export const BLOCKING_PATH = `/${randomUUID()}`;
/**
 * Random for each run, so these events don't collide with those of the page's own scripts.
 */
const EVENT_NAME = randomUUID();

export interface PageMessage {
  channel: string;
  args: unknown[];
  /** The address of the page when it sent this. */
  url: string;
  /** Set when the page expects an answer. */
  id?: number;
}

/**
 * Either a message for a channel's listeners or the answer to an invoke, matched by id. Any error
 * text, even an empty one, rejects the request.
 */
export type ShellMessage = { channel: string; args: unknown[] } | { id: number; value?: unknown; error?: string };

/**
 * The form in which a value crosses. Functions and promises become a number, the place of a
 * callable kept by the sender; lists and plain records are packed member by member.
 */
type Packed =
  | { callable: number }
  | { promise: number }
  | { list: Packed[] }
  | { record: [string, Packed][] }
  | { value: unknown };

/**
 * One world's end. What one end packs, the other has to unpack, because the numbers refer to the
 * packing side's callables.
 */
interface Crossing {
  pack(value: unknown): Packed;
  unpack(packed: Packed): unknown;
}

/** Two worlds share only the document's events, so calls travel as events and values as copies. */
function crossing(own: string, other: string): Crossing {
  // Entries are never removed, since the other world may call a function at any later time. push
  // returns the new length, so the first callable gets 0.
  const callables: ((args: unknown[]) => unknown)[] = [];
  const keep = (callable: (args: unknown[]) => unknown): number => callables.push(callable) - 1;
  const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));
  const detailOf = (event: Event) => (event instanceof CustomEvent ? event.detail : undefined);
  let calls = 0;

  function pack(value: unknown): Packed {
    if (typeof value === "function") return { callable: keep((args) => value(...args)) };
    // A promise crosses as a callable that takes the other world's resolve and reject. Both arrive
    // as functions that call back across, and a rejection travels as text only.
    if (value instanceof Promise)
      return {
        promise: keep(([resolve, reject]) => {
          if (typeof resolve !== "function" || typeof reject !== "function") return;
          value.then(
            (result) => resolve(result),
            (error) => reject(messageOf(error)),
          );
        }),
      };
    if (Array.isArray(value)) return { list: value.map(pack) };
    // Only plain objects are taken apart. A Date or a class instance has another prototype and
    // goes on as a bare value, as does null.
    if (value && Object.getPrototypeOf(value) === Object.prototype)
      return { record: Object.entries(value).map(([key, member]) => [key, pack(member)]) };
    return { value };
  }

  function unpack(packed: Packed): unknown {
    if ("callable" in packed) return (...args: unknown[]) => call(packed.callable, args);
    if ("promise" in packed)
      return new Promise((resolve, reject) => {
        call(packed.promise, [resolve, (message: string) => reject(new Error(message))]);
      });
    if ("list" in packed) return packed.list.map(unpack);
    if ("record" in packed) return Object.fromEntries(packed.record.map(([key, member]) => [key, unpack(member)]));
    return packed.value;
  }

  function call(callable: number, args: unknown[]): unknown {
    // Each call has a reply event of its own, ending in :1, then :2, so nested calls don't take
    // each other's answers.
    const reply = `${own}:${++calls}`;
    let outcome: { result: Packed } | { error: string } = { error: "The bridge did not answer" };
    // Has to be in place before the call goes out. dispatchEvent runs the listeners before it
    // returns, so the answer is already in outcome on the last line and a call across looks
    // synchronous. The preset error remains when nobody listens at the other end.
    document.addEventListener(reply, (event) => void (outcome = detailOf(event)), { once: true });
    document.dispatchEvent(new CustomEvent(other, { detail: { callable, args: args.map(pack), reply } }));
    return settle(outcome);
  }

  // Takes outcome as a parameter because TypeScript doesn't follow the listener's assignment and
  // would see only the preset error in call.
  function settle(outcome: { result: Packed } | { error: string }): unknown {
    if ("error" in outcome) throw new Error(outcome.error);
    return unpack(outcome.result);
  }

  // The answering end. What a callable throws is sent back as text and thrown again in the
  // caller's world; without the catch the caller would get only the preset message. An unknown
  // number gives undefined.
  document.addEventListener(own, (event) => {
    const { callable, args, reply }: { callable: number; args: Packed[]; reply: string } = detailOf(event);
    let detail;
    try {
      detail = { result: pack(callables[callable]?.(args.map(unpack))) };
    } catch (error) {
      detail = { error: messageOf(error) };
    }
    document.dispatchEvent(new CustomEvent(reply, { detail }));
  });
  return { pack, unpack };
}

function inPageWorld({ unpack }: Crossing, exposed: string, schemes: string[]): void {
  // Must be listening before the bridge script runs, because an exposed API is announced by one
  // event that isn't repeated. The property is neither writable nor configurable, so the page
  // can't replace it, and exposing a name twice throws.
  document.addEventListener(exposed, (event) => {
    if (event instanceof CustomEvent)
      Object.defineProperty(window, event.detail.name, { value: unpack(event.detail.api), enumerable: true });
  });
  // The runtime keeps no cookies for the pages of a scheme.
  if (schemes.some((scheme) => location.host.endsWith(`.${scheme}`)))
    Object.defineProperty(Document.prototype, "cookie", { get: () => "", set: () => {} });
  // No window is ever opened: the shell learns of the wish as it does for a link.
  window.open = (url = "") => {
    // The link is clicked without ever being put into the document. Callers get null, as from a
    // blocked popup.
    if (url) Object.assign(document.createElement("a"), { href: url, target: "_blank" }).click();
    return null;
  };
}

function inBridgeWorld({ pack }: Crossing, exposed: string, tell: (json: string) => void, blockingPath: string) {
  const listeners: [channel: string, listener: (event: object, ...args: unknown[]) => void][] = [];
  const waiting = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>();
  let requests = 0;
  const json = (channel: string, args: unknown[], id?: number): string =>
    JSON.stringify({ channel, args, id, url: location.href } satisfies PageMessage);

  Object.assign(globalThis, {
    takeFromShell(message: ShellMessage) {
      if ("channel" in message) {
        // Listeners get an empty object where Electron passes its event.
        for (const [channel, listener] of listeners) if (channel === message.channel) listener({}, ...message.args);
        return;
      }
      // An id that isn't waiting is ignored.
      if (message.error === undefined) waiting.get(message.id)?.resolve(message.value);
      else waiting.get(message.id)?.reject(new Error(message.error));
      waiting.delete(message.id);
    },
  });

  return {
    contextBridge: {
      exposeInMainWorld: (name: string, api: unknown) =>
        document.dispatchEvent(new CustomEvent(exposed, { detail: { name, api: pack(api) } })),
    },
    ipcRenderer: {
      on: (...listener: (typeof listeners)[number]) => void listeners.push(listener),
      send: (channel: string, ...args: unknown[]) => tell(json(channel, args)),
      invoke: (channel: string, ...args: unknown[]) =>
        new Promise((resolve, reject) => {
          // Stored before the message leaves, so the answer finds it. The count starts at 1, and
          // the next line reads the same number.
          waiting.set(++requests, { resolve, reject });
          tell(json(channel, args, requests));
        }),
      sendSync(channel: string, ...args: unknown[]): unknown {
        const request = new XMLHttpRequest();
        // The false makes the request synchronous: the page stands still until the path is
        // answered with JSON that holds the value.
        request.open("POST", location.origin + blockingPath, false);
        request.send(json(channel, args));
        return JSON.parse(request.responseText).value;
      },
    },
  };
}

/**
 * In an embedded frame window differs from window.top, so the script does nothing there.
 */
const inMainFrame = (script: string): string => `if (window === window.top) { ${script} }`;

/**
 * Functions are inserted as their source text, so values from this module have to come in as
 * arguments. The two worlds get mirrored event names: each listens on its own and sends on the
 * other's.
 */
export const pageWorldScript = (schemes: string[]): string =>
  inMainFrame(`(${inPageWorld})(
    (${crossing})("${EVENT_NAME}:page", "${EVENT_NAME}:bridge"), "${EVENT_NAME}", ${JSON.stringify(schemes)})`);

/**
 * The bridge script sees the require, process and exports passed here, with only the platform in
 * process. The line break after it keeps a trailing line comment from swallowing the closing
 * brace.
 */
export const bridgeWorldScript = (bridgeScript: string): string =>
  inMainFrame(`
    const runtime = (${inBridgeWorld})(
      (${crossing})("${EVENT_NAME}:bridge", "${EVENT_NAME}:page"), "${EVENT_NAME}", ${BRIDGE_BINDING}, "${BLOCKING_PATH}");
    const require = (name) => {
      if (name !== "electron") throw new Error("A sandboxed bridge can't load " + name);
      return runtime;
    };
    ((require, process, exports) => { ${bridgeScript}\n })(require, { platform: "${process.platform}" }, {});`);
