/*
 * Shows the count in an `output` element, whose implicit status role lets screen readers announce
 * a changed number.
 */
import { useTranslation } from "react-i18next";

export function SearchResultsCount({ resultsCount }: { resultsCount: number }) {
  const { t } = useTranslation();
  return (
    <output className="tw:block tw:text-sm tw:text-ink-soft">
      {t("numberOfMatching")} {resultsCount}
    </output>
  );
}
