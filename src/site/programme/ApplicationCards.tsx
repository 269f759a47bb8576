// The parts of an opened application.
import { useNavigate } from "react-router";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { ScoreForm, type OwnScore } from "@/portals/ScoreForm";
import { offerAddress } from "@/venue-operations/offer-address";
import { sectionAddress } from "@/workspace/sections";
import { useSectionLabels } from "@/workspace/useSectionLabels";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { CfpApplication, HistoryEntry } from "./applications";

/**
 * Binds the label hook to one section, so the cards below share the same texts and number and date
 * formats. It calls a hook, so it must run at the top of a component, before any early return.
 */
const useLabels = () => useSectionLabels("eventApplications");

/**
 * `canAsk` decides whether the button is there at all, while `isAsking` only turns it into its
 * loading state. The request itself belongs to the caller.
 */
interface OrinReviewCardProps {
  application: CfpApplication;
  canAsk: boolean;
  isAsking: boolean;
  onAsk: () => void;
}

/**
 * Has three faces: a finished reading with score, summary and reasons, a waiting or failed one
 * with its own text, and "none" for a missing reading or any other status. The button stays away
 * while a reading is pending, so a second one can't be asked for from here. It does show after a
 * failure, after a finished reading and when there is none yet.
 */
export function OrinReviewCard({ application: { orin }, canAsk, isAsking, onAsk }: OrinReviewCardProps) {
  const { t, format } = useLabels();
  // Also tells TypeScript that `orin` exists in the ready branches. The score is compared with
  // null there, not tested for truth, so a score of 0 still gets its badge.
  const isReady = orin?.status === "ready";
  return (
    <Card
      title={t("orin.title")}
      icon="sparkle"
      addition={
        isReady &&
        orin.score !== null && <Badge variant="orin" text={t("orin.score", { score: format.number(orin.score) })} />
      }
      contentClassName="tw:flex tw:flex-col tw:items-start tw:gap-3"
    >
      {isReady ? (
        <>
          {orin.summary && <p className="tw:wrap-anywhere">{orin.summary}</p>}
          {orin.reasons.length > 0 && (
            <ul className="tw:flex tw:list-disc tw:flex-col tw:gap-1 tw:pl-5">
              {orin.reasons.map((reason) => (
                <li key={reason} className="tw:wrap-anywhere">
                  {reason}
                </li>
              ))}
            </ul>
          )}
          <p className="tw:text-sm tw:text-ink-soft">{t("orin.note")}</p>
        </>
      ) : (
        <p className="tw:text-ink-soft">
          {t(orin?.status === "pending" || orin?.status === "failed" ? `orin.${orin.status}` : "orin.none")}
        </p>
      )}
      {canAsk && orin?.status !== "pending" && (
        <Button size="sm" variant="tertiary" isLoading={isAsking} onClick={onAsk}>
          {t("orin.again")}
        </Button>
      )}
    </Card>
  );
}

/**
 * The promise from `onScore` goes on to the score form as its `onSave`, so the caller should
 * return the one of the save itself.
 */
interface ReviewsCardProps {
  application: CfpApplication;
  canScore: boolean;
  onScore: (own: OwnScore) => Promise<unknown>;
}

/**
 * Lists the reviews as given and puts the score form below them when `canScore` is set. The form
 * starts from `mine`, which arrives apart from the list, so the list isn't searched for it.
 */
export function ReviewsCard({ application: { id, reviews }, canScore, onScore }: ReviewsCardProps) {
  const { t, format } = useLabels();
  const { count, average, spread, mine } = reviews;
  // The split note needs a spread of 2 or more, and a missing spread counts as 0. With 3 reviews,
  // an average of 3.67 and a spread of 2, both parts show and the average reads 3.7 in English; a
  // spread of 1.5 leaves `false`, which is filtered out before joining. With a count of 0 the
  // subtitle is dropped, so no average of nothing appears.
  const summary = [
    t("review.summary", { count, average: format.number(average, { maximumFractionDigits: 1 }) }),
    (spread ?? 0) >= 2 && t("review.split"),
  ];
  return (
    <Card
      title={t("review.title")}
      subtitle={count > 0 && summary.filter(Boolean).join(" · ")}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      {reviews.list.length > 0 ? (
        <ul className="tw:flex tw:flex-col tw:gap-3">
          {reviews.list.map(({ reviewerId, name, score, at, via, changed, comment }) => (
            <li key={reviewerId} className="tw:wrap-anywhere">
              <span className="tw:mr-2 tw:font-medium">{name}</span>
              <Badge size="small" text={t("review.outOf", { score: format.number(score) })} />
              <p className="tw:text-sm tw:text-ink-soft">
                {[format.moment(at), via === "link" && t("review.viaLink"), changed && t("review.changed")]
                  .filter(Boolean)
                  .join(" · ")}
              </p>
              {comment && <p className="tw:mt-1 tw:whitespace-pre-line">{comment}</p>}
            </li>
          ))}
        </ul>
      ) : (
        <p className="tw:text-ink-soft">{t("review.none")}</p>
      )}
      {canScore && <ScoreForm isBeside applicationId={id} own={mine} onSave={onScore} />}
    </Card>
  );
}

