import { useEffect, useRef, useState } from "react";
import { uploadToStorage } from "./upload-to-storage";

interface UploadState {
  uploading?: boolean;
  /** The percentage sent so far. */
  progress?: number;
  failed?: boolean;
  /** The file's address once it is there. */
  url?: string;
}

/** One file on its way into the storage: its progress, and what the user can do about it. */
export function useUpload(onUploaded?: (url: string, file: File) => void) {
  const [state, setState] = useState<UploadState>({});
  const latest = useRef<{ file: File; controller: AbortController }>(undefined);
  useEffect(() => () => latest.current?.controller.abort(), []);

  async function start(file: File): Promise<void> {
    latest.current?.controller.abort();
    const controller = new AbortController();
    const { signal } = controller;
    latest.current = { file, controller };
    setState({ uploading: true, failed: false, progress: 0 });
    const follow = (progress: number) => !signal.aborted && setState({ uploading: true, failed: false, progress });
    try {
      const url = await uploadToStorage(file, follow, signal);
      if (signal.aborted) return;
      setState({ url });
      onUploaded?.(url, file);
    } catch {
      if (!signal.aborted) setState({ failed: true });
    }
  }

  function cancel(): void {
    latest.current?.controller.abort();
    setState({});
  }

  const retry = async () => latest.current && start(latest.current.file);
  return { ...state, start, cancel, retry };
}
