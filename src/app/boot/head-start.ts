import { SESSION_COOKIE } from "../../kernel/api/session-cookie";
import { isLinkPage } from "../../kernel/link-pages";
import { isLeaderTab } from "../../kernel/session/leader-tab";

/** Other pages may not want the sign-in checked: their routes say so, once the table of routes is there. */
export const SURELY_IN_FRAME = /^\/($|(events?|brands?|tours?|account)(\/|$))/;

const fetchFiles = (template: string) => {
  const files = document.querySelector<HTMLTemplateElement>(`template#${template}`);
  if (files) document.head.append(files.content);
};

/** The files of a linked page, and for who seems to be signed in the frame's, travel beside the first script. */
export function giveHeadStart(): void {
  if (isLinkPage(location.pathname)) return fetchFiles("linked-files");
  if (!document.cookie.includes(`${SESSION_COOKIE}=`) || !SURELY_IN_FRAME.test(location.pathname)) return;
  // The check of the sign-in waits for this answer, which would otherwise queue behind all those scripts.
  void isLeaderTab();
  fetchFiles("frame-files");
}
