/*
 * Starts a search for good posting times and offers what it finds as slots the user can take over.
 * A search has two stages: BestTimes starts a job on the server, then Recommendations polls that
 * job until it has a result or has failed. Each outcome is stored with the planning it was made
 * for, since the user can go on editing the post meanwhile. A job whose answer is no longer wanted
 * is abandoned on the server.
 */
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { isAtWork } from "@/kernel/api/at-work";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import { Spinner } from "@/kit/status/Spinner";
import { labelBefore } from "@/kit/values/labelled";
import { bestTimeJobQuery, BestTimesService, type BestTimeJobRequest } from "../posting-times";
import { toClockTime, type ComposerValues } from "./composer-values";

const HOUR = 3_600_000;

/**
 * The parts of the post that a search depends on. A change to any of them makes an earlier outcome
 * no longer fit; edits to other fields, such as the caption, don't.
 */
type Planning = Pick<BestTimeJobRequest, "accountIds" | "mediaKind" | "intent" | "eventId" | "seriesId">;

/**
 * Only the id that belongs to the chosen context is kept. With context "event" and `eventId` "42"
 * the result is 42 and a null `seriesId`, even if a series was picked earlier. Text that isn't a
 * number becomes null too.
 */
const planningOf = ({ accountIds, mediaKind, intent, context, eventId, seriesId }: ComposerValues): Planning => ({
  accountIds,
  mediaKind,
  intent,
  eventId: context === "event" ? Number(eventId) || null : null,
  seriesId: context === "series" ? Number(seriesId) || null : null,
});

/** The coming two weeks, from an hour on. */
function requestFor(planning: Planning): BestTimeJobRequest {
  // Both ends are counted from this one moment, so the window is exactly 336 hours, or 14 days. A
  // search at 10:00 UTC on the 1st runs from 11:00 that day to 11:00 on the 15th.
  const start = Date.now() + HOUR;
  return {
    ...planning,
    timezone: Intl.DateTimeFormat().resolvedOptions().timeZone || "UTC",
    windowStart: new Date(start).toISOString(),
    windowEnd: new Date(start + 336 * HOUR).toISOString(),
  };
}

interface BestTimesProps {
  brandId: string;
  values: ComposerValues;
  /** Gets the time as the user's clock will show it. */
  onUse: (clockTime: string) => void;
}

/** Finds the best times for the post as it is now. What was found for another accounts, kind or event isn't shown. */
export function BestTimes({ brandId, values, onUse }: BestTimesProps) {
  const { t } = useTranslation("socialPublish");
  const planning = planningOf(values);
  // `planningOf` returns a new object on each render, so plannings are compared as text. The order
  // of the accounts counts: [1, 2] and [2, 1] are different contexts.
  const context = JSON.stringify(planning);
  // Holds either the job that was started or the words for why none was, along with the planning
  // it belongs to.
  const [outcome, setOutcome] = useState<{ context: string; jobId?: number; words?: string }>();
  const start = useWrite({
    write: (request: BestTimeJobRequest, attempt) => BestTimesService.start(brandId, request, attempt),
    failure: t("postingTimes.recommendation.statuses.failed"),
  });

  // A running search keeps the values of the render it began in. This ref lets it see, after its
  // wait, what has changed since.
  const latest = useRef({ context, searches: 0, isOpen: true });
  useEffect(() => void (latest.current.context = context), [context]);
  useEffect(() => {
    const state = latest.current;
    // Set again on each mount because React's strict mode runs the cleanup and then the effect
    // once more on the same ref. Without this line the component would count as closed from then
    // on.
    state.isOpen = true;
    return () => void (state.isOpen = false);
  }, []);

  async function search() {
    if (!planning.accountIds.length) return;
    setOutcome(undefined);
    // Numbers this search. If a second one begins while the first still waits, the counter stands
    // at 2 and the first finds that its own 1 is out of date.
    const search = (latest.current.searches += 1);
    // Closing or a newer search is looked at first, so "context" is given only when this is still
    // the latest search and just the planning has changed.
    const whyAbandoned = () => {
      if (!latest.current.isOpen || latest.current.searches !== search) return "stale";
      return latest.current.context === context ? undefined : "context";
    };
    try {
      const { id } = await start(requestFor(planning));
      const reason = whyAbandoned();
      // The job already exists on the server at this point, so it is called off instead of being
      // dropped. Failing to do so makes no difference to the user and is ignored.
      if (reason) void BestTimesService.abandon(brandId, id, reason).catch(() => {});
      else setOutcome({ context, jobId: id });
    } catch (failure) {
      // The failure is claimed before the check, so this also happens for a search that nobody
      // waits for. Only its words are held back.
      const words = claimFailure(failure);
      if (!whyAbandoned()) setOutcome({ context, words });
    }
  }

  // An outcome for another planning is hidden, not deleted. Changing the post back brings it into
  // view again, unless a new search has begun.
  const current = outcome?.context === context ? outcome : undefined;
  return (
    <div className="tw:flex tw:flex-col tw:items-start tw:gap-3">
      <Button
        variant="tertiary"
        size="sm"
        disabled={!planning.accountIds.length}
        isLoading={start.isPending}
        startIcon={<Icon name="clock-2" size={16} />}
        onClick={() => void search()}
      >
        {t("composer.schedule.findBestTimes")}
      </Button>
      {current?.words && (
        <Callout role="alert" iconName="error-circle">
          {current.words}
        </Callout>
      )}
      {current?.jobId && <Recommendations brandId={brandId} jobId={current.jobId} onUse={onUse} />}
    </div>
  );
}

