/*
 * Provides the dialog that creates a sales tracking link and the one that shows what an existing
 * link counts. Both take their choices from useChoices, which loads tickets, tables and add-ons
 * and supplies a loading or retry panel until all three are there. The first turns the user's
 * choices into a LinkDraft for its caller to save; the second matches a link's stored ids with the
 * same options to show their names.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { CheckboxField, MultiSelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { addOnOptionsOf } from "@/tickets/add-on";
import { useEventAddonsQuery, useEventTablesQuery, useEventTicketsQuery } from "@/tickets/inventory-queries";
import { ticketOptionsOf, ticketValuesOf, type LinkDraft, type TrackingLink } from "./sales-tracking";

/** What a link can count; `standIn` is drawn in its place until all of it is there. */
function useChoices(eventId: string) {
  const { t } = useTranslation("events");
  const lists = [useEventTicketsQuery(eventId), useEventTablesQuery(eventId), useEventAddonsQuery(eventId)] as const;
  // The empty defaults let the options be built while lists are still loading. The names follow
  // the order of the queries above, so the two lines must change together.
  const [{ data: types = [] }, { data: tables = [] }, { data: addOns = [] }] = lists;
  // Judged by data and not by status, so a list that is already loaded still counts as present if
  // a later reload fails.
  const missing = lists.filter(({ data }) => !data);
  // A failure takes precedence over lists still loading. Retrying fetches the first failed list;
  // if another has failed too, its retry panel follows once this one has data.
  const failed = missing.find(({ isError }) => isError);
  // Tickets and tables share one set of options, since a link stores both as ticket types. standIn
  // is false when nothing is missing, which lets callers write standIn || content.
  return {
    tickets: ticketOptionsOf([...types, ...tables], (name) => t("trackingLinks.slots", { name })),
    addOns: addOnOptionsOf(addOns),
    standIn: failed ? <RetryPanel onRetry={failed.refetch} /> : missing.length > 0 && <LoadingPanel rows={2} />,
  };
}

interface DialogProps {
  eventId: string;
  onClose: () => void;
}

const BLANK: LinkDraft = { name: "", tickets: [], addOnIds: [], hideDateBreakdowns: false };

/**
 * One ticket or one add-on is enough: a draft with no tickets and one add-on passes. If both are
 * empty the problem appears at the tickets field, because the add-on field isn't drawn for an
 * event without add-ons. The name and the checkbox stay usable while the choices load.
 */
export function NewLinkDialog({
  eventId,
  onCreate,
  onClose,
}: DialogProps & { onCreate: (draft: LinkDraft) => unknown }) {
  const { t } = useTranslation("events");
  const { tickets, addOns, standIn } = useChoices(eventId);
  return (
    <FormDialog
      title={t("trackingLinks.generateSalesTrackingLink")}
      submitLabel={t("common:create")}
      initialValues={BLANK}
      validate={(draft) => ({
        tickets: !draft.tickets.length && !draft.addOnIds.length && t("trackingLinks.chooseSomething"),
      })}
      onSubmit={onCreate}
      onClose={onClose}
    >
      <TextField
        name="name"
        label={t("common:name")}
        placeholder={t("trackingLinks.namePlaceholder")}
        required
        isFirst
      />
      {standIn || (
        <>
          <MultiSelectField
            name="tickets"
            label={t("trackingLinks.ticketType")}
            placeholder={t("trackingLinks.selectTicketType")}
            options={tickets}
          />
          {addOns.length > 0 && (
            <MultiSelectField
              name="addOnIds"
              label={t("trackingLinks.addon")}
              placeholder={t("trackingLinks.selectAddon")}
              options={addOns}
            />
          )}
        </>
      )}
      <CheckboxField name="hideDateBreakdowns" label={t("trackingLinks.hideBreakdownByDate")} />
    </FormDialog>
  );
}

/**
 * Shows the link as it was when the row's menu was used, with names taken from the event's present
 * inventory.
 */
export function SelectionDialog({ eventId, link, onClose }: DialogProps & { link: TrackingLink }) {
  const { t } = useTranslation("events");
  const { tickets, addOns, standIn } = useChoices(eventId);
  // The names come in the order of the options, not in that of the stored ids. An id that no
  // option matches any more is left out, and a dash appears when nothing remains.
  const namesOf = (options: typeof tickets, values: string[]) => {
    const chosen = options.filter(({ value }) => values.includes(value));
    return chosen.length ? chosen.map(({ value, label }) => <div key={value}>{label}</div>) : "—";
  };
  return (
    <BaseModal
      isOpen
      title={t("trackingLinks.selection")}
      onClose={onClose}
      actions={
        <Button variant="tertiary" onClick={onClose}>
          {t("common:close")}
        </Button>
      }
    >
      {standIn || (
        <DefinitionList>
          <DefinitionItem label={t("trackingLinks.ticketType")}>
            {namesOf(tickets, ticketValuesOf(link))}
          </DefinitionItem>
          <DefinitionItem label={t("trackingLinks.addon")}>{namesOf(addOns, link.items.addOnIds)}</DefinitionItem>
        </DefinitionList>
      )}
    </BaseModal>
  );
}
