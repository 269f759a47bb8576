import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { useRouteError } from "react-router";
import { Button } from "@/kit/actions/Button";
import { dismissBootLoader } from "../boot-loader";
import { isLinkPage } from "../link-pages";

/** Stands in for a page that failed to load or to draw. Part of the first page: nothing more may be loadable then. */
export function ErrorPage() {
  const { t } = useTranslation();
  const error = useRouteError();
  useEffect(() => {
    dismissBootLoader();
    reportError(error);
  }, [error]);

  // What couldn't be loaded without a connection comes with it.
  useEffect(() => {
    if (navigator.onLine) return undefined;
    const reload = () => location.reload();
    window.addEventListener("online", reload);
    return () => window.removeEventListener("online", reload);
  }, []);

  return (
    <section
      role="alert"
      className="tw:grid tw:min-h-[60vh] tw:place-content-center tw:justify-items-center tw:gap-2 tw:p-6 tw:text-center"
    >
      <h1 className="tw:text-xl tw:font-semibold tw:tracking-tight">{t("errorPage.title")}</h1>
      <p className="tw:max-w-[52ch] tw:text-balance tw:text-ink-soft">{t("errorPage.message")}</p>
      <div className="tw:mt-4 tw:flex tw:flex-wrap tw:justify-center tw:gap-2">
        <Button onClick={() => location.reload()}>{t("errorPage.reload")}</Button>
        {!isLinkPage(location.pathname) && (
          <Button as="a" href="/" variant="tertiary">
            {t("errorPage.homepageLink")}
          </Button>
        )}
      </div>
    </section>
  );
}
