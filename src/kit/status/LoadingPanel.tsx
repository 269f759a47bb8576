import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { Skeleton } from "./Skeleton";

const WIDTHS = ["72%", "54%", "64%", "46%"];

interface LoadingPanelProps {
  rows?: number;
  /** Shown above the outline. */
  title?: string;
  /** What screen readers hear when there is no title. */
  label?: string;
  className?: string;
}

/** The outline of a list that is loading. */
export function LoadingPanel({ rows = 3, title, label, className }: LoadingPanelProps) {
  const { t } = useTranslation();
  return (
    <output aria-busy="true" className={cn("tw:relative tw:flex tw:flex-col tw:gap-5 tw:py-2", className)}>
      <span className={title ? "tw:text-sm tw:text-ink-soft" : "tw:sr-only"}>{title ?? label ?? t("loading")}</span>
      {Array.from({ length: rows }, (_, row) => (
        <span key={row} className="tw:flex tw:flex-col tw:gap-2">
          <Skeleton style={{ width: WIDTHS[row % WIDTHS.length] }} className="tw:h-3.5" />
          <Skeleton className="tw:h-3 tw:w-1/3" />
        </span>
      ))}
    </output>
  );
}
