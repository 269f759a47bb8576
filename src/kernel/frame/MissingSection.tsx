/*
 * Chooses what to show in place of a section's pages from the failure of its record: a loading
 * bar, a page for a refused or unknown record, or a notice with a button that retries.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { failureMessage } from "../api/failures";
import { isForbiddenError, isNotFoundError } from "../api/http-errors";
import { PermissionDeniedPage } from "../roles/PermissionDeniedPage";
import type { Section } from "./navigation/navigation";
import { NotFoundPage } from "./NotFoundPage";
import { PageNotice } from "./PageNotice";

/** Stands in for the pages of an event, brand or tour while it loads, and says why when it doesn't. */
export function MissingSection({ section: { failure, retry } }: { section: Section }) {
  const { t } = useTranslation();
  // No failure means that loading goes on. Without this check first, the error notice would show
  // during every load.
  if (!failure) return <LoadingBar size="sm" className="tw:min-h-[60vh]" />;
  // These two answers get pages of their own, without the retry button that other failures have.
  if (isForbiddenError(failure)) return <PermissionDeniedPage />;
  if (isNotFoundError(failure)) return <NotFoundPage />;
  return (
    <PageNotice
      iconName="warning"
      title={t("errorPage.title")}
      actions={<Button onClick={retry}>{t("tryAgain")}</Button>}
    >
      {failureMessage(failure)}
    </PageNotice>
  );
}
