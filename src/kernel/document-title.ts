import { useEffect } from "react";
import { resolveClientName } from "./client-name";
import { fillPlaceholders } from "./format/text";
import { getPathConfig } from "./frame/path-config";

type TitlePart = string | null | undefined | false;

/** A page's title: the template's placeholders filled in turn; without a template "Tickets | Lantern Hall | Kestrune". */
export function formatDocumentTitle(template: string | undefined, values: readonly TitlePart[] = []): string {
  const given = values.filter(Boolean);
  if (!template) return [...given, resolveClientName()].join(" | ");
  // The last placeholder takes all that is left, so that no tab loses the name of its event.
  const last = Math.max(template.split("{").length - 2, 0);
  const filling = [...given.slice(0, last), given.slice(last).join(" | ")];
  // Placeholders without a value would leave their separators hanging.
  return fillPlaceholders(template, filling).replace(/^[\s|–-]+|[\s|–-]+$/g, "") || resolveClientName();
}

/** Names the tab while the page is shown: `useDocumentTitle(t("tickets"), event?.displayName)`. */
export function useDocumentTitle(...values: TitlePart[]): void {
  const title = formatDocumentTitle(getPathConfig(location.pathname).messages?.documentTitle, values);
  useEffect(() => {
    const before = document.title;
    document.title = title;
    return () => {
      if (document.title === title) document.title = before;
    };
  }, [title]);
}
