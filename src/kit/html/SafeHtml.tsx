import "../rich-text/rich-text.css";
import { useMemo } from "react";
import { cn } from "../cn";
import { cleanHtml } from "./clean-html";

/** Formatted text from a user or the server, in the dashboard's own type. A whole page or e-mail takes `PreviewFrame`. */
export function SafeHtml({ html, className }: { html: string | null | undefined; className?: string }) {
  const cleaned = useMemo(() => ({ __html: cleanHtml(html) }), [html]);
  return (
    <div className={cn("rich-text tw:overflow-x-auto tw:contain-paint", className)} dangerouslySetInnerHTML={cleaned} />
  );
}
