/*
 * Passes messages from pages to the shell's code and brings back the answers. A message with an id
 * goes to the one handler of its channel, and its result or error returns under that id. One-way
 * and blocking messages go out as events on the same emitter.
 */
import { EventEmitter } from "node:events";
import type { PageMessage, ShellMessage } from "./bridge-scripts";
import { toShell } from "./scheme-addresses";

type Handler = (event: object, ...args: unknown[]) => unknown;

/** Bridge scripts run in main frames only. */
const eventOf = (sender: object, { url }: PageMessage) => ({
  sender,
  senderFrame: { url: toShell(url), parent: null },
});

class IpcMain extends EventEmitter {
  readonly #handlers = new Map<string, Handler>();

  handle(channel: string, handler: Handler): void {
    if (this.#handlers.has(channel)) throw new Error(`Attempted to register a second handler for '${channel}'`);
    this.#handlers.set(channel, handler);
  }

  /** Takes a one-way message, or answers a request. */
  async take(sender: object, message: PageMessage): Promise<ShellMessage | undefined> {
    const { id, channel, args } = message;
    // Only a missing id marks a one-way message, so an id of 0 still gets its answer.
    if (id === undefined) return void this.emit(channel, eventOf(sender, message), ...args);
    try {
      const handler = this.#handlers.get(channel);
      // Thrown inside the try, so that a missing handler also reaches the page as an error answer.
      if (!handler) throw new Error(`No handler registered for '${channel}'`);
      return { id, value: await handler(eventOf(sender, message), ...args) };
    } catch (error) {
      return { id, error: `Error invoking remote method '${channel}': ${String(error)}` };
    }
  }

  /** The page stands still until a listener sets `returnValue`. */
  takeBlocking(sender: object, message: PageMessage): Promise<unknown> {
    return new Promise((answer) => {
      const event = Object.defineProperty(eventOf(sender, message), "returnValue", { set: answer });
      // With no listener nobody could set the value, and the page would wait forever.
      if (!this.emit(message.channel, event, ...message.args)) answer(undefined);
    });
  }
}

export const ipcMain = new IpcMain();
