/*
 * Embeds the seating provider's chart or its designer in a div and ties its life to React's. Embed
 * loads the script and a fresh designer key, calls the `show` it was given, and keeps the returned
 * object to refresh, clear and destroy it. ProviderChart and ProviderDesigner differ in what they
 * show and in whether they pass a revision and a cleared state.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useId, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import { appConfig } from "@/kernel/config";
import { loadScript } from "@/kit/browser/load-script";
import { Callout } from "@/kit/status/Callout";
import { RetryPanel } from "@/kit/status/RetryPanel";
import type { ChartOptions, DesignerOptions, Embedded } from "./chart-options";
import { designerQuery, seatChartQuery } from "./chart-service";
import { showChart, showDesigner, type Place, type Seatsio } from "./seatsio";

async function loadSeatsio(): Promise<Seatsio> {
  // The global is what proves the script ready, and the non-null assertion below relies on it.
  await loadScript(appConfig.SEAT_CHART_SCRIPT, { isReady: () => !!window.seatsio });
  return window.seatsio!;
}

interface EmbedProps {
  eventId: string;
  show: (seatsio: Seatsio, place: Place) => Embedded;
  /** Another number has it load again, keeping what is picked. */
  revision?: number;
  isCleared?: boolean;
}

/** A place in which the provider's script draws, once for each mount. */
function Embed({ eventId, show, revision, isCleared }: EmbedProps) {
  const { t } = useTranslation("events", { keyPrefix: "seatMap" });
  const divId = useId();
  const [embedded, setEmbedded] = useState<Embedded>();
  const [tries, setTries] = useState(0);
  const [hasFailed, setFailed] = useState(false);
  // `show` is a new function on each render. As an effect event it can be called in its latest
  // form without being a dependency, which would otherwise redraw the chart every time.
  const showIn = useEffectEvent(show);

  useEffect(() => {
    if (!appConfig.SEAT_CHART_SCRIPT) return undefined;
    let isGone = false;
    let shown: Embedded | undefined;
    // The key is asked for anew on each run, and with gcTime 0 it doesn't linger in the query
    // cache.
    Promise.all([loadSeatsio(), queryClient.fetchQuery({ ...designerQuery(eventId), staleTime: 0, gcTime: 0 })])
      .then(([seatsio, { designerKey: secretKey }]) => {
        if (!isGone) setEmbedded((shown = showIn(seatsio, { divId, secretKey })));
      })
      .catch(() => setFailed(true));
    // If the mount ends while loading, isGone keeps the late answer from drawing; if it is already
    // drawn, it is destroyed. A retry raises `tries` and so passes through here too.
    return () => {
      isGone = true;
      shown?.destroy();
    };
  }, [eventId, divId, tries]);
  // Also runs once when the embedded object first arrives. Before that, optional chaining skips
  // the whole line, catch included.
  useEffect(() => void embedded?.refresh().catch(() => setFailed(true)), [embedded, revision]);
  useEffect(() => void (isCleared && embedded?.clearSelection?.()), [embedded, isCleared]);

  function retry(): void {
    setFailed(false);
    setTries(tries + 1);
  }

  if (!appConfig.SEAT_CHART_SCRIPT) return <Callout iconName="warning">{t("noProvider")}</Callout>;
  return (
    <div className="tw:min-w-0 tw:rounded-card tw:border tw:border-line">
      {hasFailed && <RetryPanel title={t("chartFailed")} onRetry={retry} />}
      <div id={divId} hidden={hasFailed} className="tw:h-[65dvh] tw:min-h-64" />
    </div>
  );
}

/** The provider's chart. It follows every change of the event's chart, and empties its selection when `selected` does. */
export function ProviderChart({ eventId, ...options }: ChartOptions & { eventId: string }) {
  const { dataUpdatedAt } = useQuery(seatChartQuery(eventId));
  // The drawn chart keeps the callback it was given when shown, so that callback reads the current
  // options from here.
  const latest = useRef(options);
  useEffect(() => void (latest.current = options));
  // Another chartEventId remounts Embed and draws a new chart. An undefined `selected` doesn't
  // count as cleared; only an empty array does.
  return (
    <Embed
      key={options.chartEventId}
      eventId={eventId}
      revision={dataUpdatedAt}
      isCleared={options.selected?.length === 0}
      show={(seatsio, place) =>
        showChart(seatsio, place, {
          ...options,
          onSelectionChange: (seats) => latest.current.onSelectionChange(seats),
        })
      }
    />
  );
}

export const ProviderDesigner = ({ eventId, ...options }: DesignerOptions & { eventId: string; chartKey: string }) => (
  <Embed eventId={eventId} show={(seatsio, place) => showDesigner(seatsio, { ...place, ...options })} />
);
