/*
 * Holds the dialogs that quick actions open once an event or brand has been picked. They share one
 * set of props, so the caller can swap one for another, and take their texts and titles from
 * useTexts. The two that need more of an event than the picked list item go through WithFullEvent,
 * which loads it first; the invitation dialog waits for the team in a similar way.
 */
import { useEffect, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useInviteToTeam } from "@/brands/team-invitations";
import { TeamInvitationFormDialog } from "@/brands/TeamInvitationFormDialog";
import { useTeamMembers } from "@/brands/useTeamMembers";
import type { Event } from "@/kernel/events/event";
import { useEvent } from "@/kernel/events/event-query";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { useDistinctName } from "@/kernel/events/namesakes";
import { commissionOf } from "@/kernel/roles/promoter-commission";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { notifyError, notifySuccess } from "@/kernel/store/notices";
import { BaseModal, type BaseModalProps } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { copyAndTell } from "@/kit/actions/copy-text";
import { Icon } from "@/kit/icons/Icon";
import { Input } from "@/kit/inputs/Input";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { NetworkPixelsPanel } from "@/marketing/NetworkPixelsPanel";
import { EmailComposerModal } from "@/messaging/EmailComposerModal";
import { ticketCountOf, type GuestTicketUploadItem } from "@/orders/guest-upload";
import { GuestTicketsModal } from "@/orders/GuestTicketsModal";
import type { ScopeItem } from "./quick-actions";

export interface QuickActionDialogProps {
  scopeItem: ScopeItem;
  isOpen: boolean;
  onClose: () => void;
}

/**
 * Gives the dialogs their translations, the item's name and a title builder. The titled function
 * adds the name when there is one and falls back to the bare title otherwise, so no title ends in
 * a gap.
 */
function useTexts(item: ScopeItem) {
  const name = useDistinctName(item);
  const { t } = useTranslation("home", { keyPrefix: "quickActions" });
  return { t, name, titled: (key: string) => (name ? t("modalTitleWithName", { title: t(key), name }) : t(key)) };
}

export function PromoterLinkDialog({ scopeItem, isOpen, onClose }: QuickActionDialogProps) {
  const { t, titled } = useTexts(scopeItem);
  const { t: common } = useTranslation();
  // Only an event can carry a referral link. A brand, or an event without one, gives an empty
  // string, which disables the copy button and leaves out the clipboard icon.
  const link = (scopeItem._scope === "event" && scopeItem.self?.referral_link) || "";
  async function copy() {
    await copyAndTell(link, t("promoterLinkCopied"), t("couldNotCopyLink"));
  }
  return (
    <BaseModal
      isOpen={isOpen}
      onClose={onClose}
      title={titled("promoterLink")}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {common("close")}
          </Button>
          <Button data-autofocus disabled={!link} onClick={copy}>
            {t("copyLink")}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        {scopeItem._scope === "event" && <UnpublishedNotice eventId={scopeItem.id} />}
        <p className="tw:text-ink-soft">{t("shareLinkDescription")}</p>
        <Input
          readOnly
          aria-label={t("promoterLink")}
          value={link}
          startIcon={<Icon name="link" />}
          endIcon={link && <Clipboard text={link} />}
        />
      </div>
    </BaseModal>
  );
}

export function ImportNetworkPixelDialog({ scopeItem, isOpen, onClose }: QuickActionDialogProps) {
  const { t, titled } = useTexts(scopeItem);
  return (
    <BaseModal
      isOpen={isOpen}
      onClose={onClose}
      size="lg"
      title={titled("importNetworkPixel")}
      actions={<Button onClick={onClose}>{t("done")}</Button>}
    >
      <NetworkPixelsPanel brand={scopeItem} />
    </BaseModal>
  );
}

/**
 * Invites people to the team of the picked event or brand. The optional onSubmitted runs after the
 * invitation has resolved, and is skipped if it rejects.
 */
