/*
 * Turns a kitchen summary and ready-made wording into a printable page. The first table has a row
 * for each day; the parts for groups and for party notes are left out when they have no entries.
 * It fetches and translates nothing itself: the caller passes in both the numbers and the
 * functions that word them.
 */
import type { ReactElement } from "react";
import { PaperPage, PaperPart, PaperTable } from "@/kit/print/paper";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { PrintedLine } from "@/workspace/PrintedLine";
import type { KitchenSummary } from "./kitchen-summary";

interface KitchenLabels {
  title: string;
  day: string;
  expected: string;
  waiting: string;
  served: string;
  beyond: string;
  needs: string;
  noNeeds: string;
  group: string;
  allowance: string;
  noGroup: string;
  party: string;
  /**
   * Takes the day as already worded by `dayLabel`, not the raw value.
   */
  groupsOn: (day: string) => string;
  partyMeals: (count: number) => string;
  dayLabel: (day: string) => string;
  needLabel: (need: string) => string;
  /**
   * Each string becomes a line of its own under the counted needs, in the same cell.
   */
  otherNeedsIn: (day: KitchenSummary["days"][number]) => string[];
}

/** What the kitchen needs on paper, as `PrintDialog` takes it. */
export function buildKitchenDocument(summary: KitchenSummary, labels: KitchenLabels): ReactElement {
  // `days` fills the first table, while `day` is the one that the groups' heading names.
  const { days, day, groups, partyNotes } = summary;
  // Two needs become two labelled counts with a comma between. An empty record joins to an empty
  // string, which falls through to the wording for no needs.
  const needsOf = (needs: Record<string, number>) =>
    Object.entries(needs)
      .map(([need, count]) => labelled(labels.needLabel(need), count))
      .join(comma()) || labels.noNeeds;
  const figure = (title: string) => ({ title, isFigure: true });
  // Cells are matched to columns by position, so a column that is added or moved needs the same
  // change in `rows`.
  return (
    <PaperPage title={labels.title} subtitle={<PrintedLine />}>
      <PaperTable
        columns={[
          { title: labels.day },
          figure(labels.expected),
          { title: labels.needs, width: "45%" },
          figure(labels.waiting),
          figure(labels.served),
          figure(labels.beyond),
        ]}
        rows={days.map((each) => [
          labels.dayLabel(each.day),
          each.expected,
          [needsOf(each.needs), ...labels.otherNeedsIn(each)].map((line, place) => (
            <div key={place} style={{ marginTop: place && 4 }}>
              {line}
            </div>
          )),
          each.waiting,
          each.used,
          each.overrides,
        ])}
      />
      {groups.length > 0 && (
        <PaperPart title={labels.groupsOn(labels.dayLabel(day))}>
          <PaperTable
            columns={[{ title: labels.group }, figure(labels.allowance), figure(labels.served)]}
            rows={groups.map(({ label, entitled, used }) => [label ?? labels.noGroup, entitled, used])}
          />
        </PaperPart>
      )}
      {partyNotes.length > 0 && (
        <PaperPart title={labels.party}>
          <ul style={{ margin: 0, paddingLeft: 16 }}>
            {partyNotes.map(({ performer, note, meals }) => (
              <li key={performer}>{labelled(performer, `${note} (${labels.partyMeals(meals)})`)}</li>
            ))}
          </ul>
        </PaperPart>
      )}
    </PaperPage>
  );
}
