/*
 * Shows check-ins by slot date, and within a date by time and then by ticket type. The dates come
 * from the caller, while the times of a date are queried by the component in its expanded row.
 * There the chosen ticket types filter the details before they are grouped, so shares and running
 * totals cover just those types.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Chip } from "@/kit/badges/Chip";
import { LoadState } from "@/kit/status/LoadState";
import { TableEmptyView } from "@/kit/table/TableEmptyView";
import { getSlotTimeRows, totalsOf } from "./check-in-figures";
import { slotDetailsQuery, type SlotDate } from "./check-in-service";
import { FigureTable, ShareStrip, useFigureColumns } from "./figure-tables";

/**
 * Taken from the function's result, so the nested tables follow any change to its rows.
 */
type SlotTimeRow = ReturnType<typeof getSlotTimeRows>[number];

/**
 * The strip above the table adds up all the dates given.
 */
export function TimeSlotCheckInTable({ eventId, dates }: { eventId: string; dates: SlotDate[] }) {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const format = useFormat();
  const { share } = useFigureColumns();
  return (
    <>
      <ShareStrip {...totalsOf(dates)} />
      <FigureTable<SlotDate>
        title={t("timeSlots")}
        aria-label={t("timeSlots")}
        data={dates}
        columns={[
          {
            key: "date",
            title: t("slotDate"),
            sortable: true,
            render: ({ date }) => format.venueDay(date, { fallback: "" }),
          },
          share,
        ]}
        getExpandedContent={({ id }) => <SlotTimes eventId={eventId} dateId={id} />}
      />
    </>
  );
}

/** Read when its date is opened. With no type chosen, all count. */
function SlotTimes({ eventId, dateId }: { eventId: string; dateId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const format = useFormat();
  const { share, runningTotal } = useFigureColumns();
  const query = useQuery(slotDetailsQuery(eventId, dateId));
  // Ticket type names, held for each opened date on its own.
  const [chosen, setChosen] = useState<string[]>([]);
  // Pressing a chip again takes its name out, and removing the last one brings back every type:
  // "Entry" pressed twice ends at the empty list.
  const toggle = (name: string) =>
    setChosen(chosen.includes(name) ? chosen.filter((other) => other !== name) : [...chosen, name]);
  // Running totals are added up from the top in the order of the rows. Counts of 3, 2 and 5 read
  // 3, 5, 10; sorting by share would leave those sums out of sequence. The times and the ticket
  // types within them use the same two columns.
  const figures = [{ ...share, sortable: false }, runningTotal];
  return (
    <LoadState
      of={query}
      loading={<p className="tw:text-ink-soft">{t("loadingDetails")}</p>}
      empty={<TableEmptyView size="small" />}
    >
      {(details) => (
        <div className="tw:flex tw:flex-col tw:gap-3">
          <div className="tw:flex tw:flex-wrap tw:gap-2.5">
            {[...new Set(details.map(({ name }) => name))].map((name) => (
              <Chip key={name} text={name} isSelected={chosen.includes(name)} onPress={() => toggle(name)} />
            ))}
          </div>
          <FigureTable<SlotTimeRow>
            isNestedTable
            title={t("slotTime")}
            aria-label={t("slotTime")}
            data={getSlotTimeRows(details.filter(({ name }) => !chosen.length || chosen.includes(name)))}
            columns={[
              { key: "id", title: t("slotTime"), render: ({ id }) => id && format.clock(id, { fallback: id }) },
              ...figures,
            ]}
            getExpandedContent={({ types }) => (
              <FigureTable<SlotTimeRow["types"][number]>
                isNestedTable
                title={t("ticketTypes")}
                aria-label={t("ticketTypes")}
                data={types}
                columns={[{ key: "name", title: t("ticketType") }, ...figures]}
              />
            )}
          />
        </div>
      )}
    </LoadState>
  );
}
