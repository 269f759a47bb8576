/*
 * Shows one recorded run: its prompt, its start, why it ended and what it used, followed by its
 * events in recorded order. Neighbouring pieces of text are joined first, and then each event is
 * drawn by a row that picks its look from the event's type. Events are loose records, so their
 * text fields are read through a helper that falls back to an empty string.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { textOrNull } from "../../protocol/outside-value";
import type { PlainRecord, StoredRun } from "../../protocol/run-records";
import { runReasonLabel, tokensLine } from "../log/log-labels";

const BOX = "tw:rounded-control tw:px-2.5 tw:py-1.5";

/** Text was recorded word by word, as it streamed; it is read as a whole. */
function withWholeTexts(events: PlainRecord[]): PlainRecord[] {
  // Holds copies of the events. The text of the last one is extended below, and without copies
  // that would change the caller's own records and lengthen them again on each render.
  const joined: PlainRecord[] = [];
  for (const event of events) {
    const last = joined.at(-1);
    // Only neighbours are joined: "Hel", "lo", a tool call and "Done" become "Hello", the tool
    // call and "Done". `join` treats a missing text as empty, where `+` would write "undefined".
    if (event.type === "text_delta" && last?.type === "text_delta") last.text = [last.text, event.text].join("");
    else joined.push({ ...event });
  }
  return joined;
}

export function PastRunDetail({ metadata: { prompt, startedAt, reason, usage }, events, screenshots }: StoredRun) {
  const { moment } = useFormat();
  return (
    <div className="tw:flex tw:flex-col tw:gap-2 tw:text-xs tw:wrap-anywhere">
      <div className="tw:rounded-card tw:bg-sunken tw:px-3 tw:py-2">
        <p className="tw:text-base tw:font-medium tw:whitespace-pre-wrap">{prompt}</p>
        <p className="tw:text-ink-soft">
          {moment(startedAt)}
          {reason && ` · ${runReasonLabel(reason).label}`}
          {usage && ` - ${tokensLine(usage)}`}
        </p>
      </div>
      {withWholeTexts(events).map((event, index) => (
        <PastRunEventRow key={index} event={event} screenshots={screenshots} />
      ))}
    </div>
  );
}

function PastRunEventRow({ event, screenshots }: { event: PlainRecord; screenshots: StoredRun["screenshots"] }) {
  const { t } = useTranslation("agent");
  // Keeps a row from failing when the record lacks the field or holds something other than text.
  const text = (field: string) => textOrNull(event[field]) ?? "";
  switch (event.type) {
    case "text_delta":
      return <p className="tw:text-sm tw:whitespace-pre-wrap">{text("text")}</p>;
    case "tool_use":
      return (
        <div className={cn(BOX, "tw:border tw:border-line")}>
          <p className="tw:font-medium">→ {text("toolName")}</p>
          <pre className="tw:overflow-x-auto tw:font-mono tw:text-2xs tw:text-ink-soft">
            {JSON.stringify(event.input ?? {})}
          </pre>
        </div>
      );
    case "tool_result": {
      // The event carries only a path; the picture itself is stored in `screenshots` under that
      // path, as base64. If the lookup yields no text, the row is drawn without an image.
      const screenshot = textOrNull(screenshots[text("screenshot_path")]);
      return (
        <div
          className={cn(BOX, event.ok ? "tw:bg-positive-soft tw:text-positive" : "tw:bg-danger-soft tw:text-danger")}
        >
          <p className="tw:flex tw:gap-1.5">
            <Icon name={event.ok ? "tick-circle" : "error-circle"} size={14} />
            {text("summary").slice(0, 200)}
          </p>
          {text("error") && <p>{text("error")}</p>}
          {screenshot && (
            <img
              src={`data:image/png;base64,${screenshot}`}
              alt={t("log.screenshotAlt")}
              className="tw:my-1 tw:w-full tw:rounded-tag"
            />
          )}
        </div>
      );
    }
    case "awaiting_approval":
      return (
        <p className={cn(BOX, "tw:bg-caution-soft tw:text-caution")}>
          {t("history.approvalRequested", { toolName: text("toolName") })}
        </p>
      );
    case "done":
      return <p className="tw:text-positive">{t("history.done", { reason: text("reason") })}</p>;
    case "error":
      return <p className="tw:text-danger">{t("history.error", { message: text("message") })}</p>;
    default:
      // A recorded event of another type gets no row, and the rest of the run is still shown.
      return null;
  }
}
