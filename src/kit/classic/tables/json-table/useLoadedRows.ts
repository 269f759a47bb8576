import { useEffect, useEffectEvent, useState } from "react";

export const LOAD_INITIAL = "initial";
export const LOAD_STREAMING = "streaming";
export const LOAD_DONE = "done";
export const LOAD_FAILED = "failed";
export type LoadStatus = typeof LOAD_INITIAL | typeof LOAD_STREAMING | typeof LOAD_DONE | typeof LOAD_FAILED;

/** A list that arrives row by row; the kernel's `streamedList` makes one of an address. */
export interface RowStream<Row> {
  /** Equal for two streams of the same list. */
  key: string;
  read: (onRow: (row: Row) => void, signal: AbortSignal) => Promise<void>;
}

interface Loaded<Row> {
  key?: string;
  rows: readonly Row[];
  status: LoadStatus;
  failure?: unknown;
}

interface Settings<Row> {
  isEnabled: boolean;
  cacheSize?: number;
  autoRefresh?: number;
  /** Switching it on loads the list again. */
  autoUpdate?: boolean;
  onEnd: (rows: readonly Row[], status: LoadStatus, failure?: unknown) => void;
}

const NOTHING_YET: Loaded<never> = { rows: [], status: LOAD_INITIAL };

/** The rows of a stream, batch by batch. A later load replaces them only once it is complete. */
export function useLoadedRows<Row>(stream: RowStream<Row> | null, settings: Settings<Row>) {
  const { isEnabled, autoRefresh = 0, autoUpdate = false } = settings;
  const key = stream?.key;
  const [known, setKnown] = useState<Loaded<Row>>(NOTHING_YET);
  const [loads, setLoads] = useState(0);
  const reload = () => setLoads((count) => count + 1);
  const [wasAutoUpdate, setWasAutoUpdate] = useState(autoUpdate);
  if (wasAutoUpdate !== autoUpdate) {
    setWasAutoUpdate(autoUpdate);
    if (autoUpdate) reload();
  }
  // The rows of another list are never shown under this one's name.
  const loaded = known.key === key ? known : NOTHING_YET;

  const end = useEffectEvent((result: Loaded<Row>) => {
    setKnown(result);
    settings.onEnd(result.rows, result.status, result.failure);
  });
  const load = useEffectEvent(async (signal: AbortSignal) => {
    const backupRows = loaded.status === LOAD_STREAMING ? [] : loaded.rows;
    const rows: Row[] = [];
    try {
      await stream?.read((row) => {
        const isBatchFull = rows.push(row) % (settings.cacheSize ?? 200) === 0;
        if (isBatchFull && backupRows.length === 0 && !signal.aborted) {
          setKnown({ key, rows: [...rows], status: LOAD_STREAMING });
        }
      }, signal);
      if (!signal.aborted) end({ key, rows, status: LOAD_DONE });
    } catch (failure) {
      if (!signal.aborted) end({ key, rows: backupRows, status: LOAD_FAILED, failure });
    }
  });

  useEffect(() => {
    if (key === undefined || !isEnabled) return;
    const stop = new AbortController();
    let isRunning = false;
    const run = () => {
      if (isRunning) return;
      isRunning = true;
      void load(stop.signal).finally(() => (isRunning = false));
    };
    run();
    const timer = autoRefresh > 1000 ? setInterval(run, autoRefresh) : undefined;
    return () => {
      stop.abort();
      clearInterval(timer);
    };
  }, [key, isEnabled, autoRefresh, loads]);

  return { ...loaded, reload };
}
