/*
 * Fills the window with a display that polls a desk link for the running day and draws one card
 * for each stage. The query's result drives it all: `useLiveNow` makes the clock from it,
 * `stageNowNext` turns day and clock into stages, and the panels follow from whether there is
 * data, an error or an ended link. After a failed poll the last answer stays on show with a note
 * of when it was read, whereas an ended link takes it away.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import type { CSSProperties } from "react";
import { linkClient } from "@/kernel/api/api-client";
import { failureCode } from "@/kernel/api/failures";
import { readAnswer } from "@/kernel/api/record";
import { holdsSecret } from "@/kernel/cache/query-options";
import { keyOfPath } from "@/kernel/cache/refresh";
import { useDocumentTitle } from "@/kernel/document-title";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LiveShowDay } from "@/people/cues";
import { clockNumber, stageNowNext } from "@/people/stage-now-next";
import { useLiveNow } from "@/people/useLiveNow";
import { useSmallItemsLabels } from "@/people/useSmallItemsLabels";
import { OrganiserMark } from "@/portals/OrganiserMark";
import { linkPath } from "@/portals/token-link";
import type { DeskLinkPageData } from "../links/desk-link";
import { BackstageStageCard } from "./BackstageStageCard";

/**
 * Serves as both the pause between polls and the deadline of each request, so one poll isn't
 * waited for much longer than the next is due.
 */
const INTERVAL_MS = 10_000;
/**
 * Goes by the prefix alone, so every code that starts with `link_` counts as ended. A failure
 * without a code gives undefined, which `!!` turns into false.
 */
const isLinkEnded = (failure: unknown): boolean => !!failureCode(failure)?.startsWith("link_");

function nowNextQuery(token: string) {
  const path = `${linkPath("desk", token)}/now-next`;
  return queryOptions({
    queryKey: keyOfPath(path),
    queryFn: async () => readAnswer(LiveShowDay, await linkClient.get(path, { deadline: INTERVAL_MS })),
    // Ordinary failures keep the polling going, so an unattended display recovers without a press.
    // Only an ended link returns false, which stops the interval.
    refetchInterval: ({ state }) => !isLinkEnded(state.error) && INTERVAL_MS,
    ...holdsSecret,
  });
}

/** A display beside the stage: the event's clock, and what is on and next. */
export function BackstageScreen({ token, page }: { token: string; page: DeskLinkPageData }) {
  const { organiser, event, desk } = page;
  useDocumentTitle(event.name);
  const { t, clockLabel, instantLabel } = useSmallItemsLabels();
  const live = useQuery(nowNextQuery(token));
  const { data: lastRead, dataUpdatedAt, error, isError, isFetching, refetch } = live;
  const isStopped = isLinkEnded(error);
  // A failed refetch leaves the query's earlier data in place beside the error. It is dropped here
  // for an ended link, so that the clock and the stages vanish instead of staying up as stale.
  const data = isStopped ? undefined : lastRead;
  // Date-time text, of which the header cuts out characters 11 to 16 for `dateTime`:
  // "2026-01-01T10:05:00" gives "10:05".
  const now = useLiveNow(live, event.timezone);
  // Can be empty with data as well as without it, so the markup checks `data` too before it says
  // that there are no stages. Up to three stages stand in one row on wide screens; more are split
  // over two, so that 5 stages give ceil(5 / 2) = 3 columns.
  const stages = data ? stageNowNext(data, clockNumber(now)) : [];

  return (
    <section
      aria-label={event.name}
      data-walkthrough="em-backstage-screen"
      className="tw:fixed tw:inset-0 tw:flex tw:flex-col tw:gap-4 tw:overflow-auto tw:bg-surface tw:p-4 tw:sm:gap-6 tw:sm:p-8"
    >
      <header className="tw:flex tw:max-sm:flex-wrap tw:items-center tw:justify-between tw:gap-4">
        <div className="tw:min-w-0">
          <OrganiserMark organiser={organiser} />
          <h1 className="tw:mt-2 tw:mb-0 tw:text-2xl tw:font-semibold tw:tracking-tight tw:wrap-anywhere">
            {event.name}
          </h1>
          <p className="tw:text-ink-soft">{desk.stage?.name || t("screen.everyStage")}</p>
        </div>
        {data && (
          <time
            dateTime={now.slice(11, 16)}
            className="tw:shrink-0 tw:text-5xl tw:font-semibold tw:tabular-nums tw:sm:text-7xl"
          >
            <span className="tw:sr-only">{t("screen.clockLabel")} </span>
            {clockLabel(now)}
          </time>
        )}
      </header>
      {!data && !isError && <LoadingPanel title={t("screen.loading")} />}
      {isStopped && (
        <EmptyState
          role="alert"
          iconName="clock-2"
          titleAs="h2"
          title={t("screen.stoppedTitle")}
          description={t("screen.stoppedBody")}
        />
      )}
      {!data && isError && !isStopped && (
        <EmptyState
          role="alert"
          iconName="warning"
          titleAs="h2"
          title={t("screen.errorTitle")}
          description={t("screen.errorBody")}
          actions={
            <Button variant="tertiary" isLoading={isFetching} onClick={() => void refetch()}>
              {t("tryAgain", { ns: "common" })}
            </Button>
          }
        />
      )}
      {data && !stages.length && (
        <EmptyState
          iconName="clock-2"
          titleAs="h2"
          title={t("screen.noStagesTitle")}
          description={t("screen.noStagesBody")}
        />
      )}
      {stages.length > 0 && (
        <div
          style={{ "--across": stages.length > 3 ? Math.ceil(stages.length / 2) : stages.length } as CSSProperties}
          className="tw:grid tw:grow tw:gap-4 tw:md:auto-rows-fr tw:md:grid-cols-[repeat(var(--across),minmax(0,1fr))]"
        >
          {stages.map((stage) => (
            <BackstageStageCard key={stage.id} stage={stage} now={clockNumber(now)} large={stages.length <= 4} />
          ))}
        </div>
      )}
      {data && isError && (
        <output className="tw:text-ink-soft">
          {t("screen.stale", { when: instantLabel(new Date(dataUpdatedAt).toISOString()) })}
        </output>
      )}
    </section>
  );
}
