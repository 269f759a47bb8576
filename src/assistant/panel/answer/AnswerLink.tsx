import { useEffect, type MouseEvent } from "react";
import { useNavigate } from "react-router";
import { answerLinkKind } from "./markdown";

/** Lends the router to links, to the assistant's tools and to the desktop shell. */
export function AgentRouterBridge() {
  const navigate = useNavigate();
  useEffect(() => {
    window.__ksRouter = { push: (path) => navigate(path) };
    return () => void delete window.__ksRouter;
  }, [navigate]);
  return null;
}

/** Whether a click on its way up was on a link that the router has followed. */
export const hasMovedPage = (click: MouseEvent): boolean =>
  click.isDefaultPrevented() && click.target instanceof Element && !!click.target.closest("a[href^='/']");

function follow(click: MouseEvent, address: string): void {
  const isPlain = !click.button && !click.metaKey && !click.ctrlKey && !click.shiftKey && !click.altKey;
  if (click.defaultPrevented || !isPlain || !window.__ksRouter?.push) return;
  try {
    void window.__ksRouter.push(address);
    click.preventDefault();
  } catch (failure) {
    console.warn("Agent markdown SPA navigation failed; falling back to href.", failure);
  }
}

export function AnswerLink({ text, address }: { text: string; address: string }) {
  const kind = answerLinkKind(address);
  if (kind === "refused") return `[${text}](${address})`;
  // The words are the assistant's, which may have read them somewhere: the user sees where they really lead.
  const host = kind === "external" && (new URL(address).host || new URL(address).pathname);
  return kind === "external" ? (
    <a href={address} target="_blank" rel="noopener noreferrer" className="tw:link">
      {text}
      {host && !text.includes(host) && <span className="tw:text-ink-soft"> ({host})</span>}
    </a>
  ) : (
    <a href={address} onClick={(click) => follow(click, address)} className="tw:link">
      {text}
    </a>
  );
}
