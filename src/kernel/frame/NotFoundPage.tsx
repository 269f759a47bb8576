import { useTranslation } from "react-i18next";
import { Link } from "react-router";

export function NotFoundPage() {
  const { t } = useTranslation();
  return (
    <main className="tw:grid tw:min-h-[60vh] tw:place-content-center tw:justify-items-center tw:gap-2 tw:p-6 tw:text-center">
      <h1 className="tw:text-3xl tw:font-semibold">404</h1>
      <h2 className="tw:text-lg tw:text-ink-soft">{t("notFoundPage.title")}</h2>
      <Link to="/" className="tw:text-accent tw:underline">
        {t("notFoundPage.homepageLink")}
      </Link>
    </main>
  );
}
