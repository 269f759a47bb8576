import { findInterfaceLanguage } from "../../i18n/languages";
import { getCookie, SESSION_COOKIE } from "../../kernel/api/cookies";
import { askEarly, askFirstReads } from "../../kernel/api/early-answers";
import { isLinkPage } from "../../kernel/link-pages";
import { isLeaderTab } from "../../kernel/session/leader-tab";

/** Other pages may not want the sign-in checked: their routes say so, once the table of routes is there. */
export const SURELY_IN_FRAME = /^\/($|(events?|brands?|tours?|account)(\/|$))/;

function fetchFiles(template: string): void {
  const files = document.querySelector<HTMLTemplateElement>(`template#${template}`)?.content;
  if (!files) return;
  for (const texts of files.querySelectorAll<HTMLLinkElement>("[as=fetch]"))
    texts.href = texts.href.replace("/en-GB/", `/${findInterfaceLanguage()}/`);
  document.head.append(files);
}

/**
 * The files of a linked page, and for who seems to be signed in the frame's, travel beside the first script. So do the
 * first answers: who is signed in, their events, the event or brand that the page is about, and what it read last time.
 */
export function giveHeadStart(): void {
  if (isLinkPage(location.pathname)) return fetchFiles("linked-files");
  if (!getCookie(SESSION_COOKIE) || !SURELY_IN_FRAME.test(location.pathname)) return;
  // The others wait for a moment before they ask who is signed in.
  if (isLeaderTab()) {
    askEarly("/api/auth");
    askFirstReads();
  }
  const [, kind, id] = /^\/(event|brand)\/(\d+)/.exec(location.pathname) ?? [];
  if (kind) askEarly(`/api/${kind}s/${id}/`);
  askEarly("/api/events/?offset=0&limit=50");
  fetchFiles("frame-files");
}