export function InviteTeamMemberDialog({
  scopeItem,
  isOpen,
  onClose,
  onSubmitted,
}: QuickActionDialogProps & { onSubmitted?: () => void }) {
  const { t, name } = useTexts(scopeItem);
  const invite = useInviteToTeam(scopeItem._scope, scopeItem.id, t("invitationSent"));
  // Settings such as commission belong to the brand, so for an event they are read from its owner.
  const brand = scopeItem._scope === "event" ? scopeItem.owner : scopeItem;
  // One of three switches is enough: the rollout flag, the item's own flag or the brand's. An
  // event without the flag therefore still qualifies when its owner has it.
  const canAssignProducer =
    isRolloutFlagOn("eventManagement") || !!scopeItem.flagEnableEventManagement || !!brand.flagEnableEventManagement;
  // Called before the early return below, since hooks must run in the same order on each render.
  // The invitation part is spread into the form and overrides the props written before it, while
  // commissionTenant comes after it and wins.
  const { people, invitation } = useTeamMembers({ scope: scopeItem._scope, id: scopeItem.id }, canAssignProducer);
  const scope = t(scopeItem._scope === "event" ? "scopeEvent" : "scopeBrand");
  const title = name ? t("inviteTeamMemberTo", { name, scope }) : t("inviteTeamMember");

  // The form waits for the team because its props come from it. A failed load is no longer
  // pending, so the form opens then too. Its commissionTenant combines two sources: the brand
  // decides whether there is commission, but the scope and id are those of the picked item, so an
  // event passes itself rather than its owner.
  if (people.isPending) return <LoadingDialog isOpen={isOpen} onClose={onClose} title={title} />;
  return (
    <TeamInvitationFormDialog
      isOpen={isOpen}
      onClose={onClose}
      onSubmit={(values) => invite(values).then(onSubmitted)}
      title={title}
      submitLabel={t("sendInvitation")}
      {...invitation}
      commissionTenant={commissionOf(brand).hasCommission ? { scope: scopeItem._scope, id: scopeItem.id } : undefined}
    />
  );
}

export function IssueGuestTicketsDialog(props: QuickActionDialogProps) {
  const { t, name } = useTexts(props.scopeItem);
  // Tells how many tickets were issued, counted from the uploaded items. A count of 0 would read
  // oddly, so it falls back to the text without a number; the event part stays empty when the item
  // has no name.
  function announce(items: GuestTicketUploadItem[]) {
    const count = ticketCountOf(items);
    const event = name ? t("forEvent", { name }) : "";
    notifySuccess(count ? t("issuedGuestTicketsCount", { count, event }) : t("guestTicketsIssued", { event }));
  }
  return (
    <WithFullEvent {...props} titleKey="issueGuestTickets">
      {(event) => (
        <GuestTicketsModal
          isModalOpen={props.isOpen}
          closeModal={props.onClose}
          event={event}
          enableCsvUpload
          onIssued={announce}
        />
      )}
    </WithFullEvent>
  );
}

export function SendEmailDialog(props: QuickActionDialogProps) {
  return (
    <WithFullEvent {...props} titleKey="sendEmail">
      {(event) => <EmailComposerModal isOpen={props.isOpen} onClose={props.onClose} event={event} />}
    </WithFullEvent>
  );
}

/**
 * Loads the full event behind a picked list item and passes it to the children function, which
 * runs only once the event exists. Until then a loading dialog with the same title stands in, so
 * the user sees a response at once.
 */
function WithFullEvent({
  scopeItem,
  isOpen,
  onClose,
  titleKey,
  children,
}: QuickActionDialogProps & { titleKey: string; children: (event: Event) => ReactNode }) {
  const { t, titled } = useTexts(scopeItem);
  const { data: event, isError, isFetching } = useEvent(isOpen ? scopeItem.id : null);
  // An error counts only when nothing is being fetched and no event is held. A retry under way
  // keeps the loading dialog, and a failed refresh of an event already loaded leaves the open
  // dialog, with whatever was typed in it, in place.
  const hasFailed = isError && !isFetching && !event;
  // Notifying and closing change state outside this component, so they belong in an effect rather
  // than in the render, which meanwhile still shows the loading dialog.
  useEffect(() => {
    if (!hasFailed) return;
    notifyError(t("couldntLoadEvent"));
    onClose();
  }, [hasFailed, onClose, t]);

  if (event) return children(event);
  return <LoadingDialog isOpen={isOpen} onClose={onClose} title={titled(titleKey)} />;
}

/**
 * Shares the open state, title and close handler of the dialog it precedes, so a slow load can be
 * cancelled.
 */
const LoadingDialog = (props: Pick<BaseModalProps, "isOpen" | "onClose" | "title">) => (
  <BaseModal {...props}>
    <LoadingBar size="sm" />
  </BaseModal>
);
