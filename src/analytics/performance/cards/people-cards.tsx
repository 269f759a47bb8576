// The tabs about people who want a place and haven't bought one.
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { ExportBanner, ExportButton } from "@/kernel/downloads/ExportBanner";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { useEventListExport } from "@/orders/useEventListExport";
import { rsvpsQuery, type SectionRow } from "../../performance-service";
import { PerformanceSummaryCards } from "../PerformanceSummaryCards";
import { preRegistrationsBy } from "../breakdowns";
import { countOf, groupRows } from "../figures";
import { CountsByDay, TopSellers } from "../tables/charts";
import { FigureTable } from "../tables/FigureTable";
import { SectionState, usePerformanceSection, type CardProps } from "./card";

/**
 * The section has one row for each ticket held, so the quantity is the number of rows that share a
 * customer and a ticket type. Three rows of one customer for one type become a single row with 3.
 * The same pair identifies the row in the table, as neither part is unique alone.
 */
export function TicketsInCartsCard(card: CardProps) {
  const { t } = useTranslation("events");
  return (
    <SectionState of={usePerformanceSection(card, "carts", {})} card={card} empty="carts">
      {(tickets) => (
        <FigureTable
          title={t("performance.inCarts.title")}
          rows={groupRows(tickets, ({ customer, ticketType }) => [customer, ticketType]).map((held) => ({
            ...held[0],
            quantity: held.length,
          }))}
          idOf={({ customer, ticketType }) => [customer, ticketType]}
          sort={{ key: "quantity", direction: "desc" }}
          totalLabel={t("common:total")}
          isSearchable
          columns={[
            { key: "customer", title: t("common:customer") },
            { key: "ticketType", title: t("performance.ticketType") },
            { key: "quantity", title: t("common:quantity"), kind: "count", total: true },
          ]}
        />
      )}
    </SectionState>
  );
}

/**
 * Button and banner are returned separately because the cards place them apart, but both must come
 * from one call: they share `file`, and a second call would give the banner an export other than
 * the one the button starts.
 */
function useListExport(eventId: string, list: Parameters<typeof useEventListExport>[1], label: string) {
  const file = useEventListExport(eventId, list);
  // Without this permission the button is false and React draws nothing in its place.
  const mayExport = useMay("event.manage");
  return {
    button: mayExport && (
      <ExportButton of={file} size="sm">
        {label}
      </ExportButton>
    ),
    banner: <ExportBanner of={file} texts="events:performance.listExport" />,
  };
}

export function WaitingListCard(card: CardProps) {
  const { t } = useTranslation("events");
  const format = useFormat();
  // The empty request replaces the default one, which would carry the page's chosen currency. The
  // list therefore stays the same whichever currency is selected.
  const entries = usePerformanceSection(card, "waiting_list", {});
  // `as const` keeps the literal types that the export's parameter can be checked against; plain
  // strings would widen.
  const list = { list: "waiting_list", type: "all" } as const;
  const file = useListExport(card.event.id, list, t("performance.waitingList.export"));
  // People are counted by email, or by name where the email is missing, so one person waiting for
  // two items is one of the people but has two rows in the table. Tickets are summed by quantity,
  // both overall and for each item in the ranking. Two entries for one item with quantities 2 and
  // 3 rank it with 5.
  return (
    <SectionState of={entries} card={card} empty="waitingList">
      {(rows) => (
        <>
          <PerformanceSummaryCards
            items={[
              {
                key: "people",
                iconName: "users",
                title: t("performance.waitingList.people"),
                value: format.number(new Set(rows.map(({ email, name }) => email || name)).size),
              },
              {
                key: "tickets",
                iconName: "stat-ticket",
                title: t("performance.preRegStatTotalTicketsRequested"),
                value: format.number(countOf(rows, ({ quantity }) => quantity)),
              },
            ]}
          />
          {file.banner}
          <TopSellers
            title={t("performance.waitingList.mostWanted")}
            rightAction={file.button}
            sellers={groupRows(rows, ({ item }) => item).map((same) => ({
              name: same[0].item,
              quantity: countOf(same, ({ quantity }) => quantity),
            }))}
          />
          <FigureTable
            title={t("performance.tabs.title_waitinglist")}
            rows={rows}
            sort={{ key: "date", direction: "asc" }}
            isSearchable
            columns={[
              { key: "name", title: t("common:personName") },
              { key: "email", title: t("common:email"), width: "minmax(200px, 2.4fr)" },
              { key: "item", title: t("performance.waitingList.item") },
              { key: "date", title: t("performance.waitingList.joined"), kind: "moment" },
              { key: "quantity", title: t("common:quantity"), kind: "count", total: true },
            ]}
          />
        </>
      )}
    </SectionState>
  );
}