type RecommendationsProps = Omit<BestTimesProps, "values"> & { jobId: number };

function Recommendations({ brandId, jobId, onUse }: RecommendationsProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "postingTimes.recommendation" });
  const format = useFormat();
  // Asks again every 1.5 seconds while the job's status counts as at work.
  const job = usePolledQuery(bestTimeJobQuery(brandId, jobId), {
    isBusy: ({ status }) => isAtWork(status),
    every: 1500,
  });
  const { data } = job;
  // Checked before the result, so a job that failed or ran out of time never shows slots. The
  // job's own message wins over the general words, and only a cancelled job is called cancelled.
  if (job.isError || job.hasTimedOut || data?.status === "failed" || data?.status === "cancelled")
    return (
      <Callout role="alert" iconName="error-circle">
        {data?.errorMessage || t(`statuses.${data?.status === "cancelled" ? "cancelled" : "failed"}`)}
      </Callout>
    );
  // Also covers the time before the first answer, when there is no status yet and "queued" is
  // shown.
  if (!data?.result)
    return (
      <p className="tw:flex tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
        <Spinner label={t(`statuses.${data?.status ?? "queued"}`)} />
        <span aria-hidden>{t(`statuses.${data?.status ?? "queued"}`)}</span>
      </p>
    );
  // Slots keep the order the job gave them. Warnings are keyed by code and account together, so
  // the same warning can stand for two accounts.
  const { recommendedSlots, warnings } = data.result;
  return (
    <section aria-label={t("title")} className="tw:flex tw:w-full tw:flex-col tw:gap-2">
      <h3 className="tw:text-sm tw:font-medium">{t("title")}</h3>
      {recommendedSlots.map(({ startsAt, confidence, reasonCodes }) => (
        <SurfaceCard key={startsAt} className="tw:flex tw:flex-wrap tw:items-center tw:gap-3 tw:p-3 tw:md:p-3">
          <div className="tw:min-w-0 tw:grow">
            <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:font-medium">
              {format.shortMoment(startsAt)}
              <Badge
                size="small"
                variant={confidence === "high" ? "success" : "silver"}
                text={t(`confidence.${confidence}`)}
              />
            </p>
            <p className="tw:text-sm tw:text-ink-soft">
              {reasonCodes.map((reason) => t(`reasons.${reason}`)).join(" · ")}
            </p>
          </div>
          <Button variant="tertiary" size="sm" onClick={() => onUse(toClockTime(startsAt))}>
            {t("use")}
          </Button>
        </SurfaceCard>
      ))}
      {warnings.map(({ code, severity, accountId }) => (
        <Callout
          key={`${code} ${accountId}`}
          iconName={severity === "blocker" ? "error-circle" : severity === "warning" ? "warning" : "info"}
        >
          <span>
            <strong>{labelBefore(t(`severity.${severity}`))}</strong>
            {t(`warnings.${code}`)}
          </span>
        </Callout>
      ))}
    </section>
  );
}
