import { createContext, useContext, useEffect, useRef, useState } from "react";
import { useHeldTab } from "@/kit/browser/useHeldTab";
import { uploadToStorage } from "./upload-to-storage";

/** The files that are still on their way below it, for a form that must not be sent without them. */
export const PendingUploads = createContext<Set<object> | null>(null);

interface UploadState {
  uploading?: boolean;
  /** The percentage sent so far. */
  progress?: number;
  failed?: boolean;
  /** The file's address once it is there. */
  url?: string;
}

/** One file on its way into the storage: its progress, and what the user can do about it. */
export function useUpload(onUploaded?: (url: string, file: File) => void, onFailed?: (failure: unknown) => void) {
  const [state, setState] = useState<UploadState>({});
  const pending = useContext(PendingUploads);
  const latest = useRef<{ file: File; controller: AbortController }>(undefined);
  // The form goes on changing while a file is on its way: its newest callbacks get the outcome.
  const callbacks = useRef({ onUploaded, onFailed });
  useEffect(() => {
    callbacks.current = { onUploaded, onFailed };
  });
  useEffect(() => () => latest.current?.controller.abort(), []);
  useHeldTab(!!state.uploading);

  async function start(file: File): Promise<void> {
    latest.current?.controller.abort();
    const controller = new AbortController();
    const { signal } = controller;
    latest.current = { file, controller };
    pending?.add(controller);
    setState({ uploading: true, failed: false, progress: 0 });
    const follow = (progress: number) => !signal.aborted && setState({ uploading: true, failed: false, progress });
    try {
      // Before the callbacks, which may check the form anew.
      const url = await uploadToStorage(file, follow, signal).finally(() => pending?.delete(controller));
      if (signal.aborted) return;
      setState({ url });
      callbacks.current.onUploaded?.(url, file);
    } catch (failure) {
      if (signal.aborted) return;
      setState({ failed: true });
      callbacks.current.onFailed?.(failure);
    }
  }

  function cancel(): void {
    latest.current?.controller.abort();
    setState({});
  }

  const retry = async () => latest.current && start(latest.current.file);
  return { ...state, start, cancel, retry };
}
