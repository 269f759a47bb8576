/*
 * Creates a membership from a blank form and returns to the event's membership page. The form's
 * values go to the write unchanged, and a success also refreshes the lists below the memberships
 * path.
 */
import { useTranslation } from "react-i18next";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { CreateMembershipForm } from "./CreateMembershipForm";
import { NEW_MEMBERSHIP } from "./membership-rules";
import { CREATE_MEMBERSHIP, membershipPage, membershipsPath, type MembershipValues } from "./memberships";

export function EventMembershipCreate() {
  const { t } = useTranslation("events", { keyPrefix: "membership" });
  const eventId = useOpenEvent().id;
  const goOn = useGoOn();
  const create = useWrite({
    write: (values: MembershipValues, attempt) => CREATE_MEMBERSHIP(eventId, values, attempt),
    refreshes: { path: membershipsPath(eventId) },
    success: t("saved"),
    // Leaving is tied to success, so a refused save keeps the user on the form with what was
    // typed.
    onSuccess: () => goOn(membershipPage(eventId)),
  });
  return (
    <DashboardSectionShell
      title={t("createTitle")}
      width="focused"
      back={{ to: membershipPage(eventId), label: t("plansTitle") }}
    >
      <CreateMembershipForm isNew initialValues={NEW_MEMBERSHIP} onSubmit={create} />
    </DashboardSectionShell>
  );
}
