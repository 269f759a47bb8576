import { useCallback, useState } from "react";

function readStored(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

function store(key: string, taskId: string | null): void {
  try {
    if (taskId === null) localStorage.removeItem(key);
    else localStorage.setItem(key, taskId);
  } catch {
    // The export is then followed until the page closes.
  }
}

/** The export that is being followed under a key, across reloads. */
export function useStoredExportTask(key: string) {
  const [held, setHeld] = useState(() => ({ key, taskId: readStored(key) }));
  if (held.key !== key) setHeld({ key, taskId: readStored(key) });

  const remember = useCallback(
    (taskId: string | null) => {
      store(key, taskId);
      setHeld((current) => (current.key === key ? { key, taskId } : current));
    },
    [key],
  );
  /** The page still shows the task, but a reload won't. */
  const forgetStored = useCallback(() => store(key, null), [key]);

  return { taskId: held.taskId, remember, forgetStored };
}
