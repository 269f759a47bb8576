/*
 * Groups the findings of a check by trader and renders them as a card: a line of totals, then the
 * traders with what must be fixed first, then findings that belong to no trader. The check comes
 * in ready-made, and the context supplies the translations, the traders' names and the wording of
 * each finding. Nothing is stored here, so the grouping is worked out again on each render.
 */
import { Badge } from "@/kit/badges/Badge";
import { Card } from "@/kit/layout/Card";
import { sitePlanWalkthrough } from "@/kit/walkthrough/definitions/site";
import type { SitePlanCheck, SitePlanFinding } from "./site-plan";
import { describeSitePlanFinding, type SitePlanLabelContext } from "./site-plan-texts";

interface SitePlanCheckPanelProps {
  check: SitePlanCheck;
  context: SitePlanLabelContext;
  /** The most traders that are listed. */
  limit?: number;
}

/** What is wrong with the pitches: trader by trader, then what concerns a whole zone. */
export function SitePlanCheckPanel({ check, context, limit = Infinity }: SitePlanCheckPanelProps) {
  const { t, names } = context;
  const { findings, blockers, warnings, unplaced, freePitches } = check;
  const ofTraders = new Map<string, SitePlanFinding[]>();
  for (const finding of findings) {
    const [first] = finding.traderIds;
    // A finding that names several traders goes under the first one alone, so an overlap of two
    // traders is listed once. One without traders is left out of the groups and gets its own
    // paragraph below the list.
    if (first) ofTraders.set(first, [...(ofTraders.get(first) ?? []), finding]);
  }
  const groups = [...ofTraders].map(([id, found]) => ({
    id,
    found,
    mustFix: found.some(({ severity }) => severity === "blocker"),
  }));
  // Sorting comes before the cut, so a limit drops those worth a look before those that must be
  // fixed. The sort is stable and makes a copy: `groups` keeps its full length, from which the
  // number of hidden traders follows. With 5 groups and a limit of 3, that is 2.
  const shown = groups.toSorted((one, other) => Number(other.mustFix) - Number(one.mustFix)).slice(0, limit);
  const summary = [
    findings.length ? t("check.summary", { blockers, warnings }) : t("check.allClear"),
    t("check.unplaced", { count: unplaced.length }),
    t("check.freePitches", { count: freePitches }),
  ];

  return (
    <Card title={t("check.title")} aria-label={t("check.title")} data-walkthrough={sitePlanWalkthrough.anchors.check}>
      <div className="tw:flex tw:flex-col tw:gap-3">
        <p className="tw:text-ink-soft">{summary.join(" · ")}</p>
        {check.tradersCapped && <p className="tw:text-ink-soft">{t("check.tradersCapped")}</p>}
        {shown.length > 0 && (
          <ul aria-label={t("check.listLabel")} className="tw:divide-y tw:divide-line">
            {shown.map(({ id, found, mustFix }) => (
              <li key={id} className="tw:py-2.5">
                <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:font-medium">
                  {names[id] ?? t("check.aTrader")}
                  <Badge
                    size="small"
                    variant={mustFix ? "danger" : "pending"}
                    text={t(mustFix ? "check.mustFix" : "check.worthALook")}
                  />
                </p>
                <ul className="tw:mt-1 tw:list-disc tw:pl-5">
                  {found.map((finding, place) => (
                    <li key={place}>{describeSitePlanFinding(finding, context)}</li>
                  ))}
                </ul>
              </li>
            ))}
          </ul>
        )}
        {groups.length > shown.length && (
          <p className="tw:text-ink-soft">{t("check.more", { count: groups.length - shown.length })}</p>
        )}
        {findings
          .filter(({ traderIds }) => !traderIds.length)
          .map((finding, place) => (
            <p key={place}>{describeSitePlanFinding(finding, context)}</p>
          ))}
      </div>
    </Card>
  );
}
