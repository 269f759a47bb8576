/*
 * Lists the issues found in a design under a count, each with a dot for its level. Rows that
 * belong to a block are buttons that report its id; the others are plain text.
 */
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import type { DesignIssue } from "../design-issues";

/**
 * Any level other than “error” gets the caution colour.
 */
export function IssueDot({ level }: Pick<DesignIssue, "level">) {
  return (
    <span
      className={cn("tw:size-2 tw:shrink-0 tw:rounded-full", level === "error" ? "tw:bg-danger" : "tw:bg-caution")}
    />
  );
}

const ROW = "tw:flex tw:w-full tw:items-baseline tw:gap-2 tw:rounded-control tw:p-2 tw:text-left tw:text-sm";

export function DesignIssuesList({ issues, onSelect }: { issues: DesignIssue[]; onSelect: (blockId: string) => void }) {
  const { t } = useTranslation("emailDesigner");
  // No issues means no heading or empty frame either.
  if (issues.length === 0) return null;
  return (
    <fieldset aria-label={t("issues.title")} className="tw:min-w-0">
      <p className="tw:mb-1 tw:text-sm tw:text-ink-soft">{t("issues.count", { count: issues.length })}</p>
      {issues.map(({ code, level, blockId }, index) => {
        // The issue's code is part of the text key, so a new code needs a text under `issues`.
        const words = (
          <>
            <IssueDot level={level} />
            {t(`issues.${code}`)}
          </>
        );
        return blockId ? (
          <button key={index} type="button" className={cn(ROW, "tw:hover:bg-hover")} onClick={() => onSelect(blockId)}>
            {words}
          </button>
        ) : (
          <p key={index} className={ROW}>
            {words}
          </p>
        );
      })}
    </fieldset>
  );
}
