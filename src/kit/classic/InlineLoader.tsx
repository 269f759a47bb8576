import { useTranslation } from "react-i18next";

/** A thin bar that keeps moving while a request runs. */
export function InlineLoader() {
  const { t } = useTranslation();
  return (
    <div className="tw:relative tw:h-1 tw:w-full tw:overflow-hidden tw:rounded-full tw:bg-accent-soft">
      <progress className="tw:sr-only" aria-label={t("loading")} />
      <span className="tw:absolute tw:inset-y-0 tw:w-50 tw:animate-sweep tw:rounded-full tw:bg-accent" />
    </div>
  );
}
