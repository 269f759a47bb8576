/*
 * Sets out in a callout what the invitation is for, where it was sent and the role it gives, if
 * any. Kind and role are parts of translation keys, so a new one needs its own text.
 */
import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/status/Callout";
import { FactList } from "../FactList";
import type { JoinInvitation, JoinKind } from "./invitation-join";

export function InvitationJoinSummary({ kind, invitation }: { kind: JoinKind; invitation: JoinInvitation }) {
  const { t } = useTranslation("invitations");
  return (
    <Callout data-walkthrough="invitation-join-summary">
      <FactList
        facts={[
          [t(`join.summary.${kind}`), invitation.resourceName],
          [t("join.summary.sentTo"), invitation.invitedEmail],
        ]}
      />
      {invitation.role && <p>{t("join.role", { role: t(`roles.${invitation.role}`) })}</p>}
    </Callout>
  );
}
