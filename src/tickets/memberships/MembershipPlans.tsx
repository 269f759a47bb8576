/*
 * Lists an event's membership plans in a table, from which a plan can be opened for editing or
 * deleted. One query keyed by the event's id supplies the rows, and LoadState hands them to the
 * table or shows the empty state. A delete goes through a write that asks first and then names the
 * memberships path for refreshing, so the deleted row is not taken out of the list by hand here.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import type { Event } from "@/kernel/events/event";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { RowLink } from "@/kit/table/RowLink";
import { membershipPage, membershipsPath, membershipsQuery, type Membership } from "./memberships";

export function MembershipPlans({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const plans = useQuery(membershipsQuery(event.id));
  // `start` is given the row from the menu, and the same row reaches `confirm` for its name and
  // `write` for its id. The dialog is rendered beside LoadState rather than inside it, so it
  // doesn't depend on the table being shown.
  const remove = useWrite({
    write: ({ id }: Membership) => apiClient.delete(`${membershipsPath(event.id)}/${id}`),
    refreshes: { path: membershipsPath(event.id) },
    confirm: ({ name }) => ({
      title: t("membership.deleteTitle"),
      message: t("membership.deleteMessage", { name }),
      confirmLabel: t("membership.delete"),
      tone: "danger",
    }),
  });
  // Shared by the name's link and the menu's edit entry, so that both lead to the same page.
  const editPage = ({ id }: Membership) => `${membershipPage(event.id)}/${id}/edit`;
  // Amounts are in minor units: a face value entered as 30 is stored as 3000. A null amount or a
  // missing currency is passed on as it is, which leaves their display to `format.money`.
  const money = (minor: number | null) => format.money(minor, event.currency?.currency);

  return (
    <>
      <LoadState
        of={plans}
        empty={<EmptyState iconName="star" title={t("membership.noPlans")} description={t("membership.noPlansHint")} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("membership.plansTitle")}
            data={rows}
            getRowId={({ id }) => id}
            columns={[
              {
                key: "name",
                title: t("common:name"),
                width: "minmax(200px, 2fr)",
                isMobileSummary: true,
                render: (plan) => <RowLink to={editPage(plan)}>{plan.name}</RowLink>,
              },
              {
                key: "faceValue",
                title: t("membership.faceValue"),
                align: "right",
                render: ({ faceValue }) => money(faceValue),
              },
              {
                key: "price",
                title: t("membership.priceInclFees"),
                align: "right",
                isMobileSummary: true,
                render: ({ price }) => money(price),
              },
              {
                key: "duration",
                title: t("membership.duration"),
                align: "right",
                // The duration is a count of months. Formatting it as a unit lets the language
                // choose the word and its plural, so 12 reads as "12 months" in English.
                render: ({ duration }) =>
                  format.number(duration, { style: "unit", unit: "month", unitDisplay: "long" }),
              },
            ]}
            rowMenu={(plan) => [
              { label: t("common:edit"), to: editPage(plan) },
              { label: t("common:delete"), variant: "danger", onClick: () => remove.start(plan) },
            ]}
          />
        )}
      </LoadState>
      {remove.dialog}
    </>
  );
}
