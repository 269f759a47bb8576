import { useCallback, useEffect, useState } from "react";

declare const __APP_VERSION__: string;

declare global {
  interface Window {
    /** The name of the file beside the pages that says which version is served. */
    __APP_VERSION_FILE__?: string;
  }
}

/** Empty for pages that the development server serves. */
export const APP_VERSION = import.meta.env.MODE === "development" ? "" : __APP_VERSION__;

async function isNewerVersionServed(ignoreServerCache: boolean): Promise<boolean> {
  try {
    const answer = await fetch(
      `/${window.__APP_VERSION_FILE__ ?? "version.json"}${ignoreServerCache ? `?v=${Date.now()}` : ""}`,
    );
    const { version }: { version?: unknown } = await answer.json();
    // An error page in JSON names no version, and so no other one.
    return answer.ok && version !== undefined && version !== APP_VERSION;
  } catch {
    return false;
  }
}

interface VersionCheckOptions {
  interval?: number;
  type?: "interval" | "manual" | "once";
  ignoreServerCache?: boolean;
}

const reloadPage = () => location.reload();

/** Finds out whether a newer build is served; with "interval" it asks again until one is. */
export function useAppVersionCheck({
  interval = 10_000,
  type = "once",
  ignoreServerCache = false,
}: VersionCheckOptions) {
  const [status, setStatus] = useState<"checking" | "current" | "available">("checking");

  const checkUpdate = useCallback(async () => {
    if (APP_VERSION) setStatus("checking");
    const isNewer = !!APP_VERSION && (await isNewerVersionServed(ignoreServerCache));
    setStatus(isNewer ? "available" : "current");
    return isNewer;
  }, [ignoreServerCache]);

  useEffect(() => {
    if (type === "manual") return undefined;
    let next: ReturnType<typeof setTimeout> | undefined;
    let goesOn = type === "interval";
    async function check() {
      if (!(await checkUpdate()) && goesOn) next = setTimeout(check, interval);
    }
    void check();
    return () => {
      goesOn = false;
      clearTimeout(next);
    };
  }, [type, interval, checkUpdate]);

  return { status, reloadPage, checkUpdate };
}
