import { SESSION_COOKIE } from "../../kernel/api/session-cookie";
import { isLeaderTab } from "../../kernel/session/leader-tab";

/** Other pages may not want the sign-in checked: their routes say so, once the table of routes is there. */
export const SURELY_IN_FRAME = /^\/($|(events?|brands?|tours?|account)(\/|$))/;

/** For who seems to be signed in, the frame's files travel beside the first script instead of after it. */
export function giveFrameHeadStart(): void {
  if (!document.cookie.includes(`${SESSION_COOKIE}=`) || !SURELY_IN_FRAME.test(location.pathname)) return;
  // The check of the sign-in waits for this answer, which would otherwise queue behind all those scripts.
  void isLeaderTab();
  const files = document.querySelector<HTMLTemplateElement>("template#frame-files");
  if (files) document.head.append(files.content);
}
