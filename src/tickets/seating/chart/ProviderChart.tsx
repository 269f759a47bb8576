import { useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { appConfig } from "@/kernel/config";
import { loadScript } from "@/kit/browser/load-script";
import { Callout } from "@/kit/status/Callout";
import { RetryPanel } from "@/kit/status/RetryPanel";
import type { ChartOptions, DesignerOptions, Embedded, SeatCharts } from "./chart-script";
import { seatChartQuery } from "./chart-service";

declare global {
  interface Window {
    seatCharts?: SeatCharts;
  }
}

async function loadSeatCharts(): Promise<SeatCharts> {
  if (!window.seatCharts) await loadScript(appConfig.SEAT_CHART_SCRIPT);
  return window.seatCharts!;
}

interface EmbedProps {
  show: (charts: SeatCharts, container: HTMLElement) => Embedded;
  /** Another number has it load again, keeping what is picked. */
  revision?: number;
  isCleared?: boolean;
}

/** A place in which the provider's script draws, once for each mount. */
function Embed({ show, revision, isCleared }: EmbedProps) {
  const { t } = useTranslation("events", { keyPrefix: "seatMap" });
  const container = useRef<HTMLDivElement>(null);
  const [embedded, setEmbedded] = useState<Embedded>();
  const [tries, setTries] = useState(0);
  const [hasFailed, setFailed] = useState(false);
  const showIn = useEffectEvent(show);

  useEffect(() => {
    if (!appConfig.SEAT_CHART_SCRIPT) return undefined;
    let isGone = false;
    let shown: Embedded | undefined;
    loadSeatCharts()
      .then((charts) => isGone || setEmbedded((shown = showIn(charts, container.current!))))
      .catch(() => setFailed(true));
    return () => {
      isGone = true;
      shown?.destroy();
    };
  }, [tries]);
  useEffect(() => void embedded?.refresh().catch(() => setFailed(true)), [embedded, revision]);
  useEffect(() => void (isCleared && embedded?.clearSelection?.()), [embedded, isCleared]);

  function retry(): void {
    setFailed(false);
    setTries(tries + 1);
  }

  if (!appConfig.SEAT_CHART_SCRIPT) return <Callout iconName="warning">{t("noProvider")}</Callout>;
  return (
    <div className="tw:min-h-64 tw:min-w-0 tw:rounded-card tw:border tw:border-line">
      {hasFailed && <RetryPanel title={t("chartFailed")} onRetry={retry} />}
      <div ref={container} hidden={hasFailed} />
    </div>
  );
}

/** The provider's chart. It follows every change of the event's chart, and empties its selection when `selected` does. */
export function ProviderChart({ eventId, ...options }: ChartOptions & { eventId: string }) {
  const { dataUpdatedAt } = useQuery(seatChartQuery(eventId));
  const latest = useRef(options);
  useEffect(() => void (latest.current = options));
  return (
    <Embed
      key={options.chartEventId}
      revision={dataUpdatedAt}
      isCleared={options.selected?.length === 0}
      show={(charts, container) =>
        charts.showChart(container, {
          ...options,
          onSelectionChange: (seats) => latest.current.onSelectionChange(seats),
        })
      }
    />
  );
}

export const ProviderDesigner = (options: DesignerOptions & { chartKey: string; designerKey: string }) => (
  <Embed show={(charts, container) => charts.showDesigner(container, options)} />
);
