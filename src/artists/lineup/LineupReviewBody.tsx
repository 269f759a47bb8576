/*
 * Renders a review as totals, a list of changed entries and a list of set changes.
 * `LineupReviewBody` puts the two lists together, and both are exported to stand alone as well.
 * The notes beside the entries depend on the time of rendering, since an announcement that is
 * still to come reads differently from one that has passed.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { isToCome } from "../event-clock";
import { writeSetTime } from "./change-email";
import { lineupQuery, type EntryChange, type LineupReview, type LineupSet, type PublishChanges } from "./lineup";
import { isSameSlot, joinChanges } from "./untold-changes";

/**
 * Kinds of change without a look of their own fall back to `pending`, and their badge text to
 * `review.kinds.changed`, so an unknown kind still renders.
 */
const LOOKS: Record<string, BadgeVariant> = { shown: "success", hidden: "danger" };

/** What a publish would make public, change and take away. */
export function LineupReviewBody({ review }: { review: LineupReview }) {
  const { t } = useTranslation("eventLineup");
  const { changes, performerCount: acts, setCount: sets } = review;
  const { entries } = changes;
  // With no act and no set left, the totals and lists are skipped. A live line-up is told that
  // nobody is left on it, any other that there is nothing to publish.
  if (!acts && !sets) return <Callout>{t(review.isLive ? "review.nobodyLeft" : "review.nothing")}</Callout>;
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <p>{t("review.totals", { acts: t("counts.acts", { count: acts }), sets: t("counts.sets", { count: sets }) })}</p>
      {!changes.hasChanges && review.isLive && <Callout iconName="tick-circle">{t("review.noChanges")}</Callout>}
      {entries.length > 0 && <EntryChanges entries={entries} />}
      <SetChanges changes={changes} />
    </div>
  );
}

/** The sets that a publish would move or take away. */
export function SetChanges({ changes }: { changes: Omit<PublishChanges, "isFirstPublish"> }) {
  const { t } = useTranslation("eventLineup");
  const format = useFormat();
  // Passing `null` means that there are no earlier changes to join with. What the call adds is the
  // pairing within one publish: in the tests a title removed at 18:00 and added at 20:00 comes out
  // as a single move.
  const { setsMoved, setsAdded, setsRemoved } = joinChanges(null, { isFirstPublish: false, ...changes }, []);
  const timeOf = (set: LineupSet) => writeSetTime(set, format.locale, t("row.noSetTime"));
  // Added sets get no line of their own here. A removed set gets one if it had a start time and no
  // added set takes the same slot, so a slot that passes from one shown act to another isn't
  // reported as gone.
  const setLines = [
    ...setsMoved.map(({ title, from, to }) => t("email.moved", { title, from: timeOf(from), to: timeOf(to) })),
    // Such as a talk that somebody who isn't shown gives now.
    ...setsRemoved
      .filter((set) => set.startsAt && !setsAdded.some((added) => isSameSlot(added, set)))
      .map((set) => t("email.removedSet", { title: set.title, when: timeOf(set) })),
  ];
  if (!setLines.length) return null;
  return (
    <Part title={t("review.moved")}>
      <ul>
        {setLines.map((line, place) => (
          <li key={place} className="tw:py-1 tw:text-sm">
            {line}
          </li>
        ))}
      </ul>
    </Part>
  );
}

/** Each act and session that a publish would show, change or take away. */
export function EntryChanges({ entries }: { entries: EntryChange[] }) {
  const { t } = useTranslation("eventLineup");
  return (
    <ul aria-label={t("review.changes")} className="tw:flex tw:flex-col">
      {entries.map((entry) => (
        <li
          key={entry.key}
          className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1 tw:border-t tw:border-line tw:py-2.5 tw:first:border-0"
        >
          <span className="tw:grow tw:font-medium tw:wrap-anywhere">{entry.name}</span>
          <span className="tw:text-sm tw:text-ink-soft">
            <ChangeNote entry={entry} />
          </span>
          <Badge
            size="small"
            variant={LOOKS[entry.change] ?? "pending"}
            text={t(`review.kinds.${entry.change}`, t("review.kinds.changed"))}
          />
        </li>
      ))}
    </ul>
  );
}

/** When people will hear of the act, or else what is different about it. */
function ChangeNote({ entry: { key, change, parts, announceAt, wasAnnouncedAt } }: { entry: EntryChange }) {
  const { t } = useTranslation("eventLineup");
  const format = useFormat();
  const { id, timezone } = useOpenEvent();
  // The change names its parts but doesn't carry the sets, so the current entry is looked up by
  // key to see whether any set is left.
  const shown = useQuery(lineupQuery(id)).data?.entries.find((entry) => entry.key === key);
  // The order of these checks matters. An announcement still to come wins even for a newly shown
  // act, because publishing doesn't reveal it yet. If the new moment has passed while the
  // published one was tomorrow, the act appears at once. What remains are changes to an act that
  // is public already.
  if (change === "hidden") return null;
  if (isToCome(announceAt)) return t("row.announces", { when: format.moment(announceAt, { timeZone: timezone }) });
  if (change === "shown" || isToCome(wasAnnouncedAt)) return t("review.atOnce");
  // The act itself stays public.
  if (parts.includes("sets") && shown?.sets.length === 0) return t("row.noSetTime");
  // The part's own name is the fallback text, so a part without a translation is still listed.
  return format.and(parts.map((part) => t(`review.parts.${part}`, part)));
}
