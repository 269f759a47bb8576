/** An earlier task has not ended in time, and nothing else may run until it has. */
export class SerialRunBusyError extends Error {
  override name = "SerialRunBusyError";
}

export class SerialRunCancelledError extends Error {
  override name = "SerialRunCancelledError";
}

export const TIME_LIMIT_MS = 30_000;

let tail: Promise<unknown> = Promise.resolve();
let isStuck = false;
const waiters = new Set<(failure: Error) => void>();

/** Runs one task at a time, in the order of the calls. One that was given up blocks all others until it settles. */
export function runSerialized<Value>(task: (signal: AbortSignal) => Promise<Value>, signal?: AbortSignal) {
  return new Promise<Value>((resolve, reject) => {
    if (isStuck) return reject(new SerialRunBusyError());
    const leave = (failure: Error) => void (waiters.delete(leave) && reject(failure));
    waiters.add(leave);
    signal?.addEventListener("abort", () => leave(new SerialRunCancelledError()));

    async function run() {
      if (!waiters.delete(leave)) return;
      if (signal?.aborted) return reject(new SerialRunCancelledError());
      const own = new AbortController();
      function giveUp() {
        own.abort();
        isStuck = true;
        for (const waiter of waiters) waiter(new SerialRunBusyError());
        reject(new SerialRunBusyError());
      }
      const timer = setTimeout(giveUp, TIME_LIMIT_MS);
      signal?.addEventListener("abort", giveUp);
      try {
        resolve(await task(own.signal));
      } catch (failure) {
        reject(failure);
      }
      clearTimeout(timer);
      signal?.removeEventListener("abort", giveUp);
      isStuck = false;
    }
    tail = tail.then(run);
  });
}
