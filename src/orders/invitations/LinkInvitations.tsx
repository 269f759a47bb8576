/*
 * Shows an event's invitation links in a table with a copy button per row, and holds the dialog
 * that creates a new one. The card reads the links through a query, and the dialog reaches that
 * list by refreshing the links' path after a successful write. It does so once more a few seconds
 * later, since the new link may not be listed at first.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import type { Event } from "@/kernel/events/event";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { compareNames } from "@/kit/values/compare-names";
import { createInvitation, linkInvitationsQuery, linksPath } from "../invitation-service";
import type { LinkDraft, LinkInvitation } from "../invitation-service";
import { LimitFields, TicketChoiceFields } from "./invitation-fields";
import { ANY_TICKETS, unlockedTypesOf } from "./invitation-rules";

export function LinkInvitationsCard({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  // The whole list arrives at once, so sorting and paging happen in the table. Pages start above
  // 20 rows: 20 links show without them, 21 with them.
  const links = useQuery(linkInvitationsQuery(event.id));

  async function copy(link: string) {
    await copyAndTell(link, t("linkInvitation.linkCopied"), t("linkInvitation.clipboardPermissionError"));
  }

  // The keys without a `render`, `maxUses` and `maxQuantity`, name fields of the row, so renaming
  // one there means renaming it here.
  const columns: DataTableColumn<LinkInvitation>[] = [
    {
      key: "description",
      title: t("linkInvitation.columnDescription"),
      width: "minmax(160px, 2fr)",
      isPrimaryTextColor: true,
      // A link may be made without a description, as the form doesn't require one.
      render: ({ description }) => description || "—",
    },
    {
      key: "ticketType",
      title: t("invitation.columns.ticketType"),
      width: "minmax(140px, 1.5fr)",
      render: (row) => unlockedTypesOf(row, t),
      // Sorts by the words the cell shows. The texts come from the same function as in `render`,
      // so order and display can't drift apart.
      sortFn: (a, b) => compareNames(unlockedTypesOf(a, t), unlockedTypesOf(b, t)),
    },
    { key: "maxUses", title: t("linkInvitation.columnMaxUses"), width: "110px", align: "right" },
    { key: "maxQuantity", title: t("linkInvitation.columnMaxQuantity"), width: "130px", align: "right" },
    {
      key: "link",
      title: t("linkInvitation.columnLink"),
      width: "140px",
      isMobileSummary: true,
      // The address itself isn't printed in the cell; it is in the button's tooltip and is what a
      // click copies.
      render: ({ link }) => (
        <Button variant="tertiary" size="xs" title={link} startIcon={<Icon name="copy" />} onClick={() => copy(link)}>
          {t("linkInvitation.copyLink")}
        </Button>
      ),
    },
    {
      key: "createdAt",
      title: t("linkInvitation.columnCreatedAt"),
      width: "170px",
      render: ({ createdAt }) => format.moment(createdAt, { timeZone: event.timezone }),
    },
  ];

  return (
    <LoadState
      of={links}
      empty={
        <EmptyState
          iconName="link"
          title={t("linkInvitation.noLinksTitle")}
          description={t("linkInvitation.noLinksMessage")}
        />
      }
    >
      {(rows) => (
        <DataTable
          aria-label={t("linkInvitation.cardTitle")}
          columns={columns.map((column) => ({ ...column, sortable: true }))}
          data={rows}
          getRowId={({ link }, index) => link || index}
          initialSort={{ key: "createdAt", direction: "desc" }}
          isPaginationEnabled={rows.length > 20}
        />
      )}
    </LoadState>
  );
}

/**
 * What the form starts with: one ticket and one use, which passes the dialog's own check.
 */
const NEW_LINK: LinkDraft = { description: "", ...ANY_TICKETS, maxQuantity: 1, maxUses: 1 };

/** The platform lists a new link a little after it has answered. */
const LISTED_AFTER_MS = 3000;

/**
 * Asks for the new link's details and creates it. The form refuses more uses than tickets: 3 uses
 * with 2 tickets put an error on `maxUses`, while 2 with 2 pass. As long as `maxQuantity` is empty
 * or 0 this comparison is skipped.
 */
export function CreateLinkDialog({ eventId, onCreated, onClose }: CreateLinkDialogProps) {
  const { t } = useTranslation("events");
  // One description of what to refresh, shared by the write and the later refresh, so that both
  // reach the same list.
  const links = { path: linksPath(eventId) };
  const create = useWrite({
    write: (link: LinkDraft, attempt) => createInvitation(eventId, link, attempt),
    refreshes: links,
    success: t("eventInvitation.successCreated"),
    // The caller is told at once and doesn't wait for the second refresh. The timer isn't cleared
    // when the dialog closes, so the refresh still runs after it is gone.
    onSuccess() {
      onCreated();
      setTimeout(() => void refresh(links), LISTED_AFTER_MS);
    },
  });
  return (
    <FormDialog
      title={t("linkInvitation.modalTitle")}
      submitLabel={t("linkInvitation.createButton")}
      initialValues={NEW_LINK}
      validate={({ maxQuantity, maxUses }) => ({
        maxUses: maxQuantity && maxUses > maxQuantity && t("validation.maxUsesLessThanOrEqualMaxTickets"),
      })}
      onSubmit={create}
      onClose={onClose}
    >
      <TextField name="description" label={t("linkInvitation.labelDescription")} isFirst />
      <TicketChoiceFields eventId={eventId} hiddenLabel={t("linkInvitation.labelUnlockHiddenTicket")} />
      <LimitFields />
    </FormDialog>
  );
}

interface CreateLinkDialogProps {
  eventId: string;
  /**
   * Runs after a successful write, not when the dialog is merely dismissed.
   */
  onCreated: () => void;
  onClose: () => void;
}
