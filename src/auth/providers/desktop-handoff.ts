import { apiClient } from "@/kernel/api/api-client";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { readAnswer, record, text } from "@/kernel/api/record";
import { getDesktop } from "@/kernel/desktop";
import { ShownFailure } from "@/kernel/api/failures";
import { HEX_TOKEN } from "../handoff/fragment";
import { postProof } from "../oauth";

/** Whether an address leads back to the desktop application on this computer, and nowhere else. */
export function isDesktopLoopbackCallback(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { protocol, hostname, port, pathname, searchParams } = new URL(address);
  return (
    protocol === "http:" &&
    hostname === "127.0.0.1" &&
    Number(port) >= 1024 &&
    pathname === "/callback" &&
    HEX_TOKEN.test(searchParams.get("code") ?? "") &&
    /^[\w-]{22,128}$/.test(searchParams.get("state") ?? "")
  );
}

export function canUseDesktopPasskeyHandoff(): boolean {
  const desktop = getDesktop();
  return typeof desktop?.preparePasskeySignIn === "function" && typeof desktop.completePasskeySignIn === "function";
}

/** The shell words its failures for the user. */
export const fromShell = <Answer>(request: Promise<Answer>): Promise<Answer> =>
  request.catch((cause: unknown) => {
    throw cause instanceof Error ? new ShownFailure(cause.message, { cause }) : cause;
  });

/** What the person brings back from their browser; nothing when somebody has signed in here meanwhile, who then stays. */
export async function fromBrowser<Answer>(request: Promise<Answer>): Promise<Answer | null> {
  const session = getCookie(SESSION_COOKIE);
  const answer = await fromShell(request);
  return getCookie(SESSION_COOKIE) === session ? answer : null;
}

/** The hand-off begun last. Nobody says when its page in the browser is closed, so it waits until the next one ends it. */
let latest: string | undefined;

/** Has the person sign in on a page of their own browser. Says whether they did. */
export async function signInThroughBrowser(method: "passkey" | "apple", invitationToken?: string): Promise<boolean> {
  const desktop = getDesktop();
  if (!desktop) return false;
  const handoff = await fromShell(desktop.preparePasskeySignIn());
  const id = handoff.handoff_id;
  if (latest) void desktop.cancelPasskeySignIn?.(latest);
  latest = id;
  const { url } = await apiClient
    .post(`desktop-sign-in/${method}`, { data: { attributes: handoff } })
    .then((answer) => readAnswer(record({ url: text }), answer))
    .catch((failure: unknown) => {
      void desktop.cancelPasskeySignIn?.(id);
      throw failure;
    });
  const returned = await fromBrowser(desktop.completePasskeySignIn(id, url)).catch((failure: unknown) => {
    if (latest !== id) return null;
    throw failure;
  });
  if (returned) await postProof("desktop-sign-in/exchange", { ...returned, invitationToken });
  return !!returned;
}
