/*
 * Shows a driver one day of pickups and shuttle runs behind a token link and lets them mark each
 * trip. The query hands the day it has read to `withNights`, which adds trips of the neighbouring
 * days, so the drawing code works on one merged page. `Day` groups that page by date and sends
 * marks through `useLinkAction`. A pickup mark is patched into the cached view at once and taken
 * back when sending fails, while a run mark waits for the answer. The query is repeated every
 * thirty seconds to pick up what others have changed.
 */
import { keepPreviousData } from "@tanstack/react-query";
import { Fragment, useState } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { dayNow } from "@/artists/event-clock";
import { useChosenDay } from "@/artists/useChosenDay";
import { linkClient } from "@/kernel/api/api-client";
import { isPassingFailure, isVersionConflict } from "@/kernel/api/failures";
import { list, optional, pageList, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { patchQuery } from "@/kernel/cache/patch";
import { toDayText } from "@/kernel/format/dates";
import { useFormat } from "@/kernel/format/useFormat";
import { claimFailure } from "@/kernel/form/untold-failures";
import { eveningOf, shiftClock } from "@/kernel/format/wall-clock";
import type { Attempt } from "@/kernel/form/useWrite";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { shiftTimes } from "@/people/shift-times";
import { Organiser } from "@/portals/OrganiserMark";
import { PublicHeader } from "@/portals/PublicFrame";
import { linkPath, tokenLinkQuery, type TokenLinkView } from "@/portals/token-link";
import { TokenPage } from "@/portals/TokenPage";
import { useLinkAction } from "@/portals/useLinkAction";
import {
  isInSmallHours,
  nextPickupStatus,
  Pickup,
  Shuttle,
  withMark,
  type PickupMark,
  type ShuttleRun,
} from "./ground-day";
import { nextRunStatus, pickupMarkBody, pickupStatusIn, runMarkBody, runStatusIn, type RunMarkInput } from "./marks";
import { PickupRow } from "./PickupRow";
import { ShuttleCard } from "./ShuttleCard";

/**
 * Answers for the neighbouring days are read by this same shape. The type below is inferred from
 * it, so a field changed here changes in both places.
 */
const DriverDay = record({
  organiser: optional(Organiser),
  event: optional(record({ name: text })),
  /** Null for a link that shows every trip. */
  driverName: optional(text),
  day: text,
  /** Those on which there is something to drive. */
  days: list(text),
  pickups: pageList(Pickup),
  shuttles: pageList(Shuttle),
});
type DriverDay = Infer<typeof DriverDay>;

/**
 * Null when neither time is known, so whoever calls this has to deal with that.
 */
const timeOf = ({ pickupAt, arrivesAt }: Pickup) => pickupAt ?? arrivesAt;
const dayAfter = (day: string) => shiftClock(day, { days: 1 });

/**
 * A day with its night: what is driven after midnight, or else the driver goes home before. On the new day, who is still
 * in the car stands first, and until five so does all that is left of the evening before.
 */
async function withNights(token: string, page: DriverDay, isToday: boolean, signal: AbortSignal): Promise<DriverDay> {
  // A day that is false or undefined costs no request: the empty lists let the merging below go on
  // without checks.
  async function read(day: string | false | undefined) {
    if (!day) return { pickups: [], shuttles: [] };
    const answer = await linkClient.get(linkPath("driver-day", token), { params: { day }, signal });
    return readAnswer(DriverDay, answer);
  }
  // The day before is the nearest earlier one with trips, which need not be yesterday, and
  // `findLast` finds it only if `page.days` runs in ascending order. The day after has to be the
  // very next date. With trips on the 3rd, 5th and 7th and the 5th open as today, the 3rd is read
  // and the 7th isn't. If either read fails, the whole page fails with it.
  const [before, next] = await Promise.all([
    read(isToday && page.days.findLast((day) => day < page.day)),
    read(page.days.find((day) => day === dayAfter(page.day))),
  ]);
  const tonight = dayNow();
  // A trip without a time never counts as one of tonight.
  const isOfTonight = (time: string | null) => !!time && eveningOf(time) === tonight;
  // Filters the runs within each route, then drops the routes left without one, so that no card
  // without runs is added from a neighbouring day.
  const runsOf = ({ shuttles }: Pick<DriverDay, "shuttles">, isShown: (run: ShuttleRun) => boolean) =>
    shuttles.map(({ route, runs }) => ({ route, runs: runs.filter(isShown) })).filter(({ runs }) => runs.length > 0);
  // The order is that of driving: the evening before, the day itself, the night after. From the
  // day before, a pickup that is en route stays whatever its time, a completed one goes, and the
  // others stay only while it is still their evening. The page's own trips are not filtered.
  return {
    ...page,
    pickups: [
      ...before.pickups.filter(
        (pickup) => pickup.status === "en_route" || (pickup.status !== "completed" && isOfTonight(timeOf(pickup))),
      ),
      ...page.pickups,
      ...next.pickups.filter((pickup) => isInSmallHours(timeOf(pickup))),
    ],
    shuttles: [
      ...runsOf(before, ({ status, startsAt }) => status !== "arrived" && isOfTonight(startsAt)),
      ...page.shuttles,
      ...runsOf(next, ({ startsAt }) => isInSmallHours(startsAt)),
    ],
  };
}

/**
 * Without a chosen day no parameter is sent, and the `day` in the answer tells which one is shown.
 */
const driverDayQuery = (token: string, day?: string) => ({
  ...tokenLinkQuery({
    kind: "driver-day",
    token,
    of: DriverDay,
    params: day ? { day } : undefined,
    // No chosen day counts as today, and so does the device's own date. Only then does
    // `withNights` look back at the evening before.
    complete: async (page, signal) => withNights(token, page, !day || day === toDayText(new Date()), signal),
  }),
  refetchInterval: 30_000,
  // The day before stays in sight until the new one is there.
  placeholderData: keepPreviousData,
});
type DriverDayQuery = ReturnType<typeof driverDayQuery>;

/** A driver's own day, on their phone and without an account. */
export function DriverDayPage() {
  const { t } = useTranslation("eventManagement");
  const { token = "" } = useParams();
  const [day, setDay] = useChosenDay();
  // The same query object goes to `TokenPage` and to `Day`, as `Day` patches the cache under its
  // `queryKey`.
  const link = driverDayQuery(token, day);
  // Used both for a link that isn't found and for one that is closed, so the two read the same to
  // the driver.
  const unavailable: [string] = [t("logistics.errors.link_unavailable")];
  return (
    <TokenPage
      keepsLastPage
      link={link}
      closedIcon="link"
      texts={{
        loading: t("driverPage.loading"),
        failed: [t("driverPage.failed")],
        notFound: unavailable,
        closed: () => unavailable,
      }}
    >
      {(page) => <Day link={link} token={token} page={page} onDay={setDay} />}
    </TokenPage>
  );
}

interface DayProps {
  link: DriverDayQuery;
  token: string;
  page: DriverDay;
  onDay: (day: string) => void;
}

/**
 * Tries after the first one, so a tap is posted three times at most.
 */
const RETRIES = 2;

/** On the road an answer is easily lost. The same tap, sent again, counts once. */
async function send(path: string, body: object, { key }: Attempt, tries = RETRIES): Promise<unknown> {
  try {
    return await linkClient.post(path, { ...body, idempotency_key: key });
  } catch (failure) {
    // Failures that don't pass by themselves are thrown at once, and so is the last one when no
    // tries are left. Otherwise the next try comes a second later.
    if (!tries || !isPassingFailure(failure)) throw failure;
    await new Promise((wait) => setTimeout(wait, 1000));
    // The key has to stay the same, or the tries would no longer be recognisable as one tap.
    // `send` reads nothing but the key, so the empty headers only complete the `Attempt`.
    return send(path, body, { key, headers: {} }, tries - 1);
  }
}

function Day({ link, token, page, onDay }: DayProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "driverPage" });
  const format = useFormat();
  const path = `${linkPath("driver-day", token)}/marks`;
  const [isUnsaved, setUnsaved] = useState(false);

  // Changes the page only in a view that is active. A view in another state, or none in the cache,
  // stays as it is.
  function show(change: (shown: DriverDay) => DriverDay) {
    patchQuery<TokenLinkView<DriverDay>>(
      link.queryKey,
      (view) => view && (view.state === "active" ? { ...view, page: change(view.page) } : view),
    );
  }

  // The office or another driver may have been faster than a page that has been in a pocket.
  const markPickup = useLinkAction({
    link,
    goesBy: (shown, { pickup }: { pickup: Pickup; mark: PickupMark }) => pickupStatusIn(shown, pickup),
    isUrgent: true,
    async write({ pickup, mark }, attempt) {
      // Comes before the post, so that the tap shows even while the answer is slow.
      show((shown) => ({ ...shown, pickups: withMark(shown.pickups, pickup, mark) }));
      try {
        return await send(path, pickupMarkBody(pickup.id, mark), attempt);
      } catch (failure) {
        // Puts back the pickup as it was when tapped, and only that one, so changes to other
        // pickups in the meantime are kept. The failure is thrown on, or the caller would take the
        // mark for saved.
        show((shown) => ({ ...shown, pickups: shown.pickups.map((each) => (each.id === pickup.id ? pickup : each)) }));
        throw failure;
      }
    },
    // The expected status is worked out from the pickup as it was tapped. Taken from the page's
    // current status, it would move along with the page and never be reached.
    isDone: (shown, { pickup, mark }) => pickupStatusIn(shown, pickup) === nextPickupStatus(pickup.status, mark),
  });
  const markRun = useLinkAction({
    link,
    goesBy: runStatusIn,
    isUrgent: true,
    // A run isn't patched ahead of the answer, so there is nothing to put back on failure.
    write: (input: RunMarkInput, attempt) => send(path, runMarkBody(input), attempt),
    isDone: (shown, input) => runStatusIn(shown, input) === nextRunStatus(input),
  });

  /** What wasn't saved stays in sight until a later tap is. */
  function tell(outcome: Promise<unknown>) {
    outcome.then(
      () => setUnsaved(false),
      (failure: unknown) => {
        // A version conflict takes the warning away, as the page was merely behind. Any other
        // failure is claimed here, because the callout tells the driver about it.
        const isBehind = isVersionConflict(failure);
        if (!isBehind) claimFailure(failure);
        setUnsaved(!isBehind);
      },
    );
  }

  const { pickups, shuttles, day, driverName } = page;
  const next = dayAfter(day);
  // The first ten characters of a time are its date. A pickup without a time is listed under the
  // shown day.
  const dayOfPickup = (pickup: Pickup) => timeOf(pickup)?.slice(0, 10) ?? day;
  // A route is drawn as one card, so its first run decides the date for all of them.
  const dayOfShuttle = ({ runs }: DriverDay["shuttles"][number]) => runs[0]?.startsAt.slice(0, 10) ?? day;
  // Each date gets one section. Sorting as text puts the dates in order of time.
  const daysShown = [...new Set([...pickups.map(dayOfPickup), ...shuttles.map(dayOfShuttle)])].toSorted();
  // One that is called off stays in sight, so that nobody drives there.
  const toDrive = pickups.filter((pickup) => {
    // Times are compared as text, from `day` up to but not including `next`. With the 5th shown, a
    // pickup at 00:30 on the 6th is listed but left out of the summary. One without a time gets
    // `day` itself and is therefore counted.
    const time = timeOf(pickup) ?? day;
    return pickup.status !== "cancelled" && time >= day && time < next;
  });
  const { dayLabel } = shiftTimes(format);
  // The shown day is added because it may have no trips and so be absent from `page.days`; the
  // select would then have no option to show as its value.
  const days = [...new Set([...page.days, day])].toSorted().map((value) => ({ value, label: dayLabel(value) }));
  // The heading is left out only when the first section is the shown day, which the select already
  // names. Trips merged in from a neighbouring date get a heading, so they can't be mistaken for
  // trips of this day.
  function tripsOn(date: string, isFirst: boolean) {
    const shown = pickups.filter((pickup) => dayOfPickup(pickup) === date);
    return (
      <Fragment key={date}>
        {!(isFirst && date === day) && <h2 className="tw:text-lg tw:font-semibold">{dayLabel(date)}</h2>}
        {shown.length > 0 && (
          <ul className="tw:divide-y tw:divide-line">
            {shown.map((pickup) => (
              <PickupRow
                large
                canMark
                hidesDriver={!!driverName}
                key={pickup.id}
                pickup={pickup}
                isMarking={markPickup.pendingInput?.pickup.id === pickup.id}
                onMark={(mark) => tell(markPickup({ pickup, mark }))}
              />
            ))}
          </ul>
        )}
        {shuttles
          .filter((shuttle) => dayOfShuttle(shuttle) === date)
          .map((shuttle) => (
            <ShuttleCard
              large
              canMark
              hidesDriver={!!driverName}
              key={shuttle.route.id}
              shuttle={shuttle}
              isMarking={markRun.isPending}
              onMark={(run, mark, passengers) => tell(markRun({ route: shuttle.route, run, mark, passengers }))}
            />
          ))}
      </Fragment>
    );
  }
  return (
    <>
      <PublicHeader
        organiser={page.organiser}
        title={driverName ? t("titleFor", { name: driverName }) : t("title")}
        facts={[page.event?.name]}
      />
      <Select
        ariaLabel={t("day")}
        options={days}
        value={days.find(({ value }) => value === day) ?? null}
        onChange={(option) => option && onDay(option.value)}
      />
      {isUnsaved && (
        <Callout iconName="warning" role="alert" className="tw:sticky tw:top-3 tw:z-(--z-sticky) tw:shadow-floating">
          {t("notSaved")}
        </Callout>
      )}
      {!pickups.length && !shuttles.length && (
        <EmptyState iconName="calendar-2" title={t("emptyTitle")} description={t("emptyBody")} />
      )}
      {toDrive.length > 0 && <p>{t("summary", { count: toDrive.length, first: format.clock(timeOf(toDrive[0]!)) })}</p>}
      {daysShown.map((date, at) => tripsOn(date, at === 0))}
      {pickups.length + shuttles.length > 0 && <p className="tw:text-sm tw:text-ink-soft">{t("help")}</p>}
    </>
  );
}
