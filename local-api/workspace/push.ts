import type { Context } from "hono";
import { streamSSE } from "hono/streaming";
import { userOf } from "../api.ts";
import { table } from "../table.ts";
import type { UserRow, World } from "../world.ts";

const listeners = table<{ id: string; channel: string; user: UserRow; hear: (message: object) => void }>();

/** Answers with a stream that stays open for what is told on a channel. */
export const listenTo = (c: Context, channel: string, event?: string) =>
  streamSSE(c, async (stream) => {
    const { world } = c.var;
    const hear = (message: object) => void stream.writeSSE({ event, data: JSON.stringify(message) });
    const { id } = listeners(world).add({ id: crypto.randomUUID(), channel, user: userOf(c, world), hear });
    await stream.write(": open\n\n");
    // The clock's jobs are otherwise done only when a request comes.
    for (; !stream.aborted; await stream.sleep(250)) world.clock.catchUp();
    listeners(world).remove(id);
  });

export function tell(world: World, channel: string, messageFor: (user: UserRow) => object): void {
  for (const { hear, user } of listeners(world).all((each) => each.channel === channel)) hear(messageFor(user));
}
