// Who was signed in last, so that a start without a connection can show their data.
import { getCookie, SESSION_COOKIE } from "../api/cookies";
import type { SessionUser } from "../session/session-user";
import { readCached, writeCached } from "./cache-store";
import { OFFLINE_MAX_AGE_MS } from "./query-options";

interface KeptSession {
  session: string | undefined;
  user: SessionUser;
  savedAt: number;
}

export const keepSessionUser = (user: SessionUser, savedAt: number): Promise<boolean> =>
  writeCached("session", { session: getCookie(SESSION_COOKIE), user, savedAt } satisfies KeptSession);

/** The user of the present session cookie, if the server confirmed them in the last days. */
export async function readSessionUser(): Promise<SessionUser | undefined> {
  const kept = await readCached<KeptSession>("session");
  const isSameSession = !!kept?.session && kept.session === getCookie(SESSION_COOKIE);
  return isSameSession && Date.now() - kept.savedAt < OFFLINE_MAX_AGE_MS ? kept.user : undefined;
}
