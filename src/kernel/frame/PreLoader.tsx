import { useTranslation } from "react-i18next";
import { WingsMark } from "@/kit/WingsMark";

/** The dashboard's own loading screen. */
export function PreLoader() {
  const { t } = useTranslation();
  return (
    <div role="status" className="tw:grid tw:min-h-screen tw:place-items-center tw:text-ink-soft">
      <div className="tw:flex tw:flex-col tw:items-center tw:gap-3">
        <WingsMark className="tw:size-12 tw:animate-pulse tw:text-accent" />
        {t("loading")}
      </div>
    </div>
  );
}
