/*
 * Shows what the server's check finds wrong with a day's running order and offers its fixes. The
 * count button and the panel read the same check query, and the button scrolls to the panel by a
 * shared element id. A click on a fix goes from the single problem up to the panel's one write,
 * which may ask first, posts the issue key with the kind of fix, and refreshes the event's
 * show-day data. Neither component draws anything while there are no issues.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useIsPicked } from "@/artists/useIsPicked";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { useIsMobile } from "@/kernel/frame/mobile-layout";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { showDayPath, type Cue } from "../../cues";
import { orderCheckQuery, type OrderFix, type OrderIssue } from "../running-order";
import { useRunningOrderLabels } from "../useRunningOrderLabels";
import { describeShowDayFailure, laterCues } from "../run-of-show";
import { SEVERITY_LOOKS } from "../severity";
import { useShowDayLabels } from "../useShowDayLabels";

/**
 * Links the count button to the panel. The panel must keep this id, and only one may be on the
 * page, or the scroll goes to the wrong place.
 */
const PANEL_ID = "running-order-problems";
/** More would push the day out of sight. */
const SHOWN = 5;
/**
 * On a phone a single problem is shown until the rest are asked for.
 */
const SHOWN_ON_PHONE = 1;

interface DayProps {
  eventId: string;
  day: string;
}

/** How many problems a day has, as the way to them. */
export function ProblemCount({ eventId, day }: DayProps) {
  const { t } = useRunningOrderLabels();
  const { data } = useQuery(orderCheckQuery(eventId, day));
  if (!data?.issues.length) return null;
  return (
    <Button
      size="sm"
      variant="tertiary"
      startIcon={<Icon name="warning" size={16} />}
      onClick={() => document.getElementById(PANEL_ID)?.scrollIntoView({ behavior: "smooth", block: "start" })}
    >
      {t("panel.problemsCount", { count: data.issues.length })}
    </Button>
  );
}

/** What a fix moves: the cue that it names, and with some all that follows. */
function movedBy({ kind, params }: OrderFix, { cueIds }: OrderIssue, cues: readonly Cue[]): Cue[] {
  // Both the id and the title must match, since an issue can name several cues while the fix is
  // about one. For cue ids a and b titled "Doors" and "Soundcheck", a fix with the title
  // "Soundcheck" picks only b. A title that matches none gives an empty list.
  const named = cues.filter(({ id, title }) => cueIds.includes(id) && title === params.title);
  // With two named cues the later ones may be listed twice. That does no harm to the caller, which
  // only asks whether some cue meets a condition.
  return kind === "shift_with_later" ? named.flatMap((cue) => [cue, ...laterCues(cue, cues)]) : named;
}

interface ProblemsPanelProps extends DayProps {
  cues: readonly Cue[];
  canManage: boolean;
  stageName: (stageId: string | null) => string;
}

