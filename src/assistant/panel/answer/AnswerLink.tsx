/*
 * Draws the links in answers and has the router follow the in-app ones without a page load. The
 * bridge must be mounted for that: it puts the router on window, where the click handler looks for
 * it. Without it a link still works as a plain href.
 */
import { useEffect, type MouseEvent } from "react";
import { useNavigate } from "react-router";
import { answerLinkKind, untoldPlace } from "./markdown";

/** Lends the router to links, to the assistant's tools and to the desktop shell. */
export function AgentRouterBridge() {
  const navigate = useNavigate();
  useEffect(() => {
    window.__ksRouter = { push: (path) => navigate(path) };
    // Removed on unmount, so that no one pushes to a router that is gone.
    return () => void delete window.__ksRouter;
  }, [navigate]);
  return null;
}

/** Whether a click on its way up was on a link that the router has followed. */
export const hasMovedPage = (click: MouseEvent): boolean =>
  click.isDefaultPrevented() && click.target instanceof Element && !!click.target.closest("a[href^='/']");

function follow(click: MouseEvent, address: string): void {
  // Clicks with another button or a modifier key stay with the browser, which may open a new tab
  // or window for them.
  const isPlain = !click.button && !click.metaKey && !click.ctrlKey && !click.shiftKey && !click.altKey;
  if (click.defaultPrevented || !isPlain || !window.__ksRouter?.push) return;
  try {
    // Pushed before the default is prevented: if this throws, the browser still follows the href.
    // It also lets hasMovedPage take a prevented click as one that the router accepted.
    void window.__ksRouter.push(address);
    click.preventDefault();
  } catch (failure) {
    console.warn("Agent markdown SPA navigation failed; falling back to href.", failure);
  }
}

export function AnswerLink({ text, address }: { text: string; address: string }) {
  const kind = answerLinkKind(address);
  // Shown as it was written in Markdown, address included, and not as a link.
  if (kind === "refused") return `[${text}](${address})`;
  const place = kind === "external" && untoldPlace(text, address);
  return kind === "external" ? (
    <a href={address} target="_blank" rel="noopener noreferrer" className="tw:link">
      {text}
      {place && <span className="tw:text-ink-soft"> ({place})</span>}
    </a>
  ) : (
    <a href={address} onClick={(click) => follow(click, address)} className="tw:link">
      {text}
    </a>
  );
}
