/*
 * Shows the tool calls of a log, either one by one or several in a row folded into a cluster. Both
 * use the same header row and frame, and each keeps for itself whether it is open. A cluster opens
 * into ordinary entries, which open in turn to show the summary, the raw input and a table of
 * results. The labels and the table's rows are derived in log-labels, and the previews come from
 * ad-previews.
 */
import { memo, useState } from "react";
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import type { EntryOf } from "../../conversation/log-entry";
import { AdPreview } from "../previews/AdPreview";
import { previewSourceOf } from "../previews/ad-previews";
import { resultListOf, toolCallLabel, type ResultRow } from "./log-labels";

type Tool = EntryOf<"tool">;

const MAX_ROWS = 25;
/**
 * The translation key under log.tool and the badge variant for each state. "unclear" is no status
 * of an entry: ToolEntry puts it in place of the status when isUnclear is set.
 */
const BADGES = {
  error: ["statusError", "danger"],
  unclear: ["statusUnclear", "pending"],
  running: ["statusRunning", "pending"],
  ok: ["statusDone", "success"],
} as const;

interface RowProps {
  status: keyof typeof BADGES;
  label: string;
  /**
   * With an aside the label keeps its width and the aside is cut short; without one the label is
   * cut.
   */
  aside?: string;
  isOpen: boolean;
  onToggle: () => void;
}

/**
 * Holds no state. The owner passes isOpen and flips it in onToggle, because the owner also shows
 * the content below.
 */
function ToolRow({ status, label, aside, isOpen, onToggle }: RowProps) {
  const { t } = useTranslation("agent");
  const [text, variant] = BADGES[status];
  return (
    <button
      type="button"
      aria-expanded={isOpen}
      onClick={onToggle}
      className="tw:flex tw:w-full tw:items-center tw:gap-2 tw:rounded-control tw:px-2.5 tw:py-1.5 tw:text-left"
    >
      <Badge as="span" size="small" variant={variant} text={t(`log.tool.${text}`)} className="tw:shrink-0" />
      <span className={cn("tw:font-medium", aside ? "tw:shrink-0" : "tw:truncate")}>{label}</span>
      <span className="tw:min-w-0 tw:flex-1 tw:truncate tw:text-right tw:text-ink-soft">{aside}</span>
      <Icon name="caret-down" size={12} className={cn(isOpen && "tw:rotate-180")} />
    </button>
  );
}

const frameOf = (status: Tool["status"]) =>
  cn(
    "tw:rounded-control tw:border tw:text-xs",
    status === "running" ? "tw:border-accent-line tw:bg-accent-soft/40" : "tw:border-line",
  );

/**
 * An error and a preview show even while the entry is closed; the summary, the input and the table
 * wait until it is opened. With nothing to show, the block under the header is empty and the
 * empty:hidden class removes it with its padding.
 */
export function ToolEntry({ entry }: { entry: Tool }) {
  const { toolName, input, status, isUnclear, summary, error, data } = entry;
  const [isOpen, setOpen] = useState(false);
  // The data is searched for a list just while the entry is open, as a closed one has no use for
  // it.
  const list = isOpen ? resultListOf(data) : undefined;
  const preview = previewSourceOf(entry);
  return (
    <div className={frameOf(status)}>
      <ToolRow
        status={isUnclear ? "unclear" : status}
        label={toolCallLabel(toolName, input)}
        isOpen={isOpen}
        onToggle={() => setOpen(!isOpen)}
      />
      <div className="tw:flex tw:flex-col tw:gap-2 tw:px-2.5 tw:pb-2 tw:wrap-anywhere tw:empty:hidden">
        {error && <p className={isUnclear ? "tw:text-caution" : "tw:text-danger"}>{error}</p>}
        {isOpen && summary && <p className="tw:max-h-40 tw:overflow-y-auto tw:whitespace-pre-line">{summary}</p>}
        {isOpen && (
          <code className="tw:max-h-40 tw:overflow-y-auto tw:font-mono tw:text-2xs tw:text-ink-soft">
            {toolName} {JSON.stringify(input ?? {})}
          </code>
        )}
        {list && <ToolResultTable {...list} />}
        {preview && <AdPreview source={preview} />}
      </div>
    </div>
  );
}

/**
 * The withClusters function builds new arrays at each call, so the usual comparison of props would
 * find a change every time. The function at the end compares the entries one by one instead. It
 * relies on a changed entry being a new object, and it looks at no other prop, so a prop added
 * here must be added there.
 */
export const ToolCluster = memo(
  function ToolCluster({ entries }: { entries: Tool[] }) {
    const { t } = useTranslation("agent", { keyPrefix: "log.toolCluster" });
    const [isOpen, setOpen] = useState(false);
    // The first of the two that occurs wins: calls that are ok, running and error make the cluster
    // "error". Unclear calls are not looked for, since withClusters gives them rows of their own.
    const status =
      (["error", "running"] as const).find((worst) => entries.some((entry) => entry.status === worst)) ?? "ok";
    // A cluster has at least three entries, so there is a last one. An empty list would break on
    // the next use of it.
    const last = entries.at(-1)!;
    return (
      <div className={frameOf(status)}>
        <ToolRow
          status={status}
          label={t("label", { count: entries.length })}
          aside={t("lastLabel", { lastLabel: toolCallLabel(last.toolName, last.input) })}
          isOpen={isOpen}
          onToggle={() => setOpen(!isOpen)}
        />
        {isOpen && (
          <div className="tw:flex tw:flex-col tw:gap-1.5 tw:px-2.5 tw:pb-2.5">
            {entries.map((entry) => (
              <ToolEntry key={entry.id} entry={entry} />
            ))}
          </div>
        )}
      </div>
    );
  },
  (before, { entries }) =>
    before.entries.length === entries.length && entries.every((entry, at) => entry === before.entries[at]),
);

/**
 * Of 30 rows it shows 25 and says that 5 more exist. An empty list still gets its title, with a
 * line saying that there is nothing in it.
 */
function ToolResultTable({ title, rows }: { title: string; rows: ResultRow[] }) {
  const { t } = useTranslation("agent", { keyPrefix: "resultTable" });
  return (
    <div className="tw:divide-y tw:divide-line tw:rounded-control tw:border tw:border-line tw:*:px-2.5 tw:*:py-1">
      <p className="tw:text-2xs tw:font-semibold tw:tracking-wide tw:text-ink-soft tw:uppercase">{title}</p>
      {rows.length === 0 && <p className="tw:text-ink-soft">{t("empty")}</p>}
      {rows.slice(0, MAX_ROWS).map(({ primary, secondary }, index) => (
        <p key={index} className="tw:flex tw:justify-between tw:gap-3">
          <span className="tw:truncate">{primary}</span>
          <span className="tw:truncate tw:text-ink-soft">{secondary}</span>
        </p>
      ))}
      {rows.length > MAX_ROWS && (
        <p className="tw:text-ink-soft tw:italic">{t("overflow", { count: rows.length - MAX_ROWS })}</p>
      )}
    </div>
  );
}
