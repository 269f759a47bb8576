/*
 * Shows the meals expected and eaten per day, and below that the groups, extra meals and party
 * notes of one day. Choosing a row in the table of days sets the day, which changes the query and
 * with it the lower cards. Choosing a group, or an entry in a day's menu, opens the list of who
 * ate. The printed sheet and that list are dialogs rendered inside the loaded content, so neither
 * can open before there is a summary.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useChosenDay } from "@/artists/useChosenDay";
import { useCrewMealsLabels } from "@/desks/useCrewMealsLabels";
import { useColumn } from "@/kernel/lists/columns";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { KitchenSheetDialog } from "./KitchenSheetDialog";
import { kitchenSummaryQuery, type KitchenSummary } from "./kitchen-summary";
import { WhoAteDialog } from "./WhoAteDialog";

/**
 * Taken from the summary's own type, so the columns below follow when its rows change.
 */
type Day = KitchenSummary["days"][number];
type Group = KitchenSummary["groups"][number];

interface MealsSummaryProps {
  eventId: string;
  /** The passes say how many meals each of their holders has. */
  onOpenPasses: () => void;
}

/** What is expected and what was eaten, by day and by group. */
export function MealsSummary({ eventId, onOpenPasses }: MealsSummaryProps) {
  const { t } = useTranslation("eventDesk");
  const { dayLabel, needsLine } = useCrewMealsLabels();
  // May be undefined while no day is chosen. The query is then made without one, and the answer's
  // `data.day` tells which day its groups belong to.
  const [day, setDay] = useChosenDay();
  // Keeps the figures of the last day on screen while the next is read, instead of falling back to
  // the loading state. During that time `day` is already the new one and `data` still the old, so
  // the group card takes its title and its clicks from `data.day`.
  const summary = useQuery({ ...kitchenSummaryQuery(eventId, day), placeholderData: keepPreviousData });
  // The sheet is given the chosen `day` and reads its own counts, so it doesn't print the figures
  // held here.
  const [isPrinting, setPrinting] = useState(false);
  // Undefined means closed. Without a group the dialog covers the whole day, an entry the menu
  // offers only where `used` is above 0. The day is stored with it, because opening the list from
  // a day's menu doesn't change the chosen day.
  const [whoAte, setWhoAte] = useState<{ day: string; group?: { key: string; label: string } }>();
  // One column helper for each row type, so that a count column can be tied to the fields of its
  // own table.
  const dayColumn = useColumn<Day>();
  const groupColumn = useColumn<Group>();
  // People without a group come with no label. The table and the dialog's heading both use this,
  // so they name the group alike.
  const groupLabel = ({ label }: Group) => label ?? t("summary.groups.noGroup");
  return (
    <LoadState of={summary}>
      {(data) => (
        <>
          <Card
            title={t("summary.title")}
            rightAction={
              <div className="tw:flex tw:flex-wrap tw:gap-2">
                <Button variant="tertiary" onClick={onOpenPasses}>
                  {t("summary.openPasses")}
                </Button>
                <Button startIcon={<Icon name="printer" />} onClick={() => setPrinting(true)}>
                  {t("kitchen.title")}
                </Button>
              </div>
            }
          >
            <DataTable
              aria-label={t("summary.title")}
              data={data.days}
              getRowId={(each) => each.day}
              onRowClick={(each) => setDay(each.day)}
              columns={[
                {
                  key: "day",
                  title: t("kitchen.day"),
                  width: "minmax(220px, 3fr)",
                  // The needs and the free-text needs of the day stand as notes below its name,
                  // the latter joined into one line: two entries "a" and "b" read "a · b".
                  render: (each) => (
                    <NotedCell isStacked notes={[needsLine(each.needs), each.otherNeeds.join(" · ")]}>
                      <span className="tw:font-medium tw:text-ink">{dayLabel(each.day)}</span>
                    </NotedCell>
                  ),
                },
                dayColumn.count("expected", t("kitchen.expected"), { sortable: false }),
                dayColumn.count("waiting", t("kitchen.waiting"), { sortable: false }),
                dayColumn.count("used", t("kitchen.served"), { sortable: false, isMobileSummary: true }),
                dayColumn.count("overrides", t("kitchen.beyond"), { sortable: false }),
              ]}
              rowMenu={(each) => [
                { label: t("summary.showGroups"), onClick: () => setDay(each.day) },
                each.used > 0 && { label: t("summary.whoAte"), onClick: () => setWhoAte({ day: each.day }) },
              ]}
            />
          </Card>
          {data.groups.length > 0 && (
            <Card title={t("kitchen.groups", { day: dayLabel(data.day) })}>
              <DataTable
                aria-label={t("kitchen.groups", { day: dayLabel(data.day) })}
                data={data.groups}
                getRowId={({ key }) => key}
                onRowClick={(group) =>
                  setWhoAte({ day: data.day, group: { key: group.key, label: groupLabel(group) } })
                }
                columns={[
                  {
                    key: "label",
                    title: t("kitchen.group"),
                    width: "minmax(200px, 3fr)",
                    // Shows the label, while the row is identified by the group's key, so two
                    // groups with the same label stay apart.
                    render: (group) => <span className="tw:font-medium tw:text-ink">{groupLabel(group)}</span>,
                  },
                  groupColumn.count("entitled", t("kitchen.allowance"), { sortable: false }),
                  groupColumn.count("used", t("kitchen.served"), { sortable: false, isMobileSummary: true }),
                ]}
              />
            </Card>
          )}
          {data.extraBy.length > 0 && (
            <Card title={t("summary.extraByTeam")}>
              <DefinitionList layout="rows">
                {data.extraBy.map(({ name, meals }) => (
                  <DefinitionItem key={name} label={name}>
                    {t("kitchen.partyMeals", { count: meals })}
                  </DefinitionItem>
                ))}
              </DefinitionList>
            </Card>
          )}
          {data.partyNotes.length > 0 && (
            <Card title={t("summary.party.title")}>
              <DefinitionList layout="rows">
                {data.partyNotes.map(({ performer, note, meals }) => (
                  <DefinitionItem key={performer} label={performer}>
                    {`${note} · ${t("kitchen.partyMeals", { count: meals })}`}
                  </DefinitionItem>
                ))}
              </DefinitionList>
            </Card>
          )}
          {isPrinting && <KitchenSheetDialog {...{ eventId, day }} onClose={() => setPrinting(false)} />}
          {whoAte && <WhoAteDialog {...whoAte} onClose={() => setWhoAte(undefined)} />}
        </>
      )}
    </LoadState>
  );
}
