import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { EmptyState } from "@/kit/status/EmptyState";
import { OrganiserContact } from "../OrganiserContact";
import { PublicHeader } from "../PublicFrame";
import { TokenPage } from "../TokenPage";
import { useLinkWrite } from "../useLinkWrite";
import { approverLinkQuery, decide, type ApprovalRequest, type Decision } from "./approver-link";
import { RequestCard } from "./RequestCard";

/** Somebody outside the team approves or declines what waits for them. */
export function ApproverLinkPage() {
  const { t } = useTranslation("eventApproverLink");
  const format = useFormat();
  const { token = "" } = useParams();
  const link = approverLinkQuery(token);
  const [declined, setDeclined] = useState<ApprovalRequest>();
  const send = useLinkWrite({
    link,
    write: (input: Decision, attempt) => decide(token, input, attempt),
    success: (_, { request, decision }) => t(`toasts.${decision}`, { name: request.subject.name }),
    failure: {
      already_decided: t("errors.alreadyDecided"),
      version_conflict: t("errors.conflict"),
    },
  });

  return (
    <TokenPage
      link={link}
      texts={{
        loading: t("page.loading"),
        failed: [t("page.loadErrorTitle"), t("page.loadErrorBody")],
        notFound: [t("page.notFoundTitle"), t("page.notFoundBody")],
        closed: ({ state, organiser, event }) => [
          t(state === "expired" ? "page.expiredTitle" : "page.revokedTitle"),
          <>
            {t("page.stoppedBody", { event: event?.name, context: event ? undefined : "unnamed" })}
            <OrganiserContact organiser={organiser} />
          </>,
        ],
      }}
    >
      {({ organiser, event, requests }) => {
        const waiting = requests.filter(({ decision }) => !decision).length;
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
                onDecline={() => setDeclined(request)}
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
              onClose={() => setDeclined(undefined)}
              onConfirm={(reason) => send({ request: declined!, decision: "decline", reason })}
            />
          </>
        );
      }}
    </TokenPage>
  );
}