/**
 * `onFinish` is called from the callout about missing items, and only managers get that button.
 */
interface MadeItemsCardProps {
  eventId: string;
  application: CfpApplication;
  canManage: boolean;
  onFinish: () => void;
}

/**
 * Shows what came out of an application as a checklist, each made item with a button that leads to
 * it. The callout follows `missing`, while the ticks follow the ids in `made`; neither is worked
 * out from the other here.
 */
export function MadeItemsCard({ eventId, application, canManage, onFinish }: MadeItemsCardProps) {
  const { t } = useLabels();
  const navigate = useNavigate();
  const { kind, made, missing } = application;
  const { brandId } = useWorkspace();
  // Each name is also the list key and part of the text keys, as in `made.offer.done`, so a new
  // row needs a unique name and its `done`, `notYet` and `open` texts. An act gets an offer row,
  // every other kind a session row. `addressOf` is called only once an id is there. The session's
  // address leaves the id out and opens the schedule as a whole.
  const items: [name: string, id: string | null, addressOf: (id: string) => string][] = [
    ["booking", made.talentBookingId, (id) => `${sectionAddress(eventId, "artists")}/${id}`],
    kind === "act"
      ? ["offer", made.offerId, (id) => offerAddress(brandId, eventId, id)]
      : ["session", made.programmingItemId, () => sectionAddress(eventId, "schedule")],
    ["advance", made.advanceId, (id) => sectionAddress(eventId, "advancing", { advance: id })],
  ];
  return (
    <Card title={t("made.title")} contentClassName="tw:flex tw:flex-col tw:gap-3">
      {missing.length > 0 && (
        <Callout iconName="warning">
          {t("made.missing")}
          {canManage && (
            <Button size="sm" variant="tertiary" onClick={onFinish}>
              {t("made.finish")}
            </Button>
          )}
        </Callout>
      )}
      <ul className="tw:flex tw:flex-col tw:gap-2">
        {items.map(([name, id, addressOf]) => (
          <li key={name} className="tw:flex tw:min-h-9 tw:flex-wrap tw:items-center tw:gap-x-2">
            <Icon
              name={id ? "tick-circle" : "clock-2"}
              size={18}
              className={cn("tw:shrink-0", id ? "tw:text-positive" : "tw:text-ink-faint")}
            />
            <span className="tw:min-w-0 tw:grow tw:basis-32">{t(`made.${name}.${id ? "done" : "notYet"}`)}</span>
            {id && (
              <Button size="sm" variant="ghost" className="tw:ml-auto" onClick={() => void navigate(addressOf(id))}>
                {t(`made.${name}.open`)}
              </Button>
            )}
          </li>
        ))}
      </ul>
    </Card>
  );
}

/**
 * Shows the entries in the reverse of the order given, and nothing at all when there are none.
 * `toReversed` makes a copy; reversing in place would change the caller's array during a render.
 */
export function ApplicationHistory({ entries }: { entries: HistoryEntry[] }) {
  const { t, format } = useLabels();
  if (!entries.length) return null;
  // A user with a name is shown by it. A user without one, or another kind of actor, gets the text
  // for that kind, with the system's text as the last resort.
  const whoOf = ({ actorKind, actorName }: HistoryEntry) =>
    (actorKind === "user" && actorName) || t([`history.actor.${actorKind}`, "history.actor.system"]);
  // A change of status is worded with the new status, so it needs `to`. Other kinds look up a text
  // of their own and fall back to `history.other`, so an unknown kind still gets a readable line.
  const whatOf = (entry: HistoryEntry) =>
    entry.kind === "status_changed" && entry.to
      ? t("history.status_changed", { who: whoOf(entry), status: t(`status.${entry.to}`) })
      : t([`history.${entry.kind}`, "history.other"], { who: whoOf(entry) });
  return (
    <Card title={t("history.title")}>
      <Timeline>
        {entries.toReversed().map((entry) => (
          <TimelineItem
            key={entry.id}
            spacing="compact"
            title={whatOf(entry)}
            meta={[format.moment(entry.at), entry.reason].filter(Boolean).join(" · ")}
          />
        ))}
      </Timeline>
    </Card>
  );
}