export function RsvpCard(card: CardProps) {
  const { t } = useTranslation("events");
  // RSVPs have a query of their own and don't go through `usePerformanceSection`. It still waits
  // until the card is visible, but no polling interval is added here.
  const rsvps = useQuery({ ...rsvpsQuery(card.event.id), enabled: card.isCardVisible });
  const format = useFormat();
  const file = useListExport(card.event.id, { list: "rsvp" }, t("performance.exportRsvp"));
  // The banner stands outside the section state, so it is drawn even while the rows are loading or
  // missing. The export button sits on the chart and needs rows. Dates are cut to their first ten
  // characters before grouping, so that replies at different times of one day form a single bar.
  return (
    <>
      {file.banner}
      <SectionState of={rsvps} card={card} empty="rsvp">
        {(rows) => (
          <FigureTable
            title="RSVP"
            rows={rows}
            sort={{ key: "date", direction: "desc" }}
            isSearchable
            columns={[
              { key: "fullName", title: t("common:name") },
              { key: "email", title: t("common:email"), width: "minmax(200px, 2.4fr)" },
              { key: "date", title: t("common:date"), kind: "day" },
            ]}
          >
            <CountsByDay
              title={t("performance.rsvp.coming", { count: rows.length, formatted: format.number(rows.length) })}
              subtitle={t("performance.rsvp.byDay")}
              rightAction={file.button}
              name="RSVP"
              days={groupRows(rows, ({ date }) => date.slice(0, 10)).map((same) => ({
                date: same[0].date.slice(0, 10),
                count: same.length,
              }))}
            />
          </FigureTable>
        )}
      </SectionState>
    </>
  );
}

/**
 * The rows go to a component of its own because it holds state: hooks can't be called inside the
 * render function that `SectionState` takes.
 */
export const PreRegistrationCard = (card: CardProps) => (
  <SectionState of={usePerformanceSection(card, "pre_registration", {})} card={card} empty="preRegistration">
    {(rows) => <PreRegistrations rows={rows} />}
  </SectionState>
);

function PreRegistrations({ rows }: { rows: SectionRow<"pre_registration">[] }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  // Chooses whether the table has a row for each person or for each date. The summary and the
  // chart above it don't depend on this.
  const [by, setBy] = useState<"name" | "date">("name");
  // One entry for each name, with the tickets of all that person's requests but the points, phone
  // and date of the first. The length is thus a number of people, not of requests.
  const people = preRegistrationsBy("name", rows);
  const requested = (requests: typeof rows) => format.number(countOf(requests, ({ quantity }) => quantity));
  // First-request points averaged over people: 5 and 10 give 7.5. With nobody in the list this is
  // 0 / 0, NaN, so it may be used only behind the length check below.
  const averagePoints = countOf(people, ({ points }) => points) / people.length;

  // The table's `key` changes with the switch, which makes React mount a new table. Otherwise a
  // sort or search kept from one view could refer to a column that the other doesn't have, such as
  // the name in the view by date. Searching is offered by name only, and the date view passes its
  // own footer, the tickets of all the requests.
  return (
    <>
      {people.length > 0 && (
        <PerformanceSummaryCards
          items={[
            {
              key: "totalCustomers",
              iconName: "users",
              title: t("performance.preRegStatTotalCustomers"),
              value: format.number(people.length),
            },
            {
              key: "totalTicketsRequested",
              iconName: "stat-ticket",
              title: t("performance.preRegStatTotalTicketsRequested"),
              value: requested(people),
            },
            {
              key: "averagePointsEarned",
              iconName: "star",
              title: t("performance.preRegStatAveragePointsEarned"),
              value: format.number(averagePoints, { maximumFractionDigits: 1 }),
            },
          ]}
        />
      )}
      <CountsByDay
        title={t("performance.ticketsRequestedByDay")}
        name={t("performance.requestedTickets")}
        days={preRegistrationsBy("date", rows).map(({ date, quantity }) => ({ date, count: quantity }))}
      />
      <SegmentedSwitch
        ariaLabel={t("performance.breakdown")}
        value={by}
        onChange={setBy}
        options={[
          { value: "name", label: t("common:personName") },
          { value: "date", label: t("common:date") },
        ]}
      />
      <FigureTable
        key={by}
        title={t("performance.tabPreRegistration")}
        rows={preRegistrationsBy(by, rows)}
        sort={{ key: by, direction: "asc" }}
        totalLabel={t("common:total")}
        isSearchable={by === "name"}
        columns={[
          by === "name" && { key: "name", title: t("common:personName") },
          by === "name" && { key: "phone", title: t("common:phone") },
          { key: "date", title: t("common:date"), kind: "day" },
          by === "name" && { key: "points", title: t("performance.points"), kind: "count" },
          {
            key: "quantity",
            title: t("performance.requestedTickets"),
            kind: "count",
            total: true,
            footer: by === "date" ? requested(rows) : undefined,
          },
        ]}
      />
    </>
  );
}