/** What is wrong with a day's running order, with what would mend it. */
export function ProblemsPanel({ eventId, day, cues, canManage, stageName }: ProblemsPanelProps) {
  const labels = useRunningOrderLabels();
  const { data } = useQuery(orderCheckQuery(eventId, day));
  const { t } = useShowDayLabels();
  const isPicked = useIsPicked();
  // One write serves all problems in the panel, so while a fix is running the buttons of every
  // problem are disabled.
  const fix = useWrite({
    write: ({ issue, chosen }: { issue: OrderIssue; chosen: OrderFix }, attempt) =>
      apiClient.post(
        `${showDayPath(eventId)}/running-order/fix`,
        { day, issue_key: issue.key, kind: chosen.kind },
        attempt,
      ),
    // Asks only if a cue that would move belongs to a picked programming item, and tells the user
    // that sessions stay where they are. The moved cues are worked out here from the cues on the
    // page, as the request itself carries only the issue key and the kind.
    confirm: ({ issue, chosen }) =>
      movedBy(chosen, issue, cues).some(({ programmingItemId }) => isPicked(programmingItemId))
        ? { title: labels.fixText(chosen), message: t("moveCue.sessionsStay"), confirmLabel: t("moveCue.confirm") }
        : undefined,
    refreshes: { path: showDayPath(eventId) },
    failure: describeShowDayFailure,
    success: labels.t("panel.fixed"),
  });
  const most = useIsMobile() ? SHOWN_ON_PHONE : SHOWN;
  // Nothing sets this back, so once opened the list stays whole for as long as the panel is
  // mounted, also when another day is chosen.
  const [isWhole, setWhole] = useState(false);
  // Has to stay below the hooks, which React needs to run in the same order on every render.
  if (!data?.issues.length) return null;
  // With 7 issues on a wide screen this gives 5, and the button below offers all 7. With 5 or
  // fewer the lengths are equal and no button appears.
  const shown = isWhole ? data.issues : data.issues.slice(0, most);
  return (
    <Card id={PANEL_ID} icon="warning" title={labels.t("panel.title")} className="tw:scroll-mt-4">
      {fix.dialog}
      <ul className="tw:divide-y tw:divide-line">
        {shown.map((issue, place) => (
          <Problem
            key={issue.key}
            issue={issue}
            isFirst={!place}
            canManage={canManage}
            isApplying={fix.isPending}
            stage={issue.stageId ? stageName(issue.stageId) : ""}
            onFix={(chosen) => fix.start({ issue, chosen })}
          />
        ))}
      </ul>
      {shown.length < data.issues.length && (
        <Button size="sm" variant="ghost" onClick={() => setWhole(true)}>
          {labels.t("panel.showAll", { count: data.issues.length })}
        </Button>
      )}
    </Card>
  );
}

interface ProblemProps {
  issue: OrderIssue;
  isFirst: boolean;
  canManage: boolean;
  isApplying: boolean;
  /** "" for the whole site. */
  stage: string;
  onFix: (fix: OrderFix) => void;
}

/**
 * Draws one problem with its severity, its text and what can be done about it. The write stays
 * with the panel; this only reports which fix was chosen.
 */
function Problem({ issue, isFirst, canManage, isApplying, stage, onFix }: ProblemProps) {
  const { t, issueText, fixText, severityLabel, hintFor } = useRunningOrderLabels();
  // At most two fixes are offered, in the order in which they came. Further ones are not shown.
  const [first, second] = issue.fixes;
  const quiet = "tw:text-sm tw:text-ink-soft";

  // Goes from least to most that the user can do: a hint when there is no fix, the fix as a mere
  // suggestion without the right to manage, a note when it is locked, and buttons last. The order
  // matters, as each step relies on the ones before it having returned.
  function ways() {
    if (!first) return <p className={quiet}>{hintFor(issue)}</p>;
    if (!canManage) return <p className={quiet}>{t("panel.suggested", { fix: fixText(first) })}</p>;
    // A lock on the first fix ends it here, so a second fix is not offered even if it isn't locked
    // itself.
    if (first.locked)
      return (
        <p className={quiet}>
          <Icon name="lock" size={14} className="tw:mr-1.5 tw:inline tw:align-text-bottom" />
          {t("panel.locked", { stage: stage || t("panel.thisStage"), fix: fixText(first) })}
        </p>
      );
    // Only the first problem carries the walkthrough mark, so the tour has one target however many
    // problems are listed. The second fix gets a button only if it is there and not locked.
    return (
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button
          size="sm"
          variant="tertiary"
          data-confirms
          data-walkthrough={isFirst ? "em-ro-fix" : undefined}
          disabled={isApplying}
          startIcon={<Icon name="intelligence" size={16} />}
          wraps
          onClick={() => onFix(first)}
        >
          {t("panel.fix", { fix: fixText(first) })}
        </Button>
        {second && !second.locked && (
          <Button size="sm" variant="ghost" data-confirms disabled={isApplying} wraps onClick={() => onFix(second)}>
            {t("panel.orFix", { fix: fixText(second) })}
          </Button>
        )}
      </div>
    );
  }

  return (
    <li className="tw:flex tw:flex-col tw:gap-1.5 tw:py-2.5">
      <div className="tw:flex tw:items-start tw:gap-2">
        <Badge size="small" variant={SEVERITY_LOOKS[issue.severity]} text={severityLabel(issue.severity)} />
        <span className="tw:min-w-0 tw:wrap-anywhere">{issueText(issue)}</span>
      </div>
      {ways()}
    </li>
  );
}
