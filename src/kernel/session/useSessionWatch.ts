import { useEffect, useRef } from "react";
import { getCookie, SESSION_COOKIE } from "../api/cookies";

const COOKIE_WATCH_MS = 500;

/** Calls back when the session cookie appears or goes: how a tab notices what another one did. */
export function useSessionCookieWatch(changed: (exists: boolean) => void): void {
  const latest = useRef(changed);
  latest.current = changed;
  useEffect(() => {
    let existed = !!getCookie(SESSION_COOKIE);
    const timer = setInterval(() => {
      const exists = !!getCookie(SESSION_COOKIE);
      if (exists === existed) return;
      existed = exists;
      latest.current(exists);
    }, COOKIE_WATCH_MS);
    return () => clearInterval(timer);
  }, []);
}
