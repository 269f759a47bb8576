/*
 * Flattens the chart's categories into table rows, one for each pair of a category and a ticket
 * type, and adds or removes such pairs. Both writes send the same pair to the same path and then
 * refresh the chart, from which the rows are worked out again, so no copy of the links is kept
 * here. Adding goes through a form in a dialog; removing starts from a row's menu and may ask
 * first.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { SelectField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { DataTable } from "@/kit/table/DataTable";
import { TicketField } from "../../TicketPicker";
import { chartPath, deleteFromChart, postToChart, type ChartProps } from "./chart-service";

/**
 * The pair is the link's whole identity: there is no id of its own, so unlinking has to send both.
 */
interface TicketLink {
  category: string;
  ticketTypeId: string;
}

/** Which ticket types are sold on the seats of each category. */
export function TicketLinks({ event, chart }: ChartProps) {
  const { t } = useTranslation("events", { keyPrefix: "seatsIo" });
  const [isLinking, setLinking] = useState(false);
  // The path that seatChartQuery reads, so a changed link shows up in the rows.
  const refreshes = { path: chartPath(event.id) };
  const link = useWrite({
    write: (sent: TicketLink, attempt) => postToChart(event.id, "/ticket-links", sent, attempt),
    refreshes,
    success: t("ticketLinkedSuccess"),
  });
  // A category without types still gets a row, or it would vanish from the table. With "A" linked
  // to two types and "B" to none there are three rows, the last with "—" as its label and an empty
  // ticketType, which also leaves its menu without an unlink entry.
  const rows = chart.ticketTypes.flatMap(({ category, ticketTypes }) =>
    (ticketTypes.length ? ticketTypes : [{ ticketType: "", label: "—" }]).map((type) => ({ category, ...type })),
  );
  const unlink = useWrite({
    write: (sent: TicketLink) => deleteFromChart(event.id, "/ticket-links", sent),
    // Asks only when this is the type's last link. A type linked to "A" and "B" has two rows, so
    // others holds one and no question is put; with a single row others is empty, and the message
    // says what becomes of the type.
    confirm({ ticketTypeId }) {
      const [row, ...others] = rows.filter(({ ticketType }) => ticketType === ticketTypeId);
      if (others.length) return undefined;
      const message = t("thenWithoutSeats", { type: row?.label });
      return { title: t("unlinkTitle"), message, confirmLabel: t("unlink"), tone: "danger" };
    },
    refreshes,
    success: t("ticketUnlinkedSuccess"),
  });

  return (
    <Card
      title={t("linkTicketTypes")}
      rightAction={
        <Button size="sm" disabled={!rows.length} onClick={() => setLinking(true)}>
          {t("linkTicket")}
        </Button>
      }
    >
      <DataTable
        aria-label={t("linkedTicketTypes")}
        data={rows}
        getRowId={({ category, ticketType }) => `${category} ${ticketType}`}
        columns={[
          { key: "category", title: t("category") },
          { key: "label", title: t("ticketType"), isMobileSummary: true },
        ]}
        rowMenu={({ category, ticketType: ticketTypeId }) => [
          ticketTypeId && {
            label: t("unlink"),
            variant: "danger",
            // The row's ticketType is sent as ticketTypeId, the name that the link has when it is
            // made.
            onClick: () => unlink.start({ category, ticketTypeId }),
          },
        ]}
      />
      {isLinking && (
        <FormDialog
          title={t("linkTicketTypeToCategory")}
          submitLabel={t("linkTicket")}
          initialValues={{ category: "", ticketTypeId: "" }}
          onSubmit={link}
          onClose={() => setLinking(false)}
        >
          <SelectField
            name="category"
            label={t("category")}
            placeholder={t("selectCategory")}
            required
            options={chart.ticketTypes.map(({ category }) => ({ value: category, label: category }))}
          />
          <TicketField name="ticketTypeId" label={t("ticketType")} eventId={event.id} required withTables />
        </FormDialog>
      )}
      {unlink.dialog}
    </Card>
  );
}
