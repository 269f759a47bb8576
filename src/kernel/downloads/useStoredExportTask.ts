import { useCallback, useState } from "react";
import { browserStorage } from "@/kit/browser/stored";

/** The export that is being followed under a key, across reloads. */
export function useStoredExportTask(key: string) {
  const [held, setHeld] = useState(() => ({ key, taskId: browserStorage.read(key) }));
  if (held.key !== key) setHeld({ key, taskId: browserStorage.read(key) });

  const remember = useCallback(
    (taskId: string | null) => {
      if (taskId === null) browserStorage.remove(key);
      else browserStorage.write(key, taskId);
      setHeld((current) => (current.key === key ? { key, taskId } : current));
    },
    [key],
  );
  /** The page still shows the task, but a reload won't. */
  const forgetStored = useCallback(() => browserStorage.remove(key), [key]);

  return { taskId: held.taskId, remember, forgetStored };
}
