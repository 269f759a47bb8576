import { useEffect } from "react";
import { documentTitleTemplate, resolveClientName } from "./client-name";
import { fillPlaceholders } from "./format/text";

type TitlePart = string | null | undefined | false;

/** A page's title: the template's placeholders filled in turn; without a template "Tickets | Lantern Hall | Kestrune". */
export function formatDocumentTitle(template: string | undefined, values: readonly TitlePart[] = []): string {
  const given = values.filter(Boolean);
  if (!template) return [...given, resolveClientName()].join(" | ");
  // Placeholders without a value would leave their separators hanging.
  return fillPlaceholders(template, given).replace(/^[\s|–-]+|[\s|–-]+$/g, "") || resolveClientName();
}

/** Names the tab while the page is shown: `useDocumentTitle(event?.displayName, t("tickets"))`. */
export function useDocumentTitle(...values: TitlePart[]): void {
  const title = formatDocumentTitle(documentTitleTemplate(), values);
  useEffect(() => {
    const before = document.title;
    document.title = title;
    return () => {
      if (document.title === title) document.title = before;
    };
  }, [title]);
}
