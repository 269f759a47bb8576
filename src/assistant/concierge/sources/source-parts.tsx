/*
 * Small pieces that show one external source: its name, status, last failure and cached content.
 * They take the whole source and decide for themselves what to show, so lists and dialogs needn't
 * repeat those rules. A crawl in progress outranks the last status: the badge reports the crawl,
 * and SourceFailure stays silent until it ends.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { toWebAddress } from "@/kit/values/web-address";
import { hostOf, isGoogleDoc } from "../addresses";
import { useMayQuote, type ExternalSourceRecord } from "./external-sources";

type OfSource = { source: ExternalSourceRecord };

/** A link that was read off somebody else's page; what is no web address stays plain text. */
export function OutsideLink({ to, children }: { to: string; children: ReactNode }) {
  const href = toWebAddress(to);
  if (!href) return <span className="tw:wrap-anywhere">{children}</span>;
  // With noopener the opened page gets no handle on this window, and noreferrer keeps this page's
  // address from it.
  return (
    <a href={href} target="_blank" rel="noopener noreferrer" className="tw:link tw:wrap-anywhere">
      {children}
    </a>
  );
}

export function SourceName({ source: { url, label, sourceKind, sourceType } }: OfSource) {
  const { t } = useTranslation("concierge");
  // The name of each kind is worked out before one is picked. A source without a label shows its
  // host as the title, so the second line then gives the kind alone and doesn't repeat the host.
  const kinds = {
    events: sourceType === "event" ? t("singleEvent") : t("listing"),
    knowledge: isGoogleDoc(url) ? t("googleDocBadge") : t("refPageLabel"),
    website: t("wholeWebsite"),
  };
  return (
    <div className="tw:min-w-0">
      <p className="tw:truncate tw:font-medium">{label || hostOf(url)}</p>
      <p title={url} className="tw:truncate tw:text-sm tw:text-ink-soft">
        {label ? `${kinds[sourceKind]} · ${hostOf(url)}` : kinds[sourceKind]}
      </p>
    </div>
  );
}

export function ExternalSourceStatusBadge({ source: { crawlInProgress, lastStatus } }: OfSource) {
  const { t } = useTranslation("concierge");
  if (crawlInProgress) return <Badge variant="orin" text={t("crawlInProgress")} />;
  // A reading that found nothing new is shown as a success.
  return (
    <StatusBadge
      status={lastStatus}
      exceptions={{ unchanged: "success" }}
      text={t(`externalSource.status.${lastStatus}Label`)}
    />
  );
}

/** Why the last reading failed, where it did. */
export function SourceFailure({ source }: OfSource) {
  const { t } = useTranslation("concierge");
  const { crawlInProgress, lastStatus, lastError, consecutiveFailures: count } = source;
  if (crawlInProgress || lastStatus !== "error") return null;
  // A blank error falls back to a general description. The number of failures is added from the
  // second in a row on.
  const detail = lastError.trim() || t("externalSource.status.errorDescription");
  return (
    <p className="tw:text-sm tw:wrap-anywhere tw:whitespace-normal tw:text-ink-soft">
      {count > 1 ? t("externalSource.statusBadge.failedNTimes", { detail, count }) : detail}
    </p>
  );
}

/**
 * Line breaks in the text are kept, and long words may break anywhere so that they don't widen the
 * layout.
 */
export function ReadContent({ children }: { children: string }) {
  return <p className="tw:rounded-control tw:bg-sunken tw:p-3 tw:whitespace-pre-wrap tw:wrap-anywhere">{children}</p>;
}

export function SourceSummary({ brandId, source }: OfSource & { brandId: string }) {
  const { t } = useTranslation("concierge");
  // The hook runs for a paused source too, although its answer is then unused; the heading says
  // that the source is paused.
  const inUse = useMayQuote(brandId) ? t("whatConciergeReads") : t("whatConciergeReadsSummaryOnly");
  return (
    <div className="tw:flex tw:flex-col tw:gap-1.5">
      <p className="tw:text-sm tw:font-medium">{source.enabled ? inUse : t("whatConciergeReadsPaused")}</p>
      <ReadContent>{source.cachedContent}</ReadContent>
      <p className="tw:text-xs tw:text-ink-soft">{t("condensedReadOnly")}</p>
    </div>
  );
}
