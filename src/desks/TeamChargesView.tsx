/*
 * Shows what teams are charged for meals and lets managers raise, send and retry charges. The
 * table reads a shared collection, and each row's status decides which single action its menu
 * offers. Raising a charge happens in a form that loads the teams it can bill by itself, and it is
 * mounted only while open.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useColumn } from "@/kernel/lists/columns";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { SelectField } from "@/kit/form/fields";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { useCollection } from "@/workspace/useCollection";
import { chargeableTeamsQuery, mealCharges, useCrewMealsActions, type MealCharge } from "./crew-meals";
import { useCrewMealsLabels } from "./useCrewMealsLabels";

interface TeamChargesViewProps {
  eventId: string;
  canManage: boolean;
}

/** What teams pay for the meals of their people. */
export function TeamChargesView({ eventId, canManage }: TeamChargesViewProps) {
  const { t, countLabel, money } = useCrewMealsLabels();
  const charges = useCollection(mealCharges);
  const { retryCharge, sendCharge } = useCrewMealsActions(eventId);
  const column = useColumn<MealCharge>();
  // Mounting the form on demand means its fields start blank each time and its team query has no
  // use for people who never open it.
  const [isRaising, setRaising] = useState(false);
  // A failed charge offers a retry, which is a different action from sending. Every other status
  // offers sending, and only the label changes once the charge is "sent". Without canManage the
  // row menu is undefined instead of an empty list.
  return (
    <DashboardSectionShell
      actions={
        canManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setRaising(true)}>
            {t("charges.raise")}
          </Button>
        )
      }
    >
      <LoadState
        of={charges}
        empty={<EmptyState iconName="receipt" title={t("charges.emptyTitle")} description={t("charges.emptyBody")} />}
      >
        {(rows) => (
          <>
            <DataTable
              aria-label={t("charges.title")}
              data={rows}
              getRowId={({ id }) => id}
              columns={[
                {
                  key: "teamName",
                  title: t("charges.team"),
                  sortable: true,
                  width: "minmax(200px, 3fr)",
                  // The raw number of meals goes in as count, by which i18next picks the singular
                  // or plural, while formatted is the text to print. The price uses the charge's
                  // own currency, not that of the open event.
                  render: ({ teamName, meals, priceCents, currency }) => (
                    <NotedCell
                      notes={t("charges.meals", {
                        count: meals,
                        formatted: countLabel(meals),
                        price: money(priceCents, currency),
                      })}
                    >
                      <span className="tw:font-medium tw:text-ink">{teamName}</span>
                    </NotedCell>
                  ),
                },
                column.moment("createdAt", t("charges.raisedAt")),
                column.money("totalCents", t("charges.total")),
                {
                  key: "status",
                  title: t("charges.status"),
                  sortable: true,
                  isMobileSummary: true,
                  // The texts are named with their namespace in front, so they don't depend on the
                  // one the labels hook uses.
                  render: ({ status }) => <StatusBadge status={status} texts="eventCrewMeals:charges.statuses" />,
                },
              ]}
              rowMenu={
                canManage
                  ? (charge) => [
                      charge.status === "failed"
                        ? { label: t("actions.retry"), onClick: () => retryCharge.start(charge) }
                        : {
                            label: t(charge.status === "sent" ? "common:resend" : "charges.send"),
                            // Sending for the first time and sending again start the same action,
                            // with the whole charge passed along.
                            onClick: () => sendCharge.start(charge),
                          },
                    ]
                  : undefined
              }
            />
          </>
        )}
      </LoadState>
      {isRaising && <ChargeForm eventId={eventId} onClose={() => setRaising(false)} />}
    </DashboardSectionShell>
  );
}

/**
 * Raises a charge for one team at a price per meal. The currency shown in the price field is that
 * of the open event.
 */
function ChargeForm({ eventId, onClose }: { eventId: string; onClose: () => void }) {
  const { t, countLabel } = useCrewMealsLabels();
  const { currency } = useOpenEvent();
  const teams = useQuery(chargeableTeamsQuery(eventId));
  const { raiseCharge } = useCrewMealsActions(eventId);
  // Stays undefined until the teams are there and is an empty array when none can be charged. The
  // label joins name and uncharged meals, so a team with 12 of them can be told from one with 3
  // before it is chosen; only the id is submitted.
  const options = teams.data?.map(({ id, name, meals }) => ({
    value: id,
    label: `${name} · ${t("charges.uncharged", { count: meals, formatted: countLabel(meals) })}`,
  }));
  // Submitting is off both while the options are undefined and when the list is empty, since
  // neither has a length above 0. LoadState gets the query's state with the mapped options as
  // data, so loading and failure come from the query while the rows are ready to use. The price
  // starts as null, meaning not filled in, and the assertion on submit relies on the field being
  // required. A price of 0 is refused with a message of its own, and 1 cent passes that check.
  return (
    <FormDialog
      size="sm"
      title={t("charges.raise")}
      submitLabel={t("charges.raiseConfirm")}
      initialValues={{ organisationId: "", priceCents: null as number | null }}
      isSubmitDisabled={!options?.length}
      onSubmit={({ organisationId, priceCents }) => raiseCharge({ organisationId, priceCents: priceCents! })}
      onClose={onClose}
    >
      <LoadState of={{ ...teams, data: options }} empty={<p>{t("charges.noTeams")}</p>}>
        {(all) => (
          <>
            <SelectField name="organisationId" label={t("charges.team")} required options={all} />
            <MoneyField
              name="priceCents"
              label={t("charges.price")}
              currency={currency?.currency ?? ""}
              required
              check={(cents) => (cents === 0 ? t("charges.noPrice") : undefined)}
            />
          </>
        )}
      </LoadState>
    </FormDialog>
  );
}
