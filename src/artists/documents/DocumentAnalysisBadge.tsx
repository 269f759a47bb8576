/*
 * Shows the state of a document's analysis as a badge with a tooltip. The status picks the colour,
 * and a status without a colour counts as still under way and gets a pulsing dot in place of an
 * icon. Once analyzed, the full form adds the kind and the time, while the compact form leaves
 * them out.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import type { ManagedDocument } from "../documents";
import { useDocumentWords } from "./useDocumentWords";

/**
 * Pending, converting and analyzing are left out on purpose of the lookup: the missing variant is
 * what brings up the dot below.
 */
const LOOKS: Partial<Record<string, BadgeVariant>> = { analyzed: "silver", failed: "danger" };

interface DocumentAnalysisBadgeProps {
  analysis?: ManagedDocument["analysis"];
  className?: string;
  /** Only the state; the hint names what the document is. */
  compact?: boolean;
}

/** How far Orin has come with a document, and what it turned out to be. */
export function DocumentAnalysisBadge({ analysis, className, compact = false }: DocumentAnalysisBadgeProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const { kindLabel } = useDocumentWords();
  const format = useFormat();
  // Must stay below the hooks, which have to run in the same order on every render.
  if (!analysis) return null;
  const { status, documentType, analyzedAt } = analysis;
  const variant = LOOKS[status];
  // The first key with a translation is used, so an unknown status reads as pending.
  const label = t([`statuses.${status}`, "statuses.pending"]);
  // False unless analyzed and not compact. A missing kind or time is filtered out later, so no
  // stray separator is left.
  const details = !compact &&
    status === "analyzed" && [documentType && kindLabel(documentType), analyzedAt && format.moment(analyzedAt)];
  return (
    <OverlayTrigger tooltip={documentType ? `${kindLabel(documentType)} · ${label}` : label} placement="top">
      <Badge
        variant={variant}
        className={className}
        iconName={variant && (status === "failed" ? "warning" : "tick-circle")}
        iconSize={10}
        text={
          <>
            {!variant && (
              <span
                aria-hidden
                className="tw:mr-1.5 tw:inline-block tw:size-1.5 tw:animate-pulse tw:rounded-full tw:bg-current tw:align-middle"
              />
            )}
            {label}
            {details && (
              <span className="tw:font-normal tw:text-ink-soft">
                {details.filter(Boolean).map((detail) => ` · ${detail}`)}
              </span>
            )}
          </>
        }
      />
    </OverlayTrigger>
  );
}
