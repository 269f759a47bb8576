import { useEffect, useEffectEvent } from "react";
import { getCookie, SESSION_COOKIE } from "../api/cookies";

const COOKIE_WATCH_MS = 500;

/** Calls back when the session cookie appears, goes or is replaced: how a tab notices what another one did. */
export function useSessionCookieWatch(onChange: (exists: boolean) => void): void {
  const changed = useEffectEvent(onChange);
  useEffect(() => {
    let known = getCookie(SESSION_COOKIE);
    const timer = setInterval(() => {
      const present = getCookie(SESSION_COOKIE);
      if (present === known) return;
      known = present;
      changed(!!present);
    }, COOKIE_WATCH_MS);
    return () => clearInterval(timer);
  }, []);
}
