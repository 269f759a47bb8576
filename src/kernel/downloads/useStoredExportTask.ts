import { useCallback, useState } from "react";
import { browserStorage } from "@/kit/browser/stored";

const startOf = (key: string) => `${key}:started`;

const readStored = (key: string) => ({
  key,
  taskId: browserStorage.read(key),
  startedAt: Number(browserStorage.read(startOf(key))) || null,
});

/** The export that is being followed under a key, across reloads, and when it was started: what came later isn't in it. */
export function useStoredExportTask(key: string) {
  const [held, setHeld] = useState(() => readStored(key));
  if (held.key !== key) setHeld(readStored(key));

  /** The page still shows the task, but a reload won't. */
  const forgetStored = useCallback(() => {
    browserStorage.remove(key);
    browserStorage.remove(startOf(key));
  }, [key]);
  const remember = useCallback(
    (taskId: string | null, startedAt: number | null = Date.now()) => {
      forgetStored();
      if (taskId !== null) {
        browserStorage.write(key, taskId);
        if (startedAt) browserStorage.write(startOf(key), String(startedAt));
      }
      setHeld((current) => (current.key === key ? { key, taskId, startedAt } : current));
    },
    [key, forgetStored],
  );

  return { taskId: held.taskId, startedAt: held.startedAt, remember, forgetStored };
}
