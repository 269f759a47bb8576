/*
 * Draws the 404 message with a link to the start page. It needs no props, so other components can
 * return it directly. Its markup is its own, so changes to PageNotice's layout don't reach it.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { useDocumentTitle } from "../document-title";

export function NotFoundPage() {
  const { t } = useTranslation();
  useDocumentTitle();
  return (
    <section
      data-page-notice
      className="tw:grid tw:min-h-[60vh] tw:place-content-center tw:justify-items-center tw:gap-2 tw:p-6 tw:text-center"
    >
      <h1 className="tw:text-3xl tw:font-semibold tw:tracking-tight">404</h1>
      <h2 className="tw:mb-4 tw:text-lg tw:text-ink-soft">{t("notFoundPage.title")}</h2>
      <Button as={Link} to="/" variant="tertiary">
        {t("notFoundPage.homepageLink")}
      </Button>
    </section>
  );
}
