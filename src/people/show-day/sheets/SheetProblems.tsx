/*
 * Checks the whole day's running order and shows just the issues that touch a cue on this sheet.
 * It lists the first few with a badge for their severity, and counts the rest.
 */
import { useQuery } from "@tanstack/react-query";
import { Badge } from "@/kit/badges/Badge";
import { Callout } from "@/kit/status/Callout";
import type { Cue } from "../../cues";
import { orderCheckQuery } from "../running-order";
import { useRunningOrderLabels } from "../useRunningOrderLabels";
import { SEVERITY_LOOKS } from "../severity";

/**
 * The title still counts every issue that was found.
 */
const SHOWN = 5;

/** What is wrong with the cues of a day sheet. */
export function SheetProblems({ eventId, day, cues }: { eventId: string; day: string; cues: Cue[] }) {
  const { t, issueText, severityLabel } = useRunningOrderLabels();
  const { data } = useQuery(orderCheckQuery(eventId, day));
  const ids = new Set(cues.map(({ id }) => id));
  // One shared cue is enough, so a clash between this sheet's act and another act is shown here as
  // well.
  const issues = data?.issues.filter(({ cueIds }) => cueIds.some((id) => ids.has(id))) ?? [];
  // Zero or negative when all fit: 7 issues give 2 more, 3 give -2 and no line.
  const more = issues.length - SHOWN;
  // Also covers a check that is loading or has failed, so no warning doesn't prove that the day is
  // in order.
  if (!issues.length) return null;
  return (
    <Callout iconName="warning" className="tw:print:hidden">
      <b className="tw:font-semibold">{t("sheet.title", { count: issues.length })}</b>
      {issues.slice(0, SHOWN).map((issue) => (
        <p key={issue.key}>
          <Badge
            size="small"
            variant={SEVERITY_LOOKS[issue.severity]}
            text={severityLabel(issue.severity)}
            className="tw:mr-1.5"
          />
          {issueText(issue)}
        </p>
      ))}
      {more > 0 && <p>{t("sheet.more", { count: more })}</p>}
    </Callout>
  );
}
