/*
 * Wraps the chart designer so that leaving it publishes the chart. An exit request first asks for
 * consent, then publishes, then tells the parent, with the panel marked busy throughout. Failures
 * end up in an alert, either explained or generic, and the designer stays open for another try.
 */
import { useEffect, useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { isAbortError } from "@/kernel/api/failures";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { askForAssistant } from "@/kernel/desktop";
import { Callout } from "@/kit/status/Callout";
import type { DesignerOptions } from "./chart-options";

interface SeatChartPublishPanelProps {
  publish: () => Promise<unknown>;
  onPublished: () => Promise<unknown>;
  renderDesigner: (options: DesignerOptions) => ReactNode;
  onBusyChange?: (isBusy: boolean) => void;
}

/** The failures whose messages are written for the organiser. */
const EXPLAINED = new Set<unknown>([
  "SEAT_MAP_CATEGORY_CONFLICT",
  "SEAT_MAP_DRAWING_INVALID",
  "SEAT_MAP_PUBLISH_NOT_ALLOWED",
  "SEAT_MAP_CHANGED_DURING_PUBLISH",
]);

/**
 * Looks in `response.data` first and in `data` only if that is missing. Undefined means there is
 * nothing fit to show, and the caller falls back to the generic error.
 */
function reasonOf(failure: unknown): string | null | undefined {
  if (typeof failure === "string") return failure;
  const { response, data } = readRecord(failure);
  const { code, message } = readRecord(readRecord(response).data ?? data);
  return EXPLAINED.has(code) ? readText(message) : undefined;
}

/** Leaving the designer publishes the chart, through the platform, which checks it against what is sold. */
export function SeatChartPublishPanel(props: SeatChartPublishPanelProps) {
  const { t } = useTranslation();
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState("");
  // A ref changes at once, while the state waits for a render, so two exit requests in a row start
  // one run.
  const isRunning = useRef(false);
  // The designer keeps the handler that it was first given. Null once the panel is gone.
  const latest = useRef<SeatChartPublishPanelProps | null>(null);
  useEffect(() => void (latest.current = props));
  // Reports idle before dropping the props, since a run still under way can't reach the parent
  // afterwards.
  useEffect(
    () => () => {
      latest.current?.onBusyChange?.(false);
      latest.current = null;
    },
    [],
  );

  function setRunning(isOn: boolean): void {
    isRunning.current = isOn;
    setBusy(isOn);
    latest.current?.onBusyChange?.(isOn);
  }

  async function exit(): Promise<void> {
    if (isRunning.current) return;
    setRunning(true);
    setError("");
    try {
      // A refusal rejects with an abort error, which skips publishing and is not shown. Reading
      // `latest` anew at each step means that nothing more is called once the panel is gone.
      await askForAssistant();
      await latest.current?.publish();
      await latest.current?.onPublished();
    } catch (failure) {
      if (!isAbortError(failure)) setError(reasonOf(failure) || t("genericError"));
    }
    // Reached after success and failure alike, so the user can try again.
    setRunning(false);
  }

  return (
    <div aria-busy={isBusy} className="tw:flex tw:flex-col tw:gap-3">
      <p className="tw:text-ink-soft">
        {t("seatMapSaveAndExitPublishes")} {isBusy && <output>{t("saving")}</output>}
      </p>
      {error && (
        <div role="alert">
          <Callout iconName="error-circle">{error}</Callout>
        </div>
      )}
      <div inert={isBusy}>
        {/* oxlint-disable-next-line react/refs -- the handler is only handed on */}
        {props.renderDesigner({ features: { disabled: ["publishing"] }, onExitRequested: () => void exit() })}
      </div>
    </div>
  );
}
