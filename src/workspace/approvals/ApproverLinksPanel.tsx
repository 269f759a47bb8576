/*
 * Lists approvers with the state of their links, and lets the user send or revoke each link. The
 * people come from the `approvers` prop and the links from a query; `linkOf` joins the two by
 * `customerId`. Sending and revoking both name `path` as what they refresh, so the status lines
 * come from links read again and not from state kept here.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { useSectionLabels } from "../useSectionLabels";
import { approverLinksPath, approverLinksQuery, type Approver } from "./approvals";

interface ApproverLinksPanelProps {
  eventId: string;
  approvers: Approver[];
  /** Somebody who isn't on the event's team any more gets no link. */
  hasLeft: (approver: Approver) => boolean;
}

/** The links by which approvers decide without signing in. */
export function ApproverLinksPanel({ eventId, approvers, hasLeft }: ApproverLinksPanelProps) {
  const { t, format, errorMessage } = useSectionLabels("eventEmailLook");
  const path = approverLinksPath(eventId);
  const links = useQuery(approverLinksQuery(eventId));
  const send = useWrite({
    isLetter: true,
    write: ({ customerId }: Approver, attempt) => apiClient.post(`${path}/${customerId}`, {}, attempt),
    refreshes: { path },
    success: (_, { name }) => t("links.sent", { name }),
    failure: errorMessage,
  });
  // Revoking asks for confirmation first, unlike sending. The question appears through
  // `revoke.dialog`, which therefore has to stay rendered in the card.
  const revoke = useWrite({
    write: ({ customerId }: Approver, attempt) => apiClient.delete(`${path}/${customerId}`, attempt),
    refreshes: { path },
    success: (_, { name }) => t("links.revoked", { name }),
    failure: errorMessage,
    confirm: ({ name }) => ({
      title: t("links.revokeTitle", { name }),
      message: t("links.revokeBody", { name }),
      confirmLabel: t("links.revokeConfirm"),
      tone: "danger",
    }),
  });
  // Gives undefined while no links have been read, and for somebody who has none.
  const linkOf = ({ customerId }: Approver) => links.data?.find((link) => link.customerId === customerId);

  function statusOf(approver: Approver): string {
    if (links.isPending) return t("links.loading");
    // The empty object lets an approver without a link pass through the same steps and end up as
    // "none".
    const { lastSentAt, active, expiresAt, lastOpenedAt } = linkOf(approver) ?? {};
    // `lastSentAt` is checked first, so a link that was never sent reads as "none" whatever
    // `active` says. "stopped" covers each sent link that isn't active, however it ended.
    const standing = !lastSentAt ? "none" : active ? "active" : "stopped";
    const dates = { when: format.moment(lastSentAt), until: format.moment(expiresAt) };
    // i18next appends the context to the key: an active link without an end looks for
    // `links.active_unending`, and falls back to `links.active` if there is no such text. That way
    // a sentence with `until` isn't shown without a date.
    const status = t(`links.${standing}`, { ...dates, context: expiresAt ? undefined : "unending" });
    return lastOpenedAt ? `${status} · ${t("links.opened", { when: format.moment(lastOpenedAt) })}` : status;
  }

  // Has to stay below the hooks, which React needs to run in the same order on each render.
  if (!approvers.length) return null;
  return (
    <Card title={t("links.title")} subtitle={t("links.intro")}>
      <RecordList>
        {approvers.map((approver) => {
          const { customerId, name } = approver;
          // Somebody who has left keeps their row, since a link that is still active must remain
          // revocable. Only the button for sending goes away.
          const isGone = hasLeft(approver);
          // Compared with the pending input, so that just the row concerned shows the loading
          // state.
          const isSending = send.pendingInput?.customerId === customerId;
          // Either write disables both buttons of the row, which keeps a link from being sent and
          // revoked at the same time.
          const isBusy = isSending || revoke.pendingInput?.customerId === customerId;
          return (
            <RecordRow
              key={customerId}
              title={name}
              notes={[isGone && t("eventApprovals:rules.hasLeft"), statusOf(approver)]}
            >
              {!!linkOf(approver)?.active && (
                <Button
                  size="sm"
                  variant="ghost"
                  aria-label={`${t("links.revoke")}, ${name}`}
                  disabled={isBusy}
                  onClick={() => revoke.start(approver)}
                >
                  {t("links.revoke")}
                </Button>
              )}
              {!isGone && (
                <Button
                  size="sm"
                  variant="tertiary"
                  data-confirms
                  aria-label={`${t("links.send")}, ${name}`}
                  isLoading={isSending}
                  disabled={isBusy}
                  onClick={() => send.start(approver)}
                >
                  {t("links.send")}
                </Button>
              )}
            </RecordRow>
          );
        })}
      </RecordList>
      {revoke.dialog}
    </Card>
  );
}
