/*
 * Shows how many people are inside as a table, groups down and zones across, and opens dialogs
 * from its counts. onSiteTable turns the fetched data into rows and the ids of the zones that get
 * a column, and a row for everybody is put on top. A count sets `opened`, which shows
 * PeopleDialog; a person picked there sets `person`, which shows MovementsDialog in its place.
 * `opened` is kept meanwhile, so closing the movements leads back to the same people.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useDesksLabels } from "@/desks/useDesksLabels";
import { OutdatedNote } from "@/kernel/cache/OutdatedNote";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { labelled } from "@/kit/values/labelled";
import { MovementsDialog, PeopleDialog } from "./OnSiteDialogs";
import { onSiteQuery, onSiteTable, SITE, type GateZone, type OnSitePerson, type OnSiteRow } from "./on-site";

/**
 * Key of the added top row. A group with this key would be taken for everybody.
 */
const EVERYBODY = "";

/** How many of each group are on site and in its zones, and who they are. */
export function OnSiteView({ eventId, onOpenGate }: { eventId: string; onOpenGate: () => void }) {
  const { t, format, zoneLabel } = useDesksLabels();
  const counts = useQuery(onSiteQuery(eventId));
  // Without a group, the dialog lists everybody in the zone.
  const [opened, setOpened] = useState<{ zone: GateZone; group?: { key: string; name: string } }>();
  const [person, setPerson] = useState<OnSitePerson>();
  const openGate = (
    <Button variant="tertiary" startIcon={<Icon name="check-in" />} onClick={onOpenGate}>
      {t("onSite.openGate")}
    </Button>
  );
  // The name is null for the everybody row and can be null for a group's row too, so the key has
  // to be asked first.
  const nameOf = ({ key, name }: OnSiteRow) =>
    key === EVERYBODY ? t("onSite.everybody") : (name ?? t("onSite.noGroup"));

  return (
    <>
      <OutdatedNote of={counts} />
      <Card title={t("onSite.title")} subtitle={t("onSite.subtitle")} rightAction={openGate}>
        <LoadState
          of={counts}
          isEmpty={({ zones }) => zones.every(({ inside }) => !inside)}
          empty={<EmptyState iconName="users" title={t("people.emptyTitle")} description={t("people.emptyBody")} />}
        >
          {(data) => {
            const { rows, zoneIds } = onSiteTable(data);
            // Filtering data.zones, rather than mapping zoneIds, keeps the columns in the order of
            // the fetched zones and gives the whole zone to each.
            const columns = data.zones.filter(({ id }) => zoneIds.includes(id));
            // The top row takes each zone's own total instead of adding up the groups: a zone 7
            // with 5 inside gives an entry of 5 under "7".
            const byZone = Object.fromEntries(columns.map(({ id, inside }) => [id, inside]));
            return (
              <DataTable
                aria-label={t("onSite.title")}
                data={[{ key: EVERYBODY, name: null, byZone, most: 0 }, ...rows]}
                getRowId={({ key }) => key || "everybody"}
                columns={[
                  {
                    key: "name",
                    title: t("onSite.group"),
                    width: "minmax(160px, 2fr)",
                    render: (row: OnSiteRow) => <span className="tw:font-medium tw:text-ink">{nameOf(row)}</span>,
                  },
                  ...columns.map((zone) => {
                    const title = zone.id === SITE ? t("onSite.site") : zoneLabel(zone);
                    // A count of nobody stays plain text, since its list would be empty, and any
                    // other becomes a button. With isNamed the zone's title is put before the
                    // number.
                    const countOf = (row: OnSiteRow, isNamed = false) => {
                      // A group with no entry for this zone counts as 0.
                      const inside = row.byZone[zone.id] ?? 0;
                      const text = isNamed ? labelled(title, format.number(inside)) : format.number(inside);
                      if (!inside) return text;
                      // Leaving the group out makes PeopleDialog ask for the whole zone. Otherwise
                      // the name shown in the row goes along, so a group without a name still has
                      // one in the dialog's title.
                      const group = row.key === EVERYBODY ? undefined : { key: row.key, name: nameOf(row) };
                      return (
                        <Button
                          size="sm"
                          variant="ghost"
                          className="tw:-ml-3 tw:tabular-nums tw:underline tw:decoration-line-strong tw:underline-offset-4"
                          aria-label={t("onSite.open", { group: nameOf(row), zone: title, count: inside })}
                          onClick={() => setOpened({ zone, group })}
                        >
                          {text}
                        </Button>
                      );
                    };
                    return {
                      key: zone.id,
                      title,
                      isMobileSummary: zone.id === SITE,
                      render: (row: OnSiteRow) => countOf(row),
                      // A folded row has no headings.
                      ...(zone.id === SITE && { renderMobile: (row: OnSiteRow) => countOf(row, true) }),
                    };
                  }),
                ]}
              />
            );
          }}
        </LoadState>
        {opened && !person && (
          <PeopleDialog {...opened} onOpenPerson={setPerson} onClose={() => setOpened(undefined)} />
        )}
        {person && <MovementsDialog person={person} onClose={() => setPerson(undefined)} />}
      </Card>
    </>
  );
}
