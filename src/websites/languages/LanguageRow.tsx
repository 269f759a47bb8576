/*
 * Draws a language as a row with its name, its progress, and buttons to review it or translate it
 * again. The name and the progress are components of their own because the review screen shows
 * them too. All of it is derived from the `SiteLanguage` passed in; no state is kept here.
 */
import { useTranslation } from "react-i18next";
import { isAtWork } from "@/kernel/api/at-work";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { NamedItem } from "@/kit/layout/NamedItem";
import { ProgressBar } from "@/kit/status/ProgressBar";
import type { SiteLanguage } from "./site-languages";

/**
 * Disables translating again in a row, and also tells the languages panel whether to go on
 * polling.
 */
export const isTranslating = ({ jobStatus }: SiteLanguage) => isAtWork(jobStatus);

interface LanguageRowProps {
  language: SiteLanguage;
  onReview: () => void;
  onTranslate: () => void;
  /**
   * True while the request to translate is being sent. A job that is already under way is read
   * from `language` instead.
   */
  isBusy: boolean;
}

export function LanguageRow({ language, onReview, onTranslate, isBusy }: LanguageRowProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "languages" });
  return (
    <NamedItem as="li" aria-label={language.name} className="tw:flex tw:flex-col tw:gap-2.5 tw:py-4 tw:first:pt-0">
      <LanguageName language={language} />
      <LanguageProgress language={language} />
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button variant="tertiary" size="sm" onClick={onReview}>
          {t("review")}
        </Button>
        <Button
          variant="ghost"
          size="sm"
          data-confirms
          disabled={isTranslating(language)}
          isLoading={isBusy}
          onClick={onTranslate}
        >
          {t("translateLanguageAgain")}
        </Button>
      </div>
    </NamedItem>
  );
}

export function LanguageName({ language: { name, isPublished } }: { language: SiteLanguage }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "languages" });
  return (
    <span className="tw:flex tw:items-center tw:gap-2 tw:font-medium">
      {name}
      <Badge variant={isPublished ? "success" : "silver"} text={t(isPublished ? "live" : "notLive")} />
    </span>
  );
}

/** How far Orin and the people who check her texts are with a language. */
export function LanguageProgress({ language: { jobStatus, jobError, counts } }: { language: SiteLanguage }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "languages.progress" });
  const { total, pending, needsReview: review, accepted, edited, stale, failed } = counts;
  // Whatever isn't pending counts as done, failed texts included: 40 texts with 10 pending give
  // 30, a bar at 75%. A pending count above the total gives 0 and not a negative number, and a
  // total of 0 skips the division below.
  const done = Math.max(0, total - pending);
  const running = t("running", { replace: { done, total } });
  // The job's status picks at most one of the first three messages, while the counts beneath
  // appear whatever the job does. An accepted text and an edited one both count as reviewed, so 12
  // and 3 show as 15.
  return (
    <div className="tw:flex tw:flex-col tw:gap-1 tw:text-sm tw:text-ink-soft">
      {jobStatus === "running" && (
        <>
          <output>{running}</output>
          <ProgressBar size="thin" value={total && (done / total) * 100} ariaLabel={running} />
        </>
      )}
      {jobStatus === "queued" && <output>{t("queued")}</output>}
      {jobStatus === "failed" && <span className="tw:text-danger">{jobError || t("failed")}</span>}
      {total > 0 && <span>{t("counts", { replace: { review, reviewed: accepted + edited, total } })}</span>}
      {stale > 0 && <span>{t("textsStale", { replace: { number: stale } })}</span>}
      {failed > 0 && <span>{t("textsFailed", { replace: { number: failed } })}</span>}
    </div>
  );
}
