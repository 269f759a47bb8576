/*
 * Shows an event's delegations as cards, or a notice where the path's settings don't offer them.
 * The address decides between two views: with a known delegation id in the recipients parameter it
 * lists the invitations of that delegation, otherwise it lists the cards. Creating, managing
 * access and deleting start here and run in dialogs. Creation can lead straight into the access
 * dialog, when the delegation was saved but its people weren't.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation, useSearchParams } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { getPathConfig } from "@/kernel/frame/path-config";
import { useStayingRows } from "@/kernel/lists/useStaying";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { sentenceList } from "@/kit/values/sentence-list";
import { useEventTablesQuery, useEventTicketsQuery } from "@/tickets/inventory-queries";
import { delegationsQuery, deleteDelegation, type InventoryDelegation } from "../delegation-service";
import { ExistingInvitations } from "../invitations/ExistingInvitations";
import { CreateDelegationDialog, type Created } from "./CreateDelegationDialog";
import { ManageAccessDialog } from "./delegation-access";
import { DelegationDetails } from "./DelegationDetails";

/**
 * Decides before the real view is mounted, so none of that view's queries run where delegations
 * aren't offered. Just an explicit false hides them: a path without the setting, or without any
 * appearance, still shows the view.
 */
export function EventDelegations() {
  const { t } = useTranslation("delegations");
  const isOffered = getPathConfig(useLocation().pathname).appearance?.showGuestTicketDelegation !== false;
  return isOffered ? (
    <DelegationsView />
  ) : (
    <DashboardSectionShell title={t("view.title")}>
      <EmptyState iconName="shared-node" title={t("events:guestTickets.permissionDenied")} />
    </DashboardSectionShell>
  );
}

function DelegationsView() {
  const { t } = useTranslation("delegations");
  const event = useOpenEvent();
  const { pathname } = useLocation();
  const [address] = useSearchParams();
  // The hooks down to the delete action must stay above the early return for the recipients view,
  // because React needs the same hooks in the same order on every render.
  const delegations = useStayingRows(useQuery(delegationsQuery(event.id)));
  const inventory = [useEventTicketsQuery(event.id), useEventTablesQuery(event.id)];
  // True once both tickets and tables have loaded and both are empty. While either is loading or
  // has failed without data, its length is undefined and this stays false, so the create button
  // isn't disabled on a guess.
  const hasNoTypes = inventory.every(({ data }) => data?.length === 0);
  const [isCreating, setIsCreating] = useState(false);
  // The delegation whose access dialog is open. The row menu sets it with the delegation alone; a
  // creation sets it just when it reports unsaved people, who then fill the dialog in place of the
  // saved ones.
  const [managed, setManaged] = useState<Created>();
  const remove = useWrite({
    write: ({ id }: InventoryDelegation) => deleteDelegation(id),
    refreshes: { eventId: event.id },
    success: t("toast.deleted"),
    // The question names the delegation that the menu passed to remove.start. The dialog for it is
    // part of what useWrite returns and has to be rendered, which happens at the end of the card
    // view.
    confirm: ({ name }) => ({
      title: t("view.deleteModal.title"),
      message: sentenceList(t("view.deleteModal.question", { name }), t("view.deleteModal.consequences")),
      confirmLabel: t("view.deleteModal.confirm"),
      tone: "danger",
    }),
  });

  // Derived from the address instead of state, so a reload or a shared address opens the same
  // recipients. Without the parameter, with an unknown id or before the list has loaded, nothing
  // matches and the card view is shown.
  const opened = delegations.data?.find(({ id }) => id === address.get("recipients"));
  if (opened)
    return (
      <DashboardSectionShell
        title={t("view.invitationRecipients")}
        subtitle={opened.name}
        back={{ to: pathname, label: t("view.title") }}
      >
        <ExistingInvitations event={event} filterBy={{ delegation_id: opened.id }} showSendReminder={false} />
      </DashboardSectionShell>
    );

  // The recipients entry needs at least one allocation of invitations. A delegation with guest
  // tickets alone leaves false in its place in the array.
  const menuOf = (delegation: InventoryDelegation) => [
    { label: t("view.manageAccess"), onClick: () => setManaged({ delegation }) },
    delegation.types.some(({ isGuestTicket }) => !isGuestTicket) && {
      label: t("view.invitationRecipients"),
      to: `${pathname}?recipients=${delegation.id}`,
    },
    { label: t("view.deleteModal.confirm"), variant: "danger" as const, onClick: () => remove.start(delegation) },
  ];

  return (
    <DashboardSectionShell
      title={t("view.title")}
      actions={
        <Button startIcon={<Icon name="plus" />} disabled={hasNoTypes} onClick={() => setIsCreating(true)}>
          {t("view.createDelegation")}
        </Button>
      }
    >
      <LoadState
        of={delegations}
        empty={
          <EmptyState
            iconName="shared-node"
            title={hasNoTypes ? t("events:guestTickets.noTicketTypesYet") : t("view.emptyState.title")}
            description={
              hasNoTypes ? t("events:guestTickets.addTicketTypeToCreateDelegation") : t("view.emptyState.description")
            }
          />
        }
      >
        {(rows) =>
          rows.map((delegation) => (
            <Card
              key={delegation.id}
              aria-label={delegation.name}
              title={delegation.name}
              rightAction={<RowMenu name={delegation.name} actions={menuOf(delegation)} />}
            >
              <DelegationDetails eventId={event.id} delegation={delegation} />
            </Card>
          ))
        }
      </LoadState>
      {isCreating && (
        <CreateDelegationDialog
          eventId={event.id}
          onCreated={(created) => created.unsaved && setManaged(created)}
          onClose={() => setIsCreating(false)}
        />
      )}
      {managed && <ManageAccessDialog eventId={event.id} {...managed} onClose={() => setManaged(undefined)} />}
      {remove.dialog}
    </DashboardSectionShell>
  );
}
