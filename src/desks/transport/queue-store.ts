// What was done at a desk without a connection. It outlives the page, and a sign-out: others may still owe it.
import { openDB, type IDBPDatabase, type IDBPObjectStore } from "idb";

export interface KeptRecord {
  /** Whose records these are; each queue is sent by its own desk. */
  queue: string;
  /** When it was done, by this device's clock. */
  at: string;
}

export interface QueueStore<Kept extends KeptRecord> {
  /** The oldest first, as they must be sent. */
  all: (queue: string) => Promise<Kept[]>;
  /** Done once it is safely on the device. */
  put: (kept: Kept) => Promise<void>;
  /** Changes what is kept by now, or removes it where nothing is given back. */
  change: (key: string, change: (kept: Kept) => Kept | undefined) => Promise<void>;
  remove: (key: string) => Promise<void>;
}

const RECORDS = "waiting";
type Writable = IDBPObjectStore<unknown, [typeof RECORDS], typeof RECORDS, "readwrite">;

export function queueStore<Kept extends KeptRecord>(database: string, keyField: string & keyof Kept): QueueStore<Kept> {
  let opening: Promise<IDBPDatabase> | undefined;

  async function open(): Promise<IDBPDatabase> {
    const forget = () => void (opening = undefined);
    opening ??= openDB(database, 1, {
      upgrade: (opened) => void opened.createObjectStore(RECORDS, { keyPath: keyField }).createIndex("queue", "queue"),
      terminated: forget,
    });
    opening.catch(forget);
    return opening;
  }

  /** A request that succeeded is still lost if its transaction doesn't complete. */
  async function write(work: (records: Writable) => Promise<unknown>): Promise<void> {
    const transaction = (await open()).transaction(RECORDS, "readwrite", { durability: "strict" });
    await Promise.all([work(transaction.store), transaction.done]);
  }

  return {
    async all(queue) {
      const kept: Kept[] = await (await open()).getAllFromIndex(RECORDS, "queue", queue);
      return kept.toSorted((a, b) => a.at.localeCompare(b.at, "en"));
    },
    put: (kept) => write((records) => records.put(kept)),
    change: (key, change) =>
      write(async (records) => {
        const kept: Kept | undefined = await records.get(key);
        const changed = kept && change(kept);
        if (changed) await records.put(changed);
        else if (kept) await records.delete(key);
      }),
    remove: (key) => write((records) => records.delete(key)),
  };
}
