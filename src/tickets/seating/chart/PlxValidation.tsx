/*
 * Shows the outcome of a chart's PLX validation: the state of its task, and its report as a tree
 * of sections, rows and seats. PlxValidation polls one query that answers with both task and
 * report, and hands the task to a progress line and the report to a filterable list. Each entry of
 * the list is drawn by Item, which calls itself for its children until it reaches a seat. The
 * filter, the open state of a collapsible and the "copied" mark are local to their components, so
 * new data from polling doesn't reset them while the components stay mounted.
 */
import { ChevronDown, ChevronUp } from "lucide-react";
import { useEffect, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { toastCopyFailure, writeClipboard } from "@/kit/actions/copy-text";
import { Badge } from "@/kit/badges/Badge";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { postToChart } from "./chart-service";
import { filtered, plxValidationQuery, sumOf, type PlxTask, type ReportFilter, type ReportItem } from "./plx-report";

const usePlxTexts = () => useTranslation("events", { keyPrefix: "seatsIo.plx" }).t;
/**
 * With a null task both comparisons are false, so a chart without a task counts as not running.
 */
const isRunning = (task: PlxTask | null) => task?.status === "queued" || task?.status === "processing";
const HEADER = "tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1";

/** The check that PLX runs on a chart whenever it is published. */
export function PlxValidation({ eventId }: { eventId: string }) {
  const t = usePlxTexts();
  const query = plxValidationQuery(eventId);
  // Busy is judged by the task alone, so a report that is already there doesn't end the polling
  // while a newer task is queued or processing.
  const validation = usePolledQuery(query, { isBusy: ({ task }) => isRunning(task), every: 1000 });
  const retry = useWrite({
    // The void first parameter lets the button call start() without a value. The event comes from
    // the component's props, and the body is empty.
    write: (_: void, attempt) => postToChart(eventId, "/plx-validation", {}, attempt),
    refreshes: { queryKey: query.queryKey },
    failure: t("retryFailed"),
    onSuccess: validation.keepWaiting,
  });
  // Task and report are shown independently: an earlier report stays visible while a task runs or
  // after it has failed. The "no report" text needs both a missing report and no running task, so
  // it can't appear beside the progress line. Retrying is offered after a failed task, and also
  // when the wait timed out, where the task may still say "processing".
  return (
    <Card title={t("summary")} subtitle={t("instructions")} contentClassName="tw:flex tw:flex-col tw:gap-3">
      <LoadState of={validation} loading={<p>{t("loadingReport")}</p>}>
        {({ task, report }) => (
          <>
            {task?.status === "failed" && (
              <Callout iconName="error-circle">
                {t("validationFailed")}: {task.message || task.detail || t("taskFailed")}
              </Callout>
            )}
            {task && isRunning(task) && <PlxTaskProgress task={task} />}
            {report ? <PlxSeatValidationReport sections={report} /> : !isRunning(task) && <p>{t("noReport")}</p>}
            {(task?.status === "failed" || validation.hasTimedOut) && (
              <Button
                data-confirms
                variant="tertiary"
                fitContent
                disabled={retry.isPending}
                onClick={() => retry.start()}
              >
                {retry.isPending ? t("retrying") : t("retry")}
              </Button>
            )}
          </>
        )}
      </LoadState>
    </Card>
  );
}

function PlxTaskProgress({ task: { status, progress, message, detail } }: { task: PlxTask }) {
  const t = usePlxTexts();
  // Rounds first and clamps after, so 41.6 gives 42, 104.6 gives 100 and -3 gives 0. Null stays
  // null, meaning no known progress: then neither the bar nor the "(…%)" is drawn. The tests below
  // compare with null because 0 is a real value that must show as "(0%)".
  const percent = progress === null ? null : Math.min(100, Math.max(0, Math.round(progress)));
  return (
    <>
      {percent !== null && <ProgressBar value={percent} ariaLabel={t("title")} />}
      <p className="plxvp-subtext tw:text-sm tw:text-ink-soft">
        {[
          t(`taskStatus.${status}`),
          percent !== null && `(${percent}%)`,
          (message || detail) && `— ${message || detail}`,
        ]
          .filter(Boolean)
          .join(" ")}
      </p>
    </>
  );
}

function PlxSeatValidationReport({ sections }: { sections: ReportItem[] }) {
  const t = usePlxTexts();
  // Only the list follows this filter. It starts at "all" and lives as long as the report stays
  // mounted.
  const [filter, setFilter] = useState<ReportFilter>("all");
  // Summed over all sections rather than the filtered ones, so the totals stay put when the filter
  // changes. The names on the left must keep the order of the array on the right.
  const [errors, warnings, capacity] = (["errors", "warnings", "capacity"] as const).map((figure) =>
    sumOf(sections, figure),
  );
  // May be empty because the report has no sections or because none passes the filter; both cases
  // end in the same text below the list.
  const shown = filtered(sections, filter);
  return (
    <>
      <div className={`${HEADER} tw:justify-between`}>
        <p className="tw:font-medium">{t("counts", { errors, warnings, capacity })}</p>
        <SegmentedSwitch<ReportFilter>
          size="small"
          ariaLabel={t("filter")}
          options={[
            { value: "all", label: t("all") },
            { value: "invalid", label: t("errors") },
            { value: "valid", label: t("valid") },
          ]}
          value={filter}
          onChange={setFilter}
        />
      </div>
      {shown.map((section) => (
        <Item key={section.code} item={section} />
      ))}
      {!shown.length && <p className="tw:text-ink-soft">{t("noSections")}</p>}
    </>
  );
}

/**
 * Only "valid" and "invalid" have a colour and a translation of their own. Another status, say
 * "pending", gets the silver badge and is printed as it came, and an empty one reads as the
 * translated "unknown".
 */
function PlxStatusBadge({ status }: { status: string }) {
  const t = usePlxTexts();
  const variant = status === "valid" ? "success" : status === "invalid" ? "danger" : "silver";
  const text = variant === "silver" ? status || t("status.unknown") : t(`status.${status}`);
  return <Badge variant={variant} text={text} className="tw:capitalize" />;
}

/**
 * Copies a code and says so on the button for 800 ms. The mark is set only once the clipboard
 * write has succeeded; a failed write goes to toastCopyFailure and leaves the label alone.
 */
function CopyCodeButton({ text, title }: { text: string; title: string }) {
  const { t } = useTranslation();
  const [isCopied, setCopied] = useState(false);
  // Runs when the mark changes, so a second click while it is still set doesn't extend the time.
  // The cleanup stops the timer if the button goes away first. The run on mount merely sets false
  // again.
  useEffect(() => {
    const timer = setTimeout(() => setCopied(false), 800);
    return () => clearTimeout(timer);
  }, [isCopied]);
  return (
    <Button
      variant="tertiary"
      size="xs"
      title={title}
      onClick={() => void writeClipboard(text).then(() => setCopied(true), toastCopyFailure)}
    >
      {isCopied ? t("copied") : t("copy")}
    </Button>
  );
}

/**
 * The header sits beside the toggle button, not inside it, because it carries a copy button and
 * HTML doesn't allow one button within another.
 */
function PlxCollapsible({ title, header, children }: { title: string; header: ReactNode; children: ReactNode }) {
  // Starts closed, and the children are mounted only while it is open, which spares drawing every
  // seat of a large chart at once. Closing unmounts them, so rows that were open inside a section
  // are closed when it is opened again.
  const [isOpen, setOpen] = useState(false);
  const Chevron = isOpen ? ChevronUp : ChevronDown;
  return (
    <div className="plxvp-collapsible tw:rounded-control tw:border tw:border-line tw:p-2">
      <div className={`plxvp-collapsible-header ${HEADER}`}>
        <button
          type="button"
          aria-expanded={isOpen}
          className="tw:touch-area tw:flex tw:items-center tw:gap-1.5 tw:font-semibold"
          onClick={() => setOpen(!isOpen)}
        >
          <Chevron aria-hidden size={16} />
          {title}
        </button>
        {header}
      </div>
      {isOpen && <div className="plxvp-collapsible-body tw:mt-2 tw:grid tw:gap-2 tw:md:pl-5">{children}</div>}
    </div>
  );
}

function Item({ item }: { item: ReportItem }) {
  const t = usePlxTexts();
  const { kind, label, status, children, errors, warnings, capacity, expected } = item;
  // Builds the texts for all three kinds and picks one by kind. The seat's empty `none` is never
  // shown, since a seat returns before that text is used.
  const texts = {
    section: { title: t("sectionLabel", { label }), copy: t("copySectionCode"), none: t("noRows") },
    row: { title: t("rowLabel", { label }), copy: t("copyRowCode"), none: t("noSeats") },
    seat: { title: t("seatLabel", { label }), copy: t("copySeatCode"), none: "" },
  }[kind];
  const marks = (
    <>
      <PlxStatusBadge status={status} />
      <CopyCodeButton text={item.code} title={texts.copy} />
    </>
  );
  const messages = item.messages.map(({ isError, text }) => (
    <p key={text} className={isError ? "tw:text-sm tw:text-danger" : "tw:text-sm tw:text-caution"}>
      {text}
    </p>
  ));

  // A seat ends the recursion: it is one flat line without figures, and its children aren't looked
  // at.
  if (kind === "seat")
    return (
      <div className={`plxvp-seat ${HEADER}`}>
        <b className={status === "invalid" ? "tw:text-danger" : "tw:text-positive"}>{texts.title}</b>
        {marks}
        {messages}
      </div>
    );

  // Without an expected number the shorter text is used, while an expected 0 still counts as a
  // number. Further down, a general admission item without children gets no "none" text, as it
  // isn't required to have rows or seats.
  const figures = { errors, warnings, capacity, expected };
  return (
    <PlxCollapsible
      title={texts.title}
      header={
        <>
          {marks}
          {item.isGeneralAdmission && <Badge variant="orin" text="GA" />}
          <span className="tw:text-sm tw:text-ink-soft">
            {expected === null ? t("counts", figures) : t("countsWithExpected", figures)}
          </span>
        </>
      }
    >
      {messages}
      {children.map((child) => (
        <Item key={child.code} item={child} />
      ))}
      {!children.length && !item.isGeneralAdmission && <p className="tw:text-ink-soft tw:italic">{texts.none}</p>}
    </PlxCollapsible>
  );
}
