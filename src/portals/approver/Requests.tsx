/*
 * Lists an approver's requests and sends the decisions on them. Approving goes out straight from
 * the card, while declining first stores the request's id, which opens one dialog for the reason,
 * and confirming there uses the same `send`. While a decision is pending, the buttons of all cards
 * are disabled.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { announce } from "@/kit/status/announce";
import { EmptyState } from "@/kit/status/EmptyState";
import { laterDialog } from "../later-dialog";
import { OrganiserContact } from "../page/OrganiserContact";
import { PublicHeader } from "../PublicFrame";
import { useLinkWrite } from "../page/useLinkWrite";
import { approverLinkQuery, decide, type ApproverPage, type Decision } from "./approver-link";
import { RequestCard } from "./RequestCard";

/**
 * Made once, outside the component: created during a render, it would be a new component type each
 * time, and React would drop the text typed so far.
 */
const ReasonDialog = laterDialog(async () => (await import("@/kernel/form/ReasonDialog")).ReasonDialog);

/** What waits for an approver, and what they have just decided. */
export function Requests({ token, page }: { token: string; page: ApproverPage }) {
  const { t } = useTranslation("eventApproverLink");
  const format = useFormat();
  const { organiser, event, requests } = page;
  // An id and not the request itself, so that a refreshed page gives the dialog the current copy,
  // with the version and step that are then sent.
  const [declinedId, setDeclinedId] = useState<string>();
  // Undefined also when the request has left the list, which closes the dialog.
  const declined = requests.find(({ id }) => id === declinedId);
  // Decided requests can still be in the list, so they are left out: three requests with one
  // decided give 2. At 0 the intro goes and the empty state appears below the cards.
  const waiting = requests.filter(({ decision }) => !decision).length;
  const send = useLinkWrite({
    link: approverLinkQuery(token),
    write: (input: Decision, attempt) => decide(token, input, attempt),
    onSuccess: (_, { request, decision }) => announce(t(`outcome.${decision}`, { name: request.subject.name })),
    failure: { already_decided: t("errors.alreadyDecided"), version_conflict: t("errors.conflict") },
  });

  return (
    <>
      <PublicHeader
        organiser={organiser}
        title={t("page.title")}
        facts={[event.name, format.venueDay(event.startsAt, { fallback: "" })]}
      >
        {waiting > 0 && <p>{t("page.intro", { count: waiting })}</p>}
      </PublicHeader>
      {requests.map((request) => (
        <RequestCard
          key={request.id}
          request={request}
          busy={send.pendingInput?.request.id === request.id}
          disabled={send.isPending}
          onApprove={() => send.start({ request, decision: "approve" })}
          onDecline={() => setDeclinedId(request.id)}
        />
      ))}
      {!waiting && (
        <EmptyState
          iconName="tick-circle"
          titleAs="h2"
          title={t("page.emptyTitle")}
          description={t("page.emptyBody")}
        />
      )}
      <footer className="tw:mt-auto">
        <OrganiserContact organiser={organiser} />
      </footer>
      <ReasonDialog
        isOpen={!!declined}
        title={t("decline.title")}
        body={t("decline.body", { name: declined?.subject.name })}
        label={t("decline.reason")}
        confirmLabel={t("actions.decline")}
        onClose={() => setDeclinedId(undefined)}
        onConfirm={async (reason) => declined && send({ request: declined, decision: "decline", reason })}
      />
    </>
  );
}
