/*
 * Lays out one delegation in two columns: the ticket types it may issue, with their limits, and
 * the people who act for it. The edit button of a row puts that row's allocation into state, and a
 * set state is what opens the quantity dialog. Confirming passes the form values to the write,
 * which sends the new limit and names the event as the thing to refresh. The rows are drawn from
 * the delegation prop, so a new limit shows once the parent passes fresh data.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { asListed } from "@/kernel/form/as-listed";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { NumberField } from "@/kit/form/fields";
import { Icon } from "@/kit/icons/Icon";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { useSellableTypes } from "@/tickets/useSellableTypes";
import { delegationsQuery, updateDelegationType } from "../delegation-service";
import type { Allocation, InventoryDelegation } from "../delegation-service";
import { AccessPerson } from "./delegation-access";

const HEADING = "tw:text-xs tw:font-medium tw:text-ink-soft";

/** What a delegation may issue, and who acts for it. */
export function DelegationDetails({ eventId, delegation }: { eventId: string; delegation: InventoryDelegation }) {
  const { t } = useTranslation("delegations");
  const format = useFormat();
  const { nameOf } = useSellableTypes(eventId);
  // The allocation whose limit is being edited, or undefined while the dialog is closed. The whole
  // object is kept because the dialog takes its starting values, its ticket type name and its
  // lookup in the list from it.
  const [edited, setEdited] = useState<Allocation>();
  const save = useWrite({
    // The form carries a full allocation, but just its id and the new maximum are sent. The type
    // and the kind can't be changed from here.
    write: ({ id, maxQuantity }: Allocation, attempt) => updateDelegationType(id, maxQuantity, attempt),
    refreshes: { eventId },
    success: t("toast.quantityUpdated"),
  });

  const allocations = {
    ...delegationsQuery(eventId),
    // Flattens the delegations into one list of allocations, since the dialog edits an allocation
    // and not a delegation: two delegations with two types and one type give three entries. React
    // Query applies select to what a reader gets and leaves the cached delegations as they are.
    select: (all: InventoryDelegation[]) => all.flatMap(({ types }) => types),
  };

  return (
    <div className="tw:grid tw:gap-x-10 tw:gap-y-5 tw:lg:grid-cols-2">
      <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-3">
        <p className={HEADING}>{t("ticketTypes.sectionTitle")}</p>
        {!delegation.types.length && <p className="tw:text-ink-soft">{t("view.expandedView.noTicketTypes")}</p>}
        {delegation.types.map((allocation) => {
          const { id, isGuestTicket, issuedQuantity, maxQuantity } = allocation;
          const name = nameOf(allocation.ticketTypeId, allocation.ticketTypeName);
          const limit = format.number(maxQuantity);
          // A null count means that the number issued isn't known, so the limit stands alone and
          // the bar is left out. Zero is a known count and keeps both. With 6 issued of 10 the bar
          // is at 60; a limit of 0 is divided as 1, which keeps the value a finite number.
          const use =
            issuedQuantity === null ? limit : t("view.issuedOf", { issued: format.number(issuedQuantity), limit });
          return (
            <div key={id} className="tw:flex tw:items-center tw:gap-2">
              <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-1.5">
                <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
                  <span className="tw:font-medium">{name}</span>
                  <Badge
                    variant="silver"
                    size="small"
                    text={isGuestTicket ? t("ticketTypes.guestTicket") : t("ticketTypes.invitation")}
                  />
                  <span className="tw:ml-auto tw:text-sm tw:text-ink-soft">{use}</span>
                </div>
                {issuedQuantity !== null && (
                  <ProgressBar
                    value={(100 * issuedQuantity) / (maxQuantity || 1)}
                    ariaLabel={name}
                    hasDotAtZero={false}
                  />
                )}
              </div>
              <Button
                variant="transparent"
                size="icon"
                className="tw:shrink-0"
                aria-label={t("view.editLimit", { name })}
                startIcon={<Icon name="edit" />}
                onClick={() => setEdited(allocation)}
              />
            </div>
          );
        })}
      </div>
      <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-3">
        <p className={HEADING}>{t("access.title")}</p>
        {!delegation.access.length && <p className="tw:text-ink-soft">{t("view.expandedView.noUsers")}</p>}
        {delegation.access.map((entry) => (
          <AccessPerson key={entry.email} entry={entry} />
        ))}
      </div>
      {edited && (
        <FormDialog
          title={t("view.editQuantityModal.title")}
          submitLabel={t("common:confirm")}
          initialValues={edited}
          now={asListed(allocations, edited, (saved) => saved)}
          onSubmit={save}
          onClose={() => setEdited(undefined)}
        >
          <p>{t("view.editQuantityModal.label", { name: delegation.name })}</p>
          <NumberField
            name="maxQuantity"
            label={t("ticketTypes.columns.quantity")}
            hint={nameOf(edited.ticketTypeId, edited.ticketTypeName)}
            required
            isFirst
          />
        </FormDialog>
      )}
    </div>
  );
}
