/*
 * Shows a translated label and the result count in an output element, a live region for screen
 * readers.
 */
import { useTranslation } from "react-i18next";
import { cn } from "../../cn";

export function SearchResultsCount({ resultsCount, className }: { resultsCount: number; className?: string }) {
  const { t } = useTranslation();
  return (
    <output className={cn("tw:block tw:text-sm tw:text-ink-soft", className)}>
      {t("numberOfMatching")} {resultsCount}
    </output>
  );
}
